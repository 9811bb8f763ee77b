// A report whose cells can hold several values, one below the other. A row grows until they fit.
#pragma once

#include "ui/report/VeltReportCtrl.h"

// A cell of several items. Each is drawn in a band of its own, in its own colours.
class CPelmReportRecordItemVariant : public CXTPReportRecordItem {
public:
    // Adds an item in a band of this height; 0: an equal share of the cell.
    template <class Item>
    Item* AddSubItem(std::unique_ptr<Item> item, int bandHeight = 0)
    {
        m_bandHeights.push_back(bandHeight);
        return m_items.AddItem(std::move(item));
    }
    int GetSubItemCount() const { return m_items.GetItemCount(); }
    CXTPReportRecordItem* GetSubItem(int index) const { return m_items.GetItem(index); }
    int GetBandHeight(int index) const { return m_bandHeights.at(index); }

    CString
    GetCaption(const CXTPReportColumn* column = nullptr) const override;  // the items' captions, a line for each
    int Compare(const CXTPReportColumn* column, const CXTPReportRecordItem* other) const override;
    int GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const override;
    void OnDrawCaption(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;

private:
    CXTPReportRecord m_items;
    std::vector<int> m_bandHeights;
};

class CPelmVariantReportRow : public CXTPReportRow {
public:
    int GetHeight() const override;
};

class CPelmVariantReportCtrl : public CVeltReportCtrl {
protected:
    std::unique_ptr<CXTPReportRow> CreateRow() const override { return std::make_unique<CPelmVariantReportRow>(); }
};
