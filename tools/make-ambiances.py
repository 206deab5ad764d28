#!/usr/bin/env python3
"""Makes the pictures and sounds of the built-in ambiances. It needs ImageMagick and `lame`.

Everything follows one breath of ten seconds. A picture is a function of the place in that breath, so its last frame leads
into its first. A sound is three breaths, each out of silence and back into it: an MP3 file cannot begin in the middle of a
tone without a click, and so the place where it begins again sounds like any other between two breaths.
Run it after a change and commit the files: tools/make-ambiances.py
"""
import array
import concurrent.futures
import math
import pathlib
import random
import subprocess
import tempfile

FOLDER = pathlib.Path(__file__).parent.parent / "src/Tovin/Assets/Ambiances"
BREATH = 10
WIDTH, HEIGHT = 480, 320
RATE = 24000
COUNT = 3 * BREATH * RATE
MP3_BYTES = 3 * BREATH * 48000 // 8  # whole frames, without the silence that the encoder appends
LOUDNESS = 0.085  # root mean square: 21 dB below the limit


def swell(part):
    """From 0 to 1 and back, without a jolt."""
    return math.sin(math.pi * part) ** 2


def disc(colour, x, y, radius, opacity=1):
    return f"fill '{colour}' fill-opacity {opacity:.3f} circle {x:.2f},{y:.2f} {x + radius:.2f},{y:.2f} fill-opacity 1 "


def ridge(colour, level, height, length, shift):
    """Fills what lies under a wavy line."""
    points = " ".join(f"{x},{level + height * math.sin(math.tau * (x / length + shift)):.2f}" for x in range(-6, WIDTH + 12, 6))
    return f"fill '{colour}' polygon {points} {WIDTH + 6},{HEIGHT} -6,{HEIGHT} "


def rings(part):
    size = 0.52 + 0.48 * swell(part)
    return "#DDD6F0", "".join(disc(colour, 240, 160, radius * size) for colour, radius in (("#CBC0E9", 146), ("#AE9FDC", 106), ("#8D7BC7", 64)))


def sea(part):
    tide = 5 * swell(part)
    return "#F9D9B8", (disc("#FBE3C6", 330, 142, 74) + disc("#FEF1DB", 330, 142, 48) + ridge("#83B7C6", 156, 0, 1, 0)
                       + ridge("#6FAABD", 184, 4, 190, part) + ridge("#5A99AF", 224 - tide, 7, 260, 0.3 - part)
                       + ridge("#41819A", 276 - 2 * tide, 9, 340, 0.6 + part))


def night(part):
    luck = random.Random(4)
    sky = disc("#34436A", 120, 92, 52 + 8 * swell(part)) + disc("#E9E4CF", 120, 92, 30)
    for _ in range(22):
        sky += disc("#C9D0E6", luck.uniform(190, 470), luck.uniform(12, 170), luck.uniform(1, 1.8), 0.45 + 0.4 * swell(part + luck.random()))
    land = ridge("#3A5573", 212, 16, 420, 0.1) + ridge("#2F4A61", 250, 13, 360, 0.55) + ridge("#253D4F", 290, 9, 520, 0.2)
    for _ in range(9):
        turn = math.tau * (part + luck.random())
        x, y = luck.uniform(30, 450) + 16 * math.cos(turn), luck.uniform(225, 295) + 9 * math.sin(turn)
        land += disc("#E8DFA0", x, y, 7, 0.14) + disc("#E8DFA0", x, y, 2.4, 0.85)
    return "#2A375A", sky + land


def forest(part):
    drawing = disc("#E6F2E4", 380, 70, 40) + ridge("#BBDBC8", 200, 14, 400, 0.3)
    for colour, top, half, places in (("#9BC8AE", 96, 52, (20, 140, 260, 440)), ("#78B294", 72, 64, (84, 320)), ("#519277", 138, 62, (-6, 196, 410))):
        for x in places:
            sway = 7 * math.sin(math.tau * (part - x / 1400))
            drawing += f"fill '{colour}' polygon {x + sway:.2f},{top + x % 23} {x + half},{HEIGHT} {x - half},{HEIGHT} "
    return "#CFE6DB", drawing + ridge("#437F68", 304, 6, 380, 0.1)


def write_picture(name, draw, delay):
    """All frames share one set of colours, undithered: otherwise still areas would shimmer."""
    count = BREATH * 100 // delay
    with tempfile.TemporaryDirectory() as work:
        frames = []
        for i in range(count):
            background, drawing = draw(i / count)
            frames.append(["(", "-size", f"{WIDTH}x{HEIGHT}", f"xc:{background}", "-draw", drawing, ")"])
        subprocess.run(["convert", *sum(frames[::count // 5], []), "-append", "+dither", "-colors", "64", "-unique-colors", f"{work}/colours.png"], check=True)
        for first in range(0, count, 25):
            subprocess.run(["convert", *sum(frames[first:first + 25], []), "+dither", "-remap", f"{work}/colours.png", f"{work}/{first:03}.gif"], check=True)
        subprocess.run(["convert", *sorted(pathlib.Path(work).glob("*.gif")), "-set", "delay", str(delay), "-loop", "0",
                        "-layers", "OptimizeTransparency", FOLDER / f"{name}.gif"], check=True)


def tone(pitch, time):
    """Two voices a little apart, and a hint of the octave: warmer than a bare sine."""
    turn = math.tau * time
    return math.sin(pitch * turn) + 0.3 * math.sin((pitch + 0.4) * turn) + 0.12 * math.sin(2 * pitch * turn)


def chords(*breaths):
    return lambda breath, time: swell(time / BREATH) ** 0.7 * sum(tone(pitch, time) * 200 / pitch for pitch in breaths[breath])


def struck(breaths, gap, fall, overtone):
    """Notes that set in softly, one after the other, and have died away when the breath ends."""
    def sample(breath, time):
        total = 0
        for place, pitch in enumerate(breaths[breath]):
            age = time - 0.2 - place * gap
            if age > 0:
                ring = tone(pitch, age) + 0.15 * math.exp(-age) * math.sin(math.tau * pitch * overtone * age)
                total += swell(min(0.5, age / 0.3)) * math.exp(-age / fall) * ring
        return total * swell(min(0.5, (BREATH - time) / 5))
    return sample


def surf():
    """Noise that grows brighter as the wave comes in, without the rumble that small loudspeakers rattle with."""
    luck, first, second, rumble = random.Random(7), 0, 0, 0

    def sample(breath, time):
        nonlocal first, second, rumble
        wave = swell((time / BREATH) ** (0.8, 0.7, 0.9)[breath])
        share = 0.08 + 0.2 * wave
        first += share * (luck.uniform(-1, 1) - first)
        second += share * (first - second)
        rumble += 0.03 * (second - rumble)
        return (second - rumble) * wave ** 0.5
    return sample


def write_sound(name):
    sound = [SOUNDS[name](i // (BREATH * RATE), i / RATE % BREATH) for i in range(COUNT)]
    gain = 32767 * LOUDNESS / math.sqrt(sum(sample * sample for sample in sound) / COUNT)
    samples = array.array("h", (round(gain * sample) for sample in sound))
    encoded = subprocess.run(["lame", "--quiet", "-r", "-s", str(RATE / 1000), "--resample", str(RATE / 1000), "-m", "m", "-b", "48", "-t", "-", "-"],
                             input=samples.tobytes(), stdout=subprocess.PIPE, check=True).stdout
    (FOLDER / f"{name}.mp3").write_bytes(encoded[:MP3_BYTES])


PICTURES = (("breathe", rings, 5), ("seaside", sea, 8), ("night", night, 8), ("forest", forest, 8))
SOUNDS = {
    "breathe": chords(*[(196, 293.66, 392)] * 3),
    "seaside": surf(),
    "chords": chords((174.61, 261.63, 329.63, 440), (146.83, 220, 349.23, 440), (174.61, 233.08, 293.66, 440)),
    "bowls": struck(((196,), (220,), (164.81,)), 0, 4.5, 2.71),
    "lullaby": struck(((261.63, 392, 329.63, 440, 392), (220, 329.63, 392, 293.66, 329.63), (196, 293.66, 329.63, 293.66, 261.63)), 1.5, 1.7, 3),
}

if __name__ == "__main__":
    FOLDER.mkdir(exist_ok=True)
    with concurrent.futures.ProcessPoolExecutor() as pool:
        jobs = [pool.submit(write_picture, *picture) for picture in PICTURES] + [pool.submit(write_sound, name) for name in SOUNDS]
        for job in jobs:
            job.result()
