#pragma once

#include "trade/reports/ReportRows.h"
#include "trade/reports/ReportStyles.h"
#include "ui/report/VeltReportCtrl.h"

// A table of orders or fills. It sorts and ticks its rows itself, and highlights changed rows for a while. Its parent
// gets VELT_NM_BUTTON for a row's buttons, and XTP_NM_REPORT_HYPERLINK for a click on a failed order's state.
class CAuthMatchReportCtrl : public CVeltReportCtrl {
public:
    explicit CAuthMatchReportCtrl(ReportSide side);

    // Installs the columns. Also removes all rows if the market or the user has changed.
    void SetStyle(ReportMarket market, ReportStyle style);

    // Functions that fill the table.
    void ShowDay(std::span<const NyTP_QUERYORDER_RECORD> day, const ReportRowOptions& options);
    void ShowChanges(std::span<const NyTP_QUERYORDER_RECORD> records);
    // Removes all rows, and shows `reason` instead. `options` apply to rows added later.
    void ShowNothing(cstr reason = {}, const ReportRowOptions& options = {});
    // SetOutdated shows why the rows may no longer be correct. If `reason` is empty, they are up to date again.
    void SetOutdated(cstr reason);
    cstr GetWhyOutdated() const { return m_whyOutdated; }
    const CReportRows& GetRows() const { return m_rows; }
    bool IsMarked(const COrder& order) const { return m_marks.contains(order.orderKey); }
    const ReportStyle& GetReportStyle() const { return m_style; }

    const COrder* GetOrder(const CXTPReportRow* row) const;  // null if the row shows no order

    void CheckOrders(const std::function<bool(const COrder&)>& isWanted);
    void ToggleCheck(const CXTPReportRow& row);
    void CheckAllItems(bool checked, int column) override;
    bool AreAllChecked(int /*column*/) override { return m_rows.AreAllChecked(); }

    void FitColumns();  // makes columns wider if the visible rows need it
    void Populate() override;

protected:
    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS*, XTP_REPORTRECORDITEM_METRICS*) override {}
    CString GetRecordKey(const CXTPReportRow& row) const override;
    void OnScrolled() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnTimer(UINT_PTR id);

    void InstallColumns();
    void ArrangeColumns();
    void FitColumnsTo(int firstRow, int endRow);
    void Mark(std::span<const CString> keys);
    void SetEmptyText();

    CReportRows m_rows;
    ReportStyle m_style;
    CString m_whyOutdated;
    // When each row changed last, in milliseconds as GetTickCount returns them.
    std::unordered_map<CString, DWORD> m_marks;
};
