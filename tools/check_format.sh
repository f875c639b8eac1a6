#!/usr/bin/env bash
# Fails if a source file is not as clang-format would write it. With --fix, rewrites those files.
set -u
. "$(dirname "$0")/setup.sh"
install_packages clang-format
options=(--dry-run --Werror)
[ "${1:-}" = --fix ] && options=(-i)
say "Checking the formatting"
find app bench servers src tests tools \( -name '*.cpp' -o -name '*.h' \) -print0 |
  xargs -0 -P "$(nproc)" -n 100 clang-format "${options[@]}" || fail "formatting: tools/check_format.sh --fix mends it"
