#!/usr/bin/env python3
"""Makes every sound in this folder: python3 make.py [NAME ...]

Needs oggenc (Debian package vorbis-tools). All is worked out from sines, saws and noise, so a change here is heard after one run.
"""
import array
import math
import pathlib
import random
import subprocess
import sys

RATE = 32000
FOLDER = pathlib.Path(__file__).resolve().parent
TAU = 2 * math.pi
TABLE = 4096
SINE = [math.sin(TAU * i / TABLE) for i in range(TABLE)]
# A saw without the overtones that would whistle.
SAW = [sum(math.sin(TAU * n * i / TABLE) / n for n in range(1, 13)) * 0.6 for i in range(TABLE)]


def note(name):
    """The frequency of "A4"."""
    steps = {"C": -9, "D": -7, "E": -5, "F": -4, "G": -2, "A": 0, "B": 2}[name[0]] + name.count("#")
    return 440 * 2 ** ((steps + 12 * (int(name[-1]) - 4)) / 12)


def silence(seconds):
    return [0.0] * int(RATE * seconds)


def envelope(i, count, attack, fade):
    """Rises over the first seconds, then dies away; "fade" is the time in which it falls to a third."""
    seconds = i / RATE
    end = min((count - i) / (0.2 * count), 1)
    return min(seconds / attack, 1) * math.exp(-max(seconds - attack, 0) / fade) * end


def tone(seconds, pitch, attack=0.002, fade=0.1, table=SINE, slide=1.0, wobble=0.0, wobble_rate=6.0):
    """A tone whose pitch slides to slide times its start."""
    count, phase, sound = int(RATE * seconds), 0.0, []
    for i in range(count):
        t = i / count
        phase += pitch * slide**t * (1 + wobble * math.sin(TAU * wobble_rate * i / RATE)) / RATE
        sound.append(table[int(phase * TABLE) % TABLE] * envelope(i, count, attack, fade))
    return sound


def noise(seconds, attack=0.002, fade=0.1, low=8000.0, low_end=None, high=100.0, seed=1):
    """Noise between two frequencies; the upper one can wander."""
    chance, count = random.Random(seed), int(RATE * seconds)
    below = below2 = above = 0.0
    sound = []
    for i in range(count):
        edge = low * ((low_end or low) / low) ** (i / count)
        share = 1 - math.exp(-TAU * edge / RATE)
        below += (chance.uniform(-1, 1) - below) * share
        below2 += (below - below2) * share
        above += (below2 - above) * (1 - math.exp(-TAU * high / RATE))
        sound.append((below2 - above) * 1.8 * envelope(i, count, attack, fade))
    return sound


def soften(sound, edge):
    """Takes away what lies above a frequency."""
    share, held, result = 1 - math.exp(-TAU * edge / RATE), 0.0, []
    for value in sound[-RATE // 10 :]:  # as if it had been playing: loops have no seam
        held += (value - held) * share
    for value in sound:
        held += (value - held) * share
        result.append(held)
    return result


def add(into, sound, at=0.0, volume=1.0, wraps=False):
    """Mixes a sound into another. In a loop what reaches beyond the end begins it anew."""
    start, count = int(at * RATE), len(into)
    if not wraps and start + len(sound) > count:
        into.extend([0.0] * (start + len(sound) - count))
        count = len(into)
    for i, value in enumerate(sound):
        into[(start + i) % count] += value * volume
    return into


def echo(sound, delay, share, times, wraps=False):
    dry = list(sound)
    for n in range(1, times + 1):
        add(sound, dry, delay * n, share**n, wraps)
    return sound


def chime(names, step=0.06, length=0.5, fade=0.16, volume=0.5):
    """Notes one after another, each like a small bell."""
    sound = silence(step * len(names) + length)
    for i, name in enumerate(names):
        pitch = note(name)
        add(sound, tone(length, pitch, fade=fade), i * step, volume)
        add(sound, tone(length, pitch * 2.01, fade=fade * 0.5), i * step, volume * 0.35)
        add(sound, tone(length * 0.4, pitch * 5.4, fade=fade * 0.12), i * step, volume * 0.2)
    return sound


def press():
    return add(tone(0.09, 420, fade=0.025, slide=0.6), noise(0.02, fade=0.004, low=5000), volume=0.5)


def back():
    return add(tone(0.12, 330, fade=0.035, slide=0.5), noise(0.02, fade=0.004, low=3000), volume=0.4)


def error():
    return add(tone(0.12, 180, fade=0.06, table=SAW), tone(0.2, 140, fade=0.08, table=SAW), 0.11, 0.9)


def pop():
    return add(tone(0.1, 380, fade=0.03, slide=2.6), noise(0.015, fade=0.004, low=7000), volume=0.4)


def swap():
    return add(noise(0.14, attack=0.05, fade=0.04, low=900, low_end=3500, high=400), tone(0.08, 500, fade=0.03, slide=1.5), 0.05, 0.35)


def match(step):
    """Rises with every match of a chain."""
    names = ["A4", "C5", "D5", "E5", "G5", "A5"]
    return echo(chime([names[step], names[step + 1] if step < 5 else "C6"], 0.045, 0.35, 0.1), 0.11, 0.25, 2)


def metal_hit(kind):
    base = (210, 247, 188)[kind]
    sound = noise(0.16, fade=0.035, low=6500, high=300, seed=kind + 5)
    for ratio, share in ((1, 0.5), (2.76, 0.4), (5.4, 0.28), (8.9, 0.16)):
        add(sound, tone(0.3, base * ratio, fade=0.07 / ratio**0.4), 0, share)
    return add(sound, tone(0.14, 110, fade=0.05, slide=0.5), 0, 0.9)


def explosion():
    sound = noise(1.1, fade=0.28, low=2600, low_end=160, high=30, seed=9)
    add(sound, tone(0.5, 95, fade=0.16, slide=0.35), 0, 1.2)
    return add(sound, noise(0.08, fade=0.02, low=9000, seed=3), 0, 0.7)


def special():
    sound = noise(0.7, attack=0.45, fade=0.1, low=500, low_end=7000, high=300, seed=4)
    add(sound, tone(0.5, note("A3"), attack=0.3, fade=0.2, table=SAW, slide=2), 0, 0.3)
    return echo(add(sound, chime(["A4", "E5", "A5", "C6"], 0.03, 0.6, 0.2), 0.45), 0.14, 0.3, 3)


def coin():
    return chime(["B5", "E6"], 0.07, 0.35, 0.12, 0.4)


def positive():
    return chime(["E5", "A5"], 0.08, 0.4, 0.14)


def level_up():
    return echo(chime(["A4", "C5", "E5", "A5", "C6"], 0.08, 0.7, 0.24, 0.42), 0.16, 0.3, 3)


def win():
    sound = chime(["A4", "C5", "E5", "A5"], 0.12, 0.9, 0.3, 0.4)
    for name in ("A3", "E4", "C5", "A5"):
        add(sound, soften(tone(1.6, note(name), attack=0.03, fade=0.6, table=SAW, wobble=0.003), 2600), 0.5, 0.28)
    return echo(sound, 0.18, 0.28, 3)


def lose():
    sound = silence(1.8)
    for i, name in enumerate(("E4", "D4", "C4", "A3")):
        add(sound, soften(tone(0.9, note(name), attack=0.02, fade=0.3, table=SAW, slide=0.97), 1400), i * 0.24, 0.5)
    return echo(sound, 0.2, 0.25, 2)


def hero_death():
    sound = tone(0.8, 260, attack=0.01, fade=0.3, table=SAW, slide=0.25)
    return add(soften(sound, 1500), noise(0.5, fade=0.12, low=1800, low_end=200, seed=6), 0.05, 0.8)


def whoosh():
    return noise(0.45, attack=0.18, fade=0.09, low=700, low_end=4200, high=250, seed=2)


def engine():
    """One second that fits onto its own end: played in a loop, at the pitch of the gear."""
    sound = silence(1)
    for pitch, share in ((46, 0.55), (92, 0.5), (138, 0.22), (23, 0.35), (184, 0.12)):
        for i in range(RATE):
            sound[i] += SAW[int(pitch * i / RATE * TABLE) % TABLE] * share * (1 + 0.25 * math.sin(TAU * 23 * i / RATE))
    return soften(soften(sound, 700), 1500)


def night():
    """Home at night: a slow loop of pad, bass, a few plucked notes and a soft beat."""
    beat = 60 / 92
    chords = [("A2", "A3", "C4", "E4", "G4"), ("F2", "A3", "C4", "E4", "F4"), ("C2", "G3", "C4", "E4", "D4"), ("G2", "G3", "B3", "D4", "A4")]
    length = beat * 4 * 12
    pad, bass, pluck, drums = (silence(length) for _ in range(4))
    chance = random.Random(11)
    for bar in range(12):
        root, *voices = chords[bar % 4]
        start = bar * 4 * beat
        for voice in voices:
            for shift in (0.997, 1.004):
                add(pad, tone(beat * 5.5, note(voice) * shift, attack=beat * 1.2, fade=beat * 2.6, table=SAW), start, 0.11, True)
        for eighth in range(8):
            volume = 0.55 if eighth % 4 == 0 else 0.32
            pitch = note(root) * (2 if eighth in (3, 6) else 1)
            add(bass, tone(beat * 0.48, pitch, attack=0.006, fade=0.22, table=SAW), start + eighth * beat / 2, volume, True)
        if bar >= 4:
            for sixteenth in range(0, 16, 2):
                if chance.random() < 0.62:
                    pitch = note(voices[(sixteenth // 2 * 3) % 4]) * 2
                    add(pluck, tone(0.5, pitch, fade=0.13, table=SAW), start + sixteenth * beat / 4, 0.2, True)
        for quarter in range(4):
            at = start + quarter * beat
            if quarter % 2 == 0:
                add(drums, tone(0.28, 120, fade=0.09, slide=0.36), at, 0.8, True)
            else:
                add(drums, noise(0.2, fade=0.05, low=4200, high=500, seed=quarter), at, 0.3, True)
            add(drums, noise(0.05, fade=0.012, low=12000, high=5000, seed=bar), at + beat / 2, 0.3, True)
    pluck = echo(soften(pluck, 2400), beat * 0.75, 0.42, 4, True)
    mixed = silence(length)
    for part, edge, volume in ((pad, 900, 1.0), (bass, 420, 1.0), (pluck, 3000, 1.9), (drums, 9000, 0.8)):
        add(mixed, soften(part, edge), 0, volume, True)
    return mixed


SOUNDS = {
    "press": (press, 0.5),
    "back": (back, 0.45),
    "error": (error, 0.4),
    "pop": (pop, 0.5),
    "swap": (swap, 0.45),
    **{f"match_{n + 1}": (lambda n=n: match(n), 0.5) for n in range(6)},
    **{f"metal_hit_{n + 1}": (lambda n=n: metal_hit(n), 0.7) for n in range(3)},
    "explosion": (explosion, 0.85),
    "special": (special, 0.7),
    "coin": (coin, 0.45),
    "positive": (positive, 0.5),
    "level_up": (level_up, 0.6),
    "win": (win, 0.75),
    "lose": (lose, 0.65),
    "hero_death": (hero_death, 0.65),
    "whoosh": (whoosh, 0.5),
    "engine": (engine, 0.5),
    "Music/night": (night, 0.7),
}


def write(name, sound, loudest):
    """Scales the sound to its loudest moment and packs it."""
    scale = loudest * 32767 / max(map(abs, sound))
    samples = array.array("h", (int(value * scale) for value in sound))
    if sys.byteorder == "big":
        samples.byteswap()
    target = FOLDER / f"{name}.ogg"
    words = ["oggenc", "-Q", "-r", "-R", str(RATE), "-C", "1", "-q", "2", "--serial", "1", "-o", str(target), "-"]
    subprocess.run(words, input=samples.tobytes(), check=True)
    print(f"{name}: {len(sound) / RATE:.2f} s, {target.stat().st_size / 1000:.0f} kB")


if __name__ == "__main__":
    for name in sys.argv[1:] or SOUNDS:
        make, loudest = SOUNDS[name]
        write(name, make(), loudest)
