// Draws the rows of both inspector windows.
#pragma once

#include "platform/drawing/DC.h"
#include "ui/marks/InspectorRow.h"

class CColorSet;

const CFont& GetInspectorFont();
int GetMarkWidth();

// Draws the label at the left, shortened if the value needs the room, then the value, and the mark at the right end.
void DrawInspectorRow(CDC& dc, CRect rect, const InspectorRow& row, const CColorSet& colors);
