#!/usr/bin/env bash
# Kills the game at random moments of its first start, which downloads and installs an update, and checks that the next
# start always reaches the consent panel with the new version installed.
#   kill_during_update.sh BUILD_FOLDER [ROUNDS]
set -euo pipefail
build=$1 rounds=${2-50}
work=$(mktemp -d)
exec {output}< <(exec "$build/bin/tarn-devserver" --port 0 --resources "$build/data/served")
trap 'kill '$!'; rm -rf "$work"' EXIT
read -r -u "$output" _ _ url
cat <&"$output" >/dev/null &

# play PROFILE [options]
play() {
    exec "$build/bin/tarn" --headless --server "$url" --profile "$work/$1" "${@:2}" >"$work/$1.log" 2>&1
}

round() {
    play "$1" --seconds 10 &
    local game=$!
    # The download folder appears when the update begins; it is over some frames later.
    until [[ -d $work/$1/Cache ]] || ! kill -0 $game 2>/dev/null; do sleep 0.005; done
    sleep "0.$(printf %03d $((RANDOM % 120)))"
    kill -9 $game 2>/dev/null || true
    wait $game 2>/dev/null || true

    if ! (play "$1" --click Window/Ok --seconds 0.05) ||
        ! cmp -s "$work/$1/AssetbundleInfo" "$build/data/served/2/AssetbundleInfo"; then
        echo "Round $1 didn't start again:"
        cat "$work/$1.log"
        return 1
    fi
}

for ((first = 0; first < rounds; first += 5)); do
    running=()
    for ((i = first; i < first + 5 && i < rounds; ++i)); do
        round "$i" &
        running+=($!)
    done
    for job in "${running[@]}"; do wait "$job"; done
done
echo "$rounds rounds started again"
