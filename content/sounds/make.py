#!/usr/bin/python3
"""Makes every sound in this folder: ./make.py [NAME ...]

Needs oggenc and numpy (Debian packages vorbis-tools and python3-numpy). All is worked out from waves and noise, so a change here is heard
after one run. A sound is an array of samples with time as its last axis; music has two rows of them, left and right.
The music keeps to A minor, and what rings in the game to the same notes, so that nothing the player does is out of tune.
"""
import functools
import pathlib
import subprocess
import sys

import numpy as np

RATE = 32000
FOLDER = pathlib.Path(__file__).resolve().parent
LEFT, MIDDLE, RIGHT = (np.array([[left], [2 - left]]) for left in (1.5, 1, 0.5))


def note(name):
    """The frequency of "A4"."""
    steps = {"C": -9, "D": -7, "E": -5, "F": -4, "G": -2, "A": 0, "B": 2}[name[0]] + name.count("#")
    return 440 * 2 ** ((steps + 12 * (int(name[-1]) - 4)) / 12)


def table(*overtones):
    """One turn of a wave, from the strength of its overtones."""
    turn = np.arange(4096) / 4096 * 2 * np.pi
    return sum(strength * np.sin(turn * (n + 1)) for n, strength in enumerate(overtones))


SINE = table(1)
REED = table(1, 0.5, 0.33, 0.25, 0.2, 0.16, 0.13, 0.1, 0.07, 0.04)  # a saw without what would whistle
ROUND = table(1, 0.3, 0.12, 0.04)
BASS = table(1, 0.7, 0.35, 0.2, 0.1)


def shape(length, attack, fade):
    """Rises within the attack, then falls to a third within each fade, and to nothing at the end."""
    time = np.arange(int(length * RATE)) / RATE
    return np.minimum(time / attack, 1) * np.exp(-np.maximum(time - attack, 0) / fade) * np.minimum((length - time) / length * 5, 1)


def tone(pitch, length, attack=0.003, fade=0.1, wave=SINE, slide=1.0):
    """A note whose pitch ends at "slide" times its start."""
    volume = shape(length, attack, fade)
    turns = np.cumsum(pitch * slide ** np.linspace(0, 1, len(volume))) / RATE
    return wave[(turns * len(wave)).astype(int) % len(wave)] * volume


def noise(length, attack=0.002, fade=0.1, low=100, high=8000, seed=1):
    """Noise between two frequencies. Given several upper ones, it wanders from one to the next."""
    volume = shape(length, attack, fade)
    hiss = np.random.default_rng(seed).uniform(-1, 1, len(volume))
    edges = np.atleast_1d(high)
    place = np.linspace(0, len(edges) - 1, len(hiss))
    return sum(cut(hiss, low, edge) * np.clip(1 - abs(place - i), 0, 1) for i, edge in enumerate(edges)) * volume


def cut(sound, low=0, high=RATE):
    """Softens what lies below and above these frequencies. What rings on beyond the end is heard at the start, as loops need it."""
    turn = 1j * np.fft.rfftfreq(sound.shape[-1], 1 / RATE)
    kept = 1 / (1 + 1.4 * turn / high + (turn / high) ** 2) ** 2
    if low:
        kept *= turn / (turn + low)
    return np.fft.irfft(np.fft.rfft(sound) * kept, sound.shape[-1])


def mix(*parts, loop=None):
    """Lays sounds over one another, each given as (second, volume, sound). What reaches beyond the end of a loop begins it anew."""
    parts = [(int(at * RATE), volume * sound) for at, volume, sound in parts]
    length = int(loop * RATE) if loop else max(first + sound.shape[-1] for first, sound in parts)
    mixed = np.zeros((*parts[0][1].shape[:-1], length))
    for first, sound in parts:
        before = mixed[..., first : first + sound.shape[-1]].shape[-1]
        mixed[..., first : first + before] += sound[..., :before]
        mixed[..., : sound.shape[-1] - before] += sound[..., before:]
    return mixed


def room(sound, length=0.8, share=0.25, loop=False):
    """Lets a sound ring on between walls."""
    walls = np.random.default_rng(7).normal(size=(*sound.shape[:-1], int(length * RATE))) * shape(length, 0.01, length / 5)
    walls = cut(walls, 250, 3500)
    walls *= share / np.sqrt((walls**2).sum(axis=-1, keepdims=True))
    size = sound.shape[-1] + (0 if loop else walls.shape[-1])
    return np.fft.irfft(np.fft.rfft(sound, size) * (1 + np.fft.rfft(walls, size)), size)


def mallet(pitch, fade=0.2, ring=0.25):
    """A bar of wood or glass, struck: the more it rings, the more glass."""
    octaves = ((pitch, 1, fade), (pitch * 2, ring, fade / 2), (pitch * 4, ring / 2, fade / 8))
    return mix(*((0, volume, tone(pitch, fade * 4, fade=fade)) for pitch, volume, fade in octaves))


def run(names, step=0.07, **how):
    """Notes one after another."""
    return mix(*((i * step, 1, mallet(note(name), **how)) for i, name in enumerate(names.split())))


# What the finger does: short and low, for it is heard all day.
def press():
    return mix((0, 1, tone(390, 0.08, 0.002, 0.018, slide=0.75)), (0, 0.8, noise(0.025, 0.001, 0.005, 400, 2200)))


def back():
    return mix((0, 0.7, press()), (0.06, 1, tone(262, 0.1, 0.002, 0.024, slide=0.75)))


def pop():
    return mix((0, 1, tone(330, 0.09, 0.004, 0.04, ROUND, slide=3)), (0, 0.4, noise(0.015, 0.001, 0.004, 300, 2500)))


def error():
    return cut(mix((0, 1, tone(175, 0.12, 0.004, 0.06, REED)), (0.12, 1, tone(139, 0.22, 0.004, 0.08, REED))), 90, 1100)


def coin():
    return run("B5 E6", 0.06, fade=0.1, ring=0.35)


def positive():
    return run("G4 C5 E5", 0.035, fade=0.16)


def positive_03():
    """Money that flies into the pocket."""
    coins = run("G6 E6 G6", 0.06, fade=0.06, ring=0.1)
    return room(mix((0, 1, run("C5 E5 G5 C6", 0.055, fade=0.16)), (0.2, 0.3, coins)), 0.5, 0.2)


# The board.
def swap():
    return mix((0, 1, noise(0.13, 0.05, 0.04, 300, (700, 2000))), (0.05, 0.5, tone(330, 0.08, 0.003, 0.02, slide=1.4)))


def match(step):
    """Climbs with every match of a chain."""
    pitch = note(("C5", "D5", "E5", "G5", "A5", "C6")[step])
    return room(mix((0, 1, mallet(pitch, 0.17, 0.3)), (0, 0.4, noise(0.03, 0.001, 0.006, 300, 2500))), 0.5, 0.2)


def tile_break(kind):
    """A small crunch: splinters that fall within a moment."""
    chance = np.random.default_rng(kind)
    splinters = zip(np.sort(chance.uniform(0, 0.07, 6)), chance.uniform(700, 1900, 6))
    parts = [(at, 0.4 * 0.7**i, mallet(pitch, 0.018)) for i, (at, pitch) in enumerate(splinters)]
    return mix((0, 1.5, noise(0.12, 0.001, 0.022, 250, (3000, 900), kind)), (0, 0.6, tone(230, 0.08, 0.002, 0.02, slide=0.5)), *parts)


def tile_whoosh():
    return noise(0.28, 0.09, 0.06, 300, (500, 1700, 900), 3)


def combo_chime():
    """A small bell, which the game plays higher with every combo."""
    pitch = note("C5")
    overtones = ((0, 0.4, tone(pitch * 2.76, 0.5, fade=0.12)), (0, 0.12, tone(pitch * 5.4, 0.2, fade=0.04)))
    return room(mix((0, 1, tone(pitch, 1, fade=0.25)), *overtones), 0.7, 0.25)


# The battle.
def metal_hit(kind):
    """A car's door: a thump, sheet metal that is soon still, and a little dirt."""
    base = (196, 233, 175)[kind]
    ratios = (1, 1.58, 2.24, 2.92, 4.1, 5.3, 7.2)
    sheet = [(0, 0.5, tone(base * ratio, 0.3, 0.001, 0.08 / ratio**0.5)) for ratio in ratios]
    return mix((0, 1, tone(130, 0.18, 0.002, 0.05, slide=0.4)), (0, 2, noise(0.18, 0.001, 0.03, 150, (3500, 700), kind + 5)), *sheet)


def boom(length, pitch, high, seed):
    """What is too loud for the air: a thump and a cloud of noise, pressed together."""
    cloud = noise(length, 0.001, length / 5, 60, (high, high / 3, high / 8), seed)
    thump = tone(pitch, length * 0.6, 0.002, length / 7, slide=0.3)
    return cut(np.tanh(mix((0, 2 / abs(cloud).max(), cloud), (0, 1, thump))), 30, high)


def explosion():
    falls = (0.13, 0.21, 0.34, 0.42, 0.6, 0.83)
    debris = [(at, 0.5 - at / 3, noise(0.1, 0.001, 0.02, 200, 1500, i)) for i, at in enumerate(falls)]
    return room(mix((0, 1, boom(1.3, 105, 2400, 9)), (0, 0.6, noise(0.06, 0.001, 0.012, 300, 4000)), *debris), 0.9, 0.25)


def enemy_attack():
    """Three shots from a moving car."""
    shots = ((0, 0.9), (0.1, 0.8), (0.21, 1))
    return room(mix(*((at, volume, boom(0.22, 150, 3000, i)) for i, (at, volume) in enumerate(shots))), 0.5, 0.25)


def hero_death():
    """The motor dies, and the car with it."""
    motor = cut(tone(170, 0.9, 0.01, 0.35, REED, slide=0.25), 60, 1100)
    return room(mix((0, 0.9, motor), (0, 0.9, boom(0.5, 120, 2200, 6)), (0.3, 0.4, run("E4 C4 A3", 0.13, fade=0.22))), 0.8, 0.25)


def special():
    """Power gathers, then breaks loose."""
    air = noise(0.5, 0.4, 0.06, 300, (500, 1000, 2500), 4)
    voice = cut(tone(note("A3"), 0.5, 0.35, 0.1, REED, slide=2), 100, 1500)
    strike = mix((0, 0.7, boom(0.5, 110, 2200, 8)), (0, 0.8, run("A4 E5 A5 C6", 0.035, fade=0.25)))
    return room(mix((0, 1, air), (0, 0.3, voice), (0.45, 1, strike)), 0.9, 0.3)


def whoosh():
    return noise(0.45, 0.18, 0.08, 200, (400, 1700, 700), 2)


def engine():
    """Two seconds that fit onto their own end: the game plays them round, at the pitch of the gear."""
    bang = tone(110, 0.05, 0.002, 0.012, REED)
    cylinders = [mix((0, volume, bang), (0, 1.5, noise(0.04, 0.002, 0.01, 150, 900, i))) for i, volume in enumerate((1.2, 1, 0.8, 1))]
    return cut(mix(*((i / 48, 1, cylinders[i % 4]) for i in range(96)), loop=2), 60, 900)


# What the player has achieved.
def level_up():
    return room(run("C5 E5 G5 C6 E6", 0.08, fade=0.28), 1, 0.3)


def level_up_whoosh():
    air = noise(0.6, 0.3, 0.09, 250, (500, 1200, 3200, 1500), 12)
    return room(mix((0, 1, air), (0.22, 0.35, run("G4 C5 E5 G5", 0.05, fade=0.18))), 0.7, 0.25)


def brass(names, length, bright=1800):
    players = ((note(name) * beside, volume) for name in names.split() for beside, volume in ((0.997, 0.1), (1, 0.25), (1.004, 0.1)))
    return cut(mix(*((0, volume, tone(pitch, length, 0.04, length / 3, REED)) for pitch, volume in players)), 80, bright)


def win():
    calls = (0, 0.8, brass("C4 G4", 0.3)), (0.2, 0.8, brass("F4 A4", 0.3)), (0.4, 1, brass("C4 G4 C5 E5", 1.8))
    return room(mix(*calls, (0.4, 0.7, run("C5 E5 G5 C6 E6 G6", 0.08, fade=0.35)), (0.4, 0.8, kick(1))), 1.2, 0.3)


def lose():
    calls = (0, 1, brass("A3 E4", 0.6, 1000)), (0.35, 1, brass("G3 D4", 0.6, 900)), (0.7, 1.1, brass("F3 A3 C4", 1.6, 800))
    return room(mix(*calls, (0.7, 0.5, run("C5 A4", 0.3, fade=0.35, ring=0.1))), 1.2, 0.3)


# Music.
def choir(pitch, length, bright):
    """Many voices on one note, each a little beside it. Fits onto its own end."""
    chance = np.random.default_rng(int(pitch))
    spectrum = np.zeros((2, int(length * RATE) // 2 + 1), complex)
    for n in range(1, 13):
        beside = np.arange(-0.015, 0.015, 1 / length / pitch / n)
        strength = np.exp(-((beside / 0.005) ** 2)) / n / (1 + (pitch * n / bright) ** 2)
        first = int(pitch * n * 0.985 * length)
        spectrum[:, first : first + len(beside)] += strength * np.exp(2j * np.pi * chance.uniform(size=(2, len(beside))))
    sound = np.fft.irfft(spectrum, int(length * RATE))
    return sound / sound.std()


def keys(pitch, length):
    """A soft electric piano."""
    return mix((0, 1, tone(pitch, length + 0.5, 0.006, 0.5, ROUND)), (0, 0.12, tone(pitch * 7, 0.15, 0.002, 0.03)))


def strings(pitch, length):
    return cut(sum(tone(pitch * beside, length + 0.25, 0.015, 0.6, REED) for beside in (0.996, 1.004)), 150, 1800) * 0.7


@functools.cache
def kick(volume):
    return volume * mix((0, 1, tone(125, 0.3, 0.002, 0.09, slide=0.3)), (0, 0.15, noise(0.02, 0.001, 0.004, 200, 2500)))


@functools.cache
def snare(volume):
    return volume * mix((0, 0.5, tone(200, 0.12, 0.002, 0.03, slide=0.8)), (0, 1, noise(0.22, 0.002, 0.05, 700, 4500, 5)))


@functools.cache
def hat(volume):
    return volume * noise(0.06, 0.002, 0.014, 5000, 9000, 8)


def song(length, swing, chords, bright, bass, drums, plucks, tune, voice):
    """A loop of so many seconds, with a chord for each bar: the root, then the voices.

    All else is written in bars, which begin anew when they are used up. The marks of a bar share it evenly: "-" holds the last one on, "."
    is silent. The bass plays "1" the root, "5" the fifth, "8" the octave; plucks count the voices; drums have "x" and a soft "o"; the tune
    has notes.
    """
    chords = [chord.split() for chord in chords]
    beat = length / len(chords) / 4

    def play(bars, instrument):
        """Of the instrument a mark is asked with its length and its bar's chord."""
        parts = []
        for bar, chord in enumerate(chords):
            marks = bars[bar % len(bars)].split()
            step = 4 / len(marks)
            for i, mark in enumerate(marks):
                if mark not in ".-":
                    held = next((n for n, later in enumerate(marks[i + 1 :], 1) if later != "-"), len(marks) - i)
                    late = swing / 4 if i * step * 4 % 2 == 1 else 0
                    parts.append(((bar * 4 + i * step + late) * beat, MIDDLE, instrument(mark, held * step * beat, chord)))
        return mix(*parts, loop=length)

    time = np.arange(int(length * RATE)) / RATE
    pad = np.zeros((2, len(time)))
    for name in sorted({name for chord in chords for name in chord[1:]}):
        sings = np.array([name in chord[1:] for chord in chords], float)[(time / beat / 4).astype(int)]
        pad += choir(note(name), length, bright) * cut(sings, high=3)
    pad *= 1 - 0.3 * np.exp(-(time % (2 * beat)) / 0.18)  # gives way to the drum

    low = play(bass, lambda mark, held, chord: tone(note(chord[0]) * {"1": 1, "5": 1.5, "8": 2}[mark], held + 0.05, 0.008, 0.5, BASS))
    beats = sum(volume * play(bars, lambda mark, *_: drum({"x": 1, "o": 0.45}[mark])) for drum, volume, bars in drums)
    solo = play(tune, lambda mark, held, _: voice(note(mark), held))
    solo += 0.3 * play(plucks, lambda mark, _, chord: (LEFT, RIGHT)[int(mark) % 2] * mallet(note(chord[int(mark)]) * 2))
    solo = mix((0, 1, solo), *((beat * 0.75 * n, (LEFT, RIGHT)[n % 2] * 0.35**n, solo) for n in (1, 2, 3)), loop=length)
    return room(0.075 * pad + 0.36 * solo + 0.3 * beats, 2, 0.35, loop=True) + 0.7 * beats + 0.28 * low


def night():
    """At home: a calm drive through the city."""
    return song(
        length=31,
        swing=0.3,
        chords=["A1 C4 E4 G4 B4", "F1 C4 E4 G4 A4", "C2 D4 E4 G4 B4", "G1 D4 E4 A4 B4"] * 2
        + ["D2 C4 D4 F4 A4", "E2 D4 E4 G4 B4", "F1 C4 E4 G4 A4", "E1 D4 E4 G#4 B4"],
        bright=1300,
        bass=["1 - - - - - . 1 . . 8 - 5 - - .", "1 - - - - - . 1 . . 5 - 8 - 5 ."],
        drums=[
            (kick, 0.8, ["x . . . . . . o x . . . . . . .", "x . . . . . . o x . o . . . . ."]),
            (snare, 0.22, [". . . . x . . . . . . . x . . o"]),
            (hat, 0.5, ["o . x . o . x o o . x . o o x ."]),
        ],
        plucks=[". . 2 . 4 . . 3", ". 4 . . 3 . 2 ."],
        tune=[". . . ."] * 4
        + [". E5 - - G5 E5 - -", ". D5 C5 - - - - .", ". D5 E5 - G4 - - -", ". A4 B4 - - D5 - -"]
        + ["F5 - - E5 D5 - - -", ". D5 B4 - - - - .", "A4 - C5 - E5 - - -", "D5 - - - B4 - - -"],
        voice=keys,
    )


def mission():
    """On the road: the same city, in a hurry."""
    return song(
        length=30,
        swing=0.1,
        chords=["A1 C4 E4 A4", "A1 C4 E4 B4", "F1 C4 F4 A4", "F1 C4 E4 A4", "D2 D4 F4 A4", "D2 C4 F4 A4", "E1 D4 E4 A4", "E1 D4 E4 G#4"]
        + ["A1 C4 E4 A4", "C2 C4 E4 G4", "F1 C4 F4 A4", "G1 B3 D4 G4", "D2 D4 F4 A4", "F1 C4 F4 A4", "E1 D4 E4 A4", "E1 D4 E4 G#4"],
        bright=1800,
        bass=["1 . 1 1 . 1 8 . 1 . 1 1 . 8 1 5"],
        drums=[
            (kick, 0.8, ["x . . . x . . . x . . . x . . .", "x . . . x . . . x . . . x . . o"]),
            (snare, 0.3, [". . . . x . . . . . . . x . . ."] * 3 + [". . . . x . . o . . o . x . o o"]),
            (hat, 0.5, ["o . x . o . x . o . x . o o x o"]),
        ],
        plucks=["1 . 2 3 . 2 1 . 3 . 2 3 . 1 2 ."],
        tune=[". . . ."] * 8
        + ["A4 - - C5 - - E5 -", "G5 - - E5 - - - .", "F5 - - E5 - - C5 -", "D5 - - B4 - - - ."]
        + ["A4 - - D5 - - F5 -", "E5 - - C5 - - A4 -", "B4 - - - - - A4 -", "G#4 - - - B4 - - -"],
        voice=strings,
    )


# How loud the ear finds each of them, in decibels: what matters more is louder, what is heard more often softer.
SOUNDS = {
    "press": (press, -25),
    "back": (back, -26),
    "pop": (pop, -26),
    "error": (error, -22),
    "coin": (coin, -23),
    "positive": (positive, -22),
    "positive_03": (positive_03, -21),
    "swap": (swap, -27),
    **{f"match_{n + 1}": (functools.partial(match, n), -20) for n in range(6)},
    **{f"tile_break_{n + 1}": (functools.partial(tile_break, n), -27) for n in range(3)},
    "tile_whoosh": (tile_whoosh, -28),
    "combo_chime": (combo_chime, -19),
    **{f"metal_hit_{n + 1}": (functools.partial(metal_hit, n), -21) for n in range(3)},
    "explosion": (explosion, -14),
    "enemy_attack": (enemy_attack, -17),
    "hero_death": (hero_death, -16),
    "special": (special, -15),
    "whoosh": (whoosh, -23),
    "engine": (engine, -29),
    "level_up": (level_up, -17),
    "LevelUp_Whoosh": (level_up_whoosh, -19),
    "win": (win, -14),
    "lose": (lose, -16),
    "Music/night": (night, -22),
    "Music/mission": (mission, -20),
}


def loudness(sound):
    """Of the loudest 0.4 seconds, in decibels, with the frequencies weighted as the ear does."""
    window = int(0.4 * RATE)
    sound = np.atleast_2d(sound)
    count = sound.shape[-1] + window
    pitches = np.fft.rfftfreq(count, 1 / RATE)
    weight = pitches**2 / (pitches**2 + 60**2) * (1 + 0.58 * pitches**2 / (pitches**2 + 1700**2))
    power = np.cumsum((np.fft.irfft(np.fft.rfft(sound, count) * weight, count) ** 2).mean(axis=0))
    return 10 * np.log10((power[window:] - power[:-window]).max() / window) + 2.3


def write(name, sound, decibels):
    sound = np.atleast_2d(sound) * 10 ** ((decibels - loudness(sound)) / 20)
    loudest = abs(sound).max(axis=0)
    assert loudest.max() < 1, f"{name} would be cut off at {loudest.max():.2f}"
    end = np.nonzero(loudest > loudest.max() / 1000)[0][-1] + 1  # nobody hears the rest
    target = FOLDER / f"{name}.ogg"
    quality = "2" if len(sound) == 1 else "0"  # music is most of the size, and nobody hears it alone
    form = ["-r", "-R", str(RATE), "-C", str(len(sound)), "-q", quality, "--serial", "1"]
    subprocess.run(["oggenc", "-Q", *form, "-o", target, "-"], input=(sound[:, :end].T * 32767).astype("<i2").tobytes(), check=True)
    print(f"{name}: {end / RATE:.2f} s, {target.stat().st_size / 1000:.0f} kB")


if __name__ == "__main__":
    for name in sys.argv[1:] or SOUNDS:
        make, decibels = SOUNDS[name]
        write(name, make(), decibels)
