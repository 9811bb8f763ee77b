#pragma once

#include "panes/monitor/MonitorGrid.h"
#include "platform/controls/ToolTipCtrl.h"
#include "ui/alerts/AlertMarks.h"

// The table of triggered alerts. If each symbol has a single row, its alert marks stand behind its name.
class CAlertGrid : public CMonitorGrid {
public:
    void SetRows(std::vector<SharedAlert> rows, AlertDirection tab);
    void ShowMarks(bool show) { m_showsMarks = show; }
    SharedAlert GetAlert(int row) const;  // the alert in row number `row` of the window; null: there is none

    int GetItemCount() const override { return static_cast<int>(m_rows.size()); }
    QuoteCell MakeCell(int item, int field) const override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    CString GetSymbolID(int item) const override { return m_rows.at(item)->symbol; }
    void OnSymbolDoubleClicked(int) override {}  // does nothing, because CAlertPanel filters the alerts by the symbol
    int GetReservedWidth(int column) const override;
    void DrawCell(int row, int column, const CRect& cell, CDC* dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonDown(UINT flags, CPoint point);

    std::vector<SharedAlert> m_rows;
    AlertDirection m_tab = AlertDirection::Any;
    bool m_showsMarks = false;
    CToolTipCtrl m_tips;
};
