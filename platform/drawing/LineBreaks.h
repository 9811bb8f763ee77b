#pragma once

#include <string_view>

// Is its first character one that may not begin a line, such as "，" or "」"?
bool StartsWithClosingMark(std::string_view text);
