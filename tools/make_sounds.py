#!/usr/bin/env python3
"""Synthesises the battle's sounds and the music into content/bundles/. Needs oggenc (Debian: vorbis-tools).

The results are committed, so only whoever changes a sound runs this. A sound is a list of samples; `write` brings it to
its loudness, in dBA as the ear has it in a tenth of a second. The music has -29: what warns comes out above it, what one
does oneself lies about it, and the clicks (group "ui" of `master.mixer`) and the engines lie beneath. No
sound adds up with itself: `Main.lua` lets each start once in a tenth of a second.
"""
import array
import math
import pathlib
import random
import subprocess

RATE = 22050
BUNDLES = pathlib.Path(__file__).resolve().parent.parent / "content" / "bundles"
chance = random.Random(1)


def sine(phase):
    return math.sin(2 * math.pi * phase)


def triangle(phase):
    return 4 * abs(phase % 1 - 0.5) - 1


def reed(phase):
    """A square wave with its harshest overtones left out."""
    return 0.8 * (sine(phase) + sine(3 * phase) / 3 + sine(5 * phase) / 6)


def hertz(note):
    """Note 69 is the A of 440 Hz."""
    return 440 * 2 ** ((note - 69) / 12)


def shaped(samples, gain, decay):
    """Fades in over 3 ms and out to the end; a higher `decay` dies away sooner."""
    count = len(samples)
    return [gain * s * min(1, i / 66) * (1 - i / count) ** decay for i, s in enumerate(samples)]


def tone(seconds, start, end=None, wave=sine, gain=0.5, decay=2):
    """Glides from one frequency to another."""
    count, phase, samples = int(seconds * RATE), 0, []
    for i in range(count):
        phase += start * ((end or start) / start) ** (i / count) / RATE
        samples.append(wave(phase))
    return shaped(samples, gain, decay)


def noise(seconds, start, end=None, gain=0.5, decay=2):
    """Noise below a frequency that glides."""
    count, level, samples = int(seconds * RATE), 0, []
    for i in range(count):
        share = min(1, 2 * math.pi * start * ((end or start) / start) ** (i / count) / RATE)
        level += share * (chance.uniform(-1, 1) - level)
        samples.append(level / math.sqrt(share))
    return shaped(samples, gain, decay)


def add(track, sound, at=0.0):
    """What reaches beyond the track's end comes in at its start, so that a loop has no seam."""
    first = int(at * RATE)
    for i, sample in enumerate(sound):
        track[(first + i) % len(track)] += sample


def mix(*sounds, apart=0.0):
    track = [0.0] * max(int(i * apart * RATE) + len(sound) for i, sound in enumerate(sounds))
    for i, sound in enumerate(sounds):
        add(track, sound, i * apart)
    return track


def chime(*notes, apart=0.07, wave=triangle, gain=0.3):
    return mix(*(tone(0.3, hertz(note), wave=wave, gain=gain) for note in notes), apart=apart)


def engine(pitch, beats):
    """One second that loops, as all its frequencies are whole numbers. There are only overtones: phones can't play the low
    note itself, but the ear adds it."""
    overtones = [(k * pitch + chance.randint(-2, 2), chance.random(), 1 / k) for k in range(4, 11)]
    return [(0.7 + 0.3 * sine(beats * i / RATE)) * sum(share * sine(pitch * i / RATE + phase)
                                                      for pitch, phase, share in overtones) for i in range(RATE)]


def song(tempo, key, verses, drums=1.0):
    """A verse is (chords, tune, whether it has drums); without them only its last half bar has a roll, which brings them
    back. A chord is (root note, third) and lasts a bar. A tune has 8 eighths a bar, as steps above the key, "." for a
    rest."""
    eighth = 30 / tempo
    track = [0.0] * int(sum(len(chords) for chords, _, _ in verses) * 8 * eighth * RATE)
    kick, snare = tone(0.14, 140, 45, gain=0.5 * drums), noise(0.12, 3000, gain=0.22 * drums)
    hat = noise(0.03, 9000, gain=0.08 * drums)
    at = 0
    for chords, tune, has_drums in verses:
        steps = tune.split()
        for i in range(len(chords) * 8):
            root, third = chords[i // 8]
            if i >= len(chords) * 8 - 4:
                add(track, snare, at)
            elif has_drums:
                add(track, (kick, hat, snare, hat, kick, kick, snare, hat)[i % 8], at)
            add(track, tone(eighth, hertz(root + 12 * (i % 2)), wave=triangle, gain=0.3, decay=0.7), at)
            for half in (0, 1):
                note = root + 24 + (0, third, 7, third)[(2 * i + half) % 4]
                add(track, tone(eighth / 2, hertz(note), gain=0.07), at + half * eighth / 2)
            if steps and steps[i] != ".":
                held = 2 if steps[(i + 1) % len(steps)] == "." else 1
                add(track, tone(held * eighth, hertz(key + 24 + int(steps[i])), wave=reed, gain=0.15, decay=0.8), at)
            at += eighth
    return track


def fanfare(beat, *chords):
    """A chord is (beats, its notes)."""
    end = sum(beats for beats, _ in chords) * beat
    track, at = [0.0] * int((end + 0.1) * RATE), 0
    for beats, notes in chords:
        for note in notes:
            add(track, tone(beats * beat, hertz(note), wave=reed, decay=0.8), at)
        at += beats * beat
    return track


def effects():
    boom = mix(noise(0.9, 1400, 60, 0.7), tone(0.6, 90, 28, gain=0.6))
    # What warns.
    yield "Hurt", -18, mix(noise(0.14, 1200, 300, 0.3), tone(0.2, 330, 110, reed, 0.35))
    yield "EnemyShot", -25, tone(0.11, 700, 260, triangle)
    yield "Lob", -23, tone(0.2, 260, 660)
    yield "Rev", -23, mix(tone(0.7, 70, 260, reed, 0.3, 0.4), noise(0.7, 200, 900, 0.1, 0.4))
    yield "ResurrectionCountdown", -22, tone(0.12, 880)
    # The team's weapons.
    yield "Cannon", -28, mix(noise(0.16, 2200, 200, 0.3), tone(0.14, 170, 55, gain=0.35))
    yield "Gun", -31, mix(noise(0.05, 5000, 900, 0.13), tone(0.05, 520, 220, gain=0.1))
    yield "Hit", -30, mix(noise(0.05, 2600, 700, 0.17), tone(0.05, 260, 130, gain=0.15))
    yield "Beam", -36, tone(0.12, 880, 760, triangle)
    yield "Zap", -28, mix(noise(0.16, 9000, 3000, 0.16), tone(0.14, 1500, 300, reed, 0.1))
    yield "Rocket", -28, noise(0.35, 500, 2600, decay=1)
    yield "Whoosh", -30, noise(0.25, 300, 1500, decay=1)
    yield "Shield", -26, mix(tone(0.5, 220, 660, triangle, 0.25, 1), tone(0.5, 330, 990, gain=0.15, decay=1))
    # What breaks.
    yield "Crate", -27, mix(noise(0.07, 3000, 800, 0.3), tone(0.06, 240, 170, triangle, 0.3),
                            noise(0.1, 1800, gain=0.15), apart=0.03)
    yield "Boom", -21, mix(noise(0.38, 1700, 110, 0.42), tone(0.25, 120, 40, gain=0.35))
    yield "BoomBig", -17, boom
    yield "Boss_Die", -15, mix(boom, boom, noise(1.6, 900, 40, 0.7), apart=0.3)
    # What is won.
    yield "Rune", -24, chime(76, 83, 88, apart=0.05)
    yield "CoinDrop", -31, chime(91)
    yield "CoinGet", -26, chime(88, 95, apart=0.05)
    yield "DropObjects", -30, tone(0.12, 320, 560)
    yield "InsideMessagebox", -27, chime(72, 79)
    yield "NPCAppear", -25, chime(67, 74, 79, 86, apart=0.09, wave=sine)
    yield "RoleUpgrade", -23, chime(72, 76, 79, 84, 88, wave=reed)
    yield "gainSkill", -24, chime(79, 84, 91)
    yield "ResurrectionSuccess", -21, chime(60, 67, 72, 76, 79, 84, apart=0.08)
    for tank, pitch in {1001: 48, 1002: 64, 1003: 40, 1007: 36, 1011: 72}.items():
        yield f"{tank}_idle", -48, engine(pitch, 8)
        yield f"{tank}_move", -42, engine(pitch * 3 // 2, 16)


def music():
    # In C: the home screen, and after a battle.
    home, away = [(48, 4), (45, 3), (41, 4), (43, 4)], [(41, 4), (48, 4), (38, 3), (43, 4)]
    stroll = "4 . 7 . 12 . 7 .  9 . 12 . 16 . 12 9  5 . 9 12 . 9 5 .  7 . 11 . 14 . . ."
    homeward = "16 . 14 12 . 7 12 .  16 . 12 9 . 12 16 .  17 . 16 12 . 9 12 .  14 . 11 7 . 11 14 ."
    evening = "17 . . 16 12 . 9 .  16 . . 14 12 . 7 .  14 . . 12 9 . 5 .  11 . 12 14 . . . ."
    yield "BGM_Main", -29, song(96, 48, [(home, stroll, True), (home, homeward, True), (away, evening, True),
                                         (home, stroll, False), (home, homeward, True), (away, "", True)], drums=0.3)
    # In A minor.
    march, climb = [(45, 3), (41, 4), (48, 4), (43, 4)], [(38, 3), (45, 3), (41, 4), (40, 4)]
    call = "0 . 3 7 . 7 5 3  0 . 3 8 . 7 5 3  3 . 7 10 . 10 8 7  5 . 2 5 . 2 -2 ."
    answer = "12 . 10 7 . 10 12 .  15 . 12 8 . 12 15 .  15 14 10 . 7 10 15 .  14 . 10 . 5 7 10 14"
    rising = "5 . 8 12 . 12 8 5  7 . 12 15 . 15 12 7  8 . 12 15 . 17 15 12  11 . 14 19 . 23 . ."
    storm = "17 . 15 12 . 8 12 .  19 . 15 12 . 7 12 .  20 . 17 15 . 12 8 .  19 . 14 11 . 7 11 14"
    yield "BGM_Battle", -29, song(132, 45, [(march, "", True), (march, call, True), (climb, rising, True),
                                            (march, answer, True), (march, call, False), (climb, storm, True),
                                            (march, call, True), (march, answer, True), (climb, rising, True)])
    # In E, with the half step above it that threatens.
    prowl, fall = [(40, 3), (41, 4), (40, 3), (38, 3)], [(45, 3), (43, 4), (41, 4), (40, 4)]
    threat = "0 0 . 0 3 . 1 0  1 1 . 1 5 . 3 1  0 0 . 0 7 . 6 7  10 . 8 . 7 . 1 ."
    rage = "12 . 12 13 12 . 7 .  13 . 13 17 13 . 8 .  12 15 19 15 12 15 19 .  17 . 13 . 10 . 13 ."
    fury = "12 . 8 12 . 17 . 15  10 . 7 10 . 15 . 13  8 . 5 8 . 13 . 12  7 . 4 7 . 12 16 19"
    yield "BGM_Boss", -29, song(156, 40, [(prowl, threat, True), (prowl, threat, True), (fall, fury, True),
                                          (prowl, rage, True), (prowl, threat, False), (fall, fury, True),
                                          (prowl, rage, True), (prowl, threat, True), (fall, "", True)])
    yield "BGM_Victory", -22, fanfare(0.15, (1, [67]), (1, [67]), (1, [67]), (3, [48, 64, 67, 72]),
                                      (2, [44, 63, 68, 75]), (1, [46, 65, 70, 77]), (9, [48, 67, 72, 76, 79]))
    yield "BGM_Defeat", -24, fanfare(0.4, (1, [48, 63, 67, 75]), (1, [46, 62, 65, 74]), (1, [44, 60, 63, 72]),
                                     (1.5, [43, 59, 62, 67]), (4, [36, 48, 55, 60, 63]))


def loudness(samples):
    """That of the loudest tenth of a second, in dBA. The ear is dull for what lies below 1000 Hz."""
    for corner in (20.6, 20.6, 107.7, 737.9):
        keep, level, last, passed = 1 / (1 + 2 * math.pi * corner / RATE), 0, 0, []
        for sample in samples:
            level = keep * (level + sample - last)
            last = sample
            passed.append(level)
        samples = passed
    tenth = RATE // 10
    return 2 + 10 * math.log10(max(sum(s * s for s in samples[first:first + tenth]) / tenth
                                   for first in range(0, len(samples), tenth // 4)))


def write(path, samples, dba, quality, ceiling=0.75):
    """Peaks are bent to stay below `ceiling`, which leaves room for other sounds and for the encoder's overshoot."""
    path.parent.mkdir(exist_ok=True)
    gain = 10 ** ((dba - loudness(samples)) / 20) / ceiling
    pcm = array.array("h", (int(32767 * ceiling * math.tanh(gain * sample)) for sample in samples))
    subprocess.run(["oggenc", "--quiet", "--raw", "--raw-chan=1", f"--raw-rate={RATE}", f"--quality={quality}",
                    "--serial=1", "--output", path, "-"], input=pcm.tobytes(), check=True)


if __name__ == "__main__":
    for name, dba, samples in effects():
        write(BUNDLES / "sound" / f"sfx_{name}.ogg", samples, dba, quality=6)  # less, and the engines tick once a second
    for name, dba, samples in music():
        write(BUNDLES / "music" / f"{name}.ogg", samples, dba + 3, quality=2)  # it is played at 0.7
