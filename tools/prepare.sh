# Read by ./run and ./test: installs the packages that are missing and builds.

say() { printf '%s\n' "$*" >&2; }

install_packages() {
  local name missing=()
  for name in $(grep -v '^#' packages.txt); do
    dpkg-query -W -f='${Status}' "$name" 2>/dev/null | grep -q ' installed$' || missing+=("$name")
  done
  [ ${#missing[@]} -eq 0 ] && return

  say "Installing ${missing[*]}"
  local as_root=()
  if [ "$(id -u)" -ne 0 ]; then
    command -v sudo >/dev/null || { say "Missing packages, and no right to install them: ${missing[*]}"; exit 1; }
    as_root=(sudo)
  fi
  local log
  log=$(mktemp)
  if ! { "${as_root[@]}" apt-get update &&
         "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
           apt-get install -y --no-install-recommends "${missing[@]}"; } >"$log" 2>&1 </dev/null; then
    tail -n 20 "$log" >&2
    rm -f "$log"
    say "These packages could not be installed: ${missing[*]}"
    exit 1
  fi
  rm -f "$log"
}

# build PRESET TARGET...
build() {
  local preset=$1 log
  shift
  log=$(mktemp)
  if ! { [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset"; } >"$log" 2>&1 ||
     ! cmake --build --preset "$preset" --target "$@" >>"$log" 2>&1; then
    tail -n 60 "$log" >&2
    rm -f "$log"
    say "The build ($preset) failed."
    exit 1
  fi
  rm -f "$log"
}
