# Sourced by ./run, ./test and the tools: installs what is missing and builds what has changed.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

say() { printf '%s\n' "$*"; }
give_up() { printf '%s\n' "$*" >&2; exit 1; }

# install_packages PURPOSE...
install_packages() {
    local wanted missing=() root=()
    wanted=$(grep -E "^($(IFS='|'; echo "$*")) " tools/packages.txt | cut -d ' ' -f 2- | xargs -n 1)
    # npm brings drawings and the typeface; any that is there will do.
    [[ $* != *game* ]] || command -v npm > /dev/null || wanted+=$'\nnpm'
    mapfile -t missing < <(comm -23 <(sort <<< "$wanted") \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' 2> /dev/null | sed -n 's/^installed //p' | sort))
    [ ${#missing[@]} -eq 0 ] && return
    [ "$(id -u)" -eq 0 ] || root=(sudo)
    [ ${#root[@]} -eq 0 ] || command -v sudo > /dev/null ||
        give_up "These packages are missing, and only root or sudo can install them: ${missing[*]}"
    say "Installing ${missing[*]}"
    local log=build/install.log
    "${root[@]}" apt-get update -qq > "$log" 2>&1 || true
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends \
        "${missing[@]}" >> "$log" 2>&1 ||
        give_up "Could not install ${missing[*]}; $log says why."
}

install_drawings() {
    cmp -s art/package.json build/npm/package.json && [ -d build/npm/node_modules ] && return
    say "Fetching the drawings and the typeface"
    rm -rf build/npm && mkdir -p build/npm
    (cp art/package.json build/npm/package.new && cd build/npm && mv package.new package.json &&
        npm install --no-package-lock --no-audit --no-fund --loglevel=error > ../npm.log 2>&1) || {
        rm -rf build/npm
        give_up "Could not fetch the drawings and the typeface; build/npm.log says why."
    }
}

# prepare game|tests: the packages, and the build folder as CMakePresets.json has it.
prepare() {
    install_packages game "$1"
    install_drawings
    if [ "$1" = tests ]; then
        [ -f build/build.ninja ] && grep -q '^RAVOZ_TESTS:BOOL=ON' build/CMakeCache.txt || configure tests
    else
        [ -f build/build.ninja ] || configure game
    fi
}

configure() {
    cmake --preset "$1" > build/configure.log 2>&1 ||
        give_up "Could not set up the build; build/configure.log says why."
}

# On a terminal ninja keeps one line up to date; elsewhere a line now and then is enough.
build() {
    export NINJA_STATUS='building %f of %t  '
    if [ -t 1 ]; then
        ninja -C "${folder:-build}" "$@"
    else
        ninja -C "${folder:-build}" "$@" 2>&1 | while IFS= read -r line; do
            if [[ $line =~ ^building\ ([0-9]+)\ of\ ([0-9]+) ]]; then
                ((BASH_REMATCH[1] == 0 || (BASH_REMATCH[1] % 25 && BASH_REMATCH[1] != BASH_REMATCH[2]))) ||
                    say "${BASH_REMATCH[0]}"
            elif [[ ! $line =~ ^ninja:\ (Entering|no\ work) ]]; then
                say "$line"
            fi
        done
    fi || give_up "The build failed."
}

mkdir -p build
