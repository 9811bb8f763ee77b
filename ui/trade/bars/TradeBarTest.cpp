#include "ui/trade/bars/TradeBar.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/logic/OrderConfirmDlg.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/core/ScopeExit.h"
#include "platform/windows/SeenPicture.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/BarTesting.h"
#include "ui/trade/bars/FormControls.h"
#include "ui/trade/bars/TradeBarForm.h"

#include <random>

using namespace FormControl;

namespace {

struct OrderBar : Bar {
    // A code is entered at once.
    void Type(int id, cstr text)
    {
        Bar::Type(id, text);
        if (id == Symbol || id == OfLeg(Symbol, 1))
            PressKey(VK_RETURN);
    }

    void EnterWaitingPurchase()
    {
        Type(Symbol, "2330");
        Click(Control(Buy));
        Type(Price, PriceText(Lowest(tsmc)));
    }

    // Types an order as far as its quantity.
    void TypePurchaseAt54()
    {
        PressKey(VK_ESCAPE);
        Type(Symbol, "1504");
        PressKey(VK_RETURN);
        PressKey('B', WithAlt);
        TypeText("54");
        PressKey(VK_RETURN);
    }

    // The first word on a lost order is that it is in doubt.
    void WaitForLookUp()
    {
        REQUIRE(PumpUntil([&] {
            return !client.failures.orders.empty() && client.failures.orders.back().sendState != SendState::Unknown;
        }));
    }

    COrder SendAndFind(const char* account)
    {
        const auto before = Journal(account).size();
        Click(Control(Send));
        INFO(Form().GetNotice().text);
        REQUIRE(Journal(account).size() == before + 1);
        CHECK(ShowsText(*bar, "委託成功 " + frame.sent.back().orderNo));
        return client.Orders(account).back();
    }
};

}  // namespace

TEST_CASE_FIXTURE(OrderBar, "in a narrow window an order can still be sent and handed over")
{
    bar->EnableHandOver();
    for (const char* tab : {"證券", "期貨", "期貨價差", "選擇權", "選擇權複式", "複委託"}) {
        bar->MoveWindow({0, 0, 1024, 200});
        Open(tab);
        for (const int width : {1024, 930, 698}) {
            INFO(tab, " ", width);
            bar->MoveWindow({0, 0, width, 200});
            CHECK(Control(Unit).GetRectInParent().right <= Form().GetClientRect().right);
            if (const CWnd& amount = Control(Amount); amount.GetStyle() & WS_VISIBLE)
                CHECK(amount.GetRectInParent().left + 80 <= Form().GetClientRect().right);
            if (CWnd* secondLeg = Form().GetDlgItem(OfLeg(Symbol, 1))) {
                const CRect place = secondLeg->GetRectInParent();
                KeepPictures(*bar, "narrow-" + std::to_string(width) + "-" + std::to_string(bar->GetTrade()));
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

TEST_CASE_FIXTURE(OrderBar, "the best five bids and asks are in sight on a small screen too")
{
    bar->MoveWindow({0, 0, 1024, 200});
    Type(Symbol, "2330");
    CWnd& depth = Control(DepthLine);
    CHECK(depth.GetRectInParent().right <= Form().GetClientRect().right);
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

TEST_CASE_FIXTURE(OrderBar, "a purchase is made with the keys alone, through the real confirmation")
{
    DealMgr()->SetPrompts(std::make_shared<COrderDialogs>());
    KeepPictures(*bar, "bar-empty");
    Click(Control(Symbol));
    TypeText("2330");
    PressKey(VK_RETURN);
    PressKey('B');
    PressKey(VK_RETURN);
    TypeText(PriceText(Lowest(tsmc)));
    PressKey(VK_DOWN);  // stops at the day's limit
    PressKey(VK_UP);
    PressKey(VK_RETURN);
    TypeText("2");
    PressKey(VK_UP);
    PressKey(VK_RETURN);
    CHECK(Journal().empty());
    CHECK(ShowsText(*bar, "台積電"));
    CHECK(ToInt(Form().GetDlgItemText(Amount).Left(1)) == static_cast<int>(Draft().price * 3000 / 1e6));

    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    PressKey(VK_RETURN);
    CHECK(ShowsText(*bar, "未送出"));
    Do("⏎⏎⏎4⏎");
    WhenModal([](CWnd& confirmation) {
        CHECK(ShowsText(confirmation, "4 張"));
        PressKey('Y');  // of the next symbol
        REQUIRE(confirmation.ContinueModal());
        PressKey('Y', WithAlt);
    });
    PressKey(VK_RETURN);
    KeepPictures(*bar, "bar-securities");
    REQUIRE(Journal().size() == 1);
    const COrder order = client.Orders().at(0);
    CHECK(std::tuple(order.prodId, order.bs, order.price, order.vol) == std::tuple(tsmc, 'B', Lowest(tsmc) + 1, 4000));
}

TEST_CASE_FIXTURE(OrderBar, "shares reach the broker in the unit and with the terms that the form shows")
{
    SUBCASE("short sale at the limit, by name")
    {
        Type(Symbol, "台積電");
        PressKey('S', WithAlt);
        Pick(Credit, "融券");
        Pick(PriceType, "漲停");
        Type(Quantity, "2");
        KeepPictures(*bar, "bar-short-sale");
        const COrder order = SendAndFind(client.stocks);
        CHECK(std::tuple(order.bs, order.orderType, order.vol) == std::tuple('S', NyT_OT::Short, 2000));
        CHECK(order.price == client.PriceOf(tsmc, NyT_PT::LimitUp));
    }
    SUBCASE("at the closing price")
    {
        EnterWaitingPurchase();
        Pick(Condition, "IOC");
        Pick(TradeType, "盤後");
        CHECK(Draft().price == 0);
        Pick(TradeType, "整股");
        CHECK(Draft().price == Lowest(tsmc));
        Pick(TradeType, "盤後");
        const COrder order = SendAndFind(client.stocks);
        CHECK(std::tuple(order.tradeType, order.cond, order.vol) == std::tuple(NyT_TT::FixedPrice, 'R', 1000));
    }
    SUBCASE("odd shares")
    {
        Open("零股");
        EnterWaitingPurchase();
        Type(Quantity, "350");
        CHECK(Form().GetDlgItemText(Unit) == "股");
        KeepPictures(*bar, "bar-odd-shares");
        const COrder order = SendAndFind(client.stocks);
        CHECK(std::pair(order.tradeType, order.vol) == std::pair<int, int>(NyT_TT::OddInSession, 350));
    }
}

TEST_CASE_FIXTURE(OrderBar, "contracts are typed or searched, and reach the futures account")
{
    const auto search = [&](cstr picture, std::function<void(CWnd&)> act) {
        WhenModal([&](CWnd& dialog) {
            act(dialog);
            KeepPictures(dialog, picture);
            Click(*dialog.GetDlgItem(IDOK));
        });
        Click(Control(Search));
    };
    SUBCASE("a future at the market cannot rest")
    {
        Open("期貨");
        Type(Symbol, "台指近月");
        Click(Control(Sell));
        Pick(Offset, "新倉");
        Pick(PriceType, "市價");
        KeepPictures(*bar, "bar-futures");
        const COrder order = SendAndFind(client.futures);
        CHECK(order.prodId == NyDGetBaseAttr("FITXN*1.TF")->readId);
        CHECK(std::tuple(order.bs, order.cond, order.offset, order.matchVol) == std::tuple('S', 'I', 0, 1));
        search("search-future", [](CWnd&) { TypeText("小台"); });
        CHECK(Draft().prodName.Contains("小台"));
        CHECK(std::pair(Draft().priceType, Draft().cond) == std::pair<int, char>(NyT_PT::Limit, 'R'));
    }
    SUBCASE("an option")
    {
        Open("選擇權");
        search("search-option", [](CWnd& dialog) { REQUIRE(ClickText(dialog, "賣權(P)")); });
        Click(Control(Buy));
        KeepPictures(*bar, "bar-options");
        const SharedAttr put = NyDGetBaseAttr(SendAndFind(client.futures).prodId);
        CHECK_FALSE(put->isCall);
        CHECK(std::abs(put->strike - COrderUtil::GetFitPrice(put->spotId, NyT_BS::None)) <= 100);
    }
    SUBCASE("an option, in a search that was left open over the last day of its month")
    {
        Open("選擇權");
        search("search-option-after-expiry", [&](CWnd& dialog) {
            client.Do("time 20250320-090500");
            REQUIRE(PumpUntil([] { return NyDGetServerDate() == 20250320; }));
            Click(*dialog.GetDlgItem(IDOK));
        });
        CHECK(NyDGetBaseAttr(Draft().prodId)->lastTradingDate == 20250416);
    }
    SUBCASE("two options: the offered price is that at which they trade")
    {
        Open("選擇權複式");
        search("search-combination", [](CWnd& dialog) {
            Click(*dialog.GetDlgItem(IDOK));
            CHECK(ShowsText(dialog, "請選擇買賣別"));
            for (const int firstSellsSecondBuysAPut : {1106, 1115, 1114})
                Click(*dialog.GetDlgItem(firstSellsSecondBuysAPut));
        });
        Type(Price, "7");
        Click(Control(Buy));  // now the legs add up
        const double suggested = Draft().price;
        REQUIRE(ClickText(Control(QuoteLine), "委賣"));
        CHECK(Draft().price == suggested);
        KeepPictures(*bar, "bar-combination");
        const COrder order = SendAndFind(client.futures);
        CHECK(std::tuple(order.bs, order.bs2, order.matchVol) == std::tuple('B', 'B', 1));
        CHECK(order.matchPrice == doctest::Approx(order.price));
    }
    SUBCASE("a spread below zero")
    {
        Open("期貨價差");
        Type(Symbol, "FITX");
        search("search-spread", [](CWnd&) { PressKey('B', WithAlt); });
        CHECK(NyDGetTradeID(Draft().prodId2) == NyDGetTradeID("FITXN*2.TF"));
        Type(OfLeg(Symbol, 1), "");
        CString spreadId;
        REQUIRE(COrderUtil::MakeFutureMProdID("FITXN*1.TF", "FITXN*2.TF", spreadId));
        Type(Symbol, spreadId);
        CHECK(NyDGetTradeID(Draft().prodId2) == NyDGetTradeID("FITXN*2.TF"));
        Type(Price, "-500");
        KeepPictures(*bar, "bar-spread");
        const COrder order = SendAndFind(client.futures);
        CHECK(std::tuple(order.GetLegSides(), order.price) == std::tuple(std::pair('S', 'B'), -500));
    }
}

TEST_CASE_FIXTURE(OrderBar, "a price never outlives its symbol, and the quote follows the market")
{
    EnterWaitingPurchase();
    Type(Symbol, "2317");
    CHECK(Draft().price == COrderUtil::GetFitPrice("2317.TW", NyT_BS::None));

    Pick(PriceType, "市價");
    WhenModal([](CWnd& dialog) {
        TypeText("23");
        KeepPictures(dialog, "search-stock");
        TypeText("30");
        PressKey(VK_RETURN);
    });
    Click(Control(Search));
    const double offered = COrderUtil::GetFitPrice(tsmc, NyT_BS::None);
    CHECK(std::pair(Draft().priceType, Draft().price) == std::pair<int, double>(NyT_PT::Limit, offered));

    const CString limit = PriceText(client.PriceOf(tsmc, NyT_PT::LimitUp));
    const auto beforeTrade = std::chrono::steady_clock::now();
    client.Do("price 2330.TW " + limit);
    CHECK(PumpUntil([&] {
        return ShowsText(Control(QuoteLine), "▲" + PriceText(ToDouble(limit) - client.PriceOf(tsmc, NyT_PT::Flat)));
    }));
    CHECK(Draft().price == offered);

    // A click is for the price that its user saw.
    for (const auto& [pressedAt, price] :
         {std::pair(beforeTrade, offered), {beforeTrade + std::chrono::seconds(60), ToDouble(limit)}}) {
        const CSeenPicture picture(pressedAt, pressedAt);
        Control(Buy).GetParent()->SendMessage(WM_COMMAND, Buy);  // has the form show the order anew
        const CPoint last = FindPaintedText(Control(QuoteLine), "成交")->rect.CenterPoint();
        Control(QuoteLine).SendMessage(WM_LBUTTONDOWN, 0, MAKELPARAM(last.x, last.y));
        CHECK(Draft().price == price);
    }
}

TEST_CASE_FIXTURE(OrderBar,
                  "an order is asked about when a click that should have filled in another has just come too early")
{
    using namespace std::chrono_literals;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    client.prompts->answer = [] { return false; };
    EnterWaitingPurchase();
    const auto opened = std::chrono::steady_clock::now();
    CTestWindow prices({100, 100});
    prices.ShowWindow(SW_HIDE);
    {
        const ScopedValue byItself(s_isSetOffByUser, false);
        prices.ShowWindow(SW_SHOW);
    }
    {
        const CSeenPicture picture(opened, opened + 200ms);
        Click(prices, {50, 50});
    }
    for (const auto& [pressed, orders] : {std::pair(500ms, 0U), {5000ms, 1U}}) {
        const CSeenPicture picture(opened + pressed, opened + pressed);
        Click(Control(Send));
        CHECK(Journal().size() == orders);
    }
}

TEST_CASE_FIXTURE(OrderBar, "what is wrong is told at its field and goes to nobody")
{
    const struct {
        int field;
        const char *typed, *told;
    } cases[] = {
        {Symbol, "9999x", "商品代碼錯誤"}, {Symbol, "TSM", "不適用此交易類別"}, {Price, "", "請輸入委託價格"},
        {Price, "9e2", "不是正確的數字"},  {Price, "900.3", "升降單位"},        {Price, "90000009", "不可大於"},
        {Price, "90", "漲跌停"},           {Quantity, "", "請填入委託數量"},    {Quantity, "0", "須大於零"},
        {Quantity, "100001", "單筆上限"},  {Quantity, "2.5", "請輸入整數"},     {Quantity, "1,01", "不是正確的數字"},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.typed));
        PressKey(VK_ESCAPE);
        EnterWaitingPurchase();
        Type(c.field, c.typed);
        Click(Control(Send));
        CHECK(ShowsText(*bar, c.told));
        CHECK(Control(c.field).HasFocus());
        CHECK(dynamic_cast<CEdit&>(Control(c.field)).PosFromChar(0).x > 0);  // all of it can be read
    }
    KeepPictures(*bar, "bar-wrong");
    CHECK(frame.sent.empty());
}

TEST_CASE_FIXTURE(OrderBar, "whatever became of an order, the next one can be typed at once")
{
    for (const char* end : {"accepted", "refused", "declined"}) {
        for (const char* next : {"1504⏎b 54⏎2⏎⏎", "1504⇥b⇥54⇥2⇥⏎", "1504+B⏎54⏎2⏎⏎", "1504[買進][價格]54⏎2⏎⏎"}) {
            INFO(std::string(end), " ", std::string(next));
            Do("[清除]1301⏎b 55⏎3⏎");
            if (CString(end) == "refused")
                client.Do("order refuse 77 closed 1");
            client.prompts->answer = [&] { return CString(end) != "declined"; };
            Do("⏎");
            client.prompts->answer = [] { return true; };
            frame.sent.clear();
            Do(next);
            REQUIRE(frame.sent.size() == 1);
            CHECK(ReadOrder(frame.sent[0]) == "買1504 54 2張");
        }
    }
}

TEST_CASE_FIXTURE(OrderBar, "a refused order is corrected and sent again")
{
    Do("[商品]1504⏎b 54⏎3⏎");
    client.Do("order refuse 77 closed 1");
    Do("⏎");
    REQUIRE(ShowsText(*bar, "closed"));
    Do("⏎⏎⏎1⏎⏎");
    REQUIRE(frame.sent.size() == 2);
    CHECK(ReadOrder(frame.sent[1]) == "買1504 54 1張");
}

TEST_CASE_FIXTURE(OrderBar, "wherever the keys are after an order, the next one can be typed blindly")
{
    bar->EnableHandOver();
    const auto enter = [](std::initializer_list<const char*> texts) {
        for (const char* text : texts) {
            TypeText(text);
            PressKey(VK_RETURN);
        }
    };
    const struct {
        const char *tab, *first, *next, *id, *price;
    } kinds[] = {
        {"期貨", "MXFC5", "FITX", "FITXN03.TF", "22000"},  // on a list its first letter would choose a term
        {"複委託", "AAPL", "TSM", "TSM.US", "200"},        // on a list, the second letter would choose the other side
    };
    const std::initializer_list<UINT> visits[] = {{}, {VK_F4, VK_ESCAPE}, {VK_F4, VK_DOWN, VK_RETURN}};
    for (const auto& kind : kinds) {
        Open(kind.tab);
        for (const char* end : {"accepted", "refused", "not confirmed", "added to the list"}) {
            for (const int place : {Symbol, Account, Search, Buy, Sell, Credit, Offset, Condition, PriceType, PriceStep,
                                    QuantityStep, Send, ClearAll, HandOver}) {
                CWnd* control = Form().GetDlgItem(place);
                for (const auto& visit : visits) {
                    if (!control || !control->IsWindowEnabled()
                        || (!dynamic_cast<CComboBox*>(control) && visit.size() > 0))
                        continue;
                    INFO(std::string(kind.tab), " ", std::string(end), " ", place, " ", visit.size());
                    PressKey(VK_ESCAPE);
                    PressKey(VK_ESCAPE);
                    enter({kind.first});
                    PressKey('B', WithAlt);
                    PressKey(VK_RETURN);
                    enter({kind.price, "3"});
                    client.prompts->answer = [&] { return CString(end) != "not confirmed"; };
                    if (CString(end) == "refused")
                        client.Do("order refuse 77 closed 1");
                    Click(Control(CString(end) == "added to the list" ? HandOver : Send));
                    frame.sent.clear();

                    control->SetFocus();
                    for (const UINT key : visit)
                        PressKey(key);
                    enter({kind.next});
                    PressKey('B', WithAlt);
                    PressKey(VK_RETURN);
                    enter({kind.price, "2", ""});
                    INFO(Form().GetNotice().text);
                    REQUIRE(frame.sent.size() == 1);
                    const COrder& sent = frame.sent[0];
                    CHECK(std::tuple(sent.prodId, sent.bs, sent.price, sent.vol / sent.GetVolUnit())
                          == std::tuple(kind.id, 'B', ToDouble(kind.price), 2));
                }
            }
        }
    }
}

TEST_CASE_FIXTURE(OrderBar, "a code of another kind turns the bar to its form, and the order goes on there")
{
    const struct {
        const char *tab, *code, *id, *price;
        int tradeType, ordered;
    } cases[] = {
        {"證券", "MXFC5", "FIMTX03.TF", "22000", NyT_TT::Futures, 2},
        {"證券", "FIMTX", "FIMTX03.TF", "22000", NyT_TT::Futures, 2},
        {"期貨", "1504", "1504.TW", "54", NyT_TT::WholeLots, 2000},
        {"零股", "FITX", "FITXN03.TF", "22000", NyT_TT::Futures, 2},
        {"期貨", "1504", "1504.TW", "54", NyT_TT::OddInSession, 2},  // a trader who counts in shares goes on with them
        {"零股", "7801", "7801.TE", "86.4", NyT_TT::Emerging, 2000},
        {"證券", "7801", "7801.TE", "86.4", NyT_TT::Emerging, 2000},
        {"複委託", "1504", "", "54", 0, 0},  // abroad that is another share
        {"證券", "TSM", "", "200", 0, 0},
        {"證券", "TSE", "", "22000", 0, 0},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.tab), " ", c.code);
        Open(c.tab);
        Control(Symbol).SetFocus();
        for (const char* text : {c.code, "B", c.price, "2", ""}) {
            text == std::string_view("B") ? PressKey('B', WithAlt) : TypeText(text);
            PressKey(VK_RETURN);
        }
        const std::vector<COrder> sent = std::exchange(frame.sent, {});
        REQUIRE(sent.size() == (c.ordered > 0));
        if (c.ordered > 0)
            CHECK(std::tuple(sent[0].prodId, sent[0].tradeType, sent[0].price, sent[0].vol)
                  == std::tuple(c.id, c.tradeType, ToDouble(c.price), c.ordered));
    }
}

TEST_CASE_FIXTURE(OrderBar, "two orders that are typed with the same keys go through the same fields")
{
    Control(Symbol).SetFocus();
    for (const auto& [side, held, isSearched] : {std::tuple<UINT, HeldKeys, bool>('B', WithAlt, false),
                                                 {'B', NoKey, false},
                                                 {VK_SPACE, NoKey, false},
                                                 {'B', WithAlt, true}}) {
        PressKey(VK_ESCAPE);
        for (const char* code : {"1504", "1301"}) {
            const auto enterCode = [&] {
                TypeText(code);
                PressKey(VK_RETURN);
            };
            if (isSearched) {
                WhenModal([&](CWnd&) { enterCode(); });
                Click(Control(Search));
            } else {
                enterCode();
            }
            PressKey(side, held);
            PressKey(VK_RETURN);
            TypeText("54");
            for (int i = 0; i < 3; ++i)
                PressKey(VK_RETURN);
            REQUIRE(frame.sent.size() == 1);
            const COrder sent = std::exchange(frame.sent, {})[0];
            CHECK(std::tuple(sent.prodId, sent.price, sent.vol) == std::tuple(CString(code) + ".TW", 54.0, 1000));
        }
    }

    Open("期貨價差");
    for (const char* far : {"TXFD5", "TXFE5"}) {
        for (const char* text : {"TXFC5", far, "B", "50", "2", ""}) {
            text == std::string_view("B") ? PressKey('B', WithAlt) : TypeText(text);
            PressKey(VK_RETURN);
        }
        REQUIRE(frame.sent.size() == 1);
        const COrder sent = std::exchange(frame.sent, {})[0];
        CHECK(std::tuple(NyDGetTradeID(sent.prodId2), sent.price, sent.vol) == std::tuple(CString(far), 50.0, 2));
    }
    client.Do("order refuse 77 closed 1");
    for (const char* far : {"TXFD5", "TXFE5"}) {  // corrected after the refusal
        Type(OfLeg(Symbol, 1), far);
        for (int i = 0; i < 4; ++i)
            PressKey(VK_RETURN);
        REQUIRE(frame.sent.size() == 1);
        CHECK(NyDGetTradeID(std::exchange(frame.sent, {})[0].prodId2) == far);
    }

    Open("選擇權複式");
    int order = 0;
    for (const auto& sides : {std::pair('B', 'S'), {'S', 'B'}, {'S', 'S'}, {'B', 'B'}}) {
        const bool typesLetters = order++ % 2 == 1;
        if (!typesLetters)
            PressKey(VK_ESCAPE);  // otherwise the keys begin at the side that stands
        for (const char* code : {"TXO22000C5", "TXO22200C5"}) {
            TypeText(code);
            PressKey(VK_RETURN);
        }
        for (const char side : {sides.first, sides.second}) {
            PressKey(typesLetters ? side : side == 'B' ? VK_SPACE : VK_RIGHT);
            PressKey(VK_RETURN);
        }
        for (const char* text : {"", "2", ""}) {
            TypeText(text);
            PressKey(VK_RETURN);
        }
        INFO(Form().GetNotice().text);
        REQUIRE(frame.sent.size() == 1);
        const COrder sent = std::exchange(frame.sent, {})[0];
        CHECK(std::tuple(sent.GetLegSides(), sent.vol) == std::tuple(sides, 2));
    }
}

TEST_CASE_FIXTURE(OrderBar, "the broker gets the quantity that was typed, or nothing")
{
    constexpr const char* overseas = "SIM0-2000001";
    Open("複委託");
    Type(Symbol, "AAPL");
    Click(Control(Buy));
    const struct {
        const char* typed;
        int ordered;
    } cases[] = {
        {"1,010", 1010}, {"１０", 10}, {"12000", 12000}, {" 7 ", 7}, {"2.0", 2}, {"2.5", 0},
        {"1,01", 0},     {"1e3", 0},   {"-5", 0},        {"0", 0},   {"", 0},    {" ", 0},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.typed));
        const auto before = Journal(overseas).size();
        Type(Quantity, c.typed);
        Click(Control(Send));
        const Json::Value orders = Journal(overseas);
        CHECK(orders.size() == before + (c.ordered > 0));
        if (c.ordered > 0)
            CHECK(orders[static_cast<int>(before)]["quantity"] == c.ordered);
        else
            CHECK(Form().GetDlgItemText(Quantity) == c.typed);
    }
}

TEST_CASE_FIXTURE(OrderBar, "shares of one market do not become lots of another")
{
    Open("複委託");
    Type(Symbol, "AAPL");
    Type(Quantity, "100");
    Type(Symbol, "0005");
    CHECK(Form().GetDlgItemText(Quantity) == "");
    Click(Control(Buy));
    Click(Control(Send));
    CHECK(ShowsText(*bar, "請填入委託數量"));
    CHECK(frame.sent.empty());
}

TEST_CASE_FIXTURE(OrderBar, "a double click into a price chooses all of it")
{
    EnterWaitingPurchase();
    Type(Price, "850.5");
    DoubleClick(Control(Price), Control(Price).GetClientRect().CenterPoint() + CSize(20, 0));
    TypeText("851");
    CHECK(Draft().price == 851);
}

TEST_CASE_FIXTURE(OrderBar, "after a refusal what is typed goes to the order that the user has chosen since")
{
    EnterWaitingPurchase();
    client.Do("order refuse 1 closed");
    Click(Control(Send));
    REQUIRE(ShowsText(*bar, "closed"));
    REQUIRE(Form().SetOrder(client.NewOrder("2317.TW", NyT_BS::Sell, 190, 1000)));
    TypeText("3");
    CHECK(std::pair(Draft().prodId, Draft().vol) == std::pair(CString("2317.TW"), 3000));
}

TEST_CASE_FIXTURE(OrderBar, "whatever keys are struck, what goes out stood in the fields before the last of them")
{
    const struct {
        const char *tab, *codes[3];
        int lowest, step;
    } kinds[] = {{"證券", {"1504", "2303", "1301"}, 52, 1},
                 {"選擇權", {"TXO22000C5", "TXO22200C5", "TXO22400C5"}, 300, 10}};
    const char* const slips[] = {
        "{code}⏎{side}{price}⏎{units}",          "{code}⏎+{other}+{side}{price}⏎{units}",
        "{code}⏎+{other}{price}+{side}⏎{units}", "{code}⇥+{other}{price}⇥+{side}{units}",
        "{code}⏎+{other}{price}⏎{units}+{side}", "{code}⏎+{other}{price}⏎{units}⏎+{side}⏎",
        "{code}⏎{side}{wrong}⏎⇤{price}⏎{units}", "{code}⏎{side}{price}⏎{wrong}⏎{units}",
        "{code}⏎{side}{price}⏎{units}⏎{units}⏎", "{code}[買進]{price}[下單]{code}[賣出][下單]"};
    std::mt19937 random(1504);
    const auto pick = [&](std::size_t count) { return static_cast<int>(random() % count); };
    int sent = 0;
    for (const auto& kind : kinds) {
        Open(kind.tab);
        for (int round = 0; round < 150; ++round) {
            const char side = "BS"[pick(2)];
            CString keys =
                fmt::format(fmt::runtime(slips[pick(std::size(slips))]), fmt::arg("code", kind.codes[pick(3)]),
                            fmt::arg("side", side), fmt::arg("other", side == 'B' ? 'S' : 'B'),
                            fmt::arg("price", kind.lowest + pick(6) * kind.step),
                            fmt::arg("wrong", kind.lowest + 6 * kind.step), fmt::arg("units", 2 + pick(8)));
            INFO(keys);
            Do(keys + (pick(4) ? "⏎⏎" : ""));
            sent += static_cast<int>(std::exchange(frame.sent, {}).size());
        }
    }
    CHECK(sent > 100);
}

TEST_CASE_FIXTURE(OrderBar, "after a declined order its code can be typed again, and its price comes after the side")
{
    EnterWaitingPurchase();
    client.prompts->answer = [] { return false; };
    Click(Control(Send));
    Control(Symbol).SetFocus();
    PressKey('A', WithControl);
    TypeText("2330");
    PressKey('S', WithAlt);
    TypeText("900");
    CHECK(std::tuple(Draft().prodId, Draft().bs, Draft().price)
          == std::tuple(CString(tsmc), char{NyT_BS::Sell}, 900.0));
}

TEST_CASE_FIXTURE(OrderBar, "not even a refused order outlasts its day")
{
    EnterWaitingPurchase();
    client.Do("order refuse 1 closed");
    Click(Control(Send));
    REQUIRE(ShowsText(*bar, "closed"));
    Type(Quantity, "3");
    DealMgr()->GetTradeSetting()->GetTPSettingType(NyT_DEAL::Securities)->defaultSide = NyT_BS::Buy;

    SUBCASE("under its eyes")
    {
        client.Do("time 20250304-085500");
    }
    SUBCASE("while the line is down")
    {
        client.Do("line off");
        client.Do("time 20250304-085500");
        client.Do("line on");
    }
    CHECK(PumpUntil([&] { return Draft().bs == NyT_BS::None; }));
    CHECK(std::pair(Draft().prodId, Draft().vol) == std::pair(CString(tsmc), 1000));
}

TEST_CASE_FIXTURE(OrderBar, "with an order of yesterday goes what kept the page's share out")
{
    EnterWaitingPurchase();
    frame.SetFocus();
    REQUIRE_FALSE(Form().GivesWayTo(client.NewOrder("2317.TW", NyT_BS::None, 0, 0)));
    client.Do("time 20250304-085500");
    CHECK(PumpUntil([&] { return Draft().bs == NyT_BS::None; }));
    CHECK(Draft().prodId == "2317.TW");
}

TEST_CASE_FIXTURE(OrderBar, "on the day after its last one a contract gives way to the new near month")
{
    Open("期貨");
    Type(Symbol, "FITX");
    Click(Control(Buy));
    REQUIRE(Draft().prodId == "FITXN03.TF");
    SUBCASE("under the form's eyes")
    {
        client.Do("time 20250320-090000");
    }
    SUBCASE("while the line is down")
    {
        client.Do("line off");
        client.Do("time 20250320-090000");
        client.Do("line on");
    }
    CHECK(PumpUntil([&] { return Draft().prodId == "FITXN04.TF"; }));
    CHECK(Draft().bs == NyT_BS::None);
}

TEST_CASE_FIXTURE(OrderBar, "one order is sent once")
{
    EnterWaitingPurchase();
    SUBCASE("a double click")
    {
        DoubleClick(Control(Send), {5, 5});
        CHECK(PumpUntil([&] { return Form().CanSend(); }));
    }
    SUBCASE("clicks on and on after a slow answer, without a confirmation")
    {
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
        client.Do("delay order 1200");
        for (int click = 0; click < 4; ++click) {
            const auto now = std::chrono::steady_clock::now();
            const CSeenPicture press(now, now);
            Click(Control(Send));
            CHECK(PumpUntil([&] { return std::chrono::steady_clock::now() > now + std::chrono::milliseconds(300); }));
        }
        client.Do("delay order 0");
    }
    SUBCASE("while it waits the bar says so")
    {
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
        client.Do("delay order 1200");
        bool isTold = false;
        PostCall(bar->m_hWnd, [&] { isTold = PumpUntil([&] { return ShowsText(*bar, "委託處理中"); }); });
        Form().SendMessage(WM_COMMAND, Send);
        CHECK(isTold);
    }
    SUBCASE("while it is confirmed it is pressed again, or entered again with other figures")
    {
        client.prompts->answer = [&] {
            CHECK_FALSE(ShowsText(*bar, "委託處理中"));  // the question is still open
            for (int lots = 2; lots < 5; ++lots) {
                CHECK_FALSE(Form().CanSend());
                Form().SendMessage(WM_COMMAND, Send);
                PressKey(VK_ESCAPE);
                EnterWaitingPurchase();
                Type(Price, PriceText(Lowest(tsmc) + lots));
                Type(Quantity, std::to_string(lots));
            }
            return true;
        };
        Click(Control(Send));
    }
    SUBCASE("the bar goes meanwhile")
    {
        client.prompts->answer = [&] { return bar.reset(), true; };
        Click(Control(Send));
    }
    SUBCASE("its answer is lost: another one is asked about until the look-up finds it")
    {
        client.Do("order drop");
        Form().SendMessage(WM_COMMAND, Send);
        CHECK(Form().GetNotice().text.Contains("委託狀態未明"));
        bool isAsked = false;
        WhenModal([&](CWnd& question) {
            isAsked = ShowsText(question, "可能已經成立");
            PressKey(VK_ESCAPE);
        });
        Click(Control(Send));
        CHECK(isAsked);
        CHECK(PumpUntil([&] { return Form().GetNotice().text.Contains("委託成功"); }));
    }
    SUBCASE("it is lost itself: the next one has its number")
    {
        client.Do("order lose");
        Click(Control(Send));
        WaitForLookUp();
        Click(Control(Send));
        CHECK(frame.sent.at(0).cid == frame.sent.at(1).cid);
    }
    CHECK(Journal().size() == 1);
}

TEST_CASE_FIXTURE(OrderBar, "the bar no longer calls an order accepted once it is cancelled")
{
    EnterWaitingPurchase();
    COrder order = SendAndFind(client.stocks);
    order.serviceId = frame.sent.back().serviceId;
    REQUIRE(client.Send(order, AUTH_OPTION::Cancel));
    CHECK(PumpUntil([&] { return Form().GetNotice().text.empty(); }));
}

TEST_CASE_FIXTURE(OrderBar, "each click adds the order to the list once more, however quick")
{
    bar->EnableHandOver();
    EnterWaitingPurchase();
    frame.privateMessages.clear();
    DoubleClick(Control(HandOver), {5, 5});
    DoubleClick(Control(HandOver), {5, 5});
    CHECK(std::ranges::count(frame.privateMessages, CTestWindow::Notice{WM_TRADE_FRAME, TradeFrame::HandOverOrder})
          == 4);
}

TEST_CASE_FIXTURE(OrderBar, "what is typed after an order was added to the list begins the next one")
{
    bar->EnableHandOver();
    EnterWaitingPurchase();
    frame.privateMessages.clear();
    const auto countAdded = [&] {
        return std::ranges::count(frame.privateMessages,
                                  CTestWindow::Notice{WM_TRADE_FRAME, TradeFrame::HandOverOrder});
    };
    SUBCASE("by a click")
    {
        Click(Control(HandOver));
        CHECK(countAdded() == 1);
    }
    SUBCASE("by Enter")
    {
        Control(HandOver).SetFocus();
        PressKey(VK_RETURN);
        CHECK(countAdded() == 1);
    }
    SUBCASE("or on its button, in place of adding")
    {
        Control(HandOver).SetFocus();
        CHECK(countAdded() == 0);
    }
    frame.privateMessages.clear();
    for (const CString& text : {CString("2412"), PriceText(Lowest("2412.TW")), CString("3")}) {
        TypeText(text);
        PressKey(VK_RETURN);
    }
    CHECK(std::tuple(Draft().prodId, Draft().price, Draft().vol)
          == std::tuple(CString("2412.TW"), Lowest("2412.TW"), 3000));
    CHECK(countAdded() == 0);
}

TEST_CASE_FIXTURE(OrderBar, "an order that is under way holds up no other, and its outcome touches none")
{
    DealMgr()->GetTradeSetting()->afterSecurities = AfterOrder::ClearAllSecurities;
    client.Do("delay order 500");  // the third question must be open before the first answer
    int questions = 0;
    client.prompts->answer = [&] {
        if (const int question = ++questions; question == 1) {
            Click(Control(Sell));  // sells the share that is just being bought
            Type(Price, PriceText(client.PriceOf(tsmc, NyT_PT::LimitUp)));
            SendAndFind(client.stocks);
            PostCall([&] {
                Type(Symbol, "2317");
                Click(Control(Buy));
                Click(Control(Send));
            });
        } else if (question == 3) {
            EnterWaitingPurchase();
            // The first outcome is there, though its sending returns only after this one.
            CHECK(PumpUntil([&] { return Form().CanSend(); }));
            CHECK(frame.sent.size() == 1);
        }
        return true;
    };
    EnterWaitingPurchase();
    Click(Control(Send));
    CHECK(Journal().size() == 3);
    CHECK(Draft().prodId == tsmc);
}

TEST_CASE_FIXTURE(OrderBar,
                  "who types the same order again before its answer is told so, and goes on with the next one")
{
    const auto enter = [&](cstr code, cstr quantity) {
        TypeText(code);
        PressKey(VK_RETURN);
        PressKey('B', WithAlt);
        PressKey(VK_RETURN);
        PressKey(VK_RETURN);
        TypeText(quantity);
        PressKey(VK_RETURN);
        PressKey(VK_RETURN);
    };
    bool isFirst = true;
    client.prompts->answer = [&] {
        if (std::exchange(isFirst, false)) {
            enter("1504", "2");
            CHECK(ShowsText(*bar, "本次並未送出"));
            enter("1301", "3");
        }
        return true;
    };
    Control(Symbol).SetFocus();
    enter("1504", "1");
    REQUIRE(frame.sent.size() == 2);
    CHECK(std::pair(frame.sent[0].prodId, frame.sent[0].vol) == std::pair(CString("1301.TW"), 3000));
    CHECK(std::pair(frame.sent[1].prodId, frame.sent[1].vol) == std::pair(CString("1504.TW"), 1000));
}

TEST_CASE_FIXTURE(OrderBar, "the answer to an order does not hide that the next one was not sent")
{
    CString problem = "本次並未送出";
    std::function<void()> tryNext;
    SUBCASE("by Enter")
    {
        tryNext = [&] {
            Type(Quantity, "2");
            PressKey(VK_RETURN);
            PressKey(VK_RETURN);
        };
    }
    SUBCASE("by a click on the grey button")
    {
        tryNext = [&] {
            Type(Quantity, "2");
            Click(Control(Send));
        };
    }
    SUBCASE("for a fault of its own")
    {
        problem = "請填入委託數量";
        tryNext = [&] {
            Type(Symbol, "2317");
            Type(Quantity, "");
            Click(Control(Send));
        };
    }
    client.prompts->answer = [&] {
        tryNext();
        CHECK(ShowsText(*bar, problem));
        return true;
    };
    EnterWaitingPurchase();
    Click(Control(Send));
    REQUIRE(frame.sent.size() == 1);
    CHECK(ShowsText(*bar, problem));
    CHECK(ShowsText(*bar, "委託成功 " + frame.sent[0].orderNo));
    Type(Quantity, "3");
    CHECK(Form().GetNotice().text.empty());
}

TEST_CASE_FIXTURE(OrderBar, "a held Enter stops at the button that sends")
{
    Do("[商品]1504⏎b 53⏎2");
    PressKey(VK_RETURN);
    for (int repeat = 0; repeat < 20; ++repeat)
        RepeatKey(VK_RETURN);
    CHECK(Control(Send).HasFocus());
    CHECK(frame.sent.empty());
}

TEST_CASE_FIXTURE(OrderBar, "a refused price is corrected where it stands, however often Enter was pressed")
{
    Do("[商品]2330⏎b 900.3⏎⏎⏎ 5⏎⏎");
    CHECK(Control(Price).HasFocus());
    Do("900⏎2⏎⏎");
    REQUIRE(frame.sent.size() == 1);
    CHECK(ReadOrder(frame.sent[0]) == "買2330 900 2張");
}

TEST_CASE_FIXTURE(OrderBar, "of odd shares that were split, those that were not accepted stay to be sent")
{
    DealMgr()->GetTradeSetting()->splitsOddLots = true;
    Open("零股");
    EnterWaitingPurchase();
    Type(Quantity, "2500");
    SUBCASE("one piece is refused")
    {
        client.Do("order refuse 77 closed 1");
        Click(Control(Send));
        CHECK(Form().GetDlgItemText(Quantity) == "999");
        CHECK(ShowsText(*bar, "委託失敗：closed"));
    }
    SUBCASE("all are lost: the form speaks of the whole")
    {
        DealMgr()->SetLookUpPauses({});
        client.Do("order lose");
        Click(Control(Send));
        CHECK(PumpUntil([&] { return Form().GetNotice().text == "委託失敗：券商查無此委託，可以重新送出"; }));
    }
    SUBCASE("none is answered: the form says so until the last of them has been found")
    {
        DealMgr()->SetLookUpPauses({std::chrono::milliseconds(50), {}, {}});
        client.Do("order drop");
        Click(Control(Send));
        CHECK(Form().GetDlgItemText(Quantity) == "2500");
        CHECK(Form().GetNotice().text.Contains("委託狀態未明"));
        CHECK(PumpUntil([&] { return Form().GetNotice().text.Contains("委託成功"); }));
        CHECK(Journal().size() == 3);
        return;
    }
    CHECK(PumpUntil([&] { return Form().CanSend(); }));
    Click(Control(Send));
    int shares = 0;
    for (const COrder& order : client.Orders())
        shares += order.state == OrderState::Working ? order.vol : 0;
    CHECK(shares == 2500);
}

TEST_CASE_FIXTURE(OrderBar, "the settings say what is cleared, and only after an order that was accepted")
{
    using namespace AfterOrder;
    DealMgr()->GetTradeSetting()->afterSecurities = ClearSide | ClearQuantity | ClearPrice;
    EnterWaitingPurchase();
    client.Do("order refuse 77 closed 1");
    Click(Control(Send));
    CHECK(ShowsText(*bar, "委託失敗：closed"));
    Click(Control(Send));
    CHECK(std::tuple(Draft().prodId, Draft().bs) == std::tuple(tsmc, 'N'));
    CHECK(Form().GetDlgItemText(Price) + Form().GetDlgItemText(Quantity) == "");

    DealMgr()->GetTradeSetting()->afterSecurities = ClearAllSecurities;
    EnterWaitingPurchase();
    Type(Quantity, "2");
    SendAndFind(client.stocks);
    CHECK(Form().GetDlgItemText(Symbol).empty());
}

TEST_CASE_FIXTURE(OrderBar, "orders from other windows only fill the form, with nothing guessed")
{
    COrder order = client.NewOrder(tsmc, NyT_BS::Sell, 0, 1500);
    order.oid = order.cid = "old";
    REQUIRE(Form().SetOrder(order));
    CHECK(Form().GetDlgItemText(Price) + Form().GetDlgItemText(Quantity) + Draft().oid + Draft().cid == "");
    CHECK(Control(Price).HasFocus());

    order = client.NewOrder(tsmc, NyT_BS::Buy, Lowest(tsmc), 2000);
    order.accountId = "SIM0-9999999";
    REQUIRE(Form().SetOrder(order));
    Click(Control(Send));
    CHECK(ShowsText(*bar, "請選擇帳號"));
    PressKey(VK_RETURN);  // the habitual second one
    PressKey(VK_DOWN);
    CHECK(SendAndFind(client.stocks).vol == 2000);

    order.tradeType = NyT_TT::OddInSession;
    CHECK_FALSE(Form().SetOrder(order));
    REQUIRE(bar->ChangeTrade(CTradeUtility::TransTTToTradeType(order.tradeType)));
    order.priceType = NyT_PT::Market;  // odd lots have no market orders
    REQUIRE(Form().SetOrder(order));
    CHECK(Form().GetDlgItemText(Price).empty());
}

TEST_CASE_FIXTURE(OrderBar, "the form names the page's symbol only when the page has left an order behind")
{
    const COrder other = client.NewOrder("2317.TW", NyT_BS::None, 0, 0);
    Click(Control(Buy));
    REQUIRE(Form().GivesWayTo(other));
    Type(Symbol, "2330");
    Click(Control(Buy));
    CHECK(Form().GetNotice().text.empty());
    Type(Quantity, "");
    Click(Control(Send));
    CHECK(Form().GetNotice().text == "請填入委託數量");
    CHECK_FALSE(Form().GivesWayTo(other));
    CHECK(Form().GetNotice().text.Contains("未換為 鴻海"));
}

TEST_CASE_FIXTURE(OrderBar, "without a connection no form sends, and the support bits choose the tabs")
{
    EnterWaitingPurchase();
    client.TradeLogout();
    Click(Control(Send));  // before the bar was told
    DealMgr()->EnableDeal(FALSE);
    KeepPictures(*bar, "bar-logged-out");
    Open("期貨");
    CHECK_FALSE(Form().CanSend());
    CHECK(frame.sent.empty());
    CHECK(frame.privateMessages.back() == CTestWindow::Notice{WM_TRADE_FRAME, TradeFrame::PublishFocus});

    client.TradeLogin("demo");
    bar->GetActiveTradeDlgDealHelper()->EnableDeal({}, true);
    bar->SetSupportTrade(SupportTrade::Securities);
    CHECK_FALSE(bar->ChangeTrade(TRADE_TYPE::Futures));
    CHECK(bar->GetDealType() == NyT_DEAL::Securities);
    CHECK(SendAndFind(client.stocks).prodId == tsmc);
}

TEST_CASE_FIXTURE(OrderBar,
                  "after a change of user the bar can order, also when its tab was chosen without a connection")
{
    client.TradeLogout();
    DealMgr()->EnableDeal(FALSE);
    Open("期貨");
    Open("證券");
    client.TradeLogin("demo");
    DealMgr()->EnableDeal(TRUE);
    TradeHub()->SendNotifyWndMsg(WM_OTHER_TRADE_USER, 0, 0);
    CHECK(Draft().accountId == client.stocks);
}

TEST_CASE_FIXTURE(OrderBar, "the next user's first order counts lots, though the one before left the bar at odd shares")
{
    Open("零股");
    SUBCASE("in front") {}
    SUBCASE("behind a future")
    {
        Open("期貨");
    }
    TradeHub()->SendNotifyWndMsg(WM_OTHER_TRADE_USER, 0, 0);
    Type(Symbol, "2330");
    PressKey(VK_RETURN);
    Type(Quantity, "2");
    CHECK(Draft().vol == 2000);
}

TEST_CASE_FIXTURE(OrderBar, "without a confirmation lots are asked about where the order before counted shares")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    const auto send = [&](int trade, bool yes) {  // the page or another bar has turned to it
        REQUIRE(bar->ChangeTrade(trade));
        EnterWaitingPurchase();
        Type(Quantity, "2");
        client.prompts->answer = [&, yes] { return ++questions, yes; };
        Click(Control(Send));
        CHECK(PumpUntil([&] { return Form().CanSend(); }));
        return Journal().size();
    };
    CHECK(std::pair(send(TRADE_TYPE::Securities, true), questions) == std::pair(1U, 0));
    CHECK(std::pair(send(TRADE_TYPE::OddShares, true), questions) == std::pair(2U, 0));
    CHECK(std::pair(send(TRADE_TYPE::OddShares, true), questions) == std::pair(3U, 0));
    CHECK(std::pair(send(TRADE_TYPE::Securities, false), questions) == std::pair(3U, 1));
    CHECK(std::pair(send(TRADE_TYPE::Securities, true), questions) == std::pair(4U, 2));
    CHECK(std::pair(send(TRADE_TYPE::Securities, true), questions) == std::pair(5U, 2));
}

TEST_CASE_FIXTURE(OrderBar, "a key that is held down acts in one window only")
{
    DealMgr()->SetPrompts(std::make_shared<COrderDialogs>());
    EnterWaitingPurchase();
    Type(Quantity, "2");
    PressKey(VK_RETURN);
    RepeatKey(VK_RETURN);
    REQUIRE(frame.sent.empty());

    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    PressKey(VK_RETURN);
    RepeatKey(VK_ESCAPE);
    CHECK(Draft().prodId == tsmc);

    EnterWaitingPurchase();
    WhenModal([](CWnd&) {
        // Posted, so that the second is not served once the first has ended the dialog.
        CWnd::GetFocus()->PostMessage(WM_KEYDOWN, VK_RETURN, MAKELPARAM(1, KF_REPEAT));
        CWnd::GetFocus()->PostMessage(WM_SYSKEYDOWN, 'Y', 1);
    });
    Click(Control(Send));
    RepeatKey('Y', WM_SYSKEYDOWN);
    CHECK(Journal().size() == 1);
    CHECK(Draft().bs == NyT_BS::Buy);
}

TEST_CASE_FIXTURE(OrderBar, "what is typed on a tab, a side, a list or a button goes to the field that it is meant for")
{
    Open("期貨價差");
    TypeText("TXFA7");
    CHECK(Form().GetDlgItemText(Symbol) == "TXFA7");
    Open("證券");
    Control(Price).SetFocus();
    Open("證券");
    Do("2330⏎900[賣出]⏎2");
    CHECK(ReadFields(Form()) == "賣2330 900 2張");
    Click(Control(Credit));
    Do("⏎956");
    CHECK(ReadFields(Form()) == "賣2330 956 2張");
    Control(Symbol).SetFocus();
    Do("+B955+S⏎");
    CHECK(ReadFields(Form()) == "賣2330 955 2張");

    Control(Symbol).SetFocus();
    PressKey(VK_TAB, WithShift);  // to the tabs
    PressKey(VK_RIGHT);
    TypeText("1504");
    CHECK(Form().GetDlgItemText(Symbol) == "1504");

    Open("期貨價差");
    Do("TXFC5⏎TXFD5⏎b-5");
    CHECK(Draft().price == -5);

    Open("期貨");
    for (const auto& [id, code] : {std::pair(Account, "TXFC5"), {Search, "MXFC5"}, {ClearAll, "2317"}}) {
        Control(id).SetFocus();
        TypeText(code);
        CHECK(Form().GetDlgItemText(Symbol) == code);
    }
}

TEST_CASE_FIXTURE(OrderBar,
                  "a click on a price of the form's own quotes fills it in; a second one leads to the quantity")
{
    bar->MoveWindow({0, 0, 1400, 200});
    Do("[商品]1504⏎b 53⏎2⏎");
    const CPoint ask = FindPaintedText(Control(QuoteLine), "委賣")->rect.CenterPoint();
    Click(Control(QuoteLine), ask);
    CHECK(Control(Send).HasFocus());
    CHECK(Draft().bs == NyT_BS::Sell);
    CHECK(Draft().price == COrderUtil::GetFitPrice("1504.TW", NyT_BS::Buy));
    DoubleClick(Control(QuoteLine), ask);
    CHECK(Control(Quantity).HasFocus());
}

TEST_CASE_FIXTURE(OrderBar, "an order without a price of its own says so, and becomes one at a limit by a number")
{
    Do("[商品]2330⏎b");
    Pick(TradeType, "盤後");
    CHECK(ShowsText(Control(Price), "定盤價"));
    Do("[價格]940⏎");
    CHECK(ShowsText(*bar, "不可指定價格"));
    Do("[賣出][下單]");
    CHECK(frame.sent.empty());
    Pick(TradeType, "整股");

    Control(PriceType).SetFocus();
    PressKey(VK_F4);
    PressKey(VK_DOWN);  // 市價
    PressKey(VK_RETURN);
    CHECK(Draft().priceType == NyT_PT::Market);
    CHECK(ShowsText(Control(Price), "市價"));
    Do("[買進]941⏎3⏎⏎");
    REQUIRE(frame.sent.size() == 1);
    CHECK(ReadOrder(frame.sent[0]) == "買2330 941 3張");
}

TEST_CASE_FIXTURE(OrderBar, "who has closed a position by a click does not close with his next order")
{
    REQUIRE(bar->ChangeTrade(TRADE_TYPE::Futures));
    COrder closing = client.NewOrder("FITXN*1.TF", NyT_BS::Sell, Lowest("FITXN*1.TF"), 3);
    closing.offset = NyT_OFFSET::Close;
    REQUIRE(Form().SetOrder(closing));
    SUBCASE("of another contract")
    {
        Type(Symbol, "FITXN*2.TF");
    }
    SUBCASE("after the sending")
    {
        Click(Control(Send));
        CHECK(frame.sent.back().offset == NyT_OFFSET::Close);
        if (!Form().GetNotice().text.starts_with("委託成功"))
            return;  // nothing to close: the order stays to be sent
    }
    CHECK(Draft().offset == NyT_OFFSET::Automatic);
    CHECK(Draft().bs == NyT_BS::None);
    CHECK(Draft().vol == 1);
}

TEST_CASE_FIXTURE(OrderBar, "who sells what he holds by a click does not sell it again with the next press")
{
    const double price = CTradingClient::PriceOf(tsmc, NyT_PT::LimitUp);
    SUBCASE("when he has made it ready") {}
    SUBCASE("when he has sold as much by hand before")
    {
        Type(Symbol, "2330");
        Click(Control(Sell));
        Type(Price, PriceText(price));
        SendAndFind(client.stocks);
        CHECK(Draft().bs == NyT_BS::Sell);
    }
    REQUIRE(Form().SetOrder(client.NewOrder(tsmc, NyT_BS::Sell, price, 1000)));
    REQUIRE(PumpUntil([&] { return Form().CanSend(); }));
    SendAndFind(client.stocks);
    const auto sent = Journal(client.stocks).size();
    REQUIRE(PumpUntil([&] { return Form().CanSend(); }));
    Click(Control(Send));
    CHECK(Journal(client.stocks).size() == sent);
    CHECK(ShowsText(*bar, "請選擇買賣別"));
}

TEST_CASE_FIXTURE(OrderBar, "who orders by clicks on one price after another goes on with his side and quantity")
{
    EnterWaitingPurchase();
    Type(Quantity, "3");
    COrder atNextPrice = Draft();
    atNextPrice.price += 1;
    atNextPrice.accountId.clear();
    REQUIRE(Form().SetOrder(atNextPrice));
    SendAndFind(client.stocks);
    CHECK(Draft().bs == NyT_BS::Buy);
    CHECK(Draft().vol == 3000);
}

TEST_CASE_FIXTURE(OrderBar, "an order that was sent gives way to the next share chosen, unless it is being corrected")
{
    const COrder next{.prodId = "2317.TW"};
    EnterWaitingPurchase();
    Type(Quantity, "400");
    CHECK_FALSE(Form().GivesWayTo(next));

    SUBCASE("refused")
    {
        Click(Control(Send));
        REQUIRE(ShowsText(*bar, "委託失敗"));
    }
    SUBCASE("under way")
    {
        client.Do("delay order 500");
        bool gaveWay = false;
        client.prompts->answer = [&] {
            PostCall([&] { gaveWay = Form().GivesWayTo(next); });
            return true;
        };
        Click(Control(Send));
        CHECK(gaveWay);
    }
    SUBCASE("not confirmed")
    {
        DealMgr()->SetPrompts(std::make_shared<COrderDialogs>());
        WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
        Click(Control(Send));
    }
    CHECK_FALSE(Form().GivesWayTo(next));
}

TEST_CASE_FIXTURE(OrderBar, "a purchase on margin is still one after a new login")
{
    EnterWaitingPurchase();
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

TEST_CASE_FIXTURE(OrderBar, "an order that came too late for today isn't told like one of today")
{
    EnterWaitingPurchase();
    client.Do("time 20250303-133001");
    Click(Control(Send));
    CHECK(Form().GetNotice().text.starts_with("預約單"));
}

TEST_CASE_FIXTURE(OrderBar, "of several accounts only the one that is shown gets the order")
{
    AccInfo second = *Form().GetDealHelper().GetAccount();
    second.accountId = second.displayText = "SIM0-0000777";
    COrder order = client.NewOrder(tsmc, NyT_BS::Buy, Lowest(tsmc), 1000);
    order.accountId = second.accountId;
    REQUIRE(Form().SetOrder(order));
    client.service->AddAccount(second);  // the bar has not been told yet
    Click(Control(Send));
    CHECK(ShowsText(*bar, "請選擇帳號"));
    CHECK(frame.sent.empty());

    DealMgr()->EnableDeal(TRUE);
    client.prompts->answer = [] { return false; };
    for (const CString& account : {CString(client.stocks), second.accountId}) {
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
    purchase.accountId.clear();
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
    Pick(Account, second.accountId);
    sale.accountId = client.stocks;
    for (const char next : {'S', 'B'}) {  // the rest of the position is there as well
        REQUIRE(Form().SetOrder(sale));
        Type(Price, PriceText(Lowest("2317.TW")));
        Click(Control(Send));
        REQUIRE(ShowsText(*bar, "委託成功"));
        PressKey(next, WithAlt);
        CHECK(Draft().accountId == (next == 'S' ? client.stocks : second.accountId));
    }

    Open("零股");
    Open("證券");
    Pick(Account, second.accountId);
    for (const char* tab : {"零股", "興櫃"}) {
        Open(tab);
        CHECK(Draft().accountId == second.accountId);
    }

    CDealHelper fromBeforeLogin(AccountKind::Securities, [] {});
    TradeHub()->SetTradeUser(DealMgr()->GetActServiceTSID(), "user");
    Open("證券");
    Pick(Account, second.accountId);
    fromBeforeLogin.ShareChoice(Form().GetDealHelper());
    DealMgr()->SetLastAccount(AccountKind::Securities, client.stocks);  // in a window of its own
    fromBeforeLogin.EnableDeal({}, true);
    CHECK(fromBeforeLogin.GetAccount()->accountId == second.accountId);
}

TEST_CASE_FIXTURE(OrderBar,
                  "a tab that is first opened has the account of the others, whatever was chosen in another window")
{
    client.TradeLogout();
    TradeHub()->SendNotifyWndMsg(WM_OTHER_TRADE_USER, 0, 0);  // forms that know no account yet
    client.TradeLogin("demo");
    DealMgr()->EnableDeal(TRUE);
    AccInfo second = *Form().GetDealHelper().GetAccount();
    second.accountId = second.displayText = "SIM0-0000777";
    client.service->AddAccount(second);
    DealMgr()->SetLastAccount(AccountKind::Securities, second.accountId);
    for (const char* tab : {"期貨", "零股", "興櫃"})
        Open(tab);
    CHECK(Draft().accountId == client.stocks);
}

TEST_CASE_FIXTURE(OrderBar, "a lost order is not mixed up with the next one")
{
    EnterWaitingPurchase();
    client.Do("order lose");
    Form().SendMessage(WM_COMMAND, Send);
    COrder lost = frame.sent.at(0);

    SUBCASE("it gives way to the next share chosen")
    {
        CHECK(Form().GetNotice().text.Contains("委託狀態未明"));
        CHECK(Form().GivesWayTo({.prodId = "2317.TW"}));
    }
    SUBCASE("the end of its look-up says which order it means")
    {
        Form().SetOrder(client.NewOrder("2317.TW", NyT_BS::Buy, Lowest("2317.TW"), 1000));
        WaitForLookUp();
        CHECK(Form().GetNotice().text.Contains("委託失敗"));
        CHECK(Form().GetNotice().text.Contains("台積電"));
        KeepPictures(*bar, "bar-lost");
    }
    SUBCASE("the end of its look-up does not take the place of what became of the next one")
    {
        Form().SetOrder(client.NewOrder("2317.TW", NyT_BS::Buy, Lowest("2317.TW"), 1000));
        Click(Control(Send));
        REQUIRE(Form().GetNotice().text.Contains("委託成功"));
        WaitForLookUp();
        CHECK(Form().GetNotice().text.Contains("委託成功"));
    }
}

TEST_CASE_FIXTURE(OrderBar, "the bar may go while a symbol is searched or an order confirmed")
{
    DealMgr()->SetPrompts(std::make_shared<COrderDialogs>());
    EnterWaitingPurchase();
    WhenModal([&](CWnd&) {
        bar.reset();
        PressKey(VK_ESCAPE);
    });
    SUBCASE("searched")
    {
        Click(Control(Search));
    }
    SUBCASE("confirmed")
    {
        Click(Control(Send));
    }
    CHECK(Journal().empty());
}
