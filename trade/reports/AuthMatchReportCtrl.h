#pragma once

#include "trade/reports/ReportRows.h"
#include "trade/reports/ReportStyles.h"
#include "ui/report/VeltReportCtrl.h"

// A report of orders or fills on the screen. It sorts and ticks by itself, and marks for a while what has changed.
// Its parent hears of the buttons of a row (VELT_NM_BUTTON) and of a click on a failure (XTP_NM_REPORT_HYPERLINK).
class CAuthMatchReportCtrl : public CVeltReportCtrl {
public:
    explicit CAuthMatchReportCtrl(ReportSide side);

    void SetStyle(ReportMarket market, ReportStyle style);  // a change of market or user empties the report

    // Rows
    void ShowDay(std::span<const NyTP_QUERYORDER_RECORD> day, const ReportRowOptions& options);
    void ShowChanges(std::span<const NyTP_QUERYORDER_RECORD> records);
    void ShowNothing(cstr reason = {}, const ReportRowOptions& options = {});  // `options` hold for changes that follow
    void SetOutdated(cstr reason);  // `reason`: the rows may have changed since; empty: they are up to date again
    cstr GetWhyOutdated() const { return m_whyOutdated; }
    const CReportRows& GetRows() const { return m_rows; }
    bool IsMarked(const COrder& order) const { return m_marks.contains(order.orderKey); }
    const ReportStyle& GetReportStyle() const { return m_style; }

    const COrder* GetOrder(const CXTPReportRow* row) const;  // null: none

    // Ticks
    void CheckOrders(const std::function<bool(const COrder&)>& isWanted);
    void ToggleCheck(const CXTPReportRow& row);
    void CheckAllItems(bool checked, int column) override;
    bool AreAllChecked(int /*column*/) override { return m_rows.AreAllChecked(); }

    void FitColumns();  // widens the columns to fit the rows in sight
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
    std::unordered_map<CString, DWORD> m_marks;  // when each row changed, by GetTickCount
};
