#!/usr/bin/env python3
"""Makes the program's own sound clips from nothing but noise and sine waves, with ffmpeg as the encoder.

    python3 make_clips.py [folder]

The lengths of the applause, the bell and the cheer are part of those clips: the program's scripted nights add them up.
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


def note(seconds, pitch, partials=(1,), decay=math.inf):
    """A tone of those harmonics. The pitch is in hertz, or a function of the part of the note that has passed."""
    grain, phase, count = [], 0.0, int(seconds * RATE)
    for i in range(count):
        phase += 2 * math.pi * (pitch(i / count) if callable(pitch) else pitch) / RATE
        wave = sum(level * math.sin(phase * harmonic) for harmonic, level in enumerate(partials, 1) if level)
        grain.append(wave * math.exp(-i / RATE / decay) * min(1, i / 90, (count - i) / 400))
    return grain


def noise(chance, seconds, decay, brightness):
    """A burst that dies away; a brightness near 0 is a thud, 1 a hiss."""
    grain, smooth = [], 0.0
    for i in range(int(seconds * RATE)):
        smooth += brightness * (chance.gauss(0, 1) - smooth)
        grain.append(smooth / brightness**0.5 * math.exp(-i / RATE / decay))
    return grain


def vowel(pitch, formants):
    """The harmonics that a mouth with those resonances leaves of a voice."""
    return [(sum(math.exp(-(((harmonic * pitch - at) / width) ** 2)) for at, width in formants) + 0.03) / harmonic**0.5
            for harmonic in range(1, 11)]


def mix(*parts):
    """Of (second, grain, level)."""
    sound = [0.0] * max(int(at * RATE) + len(grain) for at, grain, _ in parts)
    for at, grain, level in parts:
        add(sound, at, grain, level)
    return sound


def melody(semitones, step, ring, partials, decay, base=523.25):
    """Notes one after the other; the last one rings on."""
    last = len(semitones) - 1
    return mix(*((i * step, note(ring if i == last else 1.3 * step, base * 2 ** (semitone / 12), partials, decay), 1)
                 for i, semitone in enumerate(semitones)))


BRASS = (1, 0.9, 0.75, 0.55, 0.4, 0.25, 0.15, 0.08)
SQUARE = (1, 0, 1 / 3, 0, 1 / 5, 0, 1 / 7)
SAW = tuple(1 / harmonic for harmonic in range(1, 20))
CHIME = (1, 0.35, 0.1, 0.15)


def laugh(chance):
    """Everyone's "ha ha ha" starts high and runs down."""
    parts = []
    for person in range(26):
        pitch, pace = chance.uniform(140, 380), chance.uniform(0.17, 0.24)
        mouth = vowel(pitch, ((chance.uniform(680, 900), 190), (chance.uniform(1150, 1450), 240)))
        at, level = chance.uniform(0, 0.9) if person > 3 else 0, chance.uniform(0.4, 1)
        for syllable in range(chance.randint(7, 13)):
            now = pitch * (1.25 - 0.035 * syllable)
            parts.append((at, noise(chance, 0.07, 0.03, 0.3), 0.1 * level))
            parts.append((at + 0.03, note(0.13, lambda part: now * (1 - 0.15 * part), mouth, 0.07), level))
            at, level = at + pace * chance.uniform(0.92, 1.08), level * 0.9
    return mix(*parts)


def boo(chance):
    parts = []
    for person in range(30):
        pitch, waver = chance.uniform(105, 240), chance.uniform(40, 80)
        grain = note(chance.uniform(1.6, 2.5), lambda part: pitch * (1.08 - 0.2 * part**2 + 0.012 * math.sin(waver * part)),
                     vowel(pitch, ((320, 130), (780, 130))))
        swell = [value * math.sin(math.pi * (i / len(grain)) ** 0.6) ** 0.5 for i, value in enumerate(grain)]
        parts.append((chance.uniform(0, 0.7) if person > 5 else 0, swell, chance.uniform(0.4, 1)))
    return mix(*parts)


def sad_trombone(_):
    steps = [(0.5 * i, note(0.45, lambda part: pitch * (0.97 + 0.03 * min(1, 5 * part)), BRASS, 0.9), 1)
             for i, pitch in enumerate((293.7, 277.2, 261.6))]
    return mix(*steps, (1.5, note(1.6, lambda part: 246.9 * (1 + 0.025 * math.sin(58 * part) - 0.04 * part), BRASS, 1), 1))


def rimshot(chance):
    def drum(pitch):
        return mix((0, note(0.25, lambda part: pitch * (1 - 0.3 * part), (1, 0.3), 0.07), 1),
                   (0, noise(chance, 0.15, 0.03, 0.7), 0.4))
    return mix((0, drum(230), 1), (0.15, drum(150), 1), (0.48, drum(70), 1), (0.48, noise(chance, 1.3, 0.28, 1), 0.35))


def clown_horn(_):
    honk = note(0.24, lambda part: 390 + 70 * math.sin(math.pi * part), (0.5, 0.8, 1, 0.9, 0.7, 0.5, 0.3))
    return mix((0, honk, 1), (0.31, honk, 1))


def slide_whistle(chance):
    pipe = note(1.2, lambda part: 650 + 1500 * math.sin(math.pi * part**1.4) + 18 * math.sin(55 * part), (1, 0.06))
    return mix((0, pipe, 1), (0, noise(chance, 1.2, 2, 0.6), 0.03))


def camera(chance):
    def click(pitch):
        return mix((0, noise(chance, 0.06, 0.012, 0.9), 1), (0, note(0.05, pitch, decay=0.01), 0.8))
    return mix((0, click(2400), 1), (0.03, noise(chance, 0.1, 0.08, 0.4), 0.12), (0.12, click(1500), 0.9),
               (0.2, note(0.3, lambda part: 310 + 60 * part, SAW), 0.12))


def magic(_):
    scale = [12 * octave + step for octave in range(3) for step in (0, 2, 4, 7, 9)]
    return mix(*((0.055 * i, note(1.2, 784 * 2 ** (semitone / 12), (1, 0.15), 0.25), 1) for i, semitone in enumerate(scale)))


def punch(chance):
    return mix((0, note(0.35, lambda part: 50 + 150 * math.exp(-9 * part), (1, 0.3), 0.09), 1),
               (0, noise(chance, 0.2, 0.035, 0.25), 0.6))


def countdown(_):
    return mix(*((second, note(0.25, 660, (1, 0, 0.15)), 1) for second in range(3)), (3, note(0.9, 1320, (1, 0, 0.1), 0.8), 1))


EFFECTS = {
    "crowd-laugh": laugh,
    "boo": boo,
    "sad-trombone": sad_trombone,
    "rimshot": rimshot,
    "wrong-answer": lambda _: mix((0, note(0.28, 196, SQUARE), 1), (0.33, note(0.6, 139, SQUARE, 0.8), 1)),
    "buzzer": lambda _: mix((0, note(1.1, 110, SAW), 1), (0, note(1.1, 116.5, SAW), 1)),
    "correct-answer": lambda _: melody((16, 12, 19), 0.13, 0.9, CHIME, 0.25),
    "achievement": lambda _: mix(*((0.12 * i, note(1.7 - 0.12 * i, pitch, BRASS[:5], 0.6), 1)
                                   for i, pitch in enumerate((349.2, 440, 523.3, 698.5)))),
    "coin": lambda _: mix(*((at, note(0.45, pitch, decay=0.09), level) for at, level in ((0, 1), (0.11, 0.7), (0.19, 0.45))
                            for pitch in (2510, 4130, 6020))),
    "level-complete": lambda _: melody((-3, 2, 6, -1, 4, 8, 1, 6, 9, 14), 0.085, 0.7, SQUARE, 0.4),
    "pop-alert": lambda _: note(0.25, lambda part: 380 + 1900 * part, decay=0.04),
    "clown-horn": clown_horn,
    "cartoon-whistle": slide_whistle,
    "camera": camera,
    "magic": magic,
    "punch": punch,
    "countdown": countdown,
}


def level_like_the_crowd(sound):
    """Clips play past every fader: no peak above -4 dB, and no tenth of a second above -19 dB."""
    window = RATE // 10
    powers = (sum(v * v for v in sound[at : at + window]) / window for at in range(0, len(sound), window // 2))
    gain = min(10 ** (-4 / 20) / max(map(abs, sound)), 10 ** (-19 / 20) / max(powers) ** 0.5)
    fade = RATE // 30
    return [int(32767 * gain * v * min(1, i / 30, (len(sound) - 1 - i) / fade)) for i, v in enumerate(sound)]


def save(sound, path):
    """Levels the clip and softens its two ends, so that neither clicks."""
    loudest = max(map(abs, sound))
    edge = RATE // 50
    for i in range(edge):
        sound[i] *= min(1, i / 60)
        sound[-1 - i] *= i / edge
    encode([int(26000 * math.tanh(1.6 * v / loudest)) for v in sound], path)


def encode(samples, path):
    encoder = ["ffmpeg", "-loglevel", "error", "-y", "-f", "s16le", "-ar", str(RATE), "-ac", "1", "-i", "-",
               "-c:a", "libmp3lame", "-b:a", "96k", "-map_metadata", "-1", "-fflags", "+bitexact", str(path)]
    subprocess.run(encoder, input=struct.pack(f"<{len(samples)}h", *samples), check=True)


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

    for name, make in EFFECTS.items():
        encode(level_like_the_crowd(make(random.Random(name))), folder / f"{name}.mp3")


if __name__ == "__main__":
    main()
