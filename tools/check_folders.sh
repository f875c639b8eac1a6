#!/usr/bin/env bash
# Fails when a folder under src/ includes one that stands below it. The order is the table in ARCHITECTURE.md.
set -eu
cd "$(dirname "$0")/.."
order=$(grep -oE '^\| `[a-z/]+/` ' ARCHITECTURE.md | tr -d '|` ')
[ -n "$order" ] || { echo "no folder table in ARCHITECTURE.md" >&2; exit 1; }
find src -name '*.h' -o -name '*.cpp' | sort | xargs grep -nE '^#include "' | awk -v order="$order" '
  BEGIN { n = split(order, row, "\n"); for (i = 1; i <= n; i++) rank[row[i]] = i }
  # The row of a path: the longest folder of the table that it lies in.
  function place(path,   cut) {
    while (match(path, /\/[^\/]*$/)) {
      path = substr(path, 1, RSTART)
      if (path in rank) return rank[path]
      path = substr(path, 1, length(path) - 1)
    }
    return 0
  }
  {
    split($0, part, ":"); file = part[1]
    match($0, /"[^"]*"/); included = substr($0, RSTART + 1, RLENGTH - 2)
    from = place(substr(file, 5)); to = place(included)
    if (!from) { print file ": its folder is not in the table of ARCHITECTURE.md"; bad = 1 }
    else if (to > from) { print file ":" part[2] ": includes " included ", which stands below it"; bad = 1 }
  }
  END { exit bad }' || { echo "FAILED: the folder order of ARCHITECTURE.md is broken" >&2; exit 1; }
echo "Folder order: fine"
