// How the text of a note is laid out and drawn.
#pragma once

#include "panekit/tools/drawings/ToolData.h"
#include "platform/drawing/DC.h"

CFont MakeNoteFont(const NoteInfo& note);

// Splits the text at line ends and wherever `width` is reached.
std::vector<CString> LayoutNoteText(cstr text, const CFont& font, int width);

// Draws as many lines as fit into the box.
void DrawNote(CDC& dc, CRect box, const NoteInfo& note);
