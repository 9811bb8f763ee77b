#pragma once

#include "modules/records/StockKey.h"
#include "trade/mit/TaskMgr.h"
#include "trade/quickorder/QuickBarWnd4.h"
#include "trade/quickorder/QuickOrderBook.h"
#include "trade/quickorder/QuickTradeInterface4.h"
#include "trade/quickorder/ladder/QTPriceWnd4.h"
#include "trade/quickorder/sidebar/QTSideBar4.h"

// The contents of a quick order window: the quick bar, the ladder below it, and beside that the side bar. It makes and
// sends the orders that these ask for.
class CQuickTradeWnd4 : public CWnd, public CQuickTradeInterface4, private IKeloQTEvent {
public:
    enum Control : UINT { StockSideBar = 1, FuturesSideBar = 2, Ladder = 6632, QuickBar = 6633 };

    CQuickTradeWnd4(CQTModeData4& settings, CTaskMgr& touchOrders);

    void ApplySettings();
    void SaveChoices() { m_bar.SaveChoices(); }
    int GetLeastWidth() const { return m_bar.GetPageWidth(); }  // width of the window without its side bar
    int GetBarHeight() const;

    bool AcceptOrder(const COrder& order);  // takes the order's product, and its account if there is one

    void TradeAtPrices(char side, int priceType, const std::vector<double>& prices, COrderGate::Same same,
                       int typedDay) override;
    void CancelOrders(char side, std::optional<int> ladderPrice) override;
    void DoTradeMIT(char side, double touchPrice) override;
    void CancelMITTasks(char side, std::optional<int> ladderPrice) override;
    bool ChangeSymbol(cstr id) override;
    bool TakeCode() override { return m_bar.GetPage().TakeCode(); }
    void RefreshAll() override;
    void RequeryTradeData() override;
    CString GetHoldingSymbols() const override;
    void OnDigitKey(int digit) override { m_bar.GetPage().OnDigitKey(digit); }
    void ToggleSideBar() override;
    void FocusLadder() override { m_ladder.GetGrid().SetFocus(); }
    void FocusLadderInKeyMode() override;

    bool OnFunctionKey(const MSG& message);  // handles Esc, Home and Insert, wherever the focus is
    bool TakeTypedCode(const MSG& message);  // does nothing if the user has chosen keys that send orders
    void DropCode() { m_bar.GetPage().DropCode(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnDestroy();
    void OnSize(UINT, int, int) { Layout(); }
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnLoginEvent(int kind);
    void OnTradeFrame(int code);
    void OnQTEvent(int, std::vector<CTaskRecord>&) override { ShowTradeData(); }

    bool HasSeenSymbol();
    COrderGate::Asks WhenToAsk() const;
    std::optional<COrder> MakeOrder(char side, int priceType, double price);
    CQTBarInterface4& GetSideBar();
    void ShowQuote();
    void ShowTradeData();
    void Layout();

    CQTModeData4& m_settings;
    CTaskMgr& m_touchOrders;
    CStockKey m_symbol;
    int m_dealType = NyT_DEAL::Securities;
    std::vector<COrder> m_shownTouchOrders;

    CQuickBarWnd4 m_bar{*this, m_settings};
    CQTPriceWnd4 m_ladder{*this, m_settings};
    CQTSideBar4Stk m_stockBar{*this, m_settings};
    CQTSideBar4 m_futuresBar{*this, m_settings};
    CQuickOrderBook m_book{[this] { ShowTradeData(); }};
};
