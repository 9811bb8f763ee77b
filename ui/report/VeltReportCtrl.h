#pragma once

#include "platform/report/ReportControl.h"

// Notifications beside those of the report. A changed number or list cell tells XTP_NM_REPORT_VALUECHANGED.
constexpr int VELT_NM_BUTTON = 1376;        // carries a ReportButtonNotice
constexpr int VELT_NM_CHOICE = 1377;        // a tick, a side or a kind of price was chosen
constexpr int VELT_NM_ITEM_PREDRAW = 1383;  // virtual mode: ticks and buttons are to be set up for this row

struct ReportButtonNotice : XTP_NM_REPORTRECORDITEM {
    UINT command = 0;
};

// The report of the trade windows. Columns are named by their item index.
class CVeltReportCtrl : public CXTPReportControl {
public:
    static constexpr int ALL_COLUMNS = -1;

    CVeltReportCtrl();

    // Ticks that are disabled stay as they are.
    virtual void CheckAllItems(bool checked, int column);
    bool CheckItem(const CXTPReportRecord& record, int column, bool checked);
    bool ToggleCheckItem(const CXTPReportRow* row, int column);
    virtual bool AreAllChecked(int column);  // false when there is nothing to tick

    void AdjustColWidth(int column, int margin);  // makes the column as wide as its widest text

    // Order, widths and sorting of the columns that are shown now, as the user left them in a report with the same
    // ones. What he changes is kept from then on.
    void KeepColumns();
    bool HasColumnsOfUser() const;  // false when somebody else has logged in, who keeps his own
    void OnColumnsArranged() override;

    // The places of a row's texts in `window`, for those of the columns that are shown.
    std::vector<CRect> GetPlaces(const CWnd& window, int row, std::span<const int> columns) const;

    // For cells
    CPoint GetPressPoint() const { return m_pressPoint; }
    void NotifyOfButton(UINT command, const XTP_REPORTRECORDITEM_CLICKARGS& cell) const;

protected:
    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS*) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnFontsChanged();

private:
    CPoint m_pressPoint;
    CString m_keptSection;
    CString m_keptColumns;  // name of the stored columns; empty: they are not kept
};
