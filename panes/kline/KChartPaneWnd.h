#pragma once

#include "charts/kline/settings/KChartModeData.h"
#include "charts/kline/window/TABaseWnd.h"
#include "panekit/framework/SymbolPaneWnd.h"
#include "panekit/tools/inspector/InspectWnd.h"
#include "panes/kline/ChartBottomBar.h"

struct VELS_NOTIFY;

// Technical analysis of one symbol: a chart, the value column at its left, scroll bar and buttons below. It holds the
// symbol's record while its tab is in front, keeps the focus, and turns menus, keys and codes into changed settings.
class CKChartPaneWnd : public CSymbolPaneWnd, public IKChartHost {
public:
    CKChartPaneWnd();
    ~CKChartPaneWnd() override;

    CTABaseWnd& GetChartWnd() const { return *m_chart; }
    CMenu MakePaneMenu() const;

    // Overrides of IKChartHost
    CKChartModeData& GetKChartModeData() const override { return GetSettings<CKChartModeData>(); }
    CStockKey* GetStockKey() const override { return m_symbol.get(); }
    CInspectWnd* GetInspectWnd() override { return m_splitter.IsRectEmpty() ? nullptr : &m_inspector; }
    void UpdateScrollBar(int slots, int visible, int first) override;
    void UpdateVertScrollBar(int rows, int visible, int top) override { m_sideBar.SetScrollState(rows, visible, top); }
    void EditFocusedIndicators() override;

    // Overrides of CSymbolPaneWnd
    void SetTabActive(BOOL active) override;
    void ApplyModeData(CModeData* edited) override;
    void OnFontChanged() override { ShowSettings(); }
    void OnColorSetChanged() override;
    int OnSyncCommand(int key) override;
    BOOL RunKeyText(CString& code) override;
    BOOL RunKeyCode(UINT key, BOOL& passOn) override;
    CToolPaneBase* GetToolChild() const override { return m_chart.get(); }
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void SetupSymbol() override;
    int GetRotationSeconds() const override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // a function that changes settings; if it returns false, the changes are dropped
    using Edit = std::function<bool(CKChartModeData&)>;

    // KChartPaneWnd.cpp: symbol, list and events
    int OnCreate(CREATESTRUCT* cs);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void OnRefresh();
    bool CreateChartWnd();  // makes the chart for the chosen type of main chart; false: m_chart already has that type

    // Scrolling and places: KChartPaneLayout.cpp
    void OnHScroll(UINT code, UINT position);
    void OnVScroll(UINT code, UINT position) { m_chart->OnVScroll(code, static_cast<int>(position)); }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp();
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void RecalcLayout();
    bool ShouldShowInspector() const;
    int GetInspectorWidth() const;
    int LimitInspectorWidth(int width) const;

    // KChartPaneInput.cpp: keys and menus
    void OnKeyDown(UINT key);
    LRESULT OnSysKeyDown(WPARAM key, LPARAM);
    LRESULT OnChar(WPARAM character, LPARAM flags);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnButtonMenu(UINT command);
    void OnUpdateFrameKey(CCmdUI* item);
    void OnUpdateStep(CCmdUI* item);
    void ShowComparedSymbolMenu(CPoint screenPoint);
    bool RunKey(UINT key);
    void RunCommand(UINT command);

    // Commands: KChartPaneCommands.cpp
    void OnFrequency(UINT command);
    void OnUpdateFrequency(CCmdUI* item);
    void OnAdjustedPrices();
    void OnMainChart(UINT command);
    void OnUpdateMainChart(CCmdUI* item);
    void OnOverlay(UINT command);
    void OnUpdateOverlay(CCmdUI* item);
    void OnIndicator(UINT command);
    void OnUpdateIndicator(CCmdUI* item);
    void OnRemoveArea();
    void OnUpdateAreas(CCmdUI* item);
    void OnSlice(UINT command);
    void OnMagnifyArea() { m_chart->OnSubChartsChanged(); }
    void OnLogScale();
    void OnSwitch(UINT command);
    void OnUpdateSwitch(CCmdUI* item);
    void OnBarWidth(UINT command);
    void OnExport();
    void OnUpdateExport(CCmdUI* item);
    void OnInspector();
    void OnUpdateInspector(CCmdUI* item);
    int GetMainChartType() const;
    void RestoreAreas();
    void ShowSettings();
    void CommitSettings();

    // Commands that open a dialog: KChartPaneDialogs.cpp
    void OnChooseFrequency();
    void OnChooseMainChart();
    void OnEditIndicator(UINT command);
    void OnUpdateEditIndicator(CCmdUI* item);
    void OnAddSubChart();
    void OnSheet(UINT command);
    void OnUpdatePartOfSheet(CCmdUI* item);
    void OnListedSet(UINT command);
    void OnUpdateListedSet(CCmdUI* item);
    void OnChooseSet();
    void OnSaveSet();
    void OnManageSets();
    void OnUpdateUnlessLocked(CCmdUI* item) { item->Enable(!IsPageLocked()); }
    void OnChooseComparedSymbol();
    void OnSearchSymbol();
    void OnUpdateSearchSymbol(CCmdUI* item);
    void InsertListedSets(CMenu& menu);
    // Lets `edit` change a copy of the settings, and applies the copy. False: nothing was changed, or the pane has been
    // closed meanwhile.
    bool EditCopy(const Edit& edit);

    std::vector<CString> m_listedSets;  // the indicator sets that the last menu offered
    CString m_currentSet;               // the indicator set that was applied or saved last

    std::unique_ptr<CTABaseWnd> m_chart;
    int m_chartType = MainChart::Candles;  // the type that m_chart was made for
    // The former chart, already destroyed. The object stays because the click that replaced the chart may still be
    // handled in it.
    std::unique_ptr<CTABaseWnd> m_lastChart;
    CChartScrollBar m_sideBar;
    CInspectWnd m_inspector;
    CChartBottomBar m_bottomBar;
    CRect m_splitter;  // the splitter between value column and chart; empty while the column is hidden
};
