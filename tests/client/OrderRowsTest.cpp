/*
 * Checks single rows of the list of several orders: what typing makes of the order behind a row,
 * what the row shows, and when a press on its send button is asked about first. Most cases type
 * into a cell with TypeIntoRow, which leaves the cell open until a key or click ends it, and then
 * compare the order's fields or count the orders at the broker. Volumes are held in shares, so for
 * whole lots a typed 3 is 3000. The cases about aiming use a CSeenPicture, which holds for the
 * scope it stands in and sets the times by which a press is judged. The last case calls the
 * functions of OrderEdits directly.
 */
#include "modules/trade/logic/DealMgr.h"
#include "platform/settings/FileProblems.h"
#include "platform/windows/SeenPicture.h"
#include "services/Session.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/MultiOrderTesting.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/orderentry/OrderEdits.h"
#include "trade/orderentry/OrderRow.h"
#include "trade/orderentry/ViewTradeM.h"

using namespace std::chrono_literals;

TEST_CASE_FIXTURE(Multi, "a row is sent as it was typed, or neither it nor its list is")
{
    const int volume = GetOrderGridKinds()[0].FindItem(OrderField::Volume);
    HandOver({NewOrder("2317.TW", NyT_TT::WholeLots, 3)});
    // Each text is refused, and 600 is too although it is a plain number. The text has to stay in
    // the cell and in the preview as typed, so the user sees what was refused and not a corrected
    // value.
    for (const CString typed : {"1,01", "2.5", "1e3", "-5", "0", "600", ""}) {
        INFO(typed);
        TypeIntoRow(View(), OrderField::Volume, typed);
        ExpectMessage(typed.empty() ? "請填入委託數量" : typed);
        CHECK(!View().SendCheckedOrders());
        CHECK(View().GetRows().at(0)->GetItem(volume)->GetCaption() == typed);
        CHECK(View().GetRows().at(0)->GetPreviewText().Contains(typed));
    }
    CHECK(CountOrdersAtBroker() == 0);

    // Full-width digits, as an input method gives them, count as digits: 10 lots become 10,000
    // shares. The check is made inside the confirmation, so the order is already right when the
    // user is asked about it.
    TypeIntoRow(View(), OrderField::Volume, "１０");
    prompts->answer = [&] {
        CHECK(View().GetRows().at(0)->GetOrder().vol == 10'000);
        return true;
    };
    CHECK(View().SendCheckedOrders());
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Multi, "a row names the terms that its list has no column for")
{
    // Each order differs from a usual one in terms that have no column. They must stand behind the
    // product's name or in the row's text, or the user would send them unseen.
    COrder shares = NewOrder("2330.TW"), overseas = NewOrder("0005.HK", NyT_TT::SubBrokerage);
    shares.cond = NyT_COND::ImmediateOrCancel;
    overseas.priceType = NyT_PT::LongLivedLimit;
    overseas.payType = NyT_PAY::HomeMoney;
    HandOver({shares});
    CHECK(ShowsText(View(), "台積電 IOC"));
    HandOver({overseas});
    CHECK(ShowsText(View(GroupKind::SubBrokerage), "長效單 台幣"));
}

TEST_CASE_FIXTURE(Multi, "a row shows no last price before the day's first trade")
{
    HandOver({NewOrder("2317.TW")});
    const COrderRow& row = *View().GetRows().at(0);
    const int last = GetOrderGridKinds()[0].FindItem(OrderField::Last);
    // A real price has to be there first. Otherwise the dashes below could be those of a row that
    // had never received one.
    CHECK(PumpUntil([&] { return ToDouble(row.GetItem(last)->GetCaption()) > 0; }));
    REQUIRE(CEmbeddedServices::Shared()->Do("time 20250304-085500").starts_with("ok"));
    CHECK(PumpUntil([&] { return row.GetItem(last)->GetCaption() == "--"; }));
}

TEST_CASE_FIXTURE(Multi, "a row whose price can't be read is still there after a restart")
{
    HandOver({NewOrder("2317.TW", NyT_TT::WholeLots, 3)});
    // Enter ends the edit with a text that is no price, so the row is saved in that state.
    TypeIntoRow(View(), OrderField::Price, "61-5");
    PressKey(VK_RETURN);
    Start();
    // The unreadable price must not make the saved file count as damaged, and the volume of 3000
    // must come back with the row. The price is still refused on sending, so the fault is not lost
    // over the restart.
    CHECK(TakeFileProblems().empty());
    REQUIRE(View().GetRows().size() == 1);
    CHECK(View().GetRows()[0]->GetOrder().vol == 3000);
    ExpectMessage("價格");
    CHECK(!View().SendCheckedOrders());
}

TEST_CASE_FIXTURE(Multi, "a row that had just moved when its quantity was to be typed does not go by the next press")
{
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW")});
    CViewTradeM& view = View();
    const CWnd& grid = *view.GetDlgItem(CViewTradeM::Grid);
    // Lets the grid stand for at least timeToAim, so that the removal below is the only recent
    // move.
    REQUIRE(PumpUntil([&] { return StandsSince(grid) < std::chrono::steady_clock::now() - CSeenPicture::timeToAim; }));
    REQUIRE(ShowsText(view, "送出"));
    const CBucketTabItem& tab = *GetBucketOrderMgr()->GetTabs("V", BucketType::Securities).at(0);
    // Removing the first order moves the second into its place. Whoever was aiming at the first
    // row now hits another product.
    GetBucketOrderMgr()->RemoveOrder({}, CString(tab.key), view.GetRows().at(0)->GetOrder().bucketKey);
    PumpMessages();
    const auto moved = std::chrono::steady_clock::now();
    // Runs `act` as if `wait` had passed since the move. The picture is a local object and so
    // covers only this one act.
    const auto after = [&](std::chrono::milliseconds wait, const std::function<void()>& act) {
        REQUIRE(ShowsText(view, "送出"));
        const CSeenPicture picture(moved, moved + wait);
        act();
    };
    // 100 ms after the move is too soon to have seen it, so the 53 may have been meant for the row
    // that is gone.
    after(100ms, [&] { TypeIntoRow(view, OrderField::Volume, "53"); });
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    // Declines the first question and accepts any later one, so the count of questions and that of
    // orders tell together how a press was treated.
    prompts->answer = [&] { return ++questions > 1; };
    // The press itself comes late enough, at 1500 ms, but the quantity was typed too early. So the
    // row is asked about even with confirmations off.
    after(1500ms, [&] { ClickCell(view, OrderField::Send); });
    CHECK(questions == 1);
    CHECK(CountOrdersAtBroker() == 0);
    // The user has now been asked about this row, and the grid has stood for long. The press sends
    // without a second question.
    const auto later = std::chrono::steady_clock::now() + 3s;
    const CSeenPicture picture(later, later);
    ClickCell(view, OrderField::Send);
    CHECK(questions == 1);
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Multi, "a row does not go by the next press when that on its side only closed a list")
{
    HandOver({NewOrder("2317.TW")});
    CViewTradeM& view = View();
    const CWnd& grid = *view.GetDlgItem(CViewTradeM::Grid);
    REQUIRE(ShowsText(view, "送出"));
    std::this_thread::sleep_for(CSeenPicture::timeToAim);
    // The click on the quantity's corner opens a list, and this handler clicks the side while that
    // is open. That click only closes the list and leaves the side as it was, which the user may
    // not have noticed.
    WhenModal([&](CWnd&) { Click(grid, CellOf(view, OrderField::Side).CenterPoint()); });
    Click(grid, CellOf(view, OrderField::Volume).BottomRight() - CSize(8, 8));
    const auto closed = std::chrono::steady_clock::now();
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    prompts->answer = [&] { return ++questions > 1; };
    // Both presses are given the same times, so only the question that was declined in between
    // sets them apart: the first sends nothing, the second sends without asking.
    for (const int orders : {0, 1}) {
        const CSeenPicture picture(closed + 300ms, closed + 300ms);
        ClickCell(view, OrderField::Send);
        CHECK(CountOrdersAtBroker() == orders);
        CHECK(questions == 1);
    }
}

TEST_CASE_FIXTURE(Multi,
                  "a row whose quantity lies under a pinned window is confirmed, also where that is switched off")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    HandOver({NewOrder("2317.TW")});
    CViewTradeM& view = View();
    int questions = 0;
    // The count is at least 1 here, so this declines every question. An order can reach the broker
    // only by a press that asks nothing.
    prompts->answer = [&] { return ++questions == 0; };
    CRect quantity = CellOf(view, OrderField::Volume);
    view.GetDlgItem(CViewTradeM::Grid)->ClientToScreen(&quantity);
    CTestWindow pinned;
    pinned.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    // The window first covers the quantity, and the press is asked about. Then it is one cell
    // lower, the quantity can be read, and the order goes while the count of questions stays at 1.
    for (const auto& [place, orders] : {std::pair{quantity, 0}, {quantity + CSize(0, quantity.Height()), 1}}) {
        pinned.MoveWindow(place);
        ClickCell(view, OrderField::Send);
        CHECK(CountOrdersAtBroker() == orders);
        CHECK(questions == 1);
    }
}

TEST_CASE_FIXTURE(Multi, "a row that is sent while its price is being typed goes with the condition that it shows")
{
    COrder future = NewOrder("FITXN*1.TF", NyT_TT::Futures);
    // Taken before SetToMarket changes the order's terms. At 500 below the price the order is not
    // filled at once, so its condition decides what becomes of it.
    const CString lower = std::to_string(static_cast<int>(future.price) - 500);
    OrderEdits::SetToMarket(future, ViewEdition::First);
    HandOver({future});
    TypeIntoRow(View(GroupKind::Derivatives), OrderField::Price, lower, 1);
    // The click comes while the price is still being typed. Had the typed limit quietly changed
    // the condition to RestOfDay, as SetPriceType does, the order would wait and not be counted as
    // cancelled.
    Click(*View(GroupKind::Derivatives).GetDlgItem(CViewTradeM::SendTicked));
    // an immediate-or-cancel order does not wait in the book
    CHECK(CString(CEmbeddedServices::Shared()->Do("orders")).Contains("\"cancelled\":1"));
}

TEST_CASE_FIXTURE(Multi, "who has typed a row's quantity goes on to its price by Tab")
{
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW")});
    CViewTradeM& view = View();
    const double price = view.GetRows()[0]->GetOrder().price - 10;
    TypeIntoRow(view, OrderField::Volume, "5");
    PressKey(VK_TAB);
    TypeText(fmt::format("{}", price));
    // Back in the quantity, the 6 replaces the 5 instead of following it: the order has 6000
    // shares and not 56,000.
    PressKey(VK_TAB, WithShift);
    TypeText("6");
    PressKey(VK_RETURN);
    PumpMessages();
    const COrder& order = view.GetRows()[0]->GetOrder();
    CHECK(order.vol == 6000);
    CHECK(order.price == price);
}

TEST_CASE_FIXTURE(Multi, "who is typing into a row goes on with it when the server begins a new session")
{
    HandOver({NewOrder("2317.TW", NyT_TT::WholeLots, 3)});
    // The cell is left open with a 1 in it. The 5 typed after the new login must follow it and
    // make 15 lots. If the edit had been closed or its text selected anew, the result would not be
    // 15,000.
    TypeIntoRow(View(), OrderField::Volume, "1");
    DoRelogin();
    CHECK(PumpUntil(IsSessionLive));
    TypeText("5");
    PressKey(VK_RETURN);
    CHECK(View().GetRows().at(0)->GetOrder().vol == 15000);
}

TEST_CASE_FIXTURE(Multi, "a change of one term of a row takes the others along")
{
    using namespace OrderEdits;
    COrder shares = NewOrder("2330.TW", NyT_TT::OddAfterHours, 800);
    SetTradeType(shares, NyT_TT::WholeLots);
    CHECK(shares.vol == 0);  // 800 shares must not become 800 lots
    // At 1000 shares a lot this would be about 10^12 shares. It is refused, and the volume stays
    // as it was.
    SetShownVolume(shares, 999'999'999);
    CHECK(shares.vol == 0);
    SetShownVolume(shares, 7);
    SetPrice(shares, 123.5, ViewEdition::First);
    SetTradeType(shares, NyT_TT::OddAfterHours);
    // From lots to odd shares the shown number is kept, so 7 lots become 7 shares.
    CHECK(shares.vol == 7);
    CHECK(shares.price == 123.5);  // as typed, not the market's price
    // The fixed price is not the user's to choose, so the typed one is cleared. Going back to
    // whole lots needs a price again and gets a new one.
    SetTradeType(shares, NyT_TT::FixedPrice);
    CHECK(shares.price == 0);
    SetTradeType(shares, NyT_TT::WholeLots);
    CHECK(shares.price > 0);

    // To market means the limit on the far side: up for a buy, down for a sale. A price type that
    // came from SetToMarket turns with the side, while the same one set by SetPriceType stays.
    SetToMarket(shares, ViewEdition::First);
    CHECK(shares.priceType == NyT_PT::LimitUp);
    SetSide(shares, NyT_BS::Sell);
    CHECK(shares.priceType == NyT_PT::LimitDown);
    SetPriceType(shares, NyT_PT::LimitDown, ViewEdition::First);
    SetSide(shares, NyT_BS::Buy);
    CHECK(shares.priceType == NyT_PT::LimitDown);  // chosen by the user

    COrder future = NewOrder("FITXN*1.TF", NyT_TT::Futures);
    SetToMarket(future, ViewEdition::First);
    CHECK(future.cond == NyT_COND::ImmediateOrCancel);
    SetPriceType(future, NyT_PT::Limit, ViewEdition::First);
    CHECK(future.cond == NyT_COND::RestOfDay);
    CHECK(future.IsValid() == ORDER_VALID);

    // A bare order with no product: the condition must follow the price type even when there is
    // nothing to look up.
    COrder combination{.dealType = NyT_DEAL::OptionCombination, .tradeType = NyT_TT::OptionCombination};
    SetToMarket(combination, ViewEdition::First);
    CHECK(combination.cond == NyT_COND::ImmediateOrCancel);
    SetPriceType(combination, NyT_PT::Limit, ViewEdition::First);
    CHECK(combination.cond == NyT_COND::RestOfDay);

    COrder auction = NewOrder("0005.HK", NyT_TT::SubBrokerage);
    SetOrderType(auction, OverseasOrderType::Auction);
    HandOver({auction});
    View(GroupKind::SubBrokerage).SendCheckedOrders();
    // A row leaves the list when its order has gone, so an empty list shows that the auction order
    // was accepted.
    CHECK(View(GroupKind::SubBrokerage).GetRows().empty());
}
