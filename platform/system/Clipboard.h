// The desktop's clipboard. Setting replaces all that it held.
#pragma once

#include "platform/drawing/Bitmap.h"

#include <optional>

void SetClipboardText(cstr text);
CString GetClipboardText();  // empty when it holds none
bool HasClipboardText();

// Bytes in a format of our own, known by its name.
void SetClipboardData(cstr format, std::string_view bytes);
std::optional<std::string> GetClipboardData(cstr format);
bool HasClipboardData(cstr format);
