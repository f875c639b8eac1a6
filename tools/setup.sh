# Shared by ./run, ./test and .ci/run: installs what the build needs and builds one preset.
# Each step says what it does; a failure ends with one line that names it.

cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1
log_dir=build/logs

say() { printf '\033[1m==> %s\033[0m\n' "$*"; }
fail() { printf '\033[1;31mFAILED: %s\033[0m\n' "$*" >&2; exit 1; }

packages=(g++ cmake ninja-build mold pkg-config libgtest-dev libssl-dev libicu-dev zlib1g-dev libasio-dev
  libcurl4-openssl-dev libzip-dev libpugixml-dev nlohmann-json3-dev liblua5.4-dev libmimalloc-dev
  libpng-dev libvorbis-dev libcairo2-dev libfreetype-dev fonts-wqy-microhei)
test_packages=(nginx-light openssl python3)
bench_packages=(libbenchmark-dev libboost-dev libprotobuf-dev protobuf-compiler librecast-dev)

# install_packages NAME...: asks only for those that are not there yet.
install_packages() {
  command -v dpkg-query >/dev/null || fail "this set-up knows Debian's packages only; install these yourself: $*"
  local missing=() package
  for package in "$@"; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  say "Installing ${missing[*]}"
  local root=()
  if [ "$(id -u)" -ne 0 ]; then
    command -v sudo >/dev/null || fail "run as root, or install: ${missing[*]}"
    root=(sudo)
  fi
  mkdir -p "$log_dir"
  { "${root[@]}" apt-get update -q && DEBIAN_FRONTEND=noninteractive "${root[@]}" apt-get install -qy "${missing[@]}"; } \
    >"$log_dir/install.log" 2>&1 || { tail -n 20 "$log_dir/install.log" >&2; fail "installing ${missing[*]}"; }
}

# build PRESET [TARGET...]: configures once, builds what changed.
build() {
  local preset=$1 targets=("${@:2}")
  say "Building ($preset)"
  mkdir -p "$log_dir"
  if [ ! -f "build/$preset/build.ninja" ]; then
    cmake --preset "$preset" >"$log_dir/$preset.log" 2>&1 || { tail -n 30 "$log_dir/$preset.log" >&2; fail "configuring $preset"; }
  fi
  cmake --build --preset "$preset" --target "${targets[@]:-all}" || fail "building $preset"
}
