/*
 * Tests which account and which terms an order gets when the connection, the user, the tab or the
 * list of accounts changes. The tests use the OrderBar fixture as a user would, by opening tabs,
 * typing and clicking, and read the result from Draft(), from frame.sent or from the text of the
 * bar. Changes take two steps: first the client logs in or out or gets an account, then EnableDeal
 * or a notification tells the bar. Some tests act between the two steps, while the bar's knowledge
 * is out of date.
 */
#include "modules/trade/logic/StockMgr2.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/BarTesting.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;

TEST_CASE_FIXTURE(OrderBar, "without a connection no form sends, and the support bits choose the tabs")
{
    EnterWaitingPurchase();
    client.TradeLogout();
    Click(Control(Send));  // the client has logged out, but the order bar has not been told yet
    DealMgr()->EnableDeal(FALSE);
    KeepPictures(*bar, "bar-logged-out");
    Open("期貨");
    CHECK_FALSE(Form().CanSend());
    // Covers the click above, made before the bar was told of the logout.
    CHECK(frame.sent.empty());
    CHECK(frame.privateMessages.back() == CTestWindow::Notice{WM_TRADE_FRAME, TradeFrame::PublishFocus});

    Click(Control(Send));
    CHECK(ShowsText(*bar, "目前尚未登入"));

    client.TradeLogin("demo");
    bar->GetActiveTradeDlgDealHelper()->EnableDeal({}, true);
    CHECK_FALSE(ShowsText(*bar, "目前尚未登入"));
    bar->SetSupportTrade(SupportTrade::Securities);
    // The futures tab was open. With securities alone supported, the bar refuses to go back to it
    // and stands at securities.
    CHECK_FALSE(bar->ChangeTrade(TRADE_TYPE::Futures));
    CHECK(bar->GetDealType() == NyT_DEAL::Securities);
    // The purchase entered before the logout is still in its form and can be sent.
    CHECK(SendAndFind(client.stocks).prodId == tsmc);
}

TEST_CASE_FIXTURE(OrderBar,
                  "after a change of user the bar can order, also when its tab was chosen without a connection")
{
    client.TradeLogout();
    DealMgr()->EnableDeal(FALSE);
    // Chooses the securities tab anew while there is no connection, by way of another tab.
    Open("期貨");
    Open("證券");
    client.TradeLogin("demo");
    DealMgr()->EnableDeal(TRUE);
    TradeHub()->SendNotifyWndMsg(WM_OTHER_TRADE_USER, 0, 0);
    // Nothing has been entered since the login, so the account has to come from the notification.
    CHECK(Draft().accountId == client.stocks);
}

TEST_CASE_FIXTURE(OrderBar, "the next user's first order counts lots, though the one before left the bar at odd shares")
{
    Open("零股");
    // Empty on purpose: this run leaves the tab for odd shares in front, the other one puts a
    // futures tab before it.
    SUBCASE("in front") {}
    SUBCASE("behind a future")
    {
        Open("期貨");
    }
    TradeHub()->SendNotifyWndMsg(WM_OTHER_TRADE_USER, 0, 0);
    Type(Symbol, "2330");
    PressKey(VK_RETURN);
    Type(Quantity, "2");
    // 2 lots of 1000 shares each. Were the bar still at odd shares, this would be 2.
    CHECK(Draft().vol == 2000);
}

TEST_CASE_FIXTURE(OrderBar, "a purchase on margin is still one after a new login")
{
    EnterWaitingPurchase();
    // Picked before the logout, so the choice has to outlast both calls of EnableDeal.
    Pick(Credit, "融資");
    client.TradeLogout();
    DealMgr()->EnableDeal(FALSE);
    client.TradeLogin("demo");
    DealMgr()->EnableDeal(TRUE);
    CHECK(SendAndFind(client.stocks).orderType == NyT_OT::Margin);
}

TEST_CASE_FIXTURE(OrderBar, "who has no account of a kind is told so, not asked to choose one")
{
    for (const AccInfo& account : client.service->GetAccounts()) {
        if (account.kind == AccountKind::SubBrokerage)
            client.service->RemoveAccount(account);
    }
    Open("複委託");
    CHECK(ShowsText(*bar, "您沒有複委託帳號"));
}

TEST_CASE_FIXTURE(OrderBar, "of several accounts only the one that is shown gets the order")
{
    // A copy of the first account, so that the two differ in nothing but their id and text.
    AccInfo second = *Form().GetDealHelper().GetAccount();
    second.accountId = second.displayText = "SIM0-0000777";
    COrder order = client.NewOrder(tsmc, NyT_BS::Buy, Lowest(tsmc), 1000);
    order.accountId = second.accountId;
    // The form takes the order although the bar doesn't know its account yet. The click below must
    // then ask for an account and not fall back on the known one.
    REQUIRE(Form().SetOrder(order));
    client.service->AddAccount(second);  // the account is new, and the order bar has not been told of it yet
    Click(Control(Send));
    CHECK(ShowsText(*bar, "請選擇帳號"));
    CHECK(frame.sent.empty());

    DealMgr()->EnableDeal(TRUE);
    // The confirmation is declined each time; frame.sent still shows which account the form gave
    // to the order.
    client.prompts->answer = [] { return false; };
    for (const CString& account : {CString(client.stocks), second.accountId}) {
        // The list shows the first account with a prefix, but the second by its bare id, because
        // displayText was set to that.
        Pick(Account, account == second.accountId ? account : CString("模擬證券 " + account));
        Click(Control(Send));
        CHECK(frame.sent.back().accountId == account);
    }
    Open("零股");
    CHECK(ShowsText(Control(Account), Draft().accountId));
}

TEST_CASE_FIXTURE(OrderBar,
                  "an account that comes with an order is for that order; a chosen one holds for all tabs of its kind")
{
    AccInfo second = *Form().GetDealHelper().GetAccount();
    second.accountId = second.displayText = "SIM0-0000777";
    client.service->AddAccount(second);
    DealMgr()->EnableDeal(TRUE);
    COrder sale = client.NewOrder("2317.TW", NyT_BS::Sell, 0, 1000);
    sale.accountId = second.accountId;
    COrder purchase = client.NewOrder("2317.TW", NyT_BS::Buy, 0, 1000);
    // An order without an account brings none along, so the form has to return to the user's own.
    purchase.accountId.clear();
    // Four ways to end an order that came with its own account. After each of them the form must
    // be back at the account it had before.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"another symbol", [&] { Type(Symbol, "2330"); }},
        {"the clear button", [&] { Click(Control(ClearAll)); }},
        {"Esc", [] { PressKey(VK_ESCAPE); }},
        {"a price for the other side", [&] { REQUIRE(Form().SetOrder(purchase)); }}};
    for (const auto& [what, end] : ends) {
        INFO(what);
        REQUIRE(Form().SetOrder(sale));
        CHECK(Draft().accountId == second.accountId);
        end();
        CHECK(Draft().accountId == client.stocks);
    }
    // Now the user chooses the second account himself. The sale that follows brings the first one,
    // which must be gone again once the order is accepted.
    Pick(Account, second.accountId);
    sale.accountId = client.stocks;
    REQUIRE(Form().SetOrder(sale));
    Type(Price, PriceText(Lowest("2317.TW")));
    Click(Control(Send));
    REQUIRE(ShowsText(*bar, "委託成功"));
    CHECK(Draft().accountId == second.accountId);

    Open("零股");
    Open("證券");
    Pick(Account, second.accountId);
    // Both tabs trade the same kind of account as the one where the choice was made.
    for (const char* tab : {"零股", "興櫃"}) {
        Open(tab);
        CHECK(Draft().accountId == second.accountId);
    }

    // Created before SetTradeUser, so that the choice reaches it from a form that was used after
    // that call.
    CDealHelper fromBeforeLogin(AccountKind::Securities, [] {});
    TradeHub()->SetTradeUser(DealMgr()->GetActServiceTSID(), "user");
    Open("證券");
    Pick(Account, second.accountId);
    fromBeforeLogin.ShareChoice(Form().GetDealHelper());
    // Sets another account, as if the user had chosen it in another window.
    DealMgr()->SetLastAccount(AccountKind::Securities, client.stocks);
    fromBeforeLogin.EnableDeal({}, true);
    // The shared choice outweighs the last account that was set for this kind.
    CHECK(fromBeforeLogin.GetAccount()->accountId == second.accountId);
}

TEST_CASE_FIXTURE(OrderBar,
                  "a tab that is first opened has the account of the others, whatever was chosen in another window")
{
    client.TradeLogout();
    // Makes the bar create new forms, which do not know any account yet.
    TradeHub()->SendNotifyWndMsg(WM_OTHER_TRADE_USER, 0, 0);
    client.TradeLogin("demo");
    DealMgr()->EnableDeal(TRUE);
    AccInfo second = *Form().GetDealHelper().GetAccount();
    second.accountId = second.displayText = "SIM0-0000777";
    client.service->AddAccount(second);
    // This is the trap: a form that is new could take this account instead of the one its
    // neighbours show.
    DealMgr()->SetLastAccount(AccountKind::Securities, second.accountId);
    for (const char* tab : {"期貨", "零股", "興櫃"})
        Open(tab);
    // Draft() belongs to the tab opened last, which is opened here for the first time.
    CHECK(Draft().accountId == client.stocks);
}
