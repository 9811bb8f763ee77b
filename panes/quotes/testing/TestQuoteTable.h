#pragma once

#include "panes/quotes/QuotePaneWnd.h"

// A quote table that is shown and ready. A market must be there before it: CTestMarket.
class CTestQuoteTable : public CQuotePaneWnd {
public:
    CTestQuoteTable(CWnd& host, const CQuoteModeData& settings, std::optional<CRect> place = {});

    static CQuoteModeData Showing(ListType type, cstr listId, cstr titleId = "_1");

    CQuoteModeData& GetQuoteSettings() const { return GetSettings<CQuoteModeData>(); }
    int ColumnOf(int field) const;  // -1: none

    // As painted in the first grid
    std::vector<std::vector<CString>> ReadCells();  // by row and column
    std::vector<CString> ReadColumn(int field);

    CPoint HeadPoint(int field) const;
    CPoint RowPoint(int row) const;
};
