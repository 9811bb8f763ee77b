#pragma once

#include "modules/alerts/AlertData.h"
#include "panes/monitor/alerts/AlertGrid.h"
#include "panes/monitor/alerts/AlertRows.h"
#include "panes/monitor/alerts/DUZArrowButton.h"
#include "panes/monitor/alerts/RTMonitorFilterWnd.h"
#include "ui/tabs/DurezuTabCtrl.h"

class CPaneWnd;
class DUZModeData;
struct PrintedTable;

// The day's triggered alerts: a title line with switches, search field and sources; the grid; tabs for all, long and
// short. Changes by the user are stored in the pane's settings.
class CAlertPanel : public CWnd, private IKeloSymbolAlertDataEvent, private IRTMonitorFilterEvent {
public:
    ~CAlertPanel() override { SetActive(false); }

    BOOL Create(CPaneWnd* pane, UINT id);  // creates a hidden window

    void SetActive(bool isActive);  // true: the panel follows the alerts; false: it stops listening for them
    void ShowSettings();
    void ShowSearch();  // puts the search that the settings hold into the search field
    void LayOut();
    void FitColumns();
    void ForgetColumnWidths();
    bool OnKey(UINT key);  // false: the panel does not use this key

    CString GetSymbolAt(CPoint screenPoint) const { return m_grid.GetSymbolAt(screenPoint); }
    std::vector<CString> GetSymbolList() const;  // the symbols in the rows shown
    std::unique_ptr<PrintedTable> PreparePrint(cstr title) const;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT ID_GRID = 9037, ID_TABS = 8426, ID_SCROLL_BAR = 9291, ID_FILTER = 338, ID_SOURCES = 9295;
    static constexpr UINT ID_BY_TIME = 9292, ID_BY_SYMBOL = 9293, ID_LEFT = 8068, ID_RIGHT = 8069;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void OnColorSetChanged();
    void OnVScroll(UINT code, UINT position);
    BOOL OnMouseWheel(UINT flags, short delta);
    void OnTabChosen() { ShowSettings(); }
    void OnRowKind(UINT id);
    void OnSources();
    void OnScrollColumns(UINT id);
    void OnHeaderClicked(GridNotify* clicked);
    void OnColumnSized(GridNotify* notice);
    void OnBorderDoubleClicked(GridNotify*) { ForgetColumnWidths(); }
    void OnRowDoubleClicked(GridNotify* notice);

    // Overrides of IKeloSymbolAlertDataEvent
    using CWnd::OnNotify;
    void OnAlert(const SharedAlert& alert) override;
    void OnNotify(int /*kind*/) override { TakeAlerts(); }
    void OnReset() override;

    // Overrides of IRTMonitorFilterEvent
    void OnFilterChange(FilterMode mode, cstr text) override;

    void TakeAlerts();
    DUZModeData& Settings() const;
    AlertChoice MakeChoice() const;
    void ShowRows(int top);
    void SetTop(int top);
    void LayOutTitle(CRect title);
    void CommitSettings();

    CPaneWnd* m_pane = nullptr;
    bool m_isActive = false;
    CAlertRows m_rows;
    std::vector<int> m_columns;  // the table's columns as MonitorColumn numbers, in the order shown

    CVELTwoStateTextBtn m_byTime, m_bySymbol;
    CRTMonitorFilterWnd m_filter{*this};
    CXTButton m_sources;
    CAlertGrid m_grid;
    CFlatScrollbar m_scrollBar;
    DUZArrowButton m_left{Direction::Left}, m_right{Direction::Right};
    CDurezuTabCtrl m_tabs;
};
