#!/usr/bin/env python3
"""Fails when two files define a global type of the same name: the linker would silently mix their members."""
import collections
import pathlib
import re
import sys

DEFINITION = re.compile(r"(?:class|struct|enum class|enum) (?:\[\[\w+\]\] )?(\w+)(?: final)?(?: :.*| \{.*)$")


def global_types(text):
    depth = 0
    for line in text.splitlines():
        if line.startswith("namespace") and line.endswith("{"):
            depth += 1
        elif line.startswith("}") and "// namespace" in line or line == "}" and depth and previous == "};":
            depth -= 1
        elif depth == 0 and (found := DEFINITION.match(line)):
            yield found[1]
        previous = line


def main():
    root = pathlib.Path(__file__).resolve().parent.parent
    files_by_type = collections.defaultdict(set)
    for folder in root.iterdir():
        if folder.is_dir() and folder.name not in ("build", "tsplugin", "bench"):  # the last two link apart
            for file in [*folder.rglob("*.h"), *folder.rglob("*.cpp")]:
                for name in global_types(file.read_text(encoding="utf-8")):
                    files_by_type[name].add(str(file.relative_to(root)))
    doubles = {name: files for name, files in files_by_type.items() if len(files) > 1}
    for name, files in sorted(doubles.items()):
        print(f"{name} is defined in {' and '.join(sorted(files))}")
    return 1 if doubles else 0


if __name__ == "__main__":
    sys.exit(main())
