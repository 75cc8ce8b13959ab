# shellcheck shell=bash
# What ./run, ./test and ./bench share. Source it.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

# install_packages [PACKAGE...]: installs those of them, and of tools/packages.txt, that the machine lacks. Without root
# it prints the command, and ends the script.
install_packages() {
    local wanted installed missing
    wanted=$(sed 's/#.*//' "$root/tools/packages.txt" | cat - <(echo "$@") | xargs -n1 | sort -u)
    installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u)
    mapfile -t missing < <(comm -23 <(echo "$wanted") <(echo "$installed"))
    ((${#missing[@]})) || return 0
    if ((EUID != 0)); then
        echo "Some packages are missing. Install them, then try again:" >&2
        echo "  sudo apt-get update && sudo apt-get install --no-install-recommends ${missing[*]}" >&2
        exit 1
    fi
    echo "Installing ${missing[*]}" >&2
    apt-get update -qq >&2
    DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >&2
}

# build PRESET [TARGET...]: builds in build/PRESET, with as many compilers as the memory bears. A new build folder is
# configured with $cmake_options. It notes which sources have been edited, since those leave their batch. A second build
# of the same folder waits for the first.
build() (
    preset=$1 edited=$root/build/$1/edited.txt
    shift
    mkdir -p "$root/build/$preset"
    exec 9<"$root/build/$preset"
    flock --nonblock 9 || { echo "Waiting for the other build in build/$preset" >&2 && flock 9; }
    install_packages
    [[ -f $edited ]] || touch "$edited" # a newer one would configure anew at every start
    git -C "$root" ls-files --modified --others --exclude-standard '*.cpp' 2>/dev/null | sort -u - "$edited" >"$edited.new" || true
    if cmp -s "$edited.new" "$edited"; then rm "$edited.new"; else mv "$edited.new" "$edited"; fi
    [[ -f $root/build/$preset/build.ninja ]] || cmake -S "$root" --preset "$preset" --log-level=WARNING ${cmake_options-} >/dev/null
    jobs=$(awk -v cores="$(nproc)" '/^MemTotal/ { n = int($2 / 1200000); print n < 1 ? 1 : n < cores ? n : cores }' /proc/meminfo)
    ninja -C "$root/build/$preset" -j "$jobs" "$@" >&2
)
