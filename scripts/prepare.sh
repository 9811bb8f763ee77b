# Shared by ./run and ./test, which have changed to the project's folder.

# Installs those of packages.txt that are missing, or says how to.
install_packages() {
    local packages as_root=() missing
    packages=$(grep -vE '^\s*(#|$)' packages.txt | paste -sd,)
    missing=$(apt-get satisfy --simulate -qq --no-install-recommends "$packages" 2>&1) && ! grep -q '^Inst' <<<"$missing" &&
        return

    if [ "$(id -u)" != 0 ]; then
        if command -v sudo >/dev/null && { sudo -n true 2>/dev/null || { [ -t 0 ] && sudo -v; }; }; then
            as_root=(sudo)
        else
            echo "Some packages are missing. Have them installed as root, then start again:" >&2
            echo "    apt-get update && apt-get satisfy --no-install-recommends '$packages'" >&2
            return 1
        fi
    fi
    echo "Installing the missing ones of packages.txt" >&2
    "${as_root[@]}" apt-get update -qq
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get satisfy -y -qq --no-install-recommends "$packages"
}

# build PRESET [TARGET ...]
build() {
    local preset=$1
    shift
    [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset" --log-level=WARNING
    cmake --build --preset "$preset" ${1:+--target "$@"}
}
