/*
 * Puts a CHKPageWnd into the tick pane as one of its views. This window draws nothing itself: it
 * gives the page its whole client area and hands on the symbol, font, commands, keys and scroll
 * messages. UpdatePage is the one place that loads a stock and switches the page on or off.
 */
#include "panes/hongkong/HKPageWnd.h"

#include "modules/records/StockKey.h"

namespace {

constexpr UINT ID_PAGE = 9116;

// The choice depends on type and subtype alone; the exchange is not asked.
bool HasAnalysis(const CStockAttr& symbol)
{
    return IsSpecialSubType16(symbol.GetSymbolType(), symbol.GetSubType());
}

// The Hong Kong page as a view of the tick pane, whose symbol and font it follows.
class CTickHKWnd : public CTickChildWnd {
public:
    // A new symbol counts as shown, so HasContent alone decides whether the page becomes active.
    void OnSymbolChanged() override { UpdatePage(true); }
    void OnShowContent(bool shown) override { UpdatePage(shown); }
    // does nothing, because m_page gets the quote events itself
    void OnNyDDataNotify(int, const NyDNotify&, bool) override {}
    void OnFontChanged() override { m_page.SetFontSettings(GetModeData().m_font); }
    void OnColorSetChanged() override { Invalidate(); }
    CToolPaneBase* GetToolView() override { return m_page.GetToolChild(); }

    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override
    {
        // The page gets a command only if the base class has not handled it.
        return CTickChildWnd::OnCmdMsg(id, code, extra, handlerInfo) || m_page.OnCmdMsg(id, code, extra, handlerInfo);
    }

protected:
    void Draw(CDC&) override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    int OnCreate(CREATESTRUCT* cs)
    {
        // Returning -1 from WM_CREATE makes Windows destroy the window, so the view never exists
        // without its page.
        return CTickChildWnd::OnCreate(cs) == -1 || !m_page.Create(this, ID_PAGE) ? -1 : 0;
    }
    void OnSize() { m_page.MoveWindow(GetClientRect()); }
    LRESULT OnKeyMessage(WPARAM, LPARAM)
    {
        // The handler serves both WM_KEYDOWN and WM_VSCROLL, so it takes the message number from
        // the current message.
        const MSG message = *GetCurrentMessage();
        return m_page.SendMessage(message.message, message.wParam, message.lParam);
    }

    void UpdatePage(bool shown)
    {
        const bool hasPage = shown && HasContent();
        // Font and stock are set before the page becomes active. Without content the page keeps
        // its former stock and is only made inactive.
        if (hasPage) {
            m_page.SetFontSettings(GetModeData().m_font);
            m_page.ShowStock(GetStockKey()->GetID());
        }
        m_page.SetTabActive(hasPage);
        Invalidate();
    }

    CHKPageWnd m_page;
};

const MessageMap CTickHKWnd::s_messages{&CTickChildWnd::s_messages,
                                        {
                                            {WM_CREATE, &CTickHKWnd::OnCreate},
                                            {WM_SIZE, &CTickHKWnd::OnSize},
                                            {WM_KEYDOWN, &CTickHKWnd::OnKeyMessage},
                                            {WM_VSCROLL, &CTickHKWnd::OnKeyMessage},
                                        }};

const TickView<CTickHKWnd> view{TickKind::HongKong, HasAnalysis};

}  // namespace
