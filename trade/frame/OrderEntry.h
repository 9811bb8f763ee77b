#pragma once

#include "app/OrderEntryInterface.h"
#include "platform/windows/CmdTarget.h"
#include "trade/frame/AimedPrice.h"
#include "trade/frame/QuoteOrders.h"
#include "ui/trade/OrderGate.h"

class CMenu;
class CTradeBar;
class CTradeDesk;

// A pane of a page that is an order surface. If the user has chosen so, the page in front gets his orders.
class IPageOrderEntry {
public:
    virtual bool TakeOrder(const COrder& order) = 0;
    virtual CTradeBar& GetBar() = 0;

protected:
    ~IPageOrderEntry() = default;
};

// Brings clicks, menu choices and prepared orders of one main frame to the order surface that the user has chosen,
// and the finished orders of its bars to the broker.
class COrderEntry : public CCmdTarget, public IOrderEntry {
public:
    explicit COrderEntry(CTradeDesk& desk)
        : m_desk(desk)
    {
    }

    CTradeDesk& GetDesk() const { return m_desk; }

    void AppendOrderItems(CMenu& menu, const CStockAttr& symbol);  // `menu` is a symbol's menu
    bool FillOrderBar(const COrder& order);   // fills the order bar in front, and shows it if need be
    bool FillPageEntry(const COrder& order);  // fills the mini trade window if the page has no order entry
    void PublishFocus();                      // tells the broker's own program which kind of order the bar is for

    bool IsForBar(const MSG& message) const;  // Alt+B and Alt+S work the order bar from the page, too
    // Call after the code typed on the page has been entered. False: the press has nothing more to do.
    static bool PassPressOn(MSG& press);
    bool PassKeyToBar(const MSG& message);
    bool TakeTypedCode(const MSG& message);  // for a code typed on a list of orders; false: the order bar is hidden
    // The order bar's order, with its account only if the user has chosen that since `since`. If the bar has no
    // product: an order for the page's symbol, empty when that can't be traded.
    COrder GetChosenOrder(std::chrono::steady_clock::time_point since) const;
    CRect GetBarRect() const;               // in screen coordinates; empty while the order bar in front is hidden
    void KeepBarInSight(UINT afterMs = 0);  // moves pinned windows as wide as the screen off the order bar

    BOOL PassQuoteToOrder(CStockKey* symbol, int field, BOOL checkOnly, int surface, int odd) override;
    bool FillByOneClick(const CStockKey* symbol, const std::function<bool(BOOL checkOnly)>& pass) override;
    BOOL PassPriceToOrder(CStockKey* symbol, double price, UINT command, BOOL checkOnly, int surface) override;
    BOOL PassOrdersToMultiEntry(CStockKey* symbol, int field, BOOL checkOnly, cstr priceText,
                                const std::vector<COrder>& orders) override;
    BOOL PlaceSideOrder(cstr symbol, char side, double price) override;
    void PriceToOrder(cstr symbol) override;
    void FollowPage(const CWnd& page, const SymbolChange& change) override;
    BOOL OpenOrderEntry(UINT command, const COrder* order, int surface, int odd) override;
    int SendOrders(COrderTicket ticket);  // not 0: the orders were handed over
    void ShowSentOrders(const std::vector<COrder>& sent) override;
    void OpenTradeViewBySpec(cstr specification) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnOrderCommand(UINT command);

    CString GetTSID() const;
    std::optional<TradedSymbol> FindClickable(const CStockKey* symbol) const;
    std::optional<COrder> FindPageOrder(cstr symbol) const;  // nullopt: the order bar doesn't follow to that symbol
    bool OpenClicked(const TradedSymbol& symbol, UINT command, double price, int surface, int odd);
    bool OpenNew(COrder order, int surface);
    bool Route(const COrder& given, int surface);
    bool IsKeptOut(const COrder& order, int surface) const;  // true: another order is typed there, and stays
    bool Fill(const COrder& order, int surface);
    CTradeBar* GetBarInFront() const;
    CTradeBar* GetBarOn(int surface) const;  // null: the surface is a window of its own
    char GetSideOn(int surface) const;
    void FollowSymbol(const SymbolChange& change);
    void NotifyTradeProgram(char kind, cstr specification);

    CTradeDesk& m_desk;
    std::optional<TradedSymbol> m_menuSymbol;
    CAimedPrice m_aimedPrice;
    bool m_isOneClick = false;                      // FillByOneClick runs
    std::tuple<HWND, CString, CString> m_followed;  // page, symbol, and whose orders the bar is for
};
