# Sourced by play, test and bench: installs what a fresh Debian 12 lacks, then configures and builds.
# Usage: setup PRESET TARGET...
set -euo pipefail

packages=(
  g++ cmake ninja-build pkg-config ccache mold
  libssl-dev zlib1g-dev libpcre2-dev libicu-dev
  libsdl2-dev libcurl4-openssl-dev libwebsockets-dev libzip-dev libvorbis-dev
  libmpv-dev libfreetype-dev libpng-dev libdeflate-dev libjpeg-dev fonts-morisawa-bizud-gothic fonts-morisawa-bizud-mincho
  libqrencode-dev libsqlite3-dev libcpp-httplib-dev
)
packages_for_tests=(libgtest-dev libbenchmark-dev libzbar-dev)

install_missing() {
  command -v dpkg-query >/dev/null || return 0  # not a Debian: the packages are the user's business
  local installed missing=() name
  installed=$(dpkg-query -W -f=' ${db:Status-Status}:${Package} ' "${packages[@]}" 2>/dev/null || true)
  for name in "${packages[@]}"; do
    [[ $installed == *" installed:$name "* ]] || missing+=("$name")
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
  local wait=(-o DPkg::Lock::Timeout=600)  # a new machine may still be installing its own
  "${root[@]}" apt-get "${wait[@]}" update -qq
  DEBIAN_FRONTEND=noninteractive "${root[@]}" apt-get "${wait[@]}" install -y -qq --no-install-recommends \
    "${missing[@]}" >/dev/null
  rm -f build/*/build.ninja  # a build takes notice of what is there when it is configured
}

configure() {  # PRESET
  install_missing
  local cache="build/$1/CMakeCache.txt"
  # What was built in another folder, before this one was moved or copied from there, leads back to it.
  if [ -e "$cache" ] && ! [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache")" -ef . ]; then
    rm -rf "build/$1"
  fi
  [ "build/$1/build.ninja" -nt CMakePresets.json ] && return
  mkdir -p "build/$1"
  cmake --preset "$1" >"build/$1/cmake.log" 2>&1 || { cat "build/$1/cmake.log"; exit 1; }
}

setup() (
  mkdir -p build
  exec 9>"build/$1.lock"
  flock -n 9 || { echo "Another build of this folder is under way, and comes first."; flock 9; }
  [ -e "build/$1/game" ] || [ -e "build/$1/tools/drive" ] || [ "$1" != play ] ||
    echo "The first build compiles the whole game, which takes about $((30 / $(nproc) + 1)) minutes here."
  configure "$1"
  # No new compiler starts while the machine is overloaded: several builds at once would run out of memory.
  NINJA_STATUS='%p of the build, %e s: ' cmake --build "build/$1" --target "${@:2}" -- -l "$(($(nproc) * 3))"
)
