"""Builds the resource module of both languages: compile.py RESOURCES_FOLDER OUTPUT_FOLDER CACHE_FOLDER"""

import sys
from pathlib import Path

import colors
import dialogs
import menus
import pictures
import raw_files
import sounds
import strings
from module import Kind, Module
from simplified import make_tables, to_simplified
from source import Source, SourceError, read_sources

LANGUAGE_FOLDERS = {"strings": strings, "menus": menus, "dialogs": dialogs, "raw": raw_files}


def compile_language(shared, sources, styles, cache):
    module = shared.copy()
    pictures.compile_into(module, sources["pictures"], styles, cache)
    for folder, compiler in LANGUAGE_FOLDERS.items():
        compiler.compile_into(module, sources[folder])
    return module


def main(root, output, cache):
    shared = Module()
    styles = colors.compile_into(shared, root / "colors")
    sounds.compile_into(shared, read_sources(root / "sounds"))
    sources = {folder: read_sources(root / "zh-TW" / folder) for folder in LANGUAGE_FOLDERS}
    sources["pictures"] = read_sources(root / "pictures")  # some are words
    words = Source(root / "zh-CN" / "words.txt")
    simplified_words, simplified_characters = make_tables(words)
    shared.add(Kind.RAW, 0, simplified_characters.encode(), words.path, "simplified-characters.txt")
    traditional = compile_language(shared, sources, styles, cache)

    simplified = compile_language(shared, to_simplified(sources, words), styles, cache)
    simplified.add(Kind.RAW, 0, simplified_words.encode(), words.path, "simplified-words.txt")
    strings.replace_in(simplified, Source(root / "zh-CN" / "strings.txt"))

    traditional.save(output / "velVersion.zh-TW.res")
    simplified.save(output / "velVersion.zh-CN.res")


if __name__ == "__main__":
    try:
        main(*map(Path, sys.argv[1:]))
    except SourceError as error:
        sys.exit(str(error))
