#!/usr/bin/env python3
"""Makes the short sounds of the program's controls and messages: soft sine tones that fade in and out.

Run it after a change and commit the files: tools/make-sounds.py
"""
import array
import math
import pathlib
import wave

RATE = 22050
FOLDER = pathlib.Path(__file__).parent.parent / "src/Tovin/Assets/Sounds"

# Each tone: start in seconds, pitch in hertz at its beginning and end, length in seconds, loudness from 0 to 1.
# Pitches lie between 300 and 900 Hz: higher ones are felt as sharp, lower ones vanish on small loudspeakers.
SOUNDS = {
    "click": [(0, 660, 520, 0.05, 0.14)],
    "popup-close": [(0, 520, 390, 0.14, 0.10)],
    "alert": [(0, 523.25, 523.25, 0.7, 0.22), (0.22, 659.25, 659.25, 0.9, 0.20)],
    "preview": [(0, 392, 392, 0.5, 0.20), (0.18, 493.88, 493.88, 0.5, 0.20), (0.36, 587.33, 587.33, 0.8, 0.20)],
    # The timer's end: a rising chord, two calls, one long tone that beats like a bowl, a falling line.
    "timer-end-1": [(0.3 * i, pitch, pitch, 1.8, 0.20) for i, pitch in enumerate([392, 523.25, 659.25, 783.99])],
    "timer-end-2": [(start, pitch, pitch, 1.1, 0.24) for start, pitch in [(0, 659.25), (0.35, 523.25), (1.3, 659.25), (1.65, 523.25)]],
    "timer-end-3": [(0, 330, 330, 3.2, 0.20), (0, 332, 332, 3.2, 0.12), (0, 495, 495, 2.4, 0.08)],
    "timer-end-4": [(0.26 * i, pitch, pitch, 1.2, 0.20) for i, pitch in enumerate([880, 739.99, 587.33, 493.88, 440])],
    # Its checkpoints come once a second at the end, so they are shorter than that: a soft note, a drop, two knocks.
    "timer-checkpoint-1": [(0, 523.25, 523.25, 0.45, 0.14)],
    "timer-checkpoint-2": [(0, 440, 700, 0.16, 0.14)],
    "timer-checkpoint-3": [(0, 360, 330, 0.09, 0.20), (0.14, 360, 330, 0.09, 0.15)],
}


def add_tone(samples, start, first_pitch, last_pitch, length, loudness):
    count = int(length * RATE)
    attack = min(0.012, length / 5)
    phase = 0.0
    for i in range(count):
        part = i / count
        phase += 2 * math.pi * (first_pitch + (last_pitch - first_pitch) * part) / RATE
        swell = 0.5 - 0.5 * math.cos(math.pi * min(1, i / RATE / attack))
        decay = math.exp(-4 * part) * (0.5 + 0.5 * math.cos(math.pi * part))
        overtone = 0.12 * math.sin(2 * phase) * math.exp(-6 * part)
        samples[int(start * RATE) + i] += loudness * swell * decay * (math.sin(phase) + overtone)


def write(name, tones):
    samples = [0.0] * (int(max(start + length for start, _, _, length, _ in tones) * RATE) + 1)
    for tone in tones:
        add_tone(samples, *tone)
    with wave.open(str(FOLDER / f"{name}.wav"), "wb") as file:
        file.setnchannels(1)
        file.setsampwidth(2)
        file.setframerate(RATE)
        file.writeframes(array.array("h", (round(32767 * sample) for sample in samples)).tobytes())


FOLDER.mkdir(parents=True, exist_ok=True)
for sound, parts in SOUNDS.items():
    write(sound, parts)
