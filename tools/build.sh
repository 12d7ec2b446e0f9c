# Shared by ./play and ./test: installs what is missing and builds. Sourced, not run.
# usage: build_into FOLDER TARGETS [cmake options...]

install_packages() {
  local installed missing
  installed=$(dpkg-query -W -f='${Package} ${Status}\n' $(cat packages.txt) 2>/dev/null |
    sed -n 's/ install ok installed$//p') || true  # fails when one is unknown
  mapfile -t missing < <(grep -vxF "$installed" packages.txt)
  [ ${#missing[@]} -eq 0 ] && return
  local as_root=()
  if [ "$(id -u)" -ne 0 ]; then
    if ! command -v sudo >/dev/null; then
      echo "These packages are missing, please install them: ${missing[*]}" >&2
      exit 1
    fi
    as_root=(sudo)
  fi
  echo "Installing ${missing[*]}" >&2
  { "${as_root[@]}" apt-get update -q && "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
      apt-get install -q -y --no-install-recommends "${missing[@]}"; } >&2 || {
    echo "These packages could not be installed: ${missing[*]}" >&2
    exit 1
  }
}

build_into() {
  local folder=$1 targets=$2 log lock
  shift 2
  install_packages
  mkdir -p "$folder"
  exec {lock}<"$folder"
  flock "$lock"  # until another ./play or ./test has built here
  log=$(mktemp)
  [ -f "$folder/build.ninja" ] || echo "Building into $folder for the first time, which takes a few minutes" >&2
  if ! { { [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja "$@"; } &&
         cmake --build "$folder" --target $targets; } >"$log" 2>&1; then
    cat "$log" >&2
    rm -f "$log"
    echo "The build failed." >&2
    exit 1
  fi
  rm -f "$log"
  exec {lock}<&-
}
