#pragma once

#include "panekit/framework/SymbolPaneWnd.h"
#include "panes/tick/TickChildWnd.h"
#include "panes/tick/TickTabCtrl.h"

class CTickTitleWnd;

// One symbol's day: a title and up to three views, one of them with tabs. The pane has the symbol's record while its
// tab is in front, and passes quote events on to the views that are shown.
class CTickPaneWnd : public CSymbolPaneWnd, public ITickHost {
public:
    // Returns the kinds that suit a type of symbol, in their order. Without a KindSource, all kinds do.
    using KindSource = std::vector<int> (*)(int symbolType, int subType);
    static void SetKindSource(KindSource source);

    CTickPaneWnd();
    ~CTickPaneWnd() override;

    const std::vector<int>& GetOfferedKinds() const { return m_tabs.GetKinds(); }
    int GetShownKind() const { return m_tabs.GetCurrentKind(); }  // the kind in the tabbed region; 0: none
    void ShowContentKind(int kind);
    CTickChildWnd* GetShownView(int kind) const;

    // Called by the pane's title, CTickTitleWnd
    void ShowPaneMenu(CPoint screenPoint);
    void ShowTypedSymbol(cstr typed);

    // Overrides of ITickHost
    CStockKey* GetStockKey() const override { return m_symbol.get(); }
    CTickModeData& GetTickSettings() const override { return GetSettings<CTickModeData>(); }
    bool IsKindSupported(int kind) const override { return std::ranges::count(m_supportedKinds, kind) > 0; }
    void MarkPageModified(int level) override { SetPageModified(level); }
    void LayoutRegions() override;
    void BroadcastCursorTick(int trade, const CTickChildWnd& sender) override;
    void BroadcastChartSettings(const CTickChildWnd& sender) override;

    // Overrides of CSymbolPaneWnd
    void SetTabActive(BOOL active) override;
    void ApplyModeData(CModeData* edited) override;
    void OnFontChanged() override;
    void OnColorSetChanged() override;
    int OnSyncCommand(int key) override;
    BOOL RunKeyText(CString& code) override;
    BOOL RunKeyCode(UINT key, BOOL& passOn) override;
    CToolPaneBase* GetToolChild() const override;
    BOOL WantsToolKeys(MSG* message) override;
    BOOL PreTranslateMessage(MSG* message) override;
    // Also handles the views' commands.
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    void SetupPane() override;
    void SetupSymbol() override;
    int GetRotationSeconds() const override;
    void PaintBackground(CDC* dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT ID_TITLE = 9114;
    static constexpr UINT ID_TABS = 9115;
    static constexpr UINT_PTR KIND_ROTATION = 1;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize() { LayoutRegions(); }
    void OnTimer(UINT_PTR id);
    void OnKeyDown(UINT key);
    LRESULT OnOtherKeyMessage(WPARAM, LPARAM);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screenPoint);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnLoginEvent();

    // Commands
    void OnTabChosen();
    void OnToggleRotation();
    void OnKind(UINT command);
    void OnUpdateKind(CCmdUI* item);
    void OnToggleTitle();
    void OnUpdateTitle(CCmdUI* item);

    void StartRotation();

    void ChooseKinds();
    void ShowViews();
    void HideViews();
    void ShowView(int kind);
    void HideView(int kind);
    bool IsKindOffered(int kind) const { return m_tabs.KindToTab(kind) >= 0; }
    void StepKind(int step) { ShowContentKind(m_tabs.GetNeighbourKind(step)); }

    // Keys
    bool HandleContentKey(UINT key);
    bool RunCode(int code);
    void OpenVendorModule();
    CTickChildWnd* GetFocusedView() const;
    CToolPaneBase* GetKeyView() const;

    std::vector<int> m_supportedKinds;
    int m_clickedKind = 0;
    std::vector<CRect> m_dividers;

    std::unique_ptr<CTickTitleWnd> m_title;
    CTickTabCtrl m_tabs;
    std::map<int, std::unique_ptr<CTickChildWnd>> m_views;  // the views by kind; holds each that has been shown once
    std::vector<CTickChildWnd*> m_shownViews;
};
