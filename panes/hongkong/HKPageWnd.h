#pragma once

#include "panekit/framework/SymbolPaneWnd.h"
#include "panes/company/BaseAttrWnd.h"
#include "panes/tick/TabContainerWnd.h"

// Everything about one Hong Kong stock: its name beside two indices, and below them ten views in a fixed arrangement.
// It needs no page of panes and keeps its settings to itself. Its owner hands it the commands.
class CHKPageWnd : public CSymbolPaneWnd, public ITickHost {
public:
    CHKPageWnd();
    ~CHKPageWnd() override;

    BOOL Create(CWnd* parent, UINT id);
    std::function<void()> m_onSymbolChanged;  // called also when the user steps through the list

    void ShowStock(cstr id, const CListID& list = NO_LIST);  // a stock without an analysis gives a notice
    void SetFontSettings(const CFontSize& font);

    // Which tabs are in front: "2;5,0#8,3#" are two places with tabs, the fifth and the eighth.
    CString GetTabState() const;
    void ApplyTabState(cstr text);  // places that `text` does not name stay

    // ITickHost
    CStockKey* GetStockKey() const override { return m_symbol.get(); }
    CTickModeData& GetTickSettings() const override { return GetSettings<CTickModeData>(); }
    bool OpenListedSymbol(cstr id) override;

    // CSymbolPaneWnd
    void SetTabActive(BOOL active) override;
    void OnFontChanged() override;
    void OnColorSetChanged() override;
    BOOL CanOpenSettings(BOOL) const override { return FALSE; }
    BOOL GetListName(CString& text) const override { return HasListedSymbols() && CSymbolPaneWnd::GetListName(text); }
    int OnSyncCommand(int key) override;
    BOOL RunKeyText(CString& code) override;
    CToolPaneBase* GetToolChild() const override;
    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    void SetupPane() override;
    void SetupSymbol() override;
    void PaintBackground(CDC* dc) override;
    void PaintContent(CDC* dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static const CListID NO_LIST;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize() { Arrange(); }
    LRESULT OnKeyMessage(WPARAM, LPARAM);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screenPoint);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnRefresh();

    bool HasAnalysis() const;
    void ShowViews(bool shown);
    void Arrange();
    int GetHeadHeight() const { return CBaseAttrWnd::GetHeight(m_titleFont); }

    CFontSize m_titleFont;
    CBaseAttrWnd m_name{m_symbol, m_titleFont, CBaseAttrWnd::Figures::Hidden};
    std::vector<std::unique_ptr<CTickChildWnd>> m_views;  // the two indices, then the arrangement
    CTickChildWnd* m_clickedView = nullptr;
    bool m_areViewsShown = false;
};
