#pragma once

#include "panekit/tools/drawings/ToolData.h"

// The text in which a pane stores the drawings of all symbols: "[2330.TW]drawing|drawing[2317.TW]drawing". Reading
// never fails: missing fields keep their defaults.
class CDrawingStore {
public:
    static constexpr std::size_t MAX_DRAWINGS = 1000;  // of one symbol: a chart draws them all at each trade

    static CString FormatDrawing(const ToolData& drawing);
    static ToolData ParseDrawing(cstr text);
    static CString JoinDrawings(const std::vector<ToolData>& drawings);

    // Returns the drawings of `symbol`, but no more than MAX_DRAWINGS.
    static std::vector<ToolData> ParseDrawingSection(cstr symbol, cstr store);
    // Replaces the section of `symbol` in `store`. Without `drawings`, removes it.
    static CString ReplaceDrawingSection(cstr symbol, cstr store, cstr drawings);
};
