# Read by ./run and ./test: installs the packages that are missing and builds.

say() { printf '%s\n' "$*" >&2; }

# Copies its input to the file $1 and shows the lines "[done/total] step" among it as progress, titled $2: on a terminal
# in one line that is rewritten, elsewhere in a line for each quarter. A build with nothing to do has no such lines.
show_progress() {
  local line percent quarter=-1 step='^\[([0-9]+)/([1-9][0-9]*)\] '
  while IFS= read -r line; do
    printf '%s\n' "$line" >&3
    [[ $line =~ $step && $line != *"globbed directories"* && $line != *"Re-running CMake"* ]] || continue
    percent=$((100 * BASH_REMATCH[1] / BASH_REMATCH[2]))
    if [ -t 2 ]; then
      printf '\r\033[K%s: %d %%' "$2" "$percent" >&2
    elif ((percent / 25 > quarter)); then
      say "$2: $percent %"
    fi
    quarter=$((percent / 25))
  done 3>>"$1"
  if [ -t 2 ] && ((quarter >= 0)); then printf '\r\033[K' >&2; fi
}

# with_progress LOG TITLE COMMAND...: the status is that of the command.
with_progress() {
  "${@:3}" 2>&1 </dev/null | show_progress "$1" "$2"
  return "${PIPESTATUS[0]}"
}

# apt's status lines become steps: the download is the first half, the installation the second.
apt_install() {
  "${as_root[@]}" apt-get update &&
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
      apt-get install -y --no-install-recommends -o APT::Status-Fd=1 "$@" |
    while IFS= read -r line; do
      if [[ $line =~ ^(dl|pm)status:.*:([0-9]+)\.[0-9]+: ]]; then
        [ "${BASH_REMATCH[1]}" = dl ] && half=0 || half=100
        line="[$((half + BASH_REMATCH[2]))/200] $line"
      fi
      printf '%s\n' "$line"
    done
  return "${PIPESTATUS[0]}"
}

install_packages() {
  local wanted installed missing
  wanted=$(grep -v '^#' packages.txt)
  # shellcheck disable=SC2086  # a word for each package
  installed=$(dpkg-query -W -f='${Package} ${db:Status-Status}\n' $wanted 2>/dev/null | sed -n 's/ installed$//p') || true
  mapfile -t missing < <(grep -vxF "$installed" <<<"$wanted")
  [ ${#missing[@]} -eq 0 ] && return

  say "Installing ${missing[*]}"
  local as_root=()
  if [ "$(id -u)" -ne 0 ]; then
    command -v sudo >/dev/null || { say "Missing packages, and no right to install them: ${missing[*]}"; exit 1; }
    as_root=(sudo)
  fi
  local log
  log=$(mktemp)
  if ! with_progress "$log" Installing apt_install "${missing[@]}"; then
    tail -n 20 "$log" >&2
    rm -f "$log"
    say "These packages could not be installed: ${missing[*]}"
    exit 1
  fi
  rm -f "$log"
}

# A build folder knows the absolute path of its checkout, so one that was moved or copied along is configured anew.
configure() {
  local preset=$1 cache=build/$1/CMakeCache.txt home
  home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache" 2>/dev/null) || true
  if [ -n "$home" ] && ! [ "$home" -ef . ]; then
    cmake --fresh --preset "$preset"
  elif ! [ -f "build/$preset/build.ninja" ]; then
    cmake --preset "$preset"
  fi
}

build() {
  local preset=$1 log
  shift
  log=$(mktemp)
  if ! configure "$preset" >"$log" 2>&1 ||
     ! NINJA_STATUS='[%f/%t] ' with_progress "$log" "Building ($preset)" \
       cmake --build --preset "$preset" --target "$@"; then
    tail -n 60 "$log" >&2
    rm -f "$log"
    say "The build ($preset) failed."
    exit 1
  fi
  rm -f "$log"
}

# prepare PRESET TARGET...: installs and builds. Two at once would break each other's build, so they take turns.
prepare() {
  mkdir -p build
  exec {turn}>build/turn
  if ! flock --nonblock "$turn"; then
    say "Another build of this checkout is running; waiting for its end"
    flock "$turn"
  fi
  install_packages
  build "$@"
  exec {turn}>&-
}
