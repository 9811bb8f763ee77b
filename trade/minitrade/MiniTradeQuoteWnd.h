#pragma once

#include "market/symbolbox/SymbolEditToolBar.h"
#include "panes/tick/TickHostWnd.h"
#include "trade/minitrade/MiniTradeBaseWnd.h"

class CMiniTradeSettings;
struct COrder;

// The quote page of one symbol: a box to enter it, a line with prices, and below them the views of the tick pane in
// tabs.
class CMiniTradeQuoteWnd : public CMiniTradeBaseWnd {
public:
    static constexpr UINT ID_SEARCH = 25270, ID_SWITCH = 25272, ID_LINK = 25273;

    explicit CMiniTradeQuoteWnd(CMiniTradeSettings& settings)
        : m_settings(settings)
    {
    }

    bool Create(CWnd& parent);  // creates the window hidden
    cstr GetSymbol() const { return m_symbol; }
    void ShowSymbol(cstr id);               // does nothing if the symbol is unknown
    void FollowOrder(const COrder& order);  // shows the order's symbol if the page is linked to the order forms

    void SetActive(bool isShown) override;
    void SetFontSize(int size) override;

    std::function<void(const CStockAttr&)> m_onSymbolChosen;  // called while the page is linked to the order forms

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSymbolTyped();
    void OnSearch();
    void OnToggleLink();

    void SwitchSymbol(const std::optional<CString>& id);
    void MakeViews(bool withTrades);
    void Subscribe();
    void ShowLink();
    void RecalcLayout();

    CMiniTradeSettings& m_settings;
    CString m_symbol;
    CVELSymbolEditToolBar m_symbolBox;
    CTickHostWnd m_strip;
    std::unique_ptr<CTickHostWnd> m_views;
    bool m_hasTrades = true;  // true: the page shows a list of trades, among other views
    bool m_isShown = false;
    bool m_wantsSearch = false;  // true: the next symbol that the user enters opens the search dialog
};
