"""Raw files: '146-anything.xml' is found by its number, any other file by its path."""

import re
from xml.parsers import expat

from module import Kind
from source import SourceError

XML_SUFFIXES = (".xml", ".velp", ".vell", ".vels")


def compile_into(module, sources):
    for source in sources:
        if source.path.suffix.lower() in XML_SUFFIXES:
            check_xml(source.text, source.path)
        numbered = re.match(r"(\d+)-", source.name)
        number, name = (int(numbered[1]), "") if numbered else (0, source.name)
        module.add(Kind.RAW, number, source.text.encode(), source.path, name)


def check_xml(text, place):
    try:
        expat.ParserCreate().Parse(text, True)
    except expat.ExpatError as error:
        raise SourceError(f"{place}:{error.lineno}", expat.ErrorString(error.code)) from error
