# Sourced by play, test and bench: installs what a fresh Debian 12 lacks, then configures and builds.
# Usage: setup PRESET TARGET...
set -euo pipefail

packages=(
  g++ cmake ninja-build pkg-config ccache mold clang-format
  libssl-dev zlib1g-dev libpcre2-dev libicu-dev
  libsdl2-dev libcurl4-openssl-dev libwebsockets-dev libzip-dev libvorbis-dev
  libmpv-dev libfreetype-dev libpng-dev libjpeg-dev fonts-morisawa-bizud-gothic fonts-morisawa-bizud-mincho
  libqrencode-dev libzbar-dev libsqlite3-dev libcpp-httplib-dev libgtest-dev libbenchmark-dev
)

install_missing() {
  command -v dpkg-query >/dev/null || return 0  # not a Debian: the packages are the user's business
  local missing=() name
  for name in "${packages[@]}"; do
    [ "$(dpkg-query -W -f='${db:Status-Status}' "$name" 2>/dev/null)" = installed ] || missing+=("$name")
  done
  [ ${#missing[@]} -eq 0 ] && return 0
  echo "Installing: ${missing[*]}"
  local root=()
  if [ "$(id -u)" -ne 0 ]; then
    root=(sudo)
    if ! command -v sudo >/dev/null; then
      echo "Ask an administrator to run: apt-get update && apt-get install --no-install-recommends ${missing[*]}" >&2
      exit 1
    fi
  fi
  "${root[@]}" apt-get update -qq
  DEBIAN_FRONTEND=noninteractive "${root[@]}" apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

setup() {
  local preset=$1
  shift
  install_missing
  cmake --preset "$preset" >"build-$preset.log" 2>&1 || { cat "build-$preset.log"; exit 1; }
  rm -f "build-$preset.log"
  # No new compiler starts while the machine is overloaded: several builds at once would run out of memory.
  cmake --build "build/$preset" --target "$@" -- -l "$(($(nproc) * 3 / 2))"
}
