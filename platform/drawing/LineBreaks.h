#pragma once

#include <string_view>

// True when the text begins with a character that may not start a line, such as "，" or "」".
bool StartsWithClosingMark(std::string_view text);
