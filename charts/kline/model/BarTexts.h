// The texts of a K-line chart about one bar. A bar is given by its slot.
#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "panekit/tools/ToolTypes.h"
#include "panekit/tools/inspector/InspectWnd.h"

class CStockKey;
class CTAObj;
struct VELHistData;

// the date of a bar, such as "2025/03/14"; for minutes "14日 09:05"
CString FormatBarDate(const VELHistData& bar, int frequency);
// the date of a bar, such as "2025/03/14"; for minutes "03/14 09:05"
CString FormatCursorTime(const VELHistData& bar, int frequency);
// The first rows of an inspector: the date, and for minutes and ticks the time below it.
std::vector<InspectorRow> MakeTimeRows(UINT label, const VELHistData& bar, int frequency, COLORREF color);

class CBarTexts {
public:
    CBarTexts(const CTAObj& model, const CStockKey& symbol, int cursorDecimals = 0)
        : m_model(model)
        , m_symbol(symbol)
        , m_cursorDecimals(cursorDecimals)
    {
    }

    // rows of the floating inspector
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) const;
    CInspectWnd::RowGroups BuildInspectorTexts(int slot) const;                          // rows of the value column
    CString FormatPointText(int slot) const { return FormatPointText(slot, slot - 1); }  // text of the status bar
    CString FormatPointText(int slot, int slotBefore) const;  // includes the change since `slotBefore`; -1: no change
    CString FormatValue(int area, double value) const;

    CString FormatVolume(int slot) const;  // the bar's volume with its unit

    TextTable ExportData() const;  // a row of titles, then one for each bar in view; empty without bars

private:
    InspectorRow MakeRow(UINT label, cstr value) const;
    void AddPrices(int slot, std::vector<InspectorRow>& rows) const;
    void AddOverlays(int slot, std::vector<InspectorRow>& rows) const;
    std::vector<InspectorRow> BuildExportTexts(int slot) const;
    int GetPlace(int slot) const;
    CString FormatChange(int slot, int slotBefore) const;
    CString FormatChangePercent(int slot, int slotBefore) const;

    const CTAObj& m_model;
    const CStockKey& m_symbol;
    int m_cursorDecimals;  // decimals of a price read off the main chart at the cursor
};
