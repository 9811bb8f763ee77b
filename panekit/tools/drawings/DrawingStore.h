#pragma once

#include "panekit/tools/drawings/ToolData.h"

// The text in which a pane keeps the drawings of all symbols: "[2330.TW]drawing|drawing[2317.TW]drawing".
// Reading never fails: what is missing keeps its default.
class CDrawingStore {
public:
    static CString FormatDrawing(const ToolData& drawing);
    static ToolData ParseDrawing(cstr text);
    static CString JoinDrawings(const std::vector<ToolData>& drawings);

    static std::vector<ToolData> ParseDrawingSection(cstr symbol, cstr store);
    // Other symbols stay as they are; without drawings the symbol goes.
    static CString ReplaceDrawingSection(cstr symbol, cstr store, cstr drawings);
};
