"""String tables: a number and a text on each line."""

from module import Kind
from source import Text, all_lines


def compile_into(module, sources):
    for line in all_lines(sources):
        number, text = read_string(line)
        module.add(Kind.STRING, number, text.encode(), line.place)


def replace_in(module, source):
    for line in source.lines():
        module.remove(Kind.STRING, read_string(line)[0])
    compile_into(module, [source])


def read_string(line):
    if len(line.words) != 2 or not isinstance(line.words[1], Text) or line.children:
        line.fail('a string is written as: NUMBER "text"')
    return line.number(line.words[0]), line.words[1]
