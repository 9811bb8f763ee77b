"""Makes the simplified Chinese sources from the traditional ones."""

import re
import subprocess

from source import Source

FILE_BREAK = "\n\ue000\n"
KEPT = "\ue001"

# Built-in pages keep their file names in every language, so addresses must keep them too.
PAGE_ADDRESS = r'\[PELM\.RCFILE\]\\[^";?@<|\n]+'


def to_simplified(sources, word_list):
    """`sources` maps folders to their sources; `word_list` has the words that OpenCC would get wrong."""
    words = {line.words[0]: line.words[1] for line in word_list.lines()}
    joined = FILE_BREAK.join(source.text for folder in sources.values() for source in folder)
    texts = iter(convert(joined, words).split(FILE_BREAK))
    return {name: [Source(source.path, source.name, next(texts)) for source in folder] for name, folder in sources.items()}


def make_tables(word_list):
    """What the program itself needs for texts from outside: the words as lines "traditional TAB simplified", the longest
    first; and the single characters, each followed by its simplified form."""
    words = {line.words[0]: line.words[1] for line in word_list.lines()}
    characters = [chr(code) for code in range(0x4E00, 0xA000)]
    pairs = {**words, **dict(zip(characters, convert("\n".join(characters), words).split("\n")))}
    changed = [pair for pair in sorted(pairs.items(), key=lambda pair: -len(pair[0])) if pair[0] != pair[1]]
    return ("".join(f"{old}\t{new}\n" for old, new in changed if len(old + new) > 2),
            "".join(old + new for old, new in changed if len(old + new) == 2))


def convert(text, words):
    special = re.compile("|".join([PAGE_ADDRESS, *map(re.escape, sorted(words, key=len, reverse=True))]))
    replacements = iter([words.get(found, found) for found in special.findall(text)])
    converted = subprocess.run(["opencc", "-c", "tw2sp"], input=special.sub(KEPT, text), encoding="utf-8",
                               stdout=subprocess.PIPE, check=True).stdout
    return re.sub(KEPT, lambda _: next(replacements), converted)
