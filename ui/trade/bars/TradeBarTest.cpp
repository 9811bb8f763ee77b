
/*
 * Drives the order bar through its controls, as a user would, and checks the draft order, the
 * fields and what is visible. The first cases vary the tab and the window's width to test the
 * layout. The later ones type, search or pass in whole orders, and check what the form takes over,
 * leaves empty or complains about. Within a case the steps build on each other, because the form
 * keeps its entries from one to the next.
 */
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/BarTesting.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;

TEST_CASE_FIXTURE(OrderBar, "in a narrow window an order can still be sent and handed over")
{
    // FitButtons passes over a hidden HandOver button, so handing over has to be enabled before
    // its place is checked below.
    bar->EnableHandOver();
    for (const char* tab : {"證券", "期貨", "期貨價差", "選擇權", "選擇權複式", "複委託"}) {
        // The previous tab left the bar 698 wide. Each tab starts again from the full width.
        bar->MoveWindow({0, 0, 1024, 200});
        Open(tab);
        for (const int width : {1024, 930, 698}) {
            INFO(tab, " ", width);
            bar->MoveWindow({0, 0, width, 200});
            CHECK(Control(Unit).GetRectInParent().right <= Form().GetClientRect().right);
            // FitButtons hides the amount when there is no room for it, so its place counts only
            // while it is visible.
            if (const CWnd& amount = Control(Amount); amount.GetStyle() & WS_VISIBLE)
                CHECK(amount.GetRectInParent().left + 80 <= Form().GetClientRect().right);
            if (CWnd* secondLeg = Form().GetDlgItem(OfLeg(Symbol, 1))) {
                const CRect place = secondLeg->GetRectInParent();
                KeepPictures(*bar, "narrow-" + std::to_string(width) + "-" + std::to_string(bar->GetTrade()));
                // This fails if another control covers the corner or if it lies outside the form.
                // The point is 2 pixels inside because a rectangle's right and bottom edges are no
                // longer part of it.
                CHECK(Form().ChildWindowFromPoint(place.BottomRight() - CSize(2, 2)) == secondLeg);
            }
            for (const int id : {Send, ClearAll, HandOver}) {
                const CRect place = Control(id).GetRectInParent();
                CHECK(place.right <= Form().GetClientRect().right);
                CHECK(Form().ChildWindowFromPoint(place.TopLeft() + CSize(Measure::cellPadding, 1)) == &Control(id));
            }
        }
    }
}

TEST_CASE_FIXTURE(OrderBar, "the button that sends has room for the quantity behind its longest words")
{
    Type(Symbol, "2330");
    Click(Control(Sell));
    Pick(TradeType, "盤後");
    Pick(Credit, "現股先賣");
    Type(Quantity, "499");
    const CWnd& button = Control(Send);
    REQUIRE(button.GetWindowText() == "盤後現股先賣賣出 499 張");
    // ShowSendButton puts 預約 in front when an order would wait. This one doesn't, so the longer
    // text is measured here without being shown.
    CHECK(button.GetFont()->GetTextWidth("預約" + button.GetWindowText()) < button.GetClientRect().Width());
}

TEST_CASE_FIXTURE(OrderBar, "the best five bids and asks are in sight on a small screen too")
{
    bar->MoveWindow({0, 0, 1024, 200});
    Type(Symbol, "2330");
    CWnd& depth = Control(DepthLine);
    CHECK(depth.GetRectInParent().right <= Form().GetClientRect().right);
    // One label is expected for each of the five price levels on either side.
    for (const char* side : {"買", "賣"})
        CHECK(std::ranges::count(GetPaintedTexts(depth), CString(side), &PaintedText::text) == 5);
}

TEST_CASE_FIXTURE(OrderBar, "the day's lower limit is the last of the quotes, and in sight")
{
    bar->MoveWindow({0, 0, 1366, 200});
    for (const char* tab : {"證券", "期貨", "選擇權", "複委託"}) {
        Open(tab);
        CHECK_MESSAGE(ShowsText(*bar, "跌停"), tab);
    }
}

TEST_CASE_FIXTURE(OrderBar, "a price never outlives its symbol, and the quote follows the market")
{
    EnterWaitingPurchase();
    Type(Symbol, "2317");
    // The price entered for the earlier symbol must be gone, replaced by the one that fits 2317.
    CHECK(Draft().price == COrderUtil::GetFitPrice("2317.TW", NyT_BS::None));

    Pick(PriceType, "市價");
    // Prepared before the click, because a modal dialog keeps the click from returning until it is
    // closed.
    WhenModal([](CWnd& dialog) {
        TypeText("23");
        KeepPictures(dialog, "search-stock");
        TypeText("30");
        PressKey(VK_RETURN);
    });
    Click(Control(Search));
    const double offered = COrderUtil::GetFitPrice(tsmc, NyT_BS::None);
    // The market order chosen for 2317 must not carry over either: the new symbol starts with a
    // limit order at its own price.
    CHECK(std::pair(Draft().priceType, Draft().price) == std::pair<int, double>(NyT_PT::Limit, offered));

    const CString limit = PriceText(client.PriceOf(tsmc, NyT_PT::LimitUp));
    // Taken before the price changes, so that a click dated to this moment belongs to the old
    // quote.
    const auto beforeTrade = std::chrono::steady_clock::now();
    client.Do("price 2330.TW " + limit);
    CHECK(PumpUntil([&] {
        return ShowsText(Control(QuoteLine), "▲" + PriceText(ToDouble(limit) - client.PriceOf(tsmc, NyT_PT::Flat)));
    }));
    // Only the quote follows the trade. The price in the form stays until the user changes it.
    CHECK(Draft().price == offered);

    // A click takes the price that was visible when the mouse was pressed.
    for (const auto& [pressedAt, price] :
         {std::pair(beforeTrade, offered), {beforeTrade + std::chrono::seconds(60), ToDouble(limit)}}) {
        const CSeenPicture picture(pressedAt, pressedAt);
        // Acts like a click on 買進, which makes the form update its fields.
        Control(Buy).GetParent()->SendMessage(WM_COMMAND, Buy);
        const CPoint last = FindPaintedText(Control(QuoteLine), "成交")->rect.CenterPoint();
        Control(QuoteLine).SendMessage(WM_LBUTTONDOWN, 0, MAKELPARAM(last.x, last.y));
        // The first pass expects the old price although the quote line already shows the new one.
        // The second is dated 60 seconds later and expects the limit price.
        CHECK(Draft().price == price);
    }
}

TEST_CASE_FIXTURE(OrderBar, "the search begins with what was typed, and short names come first")
{
    const struct {
        const char *tab, *typed, *id;
    } cases[] = {{"選擇權", "21500", "TXO21500C5.TF"}, {"期貨", "台指", "FITXN03.TF"}, {"證券", "臺積", "2330.TW"}};
    for (const auto& c : cases) {
        INFO(c.tab);
        Open(c.tab);
        Control(Symbol).SetFocus();
        TypeText(c.typed);
        // Nothing is typed in the dialog, so Enter takes the entry it offers first for the text
        // from the symbol field.
        WhenModal([](CWnd&) { PressKey(VK_RETURN); });
        Click(Control(Search));
        CHECK(Draft().prodId == c.id);
    }
}

TEST_CASE_FIXTURE(OrderBar, "orders from other windows only fill the form, with nothing guessed")
{
    COrder order = client.NewOrder(tsmc, NyT_BS::Sell, 0, 1500);
    order.oid = order.cid = "old";
    REQUIRE(Form().SetOrder(order));
    // The joined text is empty only if all four parts are. The price of 0 and the 1500 shares,
    // which are no whole number of lots, leave their fields blank, and the ids of the old order
    // must not pass to a new one.
    CHECK(Form().GetDlgItemText(Price) + Form().GetDlgItemText(Quantity) + Draft().oid + Draft().cid == "");
    CHECK(Control(Price).HasFocus());

    order = client.NewOrder(tsmc, NyT_BS::Buy, Lowest(tsmc), 2000);
    order.accountId = "SIM0-9999999";
    REQUIRE(Form().SetOrder(order));
    Click(Control(Send));
    // FindProblem looks at the account first. An unknown account must lead to this question and
    // not be replaced silently by another.
    CHECK(ShowsText(*bar, "請選擇帳號"));
    PressKey(VK_RETURN);  // many users press Enter twice
    PressKey(VK_DOWN);
    CHECK(SendAndFind(client.stocks).vol == 2000);

    order.tradeType = NyT_TT::OddInSession;
    // A form takes only orders of its own trade type, so the bar has to change to the other tab
    // before the same order fits.
    CHECK_FALSE(Form().SetOrder(order));
    REQUIRE(bar->ChangeTrade(CTradeUtility::TransTTToTradeType(order.tradeType)));
    order.priceType = NyT_PT::Market;  // the odd-lot market has no market orders
    REQUIRE(Form().SetOrder(order));
    // The order still carries the price set above. Showing it would turn a market order into a
    // limit order that nobody asked for.
    CHECK(Form().GetDlgItemText(Price).empty());
}

TEST_CASE_FIXTURE(OrderBar, "less than a lot of an emerging stock is sold by the share, and the next one by the lot")
{
    const COrder rest{.dealType = NyT_DEAL::Emerging,
                      .tradeType = NyT_TT::Emerging,
                      .bs = NyT_BS::Sell,
                      .price = 86.4,
                      .vol = 600,
                      .prodId = "7801.TE",
                      .emergingType = 1,
                      .accountId = client.stocks};
    REQUIRE(bar->ShowOrder(rest));
    // 600 shares are less than a lot, so the quantity is shown in shares (股) and not in lots (張).
    CHECK(ReadFields(Form()) == "賣7801 86.4 600股");
    Click(Control(Send));
    REQUIRE(frame.sent.size() == 1);
    CHECK(frame.sent[0].vol == 600);
    Type(Symbol, "7802");
    // If the 600 stayed while the unit returns to lots, it would mean 600 lots instead of 600
    // shares.
    CHECK(Form().GetDlgItemText(Quantity).empty());
    CHECK(Form().GetDlgItemText(Unit) == "張");
}

TEST_CASE_FIXTURE(OrderBar, "the form names the page's symbol only when the page has left an order behind")
{
    const COrder other = client.NewOrder("2317.TW", NyT_BS::None, 0, 0);
    Click(Control(Buy));
    // A chosen side alone doesn't keep the form from following the page.
    REQUIRE(Form().TryGiveWayTo(other));
    Type(Symbol, "2330");
    Click(Control(Buy));
    CHECK(Form().GetNotice().text.empty());
    // Without a quantity the order can't be sent, which puts a complaint in the notice for the
    // next step.
    Type(Quantity, "");
    Click(Control(Send));
    CHECK(Form().GetNotice().text == "請填入委託數量");
    CHECK_FALSE(Form().TryGiveWayTo(other));
    // GetNotice names the symbol left out only when no other problem is pending, so this also
    // shows that the complaint about the quantity has gone.
    CHECK(Form().GetNotice().text.Contains("未換為 鴻海"));
}
