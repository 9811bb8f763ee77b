// How both inspector windows show a row.
#pragma once

#include "platform/drawing/DC.h"
#include "ui/marks/InspectorRow.h"

class CColorSet;

const CFont& GetInspectorFont();
int GetMarkWidth();

// The label at the left, unless the value needs its room; the value at the right, before the mark.
void DrawInspectorRow(CDC& dc, CRect rect, const InspectorRow& row, const CColorSet& colors);
