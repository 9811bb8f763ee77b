#pragma once

#include "platform/controls/InPlaceEdit.h"
#include "platform/controls/PaintedCells.h"
#include "platform/controls/RowSelection.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/report/ReportHeader.h"
#include "platform/report/ReportPaintManager.h"
#include "platform/report/ReportRow.h"

#include <deque>
#include <functional>
#include <unordered_map>

// Notifications with an XTP_NM_REPORTRECORDITEM; NM_CLICK, NM_DBLCLK, NM_RCLICK, NM_RDBLCLK and NM_KEYDOWN have one,
// too.
constexpr int XTP_NM_REPORT_HEADER_RCLICK = -51, XTP_NM_REPORT_SELCHANGED = -52, XTP_NM_REPORT_CHECKED = -53;
constexpr int XTP_NM_REPORT_HYPERLINK = -54, XTP_NM_REPORT_COLUMNORDERCHANGED = -55,
              XTP_NM_REPORT_SORTORDERCHANGED = -56;
constexpr int XTP_NM_REPORT_VALUECHANGED = -57;

// XTP_NM_REPORTRECORDITEM: members that do not apply are null.
struct XTP_NM_REPORTRECORDITEM {
    NMHDR hdr;
    CXTPReportRow* pRow = nullptr;
    CXTPReportRecordItem* pItem = nullptr;
    CXTPReportColumn* pColumn = nullptr;
    int nHyperlink = -1;
    CPoint pt;       // in screen coordinates
    UINT nVKey = 0;  // the key of NM_KEYDOWN; a non-zero result keeps it from the report
};

// A table of records whose cells paint themselves. It can be sorted, and is a tree where records have children.
//
// A click counts for the record (GetRecordKey) that was painted under the press. While a button is held on the rows or
// a cell is being edited, all changes of the rows wait. Rows under the pointer are not sorted anew.
class CXTPReportControl : public CRowView {
public:
    CXTPReportControl();

    // Columns and look
    template <class Column>
    Column* AddColumn(std::unique_ptr<Column> column)
    {
        return static_cast<Column*>(m_columns.Add(std::move(column)));
    }
    CXTPReportColumn* AddColumn(int itemIndex, cstr caption, int width, UINT alignment = DT_LEFT);
    CXTPReportColumns* GetColumns() { return &m_columns; }
    void SetReportHeader(std::unique_ptr<CXTPReportHeader> header);
    void ShowHeader(bool show);
    CXTPReportPaintManager* GetPaintManager() const { return m_paintManager.get(); }
    void SetPaintManager(std::unique_ptr<CXTPReportPaintManager> manager);
    // The width of the column's widest text, including its title; in virtual mode only of the rows in sight.
    virtual int CalcMaxItemWidth(CXTPReportColumn& column);

    virtual void OnColumnsArranged() {}  // called when the user has sized or moved a column, or sorted by it

    // AddRecord adds a record. Changes of the records are shown by Populate, which keeps the same records selected and
    // the same record on top.
    template <class Record>
    Record* AddRecord(std::unique_ptr<Record> record)
    {
        return m_records.Add(std::move(record));
    }
    CXTPReportRecords* GetRecords() { return &m_records; }
    // Shows `count` rows with the one record `prototype`, whose GetItemMetrics gives the texts; the owner sorts them.
    // Null ends virtual mode.
    void SetVirtualMode(std::unique_ptr<CXTPReportRecord> prototype, int count);
    void SetVirtualCount(int count);
    bool IsVirtualMode() const { return m_prototype != nullptr; }
    virtual void Populate();
    void RedrawControl() { RowsChanged(); }
    void ResetContent();  // removes all records and rows at once, without Populate

    // Runs `change`, in which the owner of virtual rows fills them anew. Waits while the user holds a button on the
    // rows or edits a cell. The selection and the top row stay with their records.
    void ChangeRows(std::function<void()> change);
    std::shared_ptr<void> HoldRows();  // the rows do not change for as long as the returned object exists

    // GetRow and FindRow return null when there is no such row.
    int GetRowCount() const { return CountRows(); }
    CXTPReportRow* GetRow(int index) const;
    CXTPReportRow* FindRow(const CXTPReportRecord* record) const;
    // IsThere is true while the report contains the row's record. The row itself may have been made anew.
    bool IsThere(const CXTPReportRow& row) const;
    void SetTopRow(int index);  // SetTopRow and EnsureVisible do nothing while the user holds a button on the rows
    void EnsureVisible(const CXTPReportRow* row);  // does nothing for null
    void SetExpanded(const CXTPReportRow& row, bool expanded);

    // These functions concern the selection. The owner is notified only when the user changes it, not when the program
    // does.
    void SetMultipleSelection(bool many) { m_allowsMany = many; }
    const CRowSelection& GetSelection() const { return m_selection; }
    CXTPReportRow* GetFocusedRow() const { return GetRow(m_selection.GetFocus()); }
    void SetFocusedRow(const CXTPReportRow* row);  // selects only this row and scrolls to it; null does nothing

    using CRowView::GetRowRect;
    CRect GetHeaderRect() const;
    std::vector<ColumnSpan> GetColumnSpans() const;
    CXTPReportColumn* ColumnAt(int x) const;
    CXTPReportRow* HitTest(CPoint point) const { return GetRow(RowFromPoint(point)); }
    XTP_REPORTRECORDITEM_CLICKARGS CellAt(CPoint point) const;

    // Functions that the report's cells and its header call.
    XTP_REPORTRECORDITEM_METRICS GetCellMetrics(const XTP_REPORTRECORDITEM_ARGS& cell, CDC* dc = nullptr);
    CEdit* EditItem(const XTP_REPORTRECORDITEM_ARGS& cell);
    void EndEdit() { m_cellEdit.Accept(); }
    // Tells the report's owner. False: the handler has destroyed this window.
    bool NotifyOfCell(int code, const XTP_REPORTRECORDITEM_CLICKARGS& cell, int hyperlink = -1) const;

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    virtual std::unique_ptr<CXTPReportRow> CreateRow() const { return std::make_unique<CXTPReportRow>(); }
    virtual void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS*, XTP_REPORTRECORDITEM_METRICS*) {}
    // Names the record of a row. In virtual mode that is the row's number, unless a derived class knows a better key.
    virtual CString GetRecordKey(const CXTPReportRow& row) const;

    // GetUsersChange returns ChangeBy::User, because a press may send the order in its row and so remove the row. The
    // second click of a double click must not send the order that takes its place.
    ChangeBy GetUsersChange() const override { return ChangeBy::User; }
    // These functions are for painting; most are defined in ReportControlView.cpp.
    int CountRows() const override { return IsVirtualMode() ? m_virtualCount : static_cast<int>(m_rows.size()); }
    int MeasureRow(int index) const override;
    void DrawRow(CDC& dc, int index, const CRect& rect) override;
    CRect GetRowsArea() const override;
    int GetContentWidth() const override;
    void OnScrolled() override { EndEdit(); }
    CString GetEmptyText() const override { return m_paintManager->m_strNoItems; }
    void Paint(CDC& dc) override;
    void PreSubclassWindow() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Handlers of the user's input, defined in ReportControlInput.cpp.
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnPressMissed();
    void OnLButtonUp(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnRButtonDown(UINT flags, CPoint point);
    void OnRButtonUp(UINT flags, CPoint point);
    void OnRButtonDblClk(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave();
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnTimer(UINT_PTR id);

private:
    static constexpr UINT_PTR letGoTimer = 1380;

    // Press: where a mouse button went down.
    struct Press {
        CString rowKey;
        bool counts = false;  // true: the row was there long enough for the user to aim at it, so his press counts
        bool isDown = false;
    };

    // Sorting: the column and the direction by which the rows stand now.
    struct Sorting {
        const CXTPReportColumn* column = nullptr;
        bool increasing = true;
        bool operator==(const Sorting&) const = default;
    };

    std::shared_ptr<CXTPReportRow> MakeRow(std::shared_ptr<CXTPReportRecord> record, int index, int depth) const;
    void FillRows();
    void AppendRows(const CXTPReportRecords& records, int depth, const std::unordered_map<CString, int>& oldPlaces);
    bool IsHeld() const;
    void ApplyChanges();
    bool EditBeside(bool isBackwards);
    bool IsForMissedEntry(const MSG& message) const;
    void KeepPlaces(const std::function<void()>& change);
    void NotePress(const XTP_REPORTRECORDITEM_CLICKARGS& cell);
    bool IsPressed(const XTP_REPORTRECORDITEM_CLICKARGS& cell) const;
    void NotePicture();
    bool IsBefore(const CXTPReportRecord& first, const CXTPReportRecord& second) const;
    XTP_REPORTRECORDITEM_ARGS DescribeCell(CXTPReportRow& row, const ColumnSpan& span, const CRect& rowRect) const;
    int MeasurePreview(const CXTPReportRecord& record) const;
    void DrawCell(CDC& dc, const XTP_REPORTRECORDITEM_ARGS& cell, bool hot);
    bool ChooseByUser(int index, CRowSelection::Way way);
    bool IsOnTreeButton(const XTP_REPORTRECORDITEM_CLICKARGS& cell) const;

    CXTPReportColumns m_columns;
    std::unique_ptr<CXTPReportHeader> m_header;
    std::unique_ptr<CXTPReportPaintManager> m_paintManager;
    CXTPReportRecords m_records;
    std::vector<std::shared_ptr<CXTPReportRow>> m_rows;
    std::shared_ptr<CXTPReportRecord> m_prototype;
    int m_virtualCount = 0;
    mutable std::unordered_map<int, std::shared_ptr<CXTPReportRow>>
        // rows of virtual mode by their index; each is made when it is asked for, and kept until the next paint
        m_virtualRows;
    CRowSelection m_selection;
    int m_gap = -1;  // index of the focused row before it was removed; -1: it was not removed
    CInPlaceEdit m_cellEdit;
    CToolTipCtrl m_tips;
    Press m_press;
    std::weak_ptr<void> m_hold;
    std::deque<std::function<void()>> m_changes;  // changes of the rows that wait until IsHeld() is false
    bool m_willFill = false;                      // a call of Populate waits in m_changes
    Sorting m_sorting;
    // true: changed rows under the pointer keep their places, and are sorted anew once it has left.
    bool m_isSortingOld = false;
    bool m_showsHeader = true;
    bool m_allowsMany = true;
};
