#!/usr/bin/env python3
"""Makes the two loops of the garden: a few soft birds, and the water of the fountain.

Whatever sounds past the end of a loop is added to its beginning, so that there is no seam.
Run it after a change and commit the files: tools/make-garden-sounds.py
"""
import array
import math
import pathlib
import random
import wave

RATE = 16000
FOLDER = pathlib.Path(__file__).parent.parent / "src/Tovin/Assets/Sounds"
luck = random.Random(7)

# Each note: pitch in hertz at its beginning and end, length and the pause after it in seconds.
# They lie lower than those of most real birds: high whistles are felt as sharp.
SONGS = [
    [(1700, 2050, 0.16, 0.07), (2050, 1850, 0.12, 0.05), (1600, 1900, 0.22, 0.10), (2200, 1750, 0.28, 0)],
    [(2300, 2250, 0.15, 0.06), (1800, 1780, 0.19, 0.14)] * 2,
    [(1900, 2350, 0.06, 0.06)] * 4 + [(2100, 1700, 0.2, 0)],
    [(1250, 1500, 0.24, 0.08), (1500, 1300, 0.34, 0)],
]

# Start in seconds, song, loudness: near birds and far ones, with quiet between them.
SINGERS = [(0.6, 0, 1), (2.9, 1, 0.4), (5.6, 3, 0.8), (7.2, 2, 0.3), (9.9, 0, 0.5), (12.4, 1, 0.75), (14.1, 3, 0.35), (16.8, 2, 0.6)]


def add_glide(loop, start, first_pitch, last_pitch, length, envelope):
    count, phase = int(length * RATE), 0.0
    for i in range(count):
        part = i / count
        phase += 2 * math.pi * (first_pitch + (last_pitch - first_pitch) * part * part * (3 - 2 * part)) / RATE
        loop[(int(start * RATE) + i) % len(loop)] += envelope(part) * math.sin(phase)


def soften(loop, pitch):
    """Takes away what lies above a pitch. The first of two rounds only brings the filter to where the loop ends."""
    share, level, result = 1 - math.exp(-2 * math.pi * pitch / RATE), 0.0, []
    for sample in loop * 2:
        level += share * (sample - level)
        result.append(level)
    return result[len(loop):]


def birds():
    loop = [0.0] * (20 * RATE)
    for start, song, loudness in SINGERS:
        voice = luck.uniform(0.93, 1.07)
        for first, last, length, pause in SONGS[song]:
            add_glide(loop, start, first * voice, last * voice, length, lambda part: loudness * math.sin(math.pi * part) ** 2)
            start += length + pause
    echoes = [(int(delay * RATE), 0.2 * math.exp(-6 * delay)) for delay in (0.043, 0.071, 0.113, 0.167, 0.239, 0.331)]
    return [sample + sum(gain * loop[i - delay] for delay, gain in echoes) for i, sample in enumerate(loop)]


def fountain():
    """Running water is many small bubbles, each a short tone that rises, over a soft rush."""
    seconds = 8
    rush = soften(soften([luck.gauss(0, 1) for _ in range(seconds * RATE)], 1500), 1500)
    loop = [0.22 * (sample - rumble) for sample, rumble in zip(rush, soften(rush, 250))]
    for _ in range(110 * seconds):
        pitch, loudness = 450 * 2 ** luck.uniform(0, 2), 0.04 + 0.22 * luck.random() ** 3
        add_glide(loop, luck.uniform(0, seconds), pitch, pitch * luck.uniform(1.1, 1.5), 45 / pitch,
                  lambda part: loudness * min(1, part * 12) * (1 - part) ** 3)
    return soften(loop, 2500)


def write(name, loop, peak):
    gain = 32767 * peak / max(map(abs, loop))
    with wave.open(str(FOLDER / f"{name}.wav"), "wb") as file:
        file.setnchannels(1)
        file.setsampwidth(2)
        file.setframerate(RATE)
        file.writeframes(array.array("h", (round(gain * sample) for sample in loop)).tobytes())


write("garden-birds", birds(), 0.09)
write("garden-fountain", fountain(), 0.12)
