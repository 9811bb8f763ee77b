#pragma once

#include "pages/view/ChildViewWnd.h"
#include "panes/tick/TickHostWnd.h"

// CTickChartBaseModuleWnd: the base of the bill pages. A derived class makes the head; below it is one view of a bill
// symbol. The page's address may name the symbol.
class CTickChartBaseModuleWnd : public CChildViewWnd {
public:
    // Overrides of CChildViewWnd
    void InitialUpdate() override;
    void OnViewShown(BOOL shown) override;
    BOOL GetCurrentSymbol(CString& id) const override;
    BOOL PreviewKey(UINT key) override;

    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    explicit CTickChartBaseModuleWnd(std::unique_ptr<CTickChildWnd> view);

    virtual void CreateHead() = 0;
    virtual int PlaceHead(int width) = 0;  // places the head in a window of this width, and returns its height
    virtual void SetHeadFont(const CFontSize& font) = 0;
    virtual void OnDateChanged(cstr /*date*/) {}
    // ShowAsked shows `symbol`, which comes from the page's address. If `symbol` is empty or does not suit this page,
    // ShowAsked chooses another one.
    virtual void ShowAsked(cstr symbol) = 0;

    void ShowSymbol(cstr id);
    const CString& GetSymbol() const { return m_symbol; }
    const CFontSize& GetFontSize() const { return m_pane.GetTickSettings().m_font; }
    template <class View>
    View& GetView() const
    {
        return static_cast<View&>(m_pane.GetView());
    }
    void LayOut();

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT IDC_PANE = 9285;

    // Messages
    void OnDestroy();
    void OnKeyDown(UINT key);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnRefresh() { ShowSymbol(CString(m_symbol)); }
    void OnAddToList();
    void OnUpdateAddToList(CCmdUI* item) { item->Enable(m_pane.GetStockKey() != nullptr); }
    void OnColorSetChanged();
    void OnFontsChanged();
    void OnFontSize(UINT command);
    void OnUpdateFontSize(CCmdUI* item) { GetFontSize().OnUpdateFontSizeCmd(item); }
    void PaintGround();

    void ReportDate();

    std::unique_ptr<CTickChildWnd> m_view;  // the view, until m_pane takes it over
    CTickHostWnd m_pane;
    CString m_symbol;
    CString m_date;
};
