#!/usr/bin/env bash
# mark_build.sh FILE WORDS...: writes the source of a build's mark, a digest of the words and of all headers and schemas of
# src/. The loader of code modules looks for the text in their files, and tells by its first part that they are modules.
set -eu
file=$1
cd "$(dirname "$0")/../src"
digest=$( { echo "${*:2}"; find . -name '*.h' -o -name '*.schema' | LC_ALL=C sort | xargs cat; } | sha256sum | cut -c1-32)
echo "extern \"C\" const char* QuarnBuildMark() { return \"code module of build:$digest\"; }" > "$file"
