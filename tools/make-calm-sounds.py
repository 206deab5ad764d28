#!/usr/bin/env python3
"""Makes the sounds of the tool "My sounds": rain, waves, wind, a singing bowl, chimes and a chord.

All come and go slowly, are about equally loud and keep well below the limit. It needs `lame`.
Run it after a change and commit the files: tools/make-calm-sounds.py
"""
import array
import math
import pathlib
import random
import subprocess

RATE = 16000
SECONDS = 30
COUNT = RATE * SECONDS
LOUDNESS = 0.075  # root mean square: 22.5 dB below the limit
FOLDER = pathlib.Path(__file__).parent.parent / "src/Tovin/Assets/Sounds"
luck = random.Random(11)


def soften(samples, pitch_at):
    """Takes away what lies above a pitch, which may move with the time in seconds."""
    first = second = 0.0
    result = []
    for i, sample in enumerate(samples):
        if i % 64 == 0:
            share = 1 - math.exp(-math.tau * pitch_at(i / RATE) / RATE)
        first += share * (sample - first)
        second += share * (first - second)
        result.append(second)
    return result


def rush(lowest, pitch_at, strength_at):
    """Noise between two pitches. Small loudspeakers only rattle with what lies deeper."""
    noise = soften([luck.uniform(-1, 1) for _ in range(COUNT)], pitch_at)
    rumble = soften(noise, lambda _: lowest)
    return [(sample - deep) * strength_at(i / RATE) for i, (sample, deep) in enumerate(zip(noise, rumble))]


def strike(sound, start, pitch, strength, rise, fall):
    """Adds a tone that swells for `rise` seconds and then dies away."""
    first = int(start * RATE)
    for i in range(min(int(7 * fall * RATE), COUNT - first)):
        time = i / RATE
        sound[first + i] += strength * ease(time / rise) * math.exp(-time / fall) * math.sin(math.tau * pitch * time)


def ease(part):
    return math.sin(math.pi / 2 * min(1, part)) ** 2


def swell(time, period):
    return math.sin(math.pi * time / period) ** 2


def rain():
    sound = rush(300, lambda _: 2000, lambda time: 0.8 + 0.2 * swell(time, 7))
    for _ in range(40 * SECONDS):
        strike(sound, luck.uniform(0, SECONDS), luck.uniform(700, 2200), 0.35 * luck.random() ** 3, 0.002, 0.006)
    return sound


def waves():
    return rush(120, lambda time: 450 + 900 * swell(time, 7.5), lambda time: 0.3 + 0.7 * swell(time + 0.4, 7.5))


def wind():
    def gust(time):
        return 0.6 * swell(time, 9.3) + 0.4 * swell(time + 1, 4.1)
    return rush(260, lambda time: 280 + 380 * gust(time), lambda time: 0.5 + 0.5 * gust(time))


def bowl():
    """Each overtone is two, a little apart: that makes the slow beat."""
    sound = [0.0] * COUNT
    for start in (0.4, 7.6, 14.8, 22):
        for ratio, strength, fall in ((1, 1, 4), (2.71, 0.35, 2.6), (5.15, 0.08, 1.2)):
            strike(sound, start, 220 * ratio, strength, 0.15, fall)
            strike(sound, start, 220 * ratio + 0.9, strength * 0.4, 0.15, fall)
    return sound


def chimes():
    """Five notes of which no two clash."""
    sound, start = [0.0] * COUNT, 0.5
    while start < SECONDS - 4:
        pitch, strength = luck.choice((392, 440, 523.25, 587.33, 659.25)), luck.uniform(0.6, 1)
        strike(sound, start, pitch, strength, 0.03, 1.3)
        strike(sound, start, pitch * 2.76, strength * 0.08, 0.03, 0.4)
        start += luck.uniform(0.6, 1.5)
    return sound


def chord():
    notes = ((174.61, 10), (261.63, 7.5), (349.23, 6), (440, 8.6), (523.25, 12))
    return [sum((0.3 + 0.7 * swell(i / RATE, period)) * math.sin(math.tau * pitch * i / RATE) * 200 / pitch for pitch, period in notes)
            for i in range(COUNT)]


def write(name, sound):
    sound = [sample * ease(i / RATE / 1.5) * ease((COUNT - 1 - i) / RATE / 3) for i, sample in enumerate(sound)]
    gain = 32767 * LOUDNESS / math.sqrt(sum(sample * sample for sample in sound) / COUNT)
    samples = array.array("h", (round(gain * sample) for sample in sound))
    subprocess.run(["lame", "--quiet", "-r", "-s", str(RATE / 1000), "-m", "m", "-b", "32", "-t", "-", str(FOLDER / f"calm-{name}.mp3")],
                   input=samples.tobytes(), check=True)


for make in (rain, waves, wind, bowl, chimes, chord):
    write(make.__name__, make())
