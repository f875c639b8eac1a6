#!/usr/bin/env bash
# Fails if a source file does not compile by itself. The build compiles those of a directory together, where one may live on
# what the files before it include.
set -u
. "$(dirname "$0")/setup.sh"
install_packages "${packages[@]}" "${test_packages[@]}"
build release
say "Compiling every file by itself"
cd build/release || exit 1
python3 -c '
import json
for batch in json.load(open("compile_commands.json")):
    if "/batches/" in batch["file"]:
        compiler = batch["command"].split(" -o ")[0]
        for include in open(batch["file"]).read().splitlines()[1:]:  # the first has been compiled so already
            print("echo", repr(include), "|", compiler, "-fsyntax-only -x c++ -")' |
  xargs -d '\n' -n 1 -P "$(nproc)" sh -c || fail "a file does not include all that it uses"
