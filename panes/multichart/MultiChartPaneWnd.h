#pragma once

#include "panekit/framework/SymbolPaneWnd.h"
#include "panes/multichart/MultiChartBase.h"
#include "panes/multichart/MultiChartModeData.h"

// Small charts of a list's symbols. The pane's own symbol is the one whose menu was opened last.
class CMultiChartPaneWnd : public CSymbolPaneWnd {
public:
    // destroys the window first, because the view still asks for list and settings
    ~CMultiChartPaneWnd() override { DestroyWindow(); }

    CMultiChartBase& GetView() { return m_view; }

    void SetTabActive(BOOL active) override;
    void ApplyModeData(CModeData* edited) override;
    void OnFontChanged() override { m_view.Relayout(); }
    void OnColorSetChanged() override { m_view.Relayout(); }
    BOOL AcceptsSymbol(cstr id) const override;
    void GetDefaultTitle(CString& title, BOOL longForm) const override;
    CToolPaneBase* GetToolChild() const override { return &m_view; }
    // Skips CSymbolPaneWnd, where the page keys change the symbol: here they turn the pages of charts.
    BOOL RunKeyCode(UINT key, BOOL& passOn) override { return CPaneWnd::RunKeyCode(key, passOn); }

protected:
    void SetupPane() override;
    void SetupSymbol() override;
    BOOL OnSymbolSync(cstr text) override;
    BOOL OnListSync(const CListID& list, cstr extra) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize() { m_view.MoveWindow(GetClientRect()); }
    void OnTimer();
    void OnKeyDown(UINT key);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screenPoint);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnLoginEvent();
    void OnRefresh();
    // Disables the commands for the next and the previous symbol, because the pane shows the whole list.
    void OnUpdateStepSymbol(CCmdUI* item) { item->Enable(FALSE); }

    CMultiChartModeData& Settings() const { return GetSettings<CMultiChartModeData>(); }
    void ShowScreen();
    void ReloadList(bool keepsFirst);

    mutable CMultiChartBase m_view{*this};
};
