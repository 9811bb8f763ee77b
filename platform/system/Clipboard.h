// The desktop's clipboard. Setting a text or data replaces all that it held.
#pragma once

#include "platform/drawing/Bitmap.h"

#include <optional>

void SetClipboardText(cstr text);
CString GetClipboardText();  // empty when the clipboard holds no text
bool HasClipboardText();

// The text that was marked last, in any program: the middle mouse button pastes it.
void SetMarkedText(cstr text);
CString GetMarkedText();

// Puts bytes on the clipboard in a format of this program, which is known by the name `format`.
void SetClipboardData(cstr format, std::string_view bytes);
std::optional<std::string> GetClipboardData(cstr format);
bool HasClipboardData(cstr format);
