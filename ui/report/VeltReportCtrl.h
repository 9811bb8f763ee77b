#pragma once

#include "platform/report/ReportControl.h"

// Notifications in addition to those of the base class. A changed number or list cell sends XTP_NM_REPORT_VALUECHANGED.
constexpr int VELT_NM_BUTTON = 1376;  // a button was clicked; carries a ReportButtonNotice
constexpr int VELT_NM_CHOICE = 1377;  // the user has clicked a check box, or chosen a side or a kind of price
// sent in virtual mode before a row is drawn: the parent must set up its check boxes and buttons
constexpr int VELT_NM_ITEM_PREDRAW = 1383;

struct ReportButtonNotice : XTP_NM_REPORTRECORDITEM {
    UINT command = 0;
};

// The report control of the trade windows. Columns are identified by their item index.
class CVeltReportCtrl : public CXTPReportControl {
public:
    static constexpr int ALL_COLUMNS = -1;

    CVeltReportCtrl();

    // Ticks or unticks the check boxes of a column, except the disabled ones.
    virtual void CheckAllItems(bool checked, int column);
    bool CheckItem(const CXTPReportRecord& record, int column, bool checked);
    bool ToggleCheckItem(const CXTPReportRow* row, int column);
    virtual bool AreAllChecked(int column);  // false if there is no check box

    void AdjustColWidth(int column, int margin);  // makes the column as wide as its widest text

    // Gives the columns the order, widths and sorting that the user last chose for the same set of columns. From then
    // on, stores every change.
    void KeepColumns();
    bool HasColumnsOfUser() const;  // false: another user, who has his own arrangement, has logged in since KeepColumns
    void OnColumnsArranged() override;

    // The rectangles of a row's texts, in client coordinates of `window`. Hidden columns are left out.
    std::vector<CRect> GetPlaces(const CWnd& window, int row, std::span<const int> columns) const;

    // The client position where the mouse was pressed. Cells compare it with that of the click.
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
    CString m_keptColumns;  // name of the stored arrangement; empty: nothing is stored
};
