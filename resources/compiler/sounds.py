"""Sounds, made of chimes that follow one another."""

import io
import math
import struct
import wave

from module import Kind
from source import all_lines

SAMPLES_PER_SECOND = 22050
LOUDNESS = 14000
ATTACK_SAMPLES = 100  # without a soft start a chime clicks


def compile_into(module, sources):
    for line in all_lines(sources):
        if len(line.words) != 2 or any(len(tone.words) != 2 for tone in line.children):
            line.fail("expected 'sound NUMBER' and below it lines of HERTZ MILLISECONDS")
        samples = [sample for tone in line.children for sample in chime(*map(tone.number, tone.words))]
        module.add(Kind.SOUND, line.number(line.words[1]), wave_file(samples), line.place)


def chime(hertz, milliseconds):
    count = SAMPLES_PER_SECOND * milliseconds // 1000
    for index in range(count):
        envelope = min(1, index / ATTACK_SAMPLES) * (1 - index / count) ** 2
        yield round(LOUDNESS * envelope * math.sin(math.tau * hertz * index / SAMPLES_PER_SECOND))


def wave_file(samples):
    data = io.BytesIO()
    with wave.open(data, "wb") as file:
        file.setparams((1, 2, SAMPLES_PER_SECOND, 0, "NONE", ""))
        file.writeframes(struct.pack(f"<{len(samples)}h", *samples))
    return data.getvalue()
