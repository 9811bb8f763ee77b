// Report cells that only show a value.
#pragma once

#include "platform/report/ReportRecordItem.h"

#include <limits>

// The name of a product, with its id as tool tip.
struct CReportRecordItemProdID : CXTPReportRecordItemText {
    explicit CReportRecordItemProdID(cstr name, cstr id = "")
        : CXTPReportRecordItemText(name)
    {
        SetTooltip(id);
    }
};

// A number with separators between the thousands.
class CReportRecordItemNumber : public CXTPReportRecordItemNumber {
public:
    static constexpr double INVALID = std::numeric_limits<double>::lowest();  // shows as "--" and sorts first

    explicit CReportRecordItemNumber(double value = 0, int decimals = 0);

    void SetTrimValue(bool trim) { m_trims = trim; }  // drops needless zeros at the end
    void SetInvalidValueShowSpace(bool blank) { m_blanksInvalid = blank; }

    CString GetCaption(const CXTPReportColumn* column = nullptr) const override;

private:
    bool m_trims = false;
    bool m_blanksInvalid = false;
};

// A cell whose whole text is a link, even after the text has changed.
template <class Item>
class CReportRecordItemHyperlink : public Item {
public:
    using Item::Item;

    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override
    {
        Item::GetItemMetrics(args, metrics);
        this->RemoveAllHyperlinks();
        this->AddHyperlink({0, metrics->strText.GetLength()});
    }
};
