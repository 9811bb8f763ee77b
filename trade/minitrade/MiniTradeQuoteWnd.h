#pragma once

#include "market/symbolbox/SymbolEditToolBar.h"
#include "panes/tick/TickHostWnd.h"
#include "trade/minitrade/MiniTradeBaseWnd.h"

class CMiniTradeSettings;
struct COrder;

// The page of one symbol: a symbol box, a line of prices, and the views of the tick pane behind tabs.
class CMiniTradeQuoteWnd : public CMiniTradeBaseWnd {
public:
    static constexpr UINT ID_SEARCH = 25270, ID_SWITCH = 25272, ID_LINK = 25273;

    explicit CMiniTradeQuoteWnd(CMiniTradeSettings& settings)
        : m_settings(settings)
    {
    }

    bool Create(CWnd& parent);  // creates the window hidden
    cstr GetSymbol() const { return m_symbol; }
    void ShowSymbol(cstr id);               // an unknown symbol changes nothing
    void FollowOrder(const COrder& order);  // does nothing unless the window is linked to the forms

    void SetActive(bool isShown) override;
    void SetFontSize(int size) override;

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
    bool m_hasTrades = true;  // m_views has a list of trades
    bool m_isShown = false;
    bool m_wantsSearch = false;  // the next symbol entered opens the search dialog
};
