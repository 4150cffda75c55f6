#!/usr/bin/env python3
"""Makes the program's own sound clips from nothing but noise and sine waves, with ffmpeg as the encoder.

    python3 make_clips.py [folder]

The lengths are part of the clips: the program's scripted nights add them up.
"""
import math
import random
import struct
import subprocess
import sys
from pathlib import Path

RATE = 44100
FRAME = 1152  # samples of one MP3 frame


def silence(frames):
    """Room for a clip of that many MP3 frames; the encoder needs one more for its run-in."""
    return [0.0] * ((frames - 1) * FRAME)


def add(sound, at, grain, level):
    start = int(at * RATE)
    for i, value in enumerate(grain[: max(0, len(sound) - start)]):
        sound[start + i] += level * value


def clap(chance, pitch):
    """Two hands: a burst of noise that rings in the hollow between them."""
    ring = 2 * math.pi * pitch / RATE
    damping = 0.985
    a, b = 2 * damping * math.cos(ring), -damping * damping
    last, before, grain = 0.0, 0.0, []
    for i in range(900):
        burst = chance.gauss(0, 1) * math.exp(-i / 110)
        last, before = burst + a * last + b * before, last
        grain.append(last * 0.2)
    return grain


def applaud(sound, chance, people, level):
    """Everyone claps at a pace of their own; nobody keeps it exactly."""
    seconds = len(sound) / RATE
    for _ in range(people):
        hands = [clap(chance, chance.uniform(700, 2300)) for _ in range(3)]
        pace, distance, at = chance.uniform(0.19, 0.33), chance.uniform(0.35, 1), chance.uniform(0, 0.25)
        while at < seconds:
            grain = chance.choice(hands)
            add(sound, at, grain, level * distance)
            add(sound, at + 0.031 + 0.04 * distance, grain, level * distance * 0.3)  # the far wall
            at += pace * chance.uniform(0.9, 1.1)


def bell(sound):
    """A small hand bell: partials in the proportions of a cast bell, the low ones ringing longest."""
    partials = [(0.5, 0.30, 2.2), (1, 0.55, 1.5), (1.19, 0.35, 1.2), (1.5, 0.20, 0.9),
                (2, 0.50, 0.8), (2.52, 0.18, 0.5), (3.01, 0.16, 0.35), (4.1, 0.12, 0.2)]
    for ratio, level, decay in partials:
        for detune in (0.9994, 1.0006):  # no bell is quite round, so every partial beats
            step = 2 * math.pi * 1046.5 * ratio * detune / RATE
            for i in range(len(sound)):
                sound[i] += level * math.exp(-i / RATE / decay) * math.sin(step * i)


def voice(chance, seconds):
    """One "woo": a vowel that rises, holds with a tremble, and falls."""
    low, high = chance.uniform(190, 330), chance.uniform(380, 720)
    formants = ((chance.uniform(420, 750), 160), (chance.uniform(900, 1400), 260), (2700, 500))
    table = [0.0] * 2048
    for harmonic in range(1, 13):
        strength = sum(math.exp(-(((harmonic * high - at) / width) ** 2)) for at, width in formants) + 0.04
        for i in range(2048):
            table[i] += strength / harmonic**0.4 * math.sin(2 * math.pi * harmonic * i / 2048)
    top = max(map(abs, table))
    grain, phase, count = [], 0.0, int(seconds * RATE)
    for i in range(count):
        part = i / count
        pitch = low + (high - low) * math.sin(math.pi * min(1, part * 1.15)) ** 0.6
        pitch *= 1 + 0.012 * math.sin(2 * math.pi * 5.5 * i / RATE)
        phase = (phase + pitch * 2048 / RATE) % 2048
        grain.append(table[int(phase)] / top * math.sin(math.pi * part) ** 0.5 * chance.uniform(0.85, 1))
    return grain


def whistle(chance, seconds):
    """Two fingers in the mouth: up, then down, with breath around it."""
    grain, phase, count = [], 0.0, int(seconds * RATE)
    for i in range(count):
        part = i / count
        pitch = 1900 + 1300 * math.sin(math.pi * part**0.7) ** 2
        phase += 2 * math.pi * pitch / RATE
        loudness = math.sin(math.pi * part) ** 0.4
        grain.append(loudness * (math.sin(phase) + 0.05 * chance.gauss(0, 1)))
    return grain


def cheer(sound, chance):
    seconds = len(sound) / RATE
    applaud(sound, chance, 30, 0.5)
    for _ in range(60):
        length = chance.uniform(1.2, 3)
        add(sound, chance.uniform(0, seconds - length), voice(chance, length), chance.uniform(0.12, 0.4))
    for at, length in ((0.7, 0.9), (1.8, 1.1), (5.2, 0.8), (6.3, 1.2), (10.1, 1.0), (11.4, 1.3)):
        add(sound, at, whistle(chance, length), 0.55)


def save(sound, path):
    """Levels the clip and softens its two ends, so that neither clicks."""
    loudest = max(map(abs, sound))
    edge = RATE // 50
    for i in range(edge):
        sound[i] *= min(1, i / 60)
        sound[-1 - i] *= i / edge
    samples = struct.pack(f"<{len(sound)}h", *(int(26000 * math.tanh(1.6 * v / loudest)) for v in sound))
    encoder = ["ffmpeg", "-loglevel", "error", "-y", "-f", "s16le", "-ar", str(RATE), "-ac", "1", "-i", "-",
               "-c:a", "libmp3lame", "-b:a", "96k", "-map_metadata", "-1", "-fflags", "+bitexact", str(path)]
    subprocess.run(encoder, input=samples, check=True)


def main():
    folder = Path(sys.argv[1] if len(sys.argv) > 1 else Path(__file__).parent)
    chance = random.Random(1)

    applause = silence(407)
    applaud(applause, chance, 70, 1)
    save(applause, folder / "applause.mp3")

    ring = silence(130)
    bell(ring)
    save(ring, folder / "bell.mp3")

    crowd = silence(567)
    cheer(crowd, chance)
    save(crowd, folder / "cheer-whistle.mp3")


if __name__ == "__main__":
    main()
