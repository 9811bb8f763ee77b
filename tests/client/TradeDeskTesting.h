// Helpers for tests of orders and reports in the main frame, in the whole client.
#pragma once

#include "modules/trade/logic/StockMgr2.h"
#include "platform/controls/ComboBox.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "tests/trading/Trading.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/views/VeltView.h"
#include "trade/options/OptionPaneWnd.h"
#include "trade/orderentry/ViewTradeM.h"
#include "ui/trade/bars/FormControls.h"

template <class Pane>
Pane* FindPane(CWnd& window)
{
    auto* pane = dynamic_cast<Pane*>(&window);
    for (const HWND child : window.GetChildren())
        pane = pane ? pane : FindPane<Pane>(*CWnd::FromHandle(child));
    return pane;
}

// Desk: the whole client, with steps of a user who trades in it.
struct Desk {
    using Bar = CTradePaneManager::Bar;
    static constexpr const char* tsmc = "2330.TW";

    CTradeDesk& Get() const { return *client->Frame().GetTradeDesk(); }
    CTradeBar& OrderBar() const { return *Get().GetPaneManager().GetOrderBar(); }
    COrder Entered() const { return OrderBar().GetActiveTradeDlgInterface()->GetOrder(); }
    CWnd& Control(int id) const
    {
        return *dynamic_cast<CWnd&>(*OrderBar().GetActiveTradeDlgInterface()).GetDlgItem(id);
    }

    static bool ClickQuote(cstr id, int field)
    {
        return GetOrderEntry()->PassQuoteToOrder(CStockMgr2::GetNewStockKey(id).get(), field, OrderClick::Double);
    }

    void TypeQuantity(cstr text) const
    {
        Control(FormControl::Quantity).SetFocus();
        PressKey('A', WithControl);
        TypeText(text);
    }

    void Choose(int listId, int code) const
    {
        auto& list = dynamic_cast<CComboBox&>(Control(listId));
        list.SetCurSel(list.FindItemData(code));
        list.SendControlEvent(CBN_SELCHANGE);
    }

    COptionPaneWnd& OpenOptionTable(int onlyField) const
    {
        REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\台指選擇權報價", 0));
        REQUIRE(PumpUntil([&] { return FindPane<COptionPaneWnd>(client->Frame()) != nullptr; }));
        COptionPaneWnd& pane = *FindPane<COptionPaneWnd>(client->Frame());
        COptionModeData settings = pane.Settings();
        settings.m_titleID = {onlyField};
        pane.ApplyModeData(&settings);
        return pane;
    }

    // Puts an order of this account for an emerging stock on the order list
    void PutOnList(cstr accountId) const
    {
        COrder order{.bs = NyT_BS::Buy, .price = 1, .vol = 1000, .prodId = "7801.TE", .accountId = accountId};
        order.dealType = NyT_DEAL::Emerging;
        order.tradeType = NyT_TT::Emerging;
        REQUIRE(Get().HandOverOrders({&order}));
    }

    CViewTradeM& ListFirstAccount() const
    {
        auto* list = FindPane<CViewTradeM>(*Get().GetTradeWorkView().GetActiveView());
        REQUIRE(list);
        auto& accounts = static_cast<CComboBox&>(*list->GetDlgItem(CViewTradeM::AccountList));
        accounts.SetCurSel(1);
        accounts.SendControlEvent(CBN_SELCHANGE);
        return *list;
    }

    CFreshDataFolder folder;
    std::optional<CTestClient> client{std::in_place};
};

inline void TabTo(cstr button)
{
    const auto isThere = [&] { return CWnd::GetFocus()->GetWindowText() == button; };
    // Presses Tab until the button has the focus. While an answer is awaited, the button is disabled and Tab skips it.
    REQUIRE(PumpUntil([&] { return isThere() || (PressKey(VK_TAB), isThere()); }));
}
