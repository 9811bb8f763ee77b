// The text of a note in its box.
#pragma once

#include "panekit/tools/drawings/ToolData.h"
#include "platform/drawing/DC.h"

CFont MakeNoteFont(const NoteInfo& note);

// Breaks at line ends, and else behind the last character that fits.
std::vector<CString> LayoutNoteText(cstr text, const CFont& font, int width);

// Draws as many lines as the box has room for.
void DrawNote(CDC& dc, CRect box, const NoteInfo& note);
