#pragma once

#include "panes/quotes/QuotePaneWnd.h"

// A quote table for tests, shown and ready. Create a CTestMarket before it.
class CTestQuoteTable : public CQuotePaneWnd {
public:
    CTestQuoteTable(CWnd& host, const CQuoteModeData& settings, std::optional<CRect> place = {});

    static CQuoteModeData Showing(ListType type, cstr listId, cstr titleId = "_1");

    CQuoteModeData& GetQuoteSettings() const { return GetSettings<CQuoteModeData>(); }
    int ColumnOf(int field) const;  // the column that shows `field`; -1: there is none

    // The texts that the first grid has painted
    std::vector<std::vector<CString>> ReadCells();  // the texts of each row, from left to right
    std::vector<CString> ReadColumn(int field);

    CPoint HeadPoint(int field) const;
    CPoint RowPoint(int row) const;
};
