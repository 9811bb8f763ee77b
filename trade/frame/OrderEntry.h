#pragma once

#include "app/OrderEntryInterface.h"
#include "platform/windows/CmdTarget.h"
#include "trade/frame/AimedPrice.h"
#include "trade/frame/QuoteOrders.h"
#include "ui/trade/OrderGate.h"

class CMenu;
class CTradeBar;
class CTradeDesk;

// A pane of a page that contains an order form. The user can choose in the settings that orders from a page go to this
// form.
class IPageOrderEntry {
public:
    virtual bool TakeOrder(const COrder& order) = 0;
    virtual CTradeBar& GetBar() = 0;

protected:
    ~IPageOrderEntry() = default;
};

// Passes clicks, menu choices and prepared orders in one main frame to the order form that the user has chosen, and
// sends the finished orders of the frame's order bars to the broker.
class COrderEntry : public CCmdTarget, public IOrderEntry {
public:
    explicit COrderEntry(CTradeDesk& desk)
        : m_desk(desk)
    {
    }

    CTradeDesk& GetDesk() const { return m_desk; }

    // Adds the order commands to the context menu of `symbol`.
    void AppendOrderItems(CMenu& menu, const CStockAttr& symbol);
    bool FillOrderBar(const COrder& order);   // fills the order bar in front, and shows it if need be
    bool FillPageEntry(const COrder& order);  // fills the mini trade window if the page has no order entry
    // Opens the trade view for the kind of order that the order bar shows. If the broker has a trade program of its
    // own, tells that program the kind instead.
    void PublishFocus();

    // True: the order bar handles this key (Alt+B, Alt+S), although the focus is on the page.
    bool IsForBar(const MSG& message) const;
    // Corrects a mouse press on the order bar if a code typed on the page has just changed the bar's form. False:
    // ignore the press.
    static bool PassPressOn(MSG& press);
    bool PassKeyToBar(const MSG& message);
    // Passes a code typed on a list of orders to the order bar; false if the bar is hidden.
    bool TakeTypedCode(const MSG& message);
    // Returns the order in the order bar, or if the bar is empty an order for the page's symbol. The account is set
    // only if the user has chosen it after `since`. The order has no product if the page's symbol can't be traded.
    COrder GetChosenOrder(std::chrono::steady_clock::time_point since) const;
    CRect GetBarRect() const;               // in screen coordinates; empty while the order bar in front is hidden
    void KeepBarInSight(UINT afterMs = 0);  // moves wide pinned windows away from the order bar

    BOOL PassQuoteToOrder(CStockKey* symbol, int field, OrderClick click, int surface, int odd) override;
    BOOL PassPriceToOrder(CStockKey* symbol, double price, UINT command, OrderClick click, int surface) override;
    BOOL PassOrdersToMultiEntry(CStockKey* symbol, int field, OrderClick click, cstr priceText,
                                const std::vector<COrder>& orders) override;
    BOOL PlaceSideOrder(cstr symbol, char side, double price) override;
    void PriceToOrder(cstr symbol) override;
    void FollowPage(const CWnd& page, const SymbolChange& change) override;
    BOOL OpenOrderEntry(UINT command, const COrder* order, int surface, int odd, OrderClick click) override;
    int SendOrders(COrderTicket ticket);  // sends the orders of the ticket to the broker; returns 0 if nothing was sent
    void ShowSentOrders(const std::vector<COrder>& sent) override;
    void OpenTradeViewBySpec(cstr specification) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnOrderCommand(UINT command);

    CString GetTSID() const;
    std::optional<TradedSymbol> FindClickable(const CStockKey* symbol) const;
    // For a click on a price while the quote line is down. A double click is told why it fills no form; false: others.
    bool TellOfLostLine(OrderClick click) const;
    // Makes an order for the page's symbol, for the order bar to show. Nullopt: the bar must not follow the page to
    // this symbol.
    std::optional<COrder> FindPageOrder(cstr symbol) const;
    bool OpenClicked(const TradedSymbol& symbol, UINT command, double price, int surface, int odd, OrderClick click);
    bool OpenNew(COrder order, int surface, OrderClick click);
    bool Route(const COrder& given, int surface, OrderClick click);
    // True if `order` can't replace the order in the form at `surface`, because the user has typed that one.
    bool IsKeptOut(const COrder& order, int surface) const;
    bool Fill(const COrder& order, int surface);
    void TurnToFormFor(const COrder& order);
    CTradeBar* GetBarInFront() const;
    // returns the order bar with the form at `surface`; null: that form is a price ladder, or missing
    CTradeBar* GetBarOn(int surface) const;
    char GetSideOn(int surface) const;
    void FollowSymbol(const SymbolChange& change);
    void NotifyTradeProgram(char kind, cstr specification);

    CTradeDesk& m_desk;
    std::optional<TradedSymbol> m_menuSymbol;
    CAimedPrice m_aimedPrice;
    std::tuple<HWND, CString, CString> m_followed;  // the page, symbol and user that the order bar followed last
};
