"""Makes the note samples, and the breath that the sample event file blows.

The app repeats a sample for as long as its note lasts, so each one swells from silence and returns to it, quickly
enough to pass for a touch of the tongue.
"""

import math
import random
import subprocess
import sys
import wave
from array import array
from pathlib import Path

SAMPLE_RATE = 22050
SECONDS = 4
SWELL_SECONDS = 0.025
OCTAVES = range(3, 8)
# A vessel flute is nearly a pure tone.
HARMONICS = {1: 0.62, 2: 0.05, 3: 0.045}
# Breath is heard twice: as a hiss, and as a flutter of the tone, which spreads noise around its pitch.
HISS = 0.010
FLUTTER = 0.045
TREMOLO, TREMOLO_HERTZ = 0.05, 5


def noise(count, cutoff_hertz, seed):
    """Noise without the highs, with a root mean square of 1."""
    generator = random.Random(seed)
    share = 1 - math.exp(-2 * math.pi * cutoff_hertz / SAMPLE_RATE)
    first = second = 0
    samples = []
    for _ in range(count):
        first += share * (generator.uniform(-1, 1) - first)
        second += share * (first - second)
        samples.append(second)
    level = math.sqrt(sum(sample * sample for sample in samples) / count)
    return [sample / level for sample in samples]


def breath_curves():
    """The tone's loudness and the hiss, sample by sample. All notes share them."""
    count = SAMPLE_RATE * SECONDS
    loudness, hiss = [], []
    for index, (flutter, air) in enumerate(zip(noise(count, 120, 1), noise(count, 2500, 2))):
        time = index / SAMPLE_RATE
        swell = math.sin(math.pi / 2 * min(1, time / SWELL_SECONDS, (SECONDS - time) / SWELL_SECONDS)) ** 2
        tremolo = TREMOLO * min(1, time) * math.sin(2 * math.pi * TREMOLO_HERTZ * time)
        first_puff = 1 + 1.5 * math.exp(-time / 0.08)
        loudness.append(swell * (1 + tremolo + FLUTTER * flutter))
        hiss.append(swell * first_puff * HISS * air)
    return loudness, hiss


def note(hertz, loudness, hiss):
    steps = 4096
    audible = {order: level for order, level in HARMONICS.items() if order * hertz < SAMPLE_RATE / 2}
    cycle = [sum(level * math.sin(2 * math.pi * order * step / steps) for order, level in audible.items())
             for step in range(steps)]
    stride = hertz * steps / SAMPLE_RATE
    return [cycle[int(index * stride) % steps] * gain + air for index, (gain, air) in enumerate(zip(loudness, hiss))]


def to_pcm(samples):
    return array("h", [int(32767 * sample) for sample in samples]).tobytes()


def write_notes(folder):
    folder.mkdir(parents=True, exist_ok=True)
    curves = breath_curves()
    for octave in OCTAVES:
        for semitone in range(12):
            hertz = 440 * 2 ** (octave - 4 + (semitone - 9) / 12)
            subprocess.run(["oggenc", "--quiet", "--raw", "--raw-chan=1", f"--raw-rate={SAMPLE_RATE}", "--quality=6",
                            "--serial=1", "--output", folder / f"ocarina_{octave}_{semitone:02}.ogg", "-"],
                           input=to_pcm(note(hertz, *curves)), check=True)


def write_breath(path):
    with wave.open(str(path), "wb") as file:
        file.setparams((1, 2, SAMPLE_RATE, 0, "NONE", ""))
        file.writeframes(to_pcm(0.19 * sample for sample in noise(2 * SAMPLE_RATE, 1500, 3)))


if __name__ == "__main__":
    root = Path(sys.argv[1])
    write_notes(root / "data")
    write_breath(root / "breath.wav")
