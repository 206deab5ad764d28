# Sourced by the scripts of this folder's parent: finds the .NET SDK and the system libraries that a window needs.

say() { printf '%s\n' "$*" >&2; }

find_dotnet() {
  command -v dotnet >/dev/null && return
  for folder in "$HOME/.dotnet" /usr/share/dotnet /usr/lib/dotnet /usr/local/share/dotnet; do
    [ -x "$folder/dotnet" ] && { PATH="$folder:$PATH"; export PATH; return; }
  done
  say "Tovin needs the .NET 10 SDK: https://dotnet.microsoft.com/download"
  exit 1
}

# need_packages PACKAGE=PROOF… installs Debian packages whose proof is missing, or asks for them and fails. A proof is a library, a command,
# a whole path, or one below the folder of the libraries, which every Linux has elsewhere.
need_packages() {
  install_missing "$@" && return
  say "Please install these system packages first: ${missing[*]}"
  return 1
}

# want_packages WHAT PACKAGE=PROOF… does the same for packages that are worth having, and says what is without them.
want_packages() {
  install_missing "${@:2}" || say "$1 without these system packages: ${missing[*]}"
}

install_missing() {
  missing=()
  [ "$(uname -s)" = Linux ] || return 0
  local pair
  for pair in "$@"; do
    case "${pair#*=}" in
      lib*) ldconfig=$(command -v ldconfig || echo /sbin/ldconfig); [[ $("$ldconfig" -p 2>/dev/null) == *"${pair#*=}"* ]] || missing+=("${pair%%=*}") ;;
      /*) [ -e "${pair#*=}" ] || missing+=("${pair%%=*}") ;;
      */*) compgen -G "/usr/lib*/${pair#*=}" >/dev/null || compgen -G "/usr/lib/*/${pair#*=}" >/dev/null || missing+=("${pair%%=*}") ;;
      *) command -v "${pair#*=}" >/dev/null || missing+=("${pair%%=*}") ;;
    esac
  done
  [ ${#missing[@]} -eq 0 ] && return 0
  local install=()
  if command -v apt-get >/dev/null; then
    if [ "$(id -u)" = 0 ]; then install=(apt-get); elif sudo -n true 2>/dev/null; then install=(sudo -n apt-get); fi
  fi
  if [ ${#install[@]} -gt 0 ]; then
    say "Installing system packages: ${missing[*]}"
    "${install[@]}" update -qq >/dev/null && DEBIAN_FRONTEND=noninteractive "${install[@]}" install -y -qq --no-install-recommends "${missing[@]}" >/dev/null && return 0
  fi
  return 1
}

window_libraries=(
  libx11-6=libX11.so.6 libice6=libICE.so.6 libsm6=libSM.so.6 libxext6=libXext.so.6
  libxrandr2=libXrandr.so.2 libxi6=libXi.so.6 libxcursor1=libXcursor.so.1 libfontconfig1=libfontconfig.so.1
)

# People write emoji, in messages and in their names. Windows and macOS bring a font for them.
emoji_font=fonts-noto-color-emoji=/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf

# With these the server speaks. Without them it offers no voices of its own.
speech_programs=(espeak-ng=espeak-ng lame=lame)

# They play the videos of the help, and ambiances in AAC. Without them a video opens in the browser.
video_libraries=(libvlc5=libvlc.so.5 vlc-plugin-base=vlc/plugins/codec/libavcodec_plugin.so)

export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1

# publish PROJECT builds a program into artifacts/, compiled for this computer, so that it starts fast, and sets $program.
publish() {
  local name=${1##*/}
  program=artifacts/$name/$name
  [ -e "$program" ] || say "Building $name. The first time this takes a few minutes."
  dotnet publish "$1" -c Release --use-current-runtime -p:PublishReadyToRun=true -o "artifacts/$name" -v quiet --nologo >&2
}
