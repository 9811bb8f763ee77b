#pragma once

#include "panekit/framework/SymbolPaneWnd.h"
#include "panes/company/BaseAttrWnd.h"
#include "panes/tick/TabContainerWnd.h"

// CHKPageWnd shows everything about one Hong Kong stock: its name beside two indices, and below them ten views in a
// fixed arrangement. It needs no page of panes around it, and no page file stores its settings. Its owner must pass
// commands on to it.
class CHKPageWnd : public CSymbolPaneWnd, public ITickHost {
public:
    CHKPageWnd();
    ~CHKPageWnd() override;

    BOOL Create(CWnd* parent, UINT id);
    // called when another stock is shown, also when the user steps through the list
    std::function<void()> m_onSymbolChanged;

    void ShowStock(cstr id, const CListID& list = NO_LIST);  // shows a notice when the stock has no analysis
    void SetFontSettings(const CFontSize& font);

    // The current tab of each view that has tabs. "2;5,0#8,3#": two views; view 5 shows tab 0, view 8 shows tab 3.
    CString GetTabState() const;
    void ApplyTabState(cstr text);  // chooses the tabs that GetTabState returned as text; other views keep theirs

    // Overrides of ITickHost
    CStockKey* GetStockKey() const override { return m_symbol.get(); }
    CTickModeData& GetTickSettings() const override { return GetSettings<CTickModeData>(); }
    bool OpenListedSymbol(cstr id) override;

    // Overrides of CSymbolPaneWnd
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

    bool HasAnalysis() const;
    void ShowViews(bool shown);
    void Arrange();
    int GetHeadHeight() const { return CBaseAttrWnd::GetHeight(m_titleFont); }

    CFontSize m_titleFont;
    CBaseAttrWnd m_name{m_symbol, m_titleFont, CBaseAttrWnd::Figures::Hidden};
    std::vector<std::unique_ptr<CTickChildWnd>> m_views;  // the two index strips, then the views of LayOutHKPage
    CTickChildWnd* m_clickedView = nullptr;
    bool m_areViewsShown = false;
};
