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
}

# Has anything here or among the system's packages changed since these targets were built?
is_built() {
  [ -e "$1" ] && [ -z "$(find . /var/lib/dpkg/status -path ./build -prune -o -path ./.git -prune \
    -o -newer "$1" -print -quit 2>/dev/null)" ]
}

configure() {  # PRESET
  local configured=build/$1/built/configured
  is_built "$configured" && return
  install_missing
  mkdir -p "build/$1/built"
  touch "$configured.new"
  cmake --preset "$1" >"build/$1/cmake.log" 2>&1 || { cat "build/$1/cmake.log"; exit 1; }
  mv "$configured.new" "$configured"
}

setup() {
  local folder=build/$1 built
  built=build/$1/built/$(cksum <<<"${*:2}" | cut -d ' ' -f 1)
  is_built "$built" && return
  mkdir -p "$folder/built"
  touch "$built.new"  # what changes from here on belongs to the next build
  [ -e "$folder/game" ] || [ "$1" != play ] ||
    echo "The first build compiles the whole game, which takes about $((25 / $(nproc) + 1)) minutes here."
  configure "$1"
  # No new compiler starts while the machine is overloaded: several builds at once would run out of memory.
  NINJA_STATUS='%p of the build, %e s: ' cmake --build "$folder" --target "${@:2}" -- -l "$(($(nproc) * 3))"
  mv "$built.new" "$built"
}
