#!/usr/bin/env python3
"""Synthesises the battle's sounds and the music into content/bundles/. Needs oggenc (Debian: vorbis-tools).

The results are committed, so only whoever changes a sound runs this. A sound is a list of samples from -1 to 1.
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


def engine(pitch, beats, gain):
    """One second that loops: both frequencies are whole numbers."""
    return [gain * triangle(pitch * i / RATE) * (0.7 + 0.3 * sine(beats * i / RATE)) for i in range(RATE)]


def song(tempo, bars, tunes, drums=1.0):
    """A bar is (root note, third); a tune has 8 eighths a bar, as steps above the first root, "." for a rest."""
    eighth = 30 / tempo
    track = [0.0] * int(len(tunes) * len(bars) * 8 * eighth * RATE)
    kick, snare = tone(0.14, 140, 45, gain=0.5 * drums), noise(0.12, 3000, gain=0.22 * drums)
    hat = noise(0.03, 9000, gain=0.08 * drums)
    for verse, tune in enumerate(tunes):
        steps = tune.split()
        for i in range(len(bars) * 8):
            at = (verse * len(bars) * 8 + i) * eighth
            root, third = bars[i // 8]
            add(track, (kick, hat, snare, hat, kick, kick, snare, hat)[i % 8], at)
            add(track, tone(eighth, hertz(root + 12 * (i % 2)), wave=triangle, gain=0.3, decay=0.7), at)
            for half in (0, 1):
                note = root + 24 + (0, third, 7, third)[(2 * i + half) % 4]
                add(track, tone(eighth / 2, hertz(note), gain=0.07), at + half * eighth / 2)
            if steps and steps[i] != ".":
                held = 2 if steps[(i + 1) % len(steps)] == "." else 1
                pitch = hertz(bars[0][0] + 24 + int(steps[i]))
                add(track, tone(held * eighth, pitch, wave=reed, gain=0.15, decay=0.8), at)
    return track


def effects():
    boom = mix(noise(0.9, 1400, 60, 0.7), tone(0.6, 90, 28, gain=0.6))
    yield from {
        "Cannon": mix(noise(0.16, 2200, 200, 0.3), tone(0.14, 170, 55, gain=0.35)),
        "Gun": mix(noise(0.05, 5000, 900, 0.13), tone(0.05, 520, 220, gain=0.1)),
        "Beam": tone(0.12, 880, 760, triangle, 0.06),
        "Zap": mix(noise(0.16, 9000, 3000, 0.16), tone(0.14, 1500, 300, reed, 0.1)),
        "Rocket": noise(0.35, 500, 2600, 0.2, 1),
        "Whoosh": noise(0.25, 300, 1500, 0.16, 1),
        "Lob": tone(0.2, 130, 330, gain=0.4),
        "EnemyShot": tone(0.11, 700, 260, triangle, 0.17),
        "Hit": mix(noise(0.05, 2600, 700, 0.17), tone(0.05, 260, 130, gain=0.15)),
        "Hurt": mix(noise(0.14, 1200, 300, 0.3), tone(0.2, 330, 110, reed, 0.35)),
        "Rev": mix(tone(0.7, 70, 260, reed, 0.3, 0.4), noise(0.7, 200, 900, 0.1, 0.4)),
        "Crate": mix(noise(0.07, 3000, 800, 0.3), tone(0.06, 240, 170, triangle, 0.3), noise(0.1, 1800, gain=0.15),
                     apart=0.03),
        "Boom": mix(noise(0.38, 1700, 110, 0.42), tone(0.25, 120, 40, gain=0.35)),
        "BoomBig": boom,
        "Boss_Die": mix(boom, boom, noise(1.6, 900, 40, 0.7), apart=0.3),
        "Shield": mix(tone(0.5, 220, 660, triangle, 0.25, 1), tone(0.5, 330, 990, gain=0.15, decay=1)),
        "Rune": chime(76, 83, 88, apart=0.05),
        "CoinDrop": chime(91, gain=0.1),
        "CoinGet": chime(88, 95, apart=0.05, gain=0.16),
        "DropObjects": tone(0.12, 320, 560, gain=0.25),
        "InsideMessagebox": chime(72, 79),
        "NPCAppear": chime(67, 74, 79, 86, apart=0.09, wave=sine),
        "RoleUpgrade": chime(72, 76, 79, 84, 88, wave=reed, gain=0.16),
        "gainSkill": chime(79, 84, 91, gain=0.2),
        "ResurrectionCountdown": tone(0.12, 880, gain=0.3),
        "ResurrectionSuccess": chime(60, 67, 72, 76, 79, 84, apart=0.08),
    }.items()
    for tank, pitch in {1001: 48, 1002: 64, 1003: 40, 1007: 36, 1011: 72}.items():
        yield f"{tank}_idle", engine(pitch, 8, 0.025)
        yield f"{tank}_move", engine(pitch * 3 // 2, 16, 0.045)


def music():
    stroll = "4 . 7 . 12 . 7 .  9 . 12 . 16 . 12 9  5 . 9 12 . 9 5 .  7 . 11 . 14 . . ."
    homeward = "16 . 14 12 . 7 12 .  16 . 12 9 . 12 16 .  17 . 16 12 . 9 12 .  14 . 11 7 . 11 14 ."
    yield "BGM_Main", song(96, [(48, 4), (45, 3), (41, 4), (43, 4)], [stroll, homeward, "", stroll], drums=0.3)
    call = "0 . 3 7 . 7 5 3  0 . 3 8 . 7 5 3  3 . 7 10 . 10 8 7  5 . 2 5 . 2 -2 ."
    answer = "12 . 10 7 . 10 12 .  15 . 12 8 . 12 15 .  15 14 10 . 7 10 15 .  14 . 10 . 5 7 10 14"
    yield "BGM_Battle", song(132, [(45, 3), (41, 4), (48, 4), (43, 4)], ["", call, call, answer, call, answer])
    threat = "0 0 . 0 3 . 1 0  1 1 . 1 5 . 3 1  0 0 . 0 7 . 6 7  10 . 8 . 7 . 1 ."
    rage = "12 . 12 13 12 . 7 .  13 . 13 17 13 . 8 .  12 15 19 15 12 15 19 .  17 . 13 . 10 . 13 ."
    yield "BGM_Boss", song(156, [(40, 3), (41, 4), (40, 3), (38, 3)], [threat, threat, rage, "", threat, rage])


def write(path, samples, ceiling):
    """Peaks are bent to stay below `ceiling`, which leaves room for other sounds and for the encoder's overshoot."""
    path.parent.mkdir(exist_ok=True)
    pcm = array.array("h", (int(32767 * ceiling * math.tanh(sample)) for sample in samples))
    subprocess.run(["oggenc", "--quiet", "--raw", "--raw-chan=1", f"--raw-rate={RATE}", "--quality=2", "--serial=1",
                    "--output", path, "-"], input=pcm.tobytes(), check=True)


if __name__ == "__main__":
    for name, samples in effects():
        write(BUNDLES / "sound" / f"sfx_{name}.ogg", samples, 0.75)
    for name, samples in music():
        write(BUNDLES / "music" / f"{name}.ogg", samples, 0.5)
