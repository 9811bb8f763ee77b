// Tests of windows in ui/trade and modules/trade/logic that need a broker.
#include "modules/trade/logic/OrderConfirmDlg.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/trade/logic/options/OptionSeries.h"
#include "modules/xml/XmlDoc.h"
#include "platform/windows/SeenPicture.h"
#include "ui/trade/OrderModify.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/BarTesting.h"
#include "ui/trade/layout/LayoutBuilder.h"
#include "ui/trade/layout/VeltAppProp.h"

namespace {

// Runs one modify dialog to its end and returns whether it was closed with OK. DoModal blocks
// until then, so `act` has to be registered with WhenModal beforehand. The dialog writes its
// result into the caller's `order`; nothing reaches the broker until the test passes that order to
// client.Send.
template <class Dialog>
bool Modify(COrder& order, int type, std::function<void(CWnd&)> act)
{
    Dialog dialog(order, nullptr);
    dialog.m_nModifyType = type;
    WhenModal(std::move(act));
    return dialog.DoModal() == IDOK;
}

void Enter(cstr text)
{
    TypeText(text);
    PressKey(VK_RETURN);
}

}  // namespace

TEST_CASE_FIXTURE(BrokerFixture, "a waiting order is reduced twice, repriced and cancelled")
{
    const double lowest = client.PriceOf(tsmc, NyT_PT::LimitDown);
    COrder order = client.NewOrder(tsmc, NyT_BS::Buy, lowest, 5000);
    REQUIRE(client.Send(order));
    // Each pass starts from the order as the broker now has it. 5000 shares are 5 lots, and a
    // reduction must leave fewer than there are, so "5" is refused and the dialog stays open for
    // the second entry. The first pass leaves 3 lots (3000 shares); in the second, "5" is above
    // the limit again and 2 lots remain.
    for (const int lots : {3, 2}) {
        order = client.Orders().at(0);
        REQUIRE(Modify<COrderModifyStock>(order, COrderModify::Quantity, [&](CWnd& dialog) {
            Enter("5");
            CHECK(ShowsText(dialog, "請輸入 1 到"));
            KeepPictures(dialog, "change-quantity");
            Enter(std::to_string(lots));
        }));
        REQUIRE(client.Send(order, AUTH_OPTION::ChangeQuantity));
        CHECK(client.Orders().at(0).curVol == lots * 1000);
    }

    order = client.Orders().at(0);
    // The same dialog refuses two entries before it accepts one: the unchanged price, then a price
    // half a point higher that does not fit the tick size. Up moves on to the next valid price, so
    // that the order ends at `lowest` + 1, as checked after sending.
    REQUIRE(Modify<COrderModifyStock>(order, COrderModify::Price, [&](CWnd& dialog) {
        PressKey(VK_RETURN);
        CHECK(ShowsText(dialog, "價格沒有改變"));
        PressKey('A', WithControl);
        Enter(PriceText(lowest + 0.5));
        CHECK(ShowsText(dialog, "升降單位"));
        PressKey(VK_UP);
        PressKey(VK_RETURN);
    }));
    // The question shows the price that the broker still has, followed by an arrow to the new one,
    // so it must be opened before the change is sent. Esc only closes it: the result of DoModal is
    // not used, and the change is sent below in any case.
    WhenModal([&](CWnd& question) {
        CHECK(ShowsText(question, CTradeFormatUtil::FormatPrice(client.Orders().at(0)) + " → "));
        PressKey(VK_ESCAPE);
    });
    COrderConfirmDlg({&order}, OrderAction::Price, nullptr).DoModal();
    REQUIRE(client.Send(order, AUTH_OPTION::ChangePrice));
    order = client.Orders().at(0);
    CHECK(order.price == lowest + 1);
    order.price = lowest;  // as if the dialog had been opened before this change was answered
    // The caller's copy says `lowest`, but the broker already has `lowest` + 1. Entering `lowest`
    // must therefore count as a change, which shows that the dialog compares with the current
    // order and not with the copy it was given. This price is not sent.
    CHECK(Modify<COrderModifyStock>(order, COrderModify::Price, [&](CWnd&) { Enter(PriceText(lowest)); }));
    REQUIRE(client.Send(order, AUTH_OPTION::Cancel));
    order = client.Orders().at(0);
    CHECK(order.state == OrderState::Cancelled);
    // A cancelled order has nothing left to reduce. Return only brings up the message and leaves
    // the dialog open, so Esc is needed to end DoModal, and Modify returns false.
    CHECK_FALSE(Modify<COrderModifyStock>(order, COrderModify::Quantity, [](CWnd& dialog) {
        PressKey(VK_RETURN);
        CHECK(ShowsText(dialog, "沒有剩餘可改：已成交 0 張，已取消"));
        PressKey(VK_ESCAPE);
    }));
}

TEST_CASE_FIXTURE(BrokerFixture,
                  "of two orders that ask at once, the question that is left has the keys if it lay under the other")
{
    using Clock = CSeenPicture::Time::clock;
    CTestWindow bar, mini;
    COrder order = client.NewOrder(tsmc, NyT_BS::Buy, client.PriceOf(tsmc, NyT_PT::LimitDown), 1000);
    int sent = 0;
    // `sent` counts the questions that were answered with yes, because Confirm runs its last
    // argument only then. The owner decides which window gets the keys back afterwards.
    const auto ask = [&](CWnd& owner) {
        COrderDialogs().Confirm({&order}, OrderAction::New, &owner, {}, [&] { ++sent; });
    };
    // This handler runs inside the question of `bar`, and each ask(mini) opens a second question
    // on top of it. WhenModal is called anew before each one, since it serves the next dialog that
    // opens. Of the four later questions two are answered with IDOK, and `earlier` itself is
    // cancelled, which gives the 2 that is checked after ask(bar).
    WhenModal([&](CWnd& earlier) {
        for (const int answer : {IDOK, IDCANCEL}) {
            WhenModal([&](CWnd& later) { later.SendMessage(WM_COMMAND, answer); });
            ask(mini);
            CHECK(CWnd::GetActiveWindow() == &earlier);
            const CSeenPicture picture(CSeenPicture::Time::max(), Clock::now());
            // The user means these keys for the question that has just closed. They must not answer `earlier`, the
            // dialog below it.
            for (const UINT key : {VK_TAB, VK_RETURN, VK_LEFT, VK_RETURN})
                PressKey(key);
            PressKey('Y', WithAlt);
            CHECK(earlier.ContinueModal());
        }
        // At x = 5000 `earlier` no longer lies under the later question. The user was not looking
        // at it there, so when the later question closes, the keys must return to `mini`, the
        // window that asked, and not to `earlier`.
        earlier.SetWindowPos(nullptr, 5000, 0, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
        for (const int answer : {IDOK, IDCANCEL}) {
            WhenModal([&](CWnd& later) { later.SendMessage(WM_COMMAND, answer); });
            ask(mini);
            CHECK(CWnd::GetActiveWindow() == &mini);
        }
        earlier.SendMessage(WM_COMMAND, IDCANCEL);
    });
    ask(bar);
    CHECK(sent == 2);
    WhenModal([&](CWnd&) {
        WhenModal([](CWnd& later) { later.SendMessage(WM_COMMAND, IDCANCEL); });
        ask(mini);
        // One second after the later question has closed, the Alt+Y that was ignored in the loop
        // above counts as an answer to the question below. It raises `sent` from 2 to 3.
        const CSeenPicture picture(CSeenPicture::Time::max(), Clock::now() + std::chrono::seconds(1));
        PressKey('Y', WithAlt);
    });
    ask(bar);
    CHECK(sent == 3);
}

TEST_CASE_FIXTURE(BrokerFixture,
                  "an order question takes its named answers only, and a press once it can have been read")
{
    enum class Outcome { Open, Declined, Sent };
    using enum Outcome;
    struct Step {
        int after;  // when `key` is pressed, in milliseconds after the question has appeared
        UINT key;   // a key, or the id of a button
        HeldKeys held = NoKey;
    };
    // Alt+Y and Esc work even after 50 ms, because nobody presses them by accident while typing an
    // order. Plain letters, digits, Tab, Space, arrows and Return never answer, however late they
    // come. The buttons ignore clicks at 300 and 400 ms and accept one at 700 ms. A slip such as
    // '1' does not spoil a later Alt+Y.
    const struct {
        std::string name;
        std::vector<Step> steps;
        Outcome outcome;
    } cases[] = {
        {"Alt+Y at once", {{50, 'Y', WithAlt}}, Sent},
        {"Esc at once", {{50, VK_ESCAPE}}, Declined},
        {"typed for the order behind", {{100, '2'}, {200, VK_TAB}, {900, VK_RETURN}, {1000, VK_SPACE}}, Open},
        {"as in the form", {{900, 'S', WithAlt}, {1000, 'Y'}, {1100, VK_LEFT}, {1200, VK_RETURN}}, Open},
        {"an answer behind a slip", {{900, '1'}, {1000, 'Y', WithAlt}}, Sent},
        {"pressed too early", {{300, IDOK}, {400, IDCANCEL}}, Open},
        {"pressed", {{300, IDCANCEL}, {700, IDOK}}, Sent},
    };
    CTestWindow bar;
    COrder order = client.NewOrder(tsmc, NyT_BS::Buy, client.PriceOf(tsmc, NyT_PT::LimitDown), 1000);
    for (const auto& c : cases) {
        INFO(c.name);
        // Declined is what remains if the question closes without running the callback. The
        // handler below sets Open if no step has closed the question, and the callback of Confirm
        // sets Sent.
        Outcome outcome = Declined;
        WhenModal([&](CWnd& question) {
            PumpMessages();
            const auto shown = StandsSince(question);
            for (const Step& step : c.steps) {
                const auto pressed = shown + std::chrono::milliseconds(step.after);
                const CSeenPicture picture(pressed, pressed);
                // Each step needs a question that is still open, so a case also fails if an
                // earlier step than its last one has closed it.
                REQUIRE(question.ContinueModal());
                // IDOK and IDCANCEL are 1 and 2, which are the codes of mouse buttons among the
                // virtual keys. They can't be confused with a keyboard key in a step; the digit
                // '2', for example, is 50.
                step.key == IDOK || step.key == IDCANCEL ? Click(*question.GetDlgItem(static_cast<int>(step.key)))
                                                         : PressKey(step.key, step.held);
            }
            // A question that is still open has to be closed here, or Confirm would not return.
            // Cancelling does not run the callback, so the outcome stays Open.
            if (question.ContinueModal()) {
                outcome = Open;
                question.SendMessage(WM_COMMAND, IDCANCEL);
            }
        });
        COrderDialogs().Confirm({&order}, OrderAction::New, &bar, {}, [&] { outcome = Sent; });
        CHECK(outcome == c.outcome);
    }
}

TEST_CASE_FIXTURE(BrokerFixture, "what is filled stays in the new total, and Esc changes nothing")
{
    COrder order = client.NewOrder("FITXN*1.TF", NyT_BS::Sell, client.PriceOf("FITXN*1.TF", NyT_PT::LimitUp), 6);
    REQUIRE(client.Send(order));
    order = client.Orders(client.futures).at(0);
    // Pretends in the local copy that 2 of the 6 lots are filled. The user enters what is to be
    // left, and the dialog adds what is filled: entering 1 gives a total of 1 + 2 = 3.
    order.matchVol = 2;
    const double price = order.price;
    CHECK_FALSE(Modify<COrderModifyFutOpt>(order, COrderModify::Price, [](CWnd& dialog) {
        PressKey(VK_DOWN);
        KeepPictures(dialog, "change-price");
        PressKey(VK_ESCAPE);
    }));
    CHECK(order.price == price);
    CHECK(Modify<COrderModifyFutOpt>(order, COrderModify::Quantity, [](CWnd&) { Enter("1"); }));
    CHECK(order.vol == 3);

    // With everything filled, no number can be entered that would leave less, so the dialog can
    // only be left with Esc.
    order.matchVol = order.curVol;
    CHECK_FALSE(Modify<COrderModifyFutOpt>(order, COrderModify::Quantity, [](CWnd& dialog) {
        PressKey(VK_RETURN);
        CHECK(ShowsText(dialog, "沒有剩餘可改"));
        PressKey(VK_ESCAPE);
    }));
}

TEST_CASE_FIXTURE(BrokerFixture, "as much is left of an order as was asked for, also when it is filled meanwhile")
{
    const auto now = [&] { return client.Orders(client.futures).at(0); };
    const CFutOptSymbolArray& options = TradeHub()->arrOption();
    const CString option = options.LookupFromTargetID("TXO00.TF")
                               ->GetNearestStrikeList(COrderUtil::GetFitPrice("TXO00.TF", NyT_BS::None))
                               .at(0)
                               .id;
    COrder order = client.NewOrder(option, NyT_BS::Buy, 4.9, 100);  // lower than all asks, so that the order stays open
    REQUIRE(client.Send(order));
    // Makes the broker trade at `price` and waits until the filled volume has grown. The volume is
    // read before the command, because the order may have been filled in part by an earlier call.
    const auto fillSome = [&](cstr price) {
        const int before = now().matchVol;
        client.Do("price " + option + " " + price + " 5");
        REQUIRE(PumpUntil([&] { return now().matchVol > before; }));
    };
    order = now();
    // At first 99 is the most that can be left of 100. A fill lowers that limit while the dialog
    // is open, once the notice has made it look again: with 5 filled it would be 94. Entering 7
    // then means 7 lots still waiting, so the new total would be 12.
    REQUIRE(Modify<COrderModifyFutOpt>(order, COrderModify::Quantity, [&](CWnd& dialog) {
        Enter("100");
        CHECK(ShowsText(dialog, "請輸入 1 到 99"));
        fillSome("4.9");
        TradeHub()->SendNotifyWndMsg(WM_TRADE_NOTICE, 0, 0);
        CHECK(ShowsText(dialog, fmt::format("請輸入 1 到 {}", 99 - now().matchVol)));
        PressKey('A', WithControl);
        Enter("7");
    }));
    REQUIRE(client.Send(order, AUTH_OPTION::ChangeQuantity));
    order = now();
    CHECK(order.curVol - order.matchVol == 7);

    order.matchVol = 0;  // as if the dialog had been opened before the order was filled
    // A change of price must not touch the total. The filled volume in this copy is out of date,
    // and the dialog must not work out a wrong total from it.
    CHECK(Modify<COrderModifyFutOpt>(order, COrderModify::Price, [](CWnd&) { Enter("4.8"); }));
    CHECK(order.vol == now().vol);

    order = now();
    order.vol = order.matchVol + 6;
    // The fill happens while Send is asking, after the new total was worked out to leave 6 lots.
    // That total would now leave fewer, so Send has to refuse although the answer is yes. The
    // comma operator supplies that answer, since fillSome returns nothing.
    client.prompts->answer = [&] { return fillSome("4.8"), true; };
    CHECK_FALSE(client.Send(order, AUTH_OPTION::ChangeQuantity));
    CHECK(client.prompts->problems.at(0).Contains("已成交"));
}

TEST_CASE_FIXTURE(BrokerFixture, "a waiting spread is reduced and repriced below zero, and keeps its legs")
{
    COrder order = client.NewOrder("FITXN*1.TF", NyT_BS::Buy, -500, 3);
    order.dealType = NyT_DEAL::FuturesCombination;
    order.tradeType = NyT_TT::FuturesSpread;
    order.prodId2 = "FITXN*2.TF";
    REQUIRE(client.Send(order));
    order = client.Orders(client.futures).at(0);
    REQUIRE(Modify<COrderModifyFutOpt>(order, COrderModify::Quantity, [](CWnd&) { Enter("2"); }));
    REQUIRE(client.Send(order, AUTH_OPTION::ChangeQuantity));
    order = client.Orders(client.futures).at(0);
    // Down lowers a negative price away from zero, from -500 to -501. The final check also expects
    // the bought spread to sell its first leg and buy its second, after both changes.
    REQUIRE(Modify<COrderModifyFutOpt>(order, COrderModify::Price, [](CWnd& dialog) {
        PressKey(VK_DOWN);
        KeepPictures(dialog, "change-spread");
        PressKey(VK_RETURN);
    }));
    REQUIRE(client.Send(order, AUTH_OPTION::ChangePrice));
    order = client.Orders(client.futures).at(0);
    CHECK(std::tuple(order.GetLegSides(), order.price, order.curVol) == std::tuple(std::pair('S', 'B'), -501, 2));
}

TEST_CASE_FIXTURE(BrokerFixture, "an estimate goes by the order's own terms")
{
    const auto isOption = [](const SharedAttr& attr) { return attr->type == SymbolType::Option; };
    const std::vector<SharedAttr> all = NyDGetAllBaseAttrs();
    // The second search starts behind the first hit, so that the two legs differ. The symbol list
    // must contain at least two options, because both iterators are dereferenced below.
    const auto first = std::ranges::find_if(all, isOption), second = std::find_if(first + 1, all.end(), isOption);
    // Price times multiplier times lots: with a multiplier of 50, this would be 7 * 50 * 2 = 700.
    // The option orders below must all come to this amount, whereas closing a future must come to
    // 0.
    const double premium = 7.0 * (*first)->multiplier * 2;

    COrder closing = client.NewOrder((*first)->id, NyT_BS::Sell, 7, 2);
    closing.offset = NyT_OFFSET::Close;
    CHECK(DealMgr()->EstimateAmount(closing) == premium);
    closing = client.NewOrder("FITXN*1.TF", NyT_BS::Sell, 20000, 2);
    closing.offset = NyT_OFFSET::Close;
    CHECK(DealMgr()->EstimateAmount(closing) == 0);

    COrder bothBought = client.NewOrder((*first)->id, NyT_BS::Buy, 7, 2);
    bothBought.dealType = NyT_DEAL::OptionCombination;
    bothBought.tradeType = NyT_TT::OptionCombination;
    bothBought.prodId2 = (*second)->id;
    bothBought.bs2 = NyT_BS::Buy;
    CHECK(DealMgr()->EstimateAmount(bothBought) == premium);

    // Without a quote, the amount is unknown, and could be above the safety limit.
    CTradeSafeSetting safety;
    safety.stockMask = CTradeSafeSetting::MaxAmount;
    CHECK_FALSE(safety.Allows({.bs = NyT_BS::Buy, .priceType = NyT_PT::Market, .vol = 499000, .prodId = "0000.TW"}));
}

TEST_CASE_FIXTURE(BrokerFixture, "the hint about odd lots comes once")
{
    DealMgr()->ShowTT11Hint(&frame);
    REQUIRE(ShowsText(*TopmostShownWindow(), "零股下單"));
    KeepPicture(*TopmostShownWindow(), "odd-share-hint");
    PressKey(VK_SHIFT);
    DealMgr()->ShowTT11Hint(&frame);
    CHECK(TopmostShownWindow() == &frame);
}

TEST_CASE_FIXTURE(BrokerFixture, "groups and menus of markets that are not offered are left out")
{
    CVeltAppProp groups;
    CHECK_FALSE(groups.InitAppData(SupportTrade::Futures, "NOBODY"));
    REQUIRE(groups.InitAppData(SupportTrade::Futures, {}));
    // Group 501 is for futures or options and one shared bit is enough, so it stays. Groups for
    // securities or for options alone, such as 500 and 502, drop out.
    CHECK(groups.GetGroupIds() == std::vector{501, 507});
    CHECK(groups.GetInitDoc() == 501);
    CHECK_FALSE(groups.FindGroup(500));

    using enum CLayoutBuilder::MenuForm;
    const CString bar = CLayoutBuilder::GetMenuXML(SupportTrade::Futures, {}, CommandBar);
    // The inner parentheses are needed because CHECK can't take apart an expression that contains
    // &&.
    CHECK((bar.starts_with("<TradeMenu2007") && bar.Contains("期權下單") && !bar.Contains("證券下單")));
    CHECK_FALSE(CLayoutBuilder::GetMenuXML(SupportTrade::Futures, {}, Popups).Contains("證券"));
    CXmlDoc sets;
    REQUIRE(sets.LoadString(CLayoutBuilder::GetTradeViewSetXML({})));
    CHECK(sets.GetRoot().select_node("/TarnConfig/TradeViewSet[@ID=21]"));
    CHECK(CLayoutBuilder::GetTradeBookXML({}).Contains("513"));
}

TEST_CASE_FIXTURE(BrokerFixture, "the user's copy of the groups is kept, unless it names a view that there is not")
{
    // Saves a copy with a changed view and reads it again. The result tells which text was used: 1
    // comes from the saved copy, 0 from the plug-in's original.
    const auto afterSaving = [&](cstr viewClass) {
        CVeltAppProp groups;
        REQUIRE(groups.InitAppData(SupportTrade::Securities, {}, DataFolder()));
        groups.FindGroup(500)->Set("InitView", 1);
        groups.FindGroup(500)->GetChild("View-1")->SetText("Class", viewClass);
        REQUIRE(groups.Save());
        REQUIRE(groups.InitAppData(DealMgr()->GetSupportTrade(), {}, DataFolder()));
        // Group 501 was hidden while only securities were chosen, but it must still be in the
        // saved file, so that it appears again when more markets are chosen.
        CHECK(groups.FindGroup(501));
        return groups.FindGroup(500)->Get<int>("InitView");
    };
    CHECK(afterSaving("CViewAccountQuery") == 1);
    CHECK(afterSaving("CViewOfLastYear") == 0);
}

TEST_CASE_FIXTURE(BrokerFixture, "trade colours follow the style unless they were set")
{
    for (const ThemeStyle style : {ThemeStyle::White, ThemeStyle::Black}) {
        SetTheme(Theme::ForStyle(style));
        CHECK(GetColor(ColorIndexVelt::Ground) == GetTheme().panel);
    }
    CTradeColor colors;
    CHECK_FALSE(colors.SetColor(""));
    // The value 255 is red, because a COLORREF keeps red in its lowest byte. "red" is not a
    // number, so colour 5 has to fall back to the ink of the theme.
    REQUIRE(colors.SetColor(R"(<colorset><color ID="4" Value="255"/><color ID="5" Value="red"/></colorset>)"));
    CHECK(colors.GetColor(4) == RGB(255, 0, 0));
    CHECK(colors.GetColor(5) == GetTheme().ink);
}
