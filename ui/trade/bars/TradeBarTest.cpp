#include "ui/trade/bars/TradeBar.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/logic/OrderConfirmDlg.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/windows/SeenPicture.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/BarTesting.h"
#include "ui/trade/bars/FormControls.h"
#include "ui/trade/bars/TradeBarForm.h"

#include <random>

using namespace FormControl;

namespace {

struct Bar : BrokerFixture {
    Bar()
    {
        REQUIRE(SetupTradeBar({}, bar.get(), &frame, true));
        bar->EnableIndicator(true);
    }

    CTradeBarForm& Form() { return static_cast<CTradeBarForm&>(*bar->GetActiveTradeDlgInterface()); }
    CWnd& Control(int id) { return *Form().GetDlgItem(id); }
    COrder Draft() { return Form().GetOrder(); }
    void Type(int id, cstr text) { TypeInto(Form(), id, text); }
    void Pick(int id, cstr word) { Choose(Form(), id, word); }
    void Open(cstr tab) { REQUIRE(ClickText(*bar, tab)); }
    static double Lowest(cstr id) { return CTradingClient::PriceOf(id, NyT_PT::LimitDown); }

    void EnterWaitingPurchase()
    {
        Type(Symbol, "2330");
        Click(Control(Buy));
        Type(Price, PriceText(Lowest(tsmc)));
    }

    // As far as its quantity.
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

    std::unique_ptr<CTradeBar> bar = std::make_unique<CTradeBar>();
};

}  // namespace

TEST_CASE_FIXTURE(Bar, "in a narrow window an order can still be sent and handed over")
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

TEST_CASE_FIXTURE(Bar, "the best five bids and asks are in sight on a small screen too")
{
    bar->MoveWindow({0, 0, 1024, 200});
    Type(Symbol, "2330");
    CWnd& depth = Control(DepthLine);
    CHECK(depth.GetRectInParent().right <= Form().GetClientRect().right);
    for (const char* side : {"買", "賣"})
        CHECK(std::ranges::count(GetPaintedTexts(depth), CString(side), &PaintedText::text) == 5);
}

TEST_CASE_FIXTURE(Bar, "the day's lower limit is the last of the quotes, and in sight")
{
    bar->MoveWindow({0, 0, 1366, 200});
    for (const char* tab : {"證券", "期貨", "選擇權", "複委託"}) {
        Open(tab);
        CHECK_MESSAGE(ShowsText(*bar, "跌停"), tab);
    }
}

TEST_CASE_FIXTURE(Bar, "a purchase is made with the keys alone, through the real confirmation")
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
    const auto now = std::chrono::steady_clock::now();
    {
        const CSeenPicture picture(now, now);
        TypeText("4");  // he has seen what he corrects
    }
    PressKey(VK_RETURN);
    WhenModal([](CWnd& confirmation) {
        CHECK(ShowsText(confirmation, "4 張"));
        PressKey('Y');  // of the next symbol
        REQUIRE(confirmation.ContinueModal());
        PressKey('Y', WithAlt);
    });
    PressKey(VK_RETURN);
    PressKey(VK_RETURN);
    KeepPictures(*bar, "bar-securities");
    REQUIRE(Journal().size() == 1);
    const COrder order = client.Orders().at(0);
    CHECK(std::tuple(order.prodId, order.bs, order.price, order.vol) == std::tuple(tsmc, 'B', Lowest(tsmc) + 1, 4000));
}

TEST_CASE_FIXTURE(Bar, "shares reach the broker in the unit and with the terms that the form shows")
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
        CHECK_FALSE(Control(Price).IsWindowEnabled());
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

TEST_CASE_FIXTURE(Bar, "contracts are typed or searched, and reach the futures account")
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

TEST_CASE_FIXTURE(Bar, "a price never outlives its symbol, and the quote follows the market")
{
    EnterWaitingPurchase();
    Type(Symbol, "231");
    CHECK(Form().GetDlgItemText(Price).empty());
    TypeText("7");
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
        Control(Buy).GetParent()->SendMessage(WM_COMMAND, Buy);  // it shows the order anew
        const CPoint last = FindPaintedText(Control(QuoteLine), "成交")->rect.CenterPoint();
        Control(QuoteLine).SendMessage(WM_LBUTTONDOWN, 0, MAKELPARAM(last.x, last.y));
        CHECK(Draft().price == price);
    }
}

TEST_CASE_FIXTURE(Bar, "an order stays behind when a click that should have filled in another has just come too early")
{
    using namespace std::chrono_literals;
    EnterWaitingPurchase();
    const auto opened = std::chrono::steady_clock::now();
    CTestWindow prices({100, 100});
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

TEST_CASE_FIXTURE(Bar, "what is wrong is told at its field and goes to nobody")
{
    const struct {
        int field;
        const char *typed, *told;
    } cases[] = {
        {Symbol, "9999x", "商品代碼錯誤"}, {Symbol, "台指近月", "不適用此交易類別"},
        {Price, "", "請輸入委託價格"},     {Price, "9e2", "不是正確的數字"},
        {Price, "900.3", "升降單位"},      {Price, "90000009", "不可大於"},
        {Price, "90", "漲跌停"},           {Quantity, "", "請填入委託數量"},
        {Quantity, "0", "須大於零"},       {Quantity, "100001", "單筆上限"},
        {Quantity, "2.5", "請輸入整數"},   {Quantity, "1,01", "不是正確的數字"},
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

TEST_CASE_FIXTURE(Bar, "who types his next order without having seen that the last was refused sends that or nothing")
{
    const auto enter = [](std::initializer_list<const char*> texts) {
        for (const char* text : texts) {
            TypeText(text);
            PressKey(VK_RETURN);
        }
    };
    struct Refusal {
        const char *price, *quantity;
        bool isBrokers;
    };
    CTradeSafeSetting& safety = DealMgr()->GetTradeSetting()->safety;
    safety.stockMask = CTradeSafeSetting::MaxUnits;
    safety.maxUnits = 5;
    for (const Refusal& refusal :
         {Refusal{"55", "900", false}, {"55.55", "3", false}, {"55", "6", false}, {"55", "3", true}}) {
        for (const char* next : {"1504", "0050"}) {  // the second could be a quantity
            for (const bool choosesSide : {true, false}) {
                INFO(refusal.price, " ", refusal.quantity, " ", next, " ", choosesSide);
                PressKey(VK_ESCAPE);
                Type(Symbol, "1301");
                Click(Control(Buy));
                if (refusal.isBrokers)
                    client.Do("order refuse 77 closed 1");
                Click(Control(Price));
                enter({refusal.price, refusal.quantity, ""});
                const std::size_t sent = frame.sent.size();
                CHECK(sent == (refusal.isBrokers ? 1 : 0));
                frame.sent.clear();

                enter({next});
                CHECK(Draft().vol != 50'000);
                if (choosesSide) {
                    PressKey('B', WithAlt);
                    PressKey(VK_RETURN);
                }
                enter({"54", "2", ""});
                for (const COrder& order : std::exchange(frame.sent, {}))
                    CHECK(std::tuple(order.prodId, order.price, order.vol)
                          == std::tuple(CString("1504.TW"), 54.0, 2000));
            }
        }
    }
    // A side that was forgotten keeps an order back as well.
    for (const UINT next : {VK_RETURN, VK_TAB}) {
        PressKey(VK_ESCAPE);
        Control(Symbol).SetFocus();
        enter({"1301", "", "3", ""});
        CHECK(ShowsText(*bar, "請選擇買賣別"));
        TypeText("1504");
        PressKey(next);
        PressKey('B', WithAlt);
        PressKey(VK_RETURN);
        enter({"54", "2", ""});
        REQUIRE(frame.sent.size() == 1);
        CHECK(std::exchange(frame.sent, {})[0].prodId == "1504.TW");
    }
    // Nor does it take Enter to go on from the quantity.
    for (const bool isTab : {true, false}) {
        PressKey(VK_ESCAPE);
        Type(Symbol, "1301");
        Click(Control(Buy));
        Click(Control(Price));
        client.prompts->answer = [] { return false; };
        enter({"55", "3", ""});
        client.prompts->answer = [] { return true; };
        frame.sent.clear();
        TypeText("1504");
        if (isTab)
            PressKey(VK_TAB);
        Click(Control(Buy));
        Click(Control(Price));
        enter({"54", "2", ""});
        REQUIRE(frame.sent.size() == 1);
        CHECK(std::exchange(frame.sent, {})[0].prodId == "1504.TW");
    }
    Open("期貨");
    enter({"MXFC5", ""});
    CHECK(ShowsText(*bar, "請選擇買賣別"));
    TypeText("TXFSB");  // the letters of the sides are part of it
    CHECK(Draft().bs == NyT_BS::None);
    PressKey(VK_RETURN);
    enter({"TXFC5"});
    CHECK(Draft().prodId == "FITXN03.TF");
    Open("證券");

    // Who looks corrects the quantity and sends.
    PressKey(VK_ESCAPE);
    EnterWaitingPurchase();
    client.Do("order refuse 77 closed 1");
    Click(Control(Send));
    enter({"2", ""});
    CHECK(Journal().size() > 0);
    CHECK(client.Orders().back().vol == 2000);
}

TEST_CASE_FIXTURE(Bar, "wherever the keys are after an order, the next one can be typed blindly")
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
        {"證券", "1301", "1504", "1504.TW", "54"},
        {"期貨", "MXFC5", "FITX", "FITXN03.TF", "22000"},  // on a list its first letter would choose a term
        {"複委託", "AAPL", "TSM", "TSM.US", "200"},        // and its second one the other side
    };
    const std::initializer_list<UINT> visits[] = {{}, {VK_F4}, {VK_F4, VK_ESCAPE}, {VK_F4, VK_DOWN, VK_RETURN}};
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

TEST_CASE_FIXTURE(Bar, "who has chosen a side and then types another order without looking sends that or nothing")
{
    const struct {
        const char *tab, *begun, *typed, *ordered;
        double price = 0;
        int quantity = 0;
    } cases[] = {
        {"複委託", "AAPL", "KO\n+B\n63\n\n\n", "KO.US", 63, 1},
        {"複委託", "AAPL", "TSM\n+S\n200\n2\n\n", "TSM.US", 200, 2},  // its second letter would choose a side
        {"複委託", "AAPL", "KO\n63\n2\n\n", nullptr},
        {"複委託", "0388", "1810\n+B\n28\n2\n\n", "1810.HK", 28, 400},
        {"複委託", "1810", "0388\n+S298\n\n\n", "0388.HK", 298, 100},
        {"複委託", "0388", "!298\n\n\n1810\n+B\n28\n2\n\n", "1810.HK", 28, 400},  // after a refusal
        {"複委託", "0388", "!298\n\n\n1810\n \n28\n2\n\n", "1810.HK", 28, 400},   // the space bar presses the side
        {"複委託", "0388", "!298\n\n\n1810+B28\n2\n\n", "1810.HK", 28, 400},
        {"興櫃", "7801", "7805+B\n134\n\n\n", "7805.TE", 134, 1000},
        {"興櫃", "7801", "^7801\n7805@134\n\n\n", "7805.TE", 134, 1000},  // a side that was not chosen shows no digits
        {"證券", "2454", "1210\n+B\n55\n2\n\n", "1210.TW", 55, 2000},
        {"證券", "2454", "1210\n 55\n2\n\n", "1210.TW", 55, 2000},
        {"證券", "2454", "\n1275\n2\n1210\n+B\n55\n\n\n", "1210.TW", 55, 1000},  // on the button that sends
        {"證券", "2454", "\n1210\n+B\n55\n2\n\n", "1210.TW", 55, 2000},          // in the price, to which Enter has led
        {"期貨", "MXFC5", "TXFC5\n+B\n22000\n2\n\n", "FITXN03.TF", 22000, 2},
        {"期貨", "MXFC5", "1210\n+B\n55\n2\n\n", "1210.TW", 55, 2000},
        {"證券", "2454", "\n1275\n\n\n2454\n1210\n+B55\n2\n\n", "1210.TW", 55, 2000},  // the side stays after an order
        // A number that belongs to the order stays one.
        {"證券", "2454", "\n1275\n\n\n2454\n1210+S\n2\n\n", "2454.TW", 1210, 2000},
        {"證券", "2454", "1210\n2\n\n", "2454.TW", 1210, 2000},
        {"證券", "2454", "1215\n+S2\n\n", "2454.TW", 1215, 2000},
        {"證券", "2454", "^2454\n#1504\n+B\n55\n2\n\n", "1504.TW", 55, 2000},  // in a quantity that was clicked
        {"證券", "2454", "^2454\n1215B\n1215\n2\n\n", "2454.TW", 1215, 2000},  // once he is asked for the side
        // Either that price, or another share.
        {"證券", "2454", "1210\n+S2\n\n\n", nullptr},
        {"證券", "2454", "1210\n+S\n55\n2\n\n\n", nullptr},
        {"證券", "2454", "\n1275\n\n\n2454\n1210\n+S55\n\n\n", "2454.TW", 1275, 1000},  // only the first
        {"證券", "2454", "^2454\n1210+B\n\n\n\n", nullptr},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.begun), " ", std::string(c.typed));
        Open(c.tab);
        PressKey(VK_ESCAPE);
        TypeText(c.begun);
        PressKey(VK_RETURN);
        PressKey('B', WithAlt);
        for (const char* key = c.typed; *key; ++key) {
            switch (*key) {
            case '\n': PressKey(VK_RETURN); break;
            case '+': PressKey(*++key, WithAlt); break;
            case '^': PressKey(VK_ESCAPE); break;
            case '!': client.Do("order refuse 77 closed 1"); break;
            case '@': Click(Control(Buy)); break;
            case '#': Click(Control(Quantity)); break;
            default: TypeText(std::string(1, *key));
            }
        }
        const std::vector<COrder> sent = std::exchange(frame.sent, {});
        INFO(Form().GetNotice().text);
        REQUIRE(sent.empty() == !c.ordered);
        if (c.ordered)
            CHECK(std::tuple(sent.back().prodId, sent.back().price, sent.back().vol)
                  == std::tuple(c.ordered, c.price, c.quantity));
    }

    Open("證券");
    Type(Symbol, "2454");
    Click(Control(Buy));
    Control(Credit).SetFocus();
    TypeText("1210");  // after a list of terms it is the price, whatever comes next
    PressKey(VK_RETURN);
    PressKey('B', WithAlt);
    CHECK(std::pair(Draft().prodId, Draft().price) == std::pair(CString("2454.TW"), 1210.0));

    Open("複委託");
    Type(Symbol, "AAPL");
    Click(Control(Buy));
    TypeText("SBUX");
    CHECK(std::pair(Form().GetDlgItemText(Symbol), Draft().bs) == std::pair(CString("SBUX"), char{NyT_BS::None}));
}

TEST_CASE_FIXTURE(Bar, "a code of another kind turns the bar to its form, and the order goes on there")
{
    const struct {
        const char *tab, *code, *id, *price;
        int tradeType, ordered;
    } cases[] = {
        {"證券", "MXFC5", "FIMTX03.TF", "22000", NyT_TT::Futures, 2},
        {"證券", "FIMTX", "FIMTX03.TF", "22000", NyT_TT::Futures, 2},
        {"期貨", "1504", "1504.TW", "54", NyT_TT::WholeLots, 2000},
        {"零股", "FITX", "FITXN03.TF", "22000", NyT_TT::Futures, 2},
        {"期貨", "1504", "1504.TW", "54", NyT_TT::OddInSession, 2},  // who counts in shares goes on with them
        {"零股", "7801", "", "86.4", 0, 0},                          // that one would count lots
        {"期貨", "7801", "", "86.4", 0, 0},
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
        else
            CHECK(ShowsText(*bar, "商品代碼錯誤"));
    }
}

TEST_CASE_FIXTURE(Bar, "two orders that are typed with the same keys go through the same fields")
{
    Control(Symbol).SetFocus();
    for (const auto& [side, held, isSearched] : {std::tuple<UINT, UINT, bool>('B', WithAlt, false),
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

TEST_CASE_FIXTURE(Bar, "the broker gets the quantity that was typed, or nothing")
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

TEST_CASE_FIXTURE(Bar, "shares of one market do not become lots of another")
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

TEST_CASE_FIXTURE(Bar, "a double click into a price chooses all of it")
{
    EnterWaitingPurchase();
    Type(Price, "850.5");
    DoubleClick(Control(Price), Control(Price).GetClientRect().CenterPoint() + CSize(20, 0));
    TypeText("851");
    CHECK(Draft().price == 851);
}

TEST_CASE_FIXTURE(Bar, "after a refusal the next key corrects the quantity")
{
    EnterWaitingPurchase();
    client.Do("order refuse 1 closed");
    Click(Control(Send));
    REQUIRE(ShowsText(*bar, "closed"));
    const auto now = std::chrono::steady_clock::now();
    SUBCASE("unless the order was given up")
    {
        PressKey(VK_ESCAPE);
        Type(Symbol, "2330");
        Click(Control(Buy));
        PressKey(VK_RETURN);
        CHECK(Control(Price).HasFocus());
    }
    SUBCASE("unless it was pressed when the refusal came")
    {
        const CSeenPicture picture(now, now);
        TypeText("2317");
        CHECK(std::pair(Draft().prodId, Draft().vol) == std::pair(CString("2317.TW"), 1000));
    }
    SUBCASE("also when it came, once the user has chosen another order")
    {
        const CSeenPicture picture(now, now);
        REQUIRE(Form().SetOrder(client.NewOrder("2317.TW", NyT_BS::Sell, 190, 1000)));
        TypeText("3");
        CHECK(std::pair(Draft().prodId, Draft().vol) == std::pair(CString("2317.TW"), 3000));
    }
    SUBCASE("also when it came, once the user has clicked the quantity")
    {
        const CSeenPicture picture(now, now);
        DoubleClick(Control(Quantity), Control(Quantity).GetClientRect().CenterPoint());
        TypeText("3");
        CHECK(std::pair(Draft().prodId, Draft().vol) == std::pair(CString(tsmc), 3000));
    }
}

TEST_CASE_FIXTURE(
    Bar, "after an order that did not go out the side's key leads to the price, but not from a clicked quantity")
{
    for (const bool isRefused : {false, true}) {
        for (const auto& [side, begun, typed, price, quantity] : {std::tuple('B', "", "55", 55.0, 1),
                                                                  {'S', "", "55", 55.0, 1},
                                                                  {'S', "2", "55", 55.0, 2},
                                                                  {'S', "click", "3", 54.0, 3}}) {
            INFO(isRefused, " ", std::string(1, side), " ", std::string(begun));
            TypePurchaseAt54();
            client.prompts->answer = [&] { return isRefused; };
            if (isRefused)
                client.Do("order refuse 77 closed 1");
            PressKey(VK_RETURN);
            PressKey(VK_RETURN);
            REQUIRE(Control(Quantity).HasFocus());

            begun == std::string_view("click") ? Click(Control(Quantity)) : TypeText(begun);
            PressKey(side, WithAlt);
            TypeText(typed);
            PressKey(VK_RETURN);
            CHECK(std::tuple(Draft().bs, Draft().price, Draft().vol) == std::tuple(side, price, quantity * 1000));
        }
    }
}

TEST_CASE_FIXTURE(Bar, "after a quantity and the key of a side a number as high as the price is one")
{
    for (const auto& [typed, side, next, price, quantity] : {std::tuple("2", 'B', "53", 53.0, 2),
                                                             {"2", 'S', "53", 53.0, 2},
                                                             {"", 'B', "53", 53.0, 1},
                                                             {"", 'B', "", 54.0, 1},
                                                             {"", 'S', "53", 53.0, 1},
                                                             {"", 'S', "3", 54.0, 3},
                                                             {"2", 'S', "3", 54.0, 3},
                                                             {"2", 'S', "499", 54.0, 499},  // 49 is no price either
                                                             {"53", 'S', "^", 54.0, 54},    // ↑
                                                             {"2", 'S', "", 54.0, 2}}) {
        INFO(std::string(typed), " ", std::string(1, side), " ", std::string(next));
        TypePurchaseAt54();
        TypeText(typed);
        PressKey(side, WithAlt);
        PressKey(VK_SHIFT);
        next == std::string_view("^") ? PressKey(VK_UP) : TypeText(next);
        if (price != 54)  // back to the quantity
            PressKey(VK_RETURN);
        PressKey(VK_RETURN);
        CHECK(Control(Send).HasFocus());
        CHECK(std::tuple(Draft().bs, Draft().price, Draft().vol) == std::tuple(side, price, quantity * 1000));
    }
    Type(Quantity, "5");
    PressKey(VK_UP);
    PressKey('B', WithAlt);
    TypeText("53");
    Click(Control(Send));  // only once he has seen what it is
    CHECK(frame.sent.empty());
    CHECK(std::pair(Draft().price, Draft().vol) == std::pair(53.0, 6000));
    Click(Control(Quantity));
    PressKey(VK_UP);
    PressKey('S', WithAlt);
    TypeText("54");
    Click(Control(Buy));
    CHECK(std::pair(Draft().price, Draft().vol) == std::pair(54.0, 7000));

    TypePurchaseAt54();
    TypeText("2");
    PressKey('S', WithAlt);
    TypeText("53");
    CHECK(Form().GetBegunOrder().vol == 2000);  // which a click on another price keeps

    // The next order, typed where this one was left.
    for (const auto& [tab, left, next, price] :
         {std::tuple("期貨", "TXFC5", "MXFC5", "22050"), {"證券", "1504", "2303", "55"}}) {
        Open(tab);
        PressKey(VK_ESCAPE);
        Type(Symbol, left);
        Click(Control(Buy));
        Type(Quantity, "3");
        for (const char* text : {next, "B", price, "2", ""}) {
            text == std::string_view("B") ? PressKey('B', WithAlt) : TypeText(text);
            PressKey(VK_RETURN);
        }
        CHECK(frame.sent.empty());
    }
    // One that no quantity can be, with Tab.
    PressKey(VK_ESCAPE);
    Type(Symbol, "6669");
    Click(Control(Buy));
    Type(Price, "2300");
    Type(Quantity, "2");
    PressKey('S', WithAlt);
    TypeText("2305");
    PressKey(VK_TAB);
    CHECK(std::pair(Draft().price, Draft().vol) == std::pair(2305.0, 2000));

    PressKey(VK_ESCAPE);
    Type(Symbol, "1504");
    Click(Control(Buy));
    Type(Price, "54");
    Click(Control(Buy));
    PressKey(VK_UP);  // a tick, and no other side
    CHECK(std::pair(Draft().bs, Draft().price) == std::pair(char{NyT_BS::Buy}, 54.1));
    // By a click in the bar's own quotes, and in a table.
    for (const bool isClicked : {true, false}) {
        REQUIRE(ClickText(Control(QuoteLine), "漲停"));
        isClicked ? Click(Control(Buy)) : PressKey('B', WithAlt);
        TypeText("60");
        CHECK(std::pair(Draft().price, Draft().vol) == std::pair(59.0, 60'000));
    }
    Type(Quantity, "2");
    PressKey('B', WithAlt);
    REQUIRE(Form().SetOrder(client.NewOrder("2317.TW", NyT_BS::Buy, 190, 1000)));  // by a click on its price
    TypeText("3");
    CHECK(std::pair(Draft().price, Draft().vol) == std::pair(190.0, 3000));
    REQUIRE(Form().SetOrder(client.NewOrder("2317.TW", NyT_BS::Buy, 190, 1000)));
    REQUIRE(Form().SetOrder({.tradeType = NyT_TT::WholeLots, .prodId = "1504.TW"}));  // by a click on its row
    Click(Control(Buy));
    TypeText("53");
    CHECK(std::pair(Draft().price, Draft().vol) == std::pair(53.0, 1000));
}

TEST_CASE_FIXTURE(Bar,
                  "a press on the button that sends is for the order in sight, not for a code typed as its quantity")
{
    TypePurchaseAt54();
    DealMgr()->GetTradeSetting()->GetTPSettingType(NyT_DEAL::Securities)->defaultSide = NyT_BS::Buy;
    TypeText("1301");
    for (int press = 0; press < 4; ++press)
        Click(Control(Send));
    CHECK(frame.sent.empty());
    CHECK(Draft().prodId == "1301.TW");
}

TEST_CASE_FIXTURE(Bar, "after any slip the next order that is typed without looking goes out as typed, or not at all")
{
    struct Typed {
        CString code;
        char side;
        int price, units;
    };
    const struct {
        const char *tab, *codes[3];
        int lowest, step;
    } kinds[] = {{"證券", {"1504", "2303", "1301"}, 52, 1},
                 {"選擇權", {"TXO22000C5", "TXO22200C5", "TXO22400C5"}, 300, 10}};
    // Each ends as the order that is meant. \t: Tab, <: Shift+Tab, ~: Backspace, ^: the arrow, +: with Alt
    const char* const slips[] = {"{code}\n+{side}{price}\n{units}",
                                 "{code}\n+{other}+{side}{price}\n{units}",
                                 "{code}\n+{other}{price}+{side}\n{units}",
                                 "{code}\n+{other}{price}\n+{side}{units}",
                                 "{code}\n+{other}{price}\n{units}+{side}",
                                 "{code}\n+{other}{price}\n{units}\n+{side}\n",
                                 "{code}\n+{other}{wrong}\n{units}+{side}{price}\n",
                                 "{code}\n+{other}{wrong}\n{units}\n+{side}{price}\n",
                                 "{code}\n+{side}{wrong}\n{fewer}^+{side}{price}\n",
                                 "{code}\n+{side}{wrong}\n<{price}\n{units}",
                                 "{code}\n+{side}{price}\n{wrong}~~~{units}",
                                 "{code}\n+{side}{price}\n{fewer}\n<{units}"};
    std::mt19937 random(1504);
    const auto pick = [&](std::size_t count) { return static_cast<int>(random() % count); };
    const auto press = [](const CString& keys) {
        for (const char* key = keys.c_str(); *key; ++key) {
            switch (*key) {
            case '\n': PressKey(VK_RETURN); break;
            case '\t': PressKey(VK_TAB); break;
            case '<': PressKey(VK_TAB, WithShift); break;
            case '~': PressKey(VK_BACK); break;
            case '^': PressKey(VK_UP); break;
            case '+': PressKey(*++key, WithAlt); break;
            default: TypeText(std::string(1, *key));
            }
        }
    };
    for (const auto& kind : kinds) {
        Open(kind.tab);
        for (int round = 0; round < 150; ++round) {
            std::vector<Typed> meant;
            CString log;
            PressKey(VK_ESCAPE);
            for (const bool maySlip : {true, false}) {
                Typed order{kind.codes[pick(3)], "BS"[pick(2)], kind.lowest + pick(6) * kind.step, 2 + pick(8)};
                const char* const slip = slips[maySlip ? pick(std::size(slips)) : 0];
                CString keys =
                    fmt::format(fmt::runtime(slip), fmt::arg("code", order.code), fmt::arg("side", order.side),
                                fmt::arg("other", order.side == 'B' ? 'S' : 'B'), fmt::arg("price", order.price),
                                fmt::arg("wrong", kind.lowest + 6 * kind.step), fmt::arg("units", order.units),
                                fmt::arg("fewer", order.units - 1));
                if (pick(3) == 0)
                    keys[keys.find('\n')] = '\t';
                if (maySlip && pick(6) == 0) {  // left somewhere
                    keys.resize(4 + pick(keys.size() - 3));
                    keys.resize(keys.find_last_not_of('+') + 1);
                    order.units = 0;
                }
                press(order.units ? keys + "\n\n" : keys);
                log += keys + " | ";
                meant.push_back(order);
            }
            INFO(log);
            for (const COrder& sent : std::exchange(frame.sent, {})) {
                CHECK(std::ranges::any_of(meant, [&](const Typed& order) {
                    return NyDGetTradeID(sent.prodId) == order.code && sent.bs == order.side
                           && sent.price == order.price && sent.vol == order.units * sent.GetVolUnit();
                }));
            }
        }
    }
}

TEST_CASE_FIXTURE(Bar,
                  "after a declined order, digits on a side are no price of it while the page shows another symbol")
{
    EnterWaitingPurchase();
    client.prompts->answer = [] { return false; };
    for (int key = 0; key < 3; ++key)
        PressKey(VK_RETURN);
    REQUIRE(Control(Quantity).HasFocus());
    REQUIRE_FALSE(Form().GivesWayTo(client.NewOrder("2317.TW", NyT_BS::None, 0, 0)));
    Click(Control(Buy));
    TypeText("58");
    CHECK(Control(Symbol).GetWindowText() == "58");
}

TEST_CASE_FIXTURE(Bar, "after a declined order its code can be typed again, and its price comes after the side")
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

TEST_CASE_FIXTURE(Bar, "not even a refused order outlasts its day")
{
    EnterWaitingPurchase();
    client.Do("order refuse 1 closed");
    Click(Control(Send));
    REQUIRE(ShowsText(*bar, "closed"));
    TypeText("3");
    CHECK(std::pair(Draft().prodId, Draft().vol) == std::pair(CString(tsmc), 3000));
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

TEST_CASE_FIXTURE(Bar, "with an order of yesterday goes what kept the page's share out")
{
    EnterWaitingPurchase();
    frame.SetFocus();
    REQUIRE_FALSE(Form().GivesWayTo(client.NewOrder("2317.TW", NyT_BS::None, 0, 0)));
    client.Do("time 20250304-085500");
    CHECK(PumpUntil([&] { return Draft().bs == NyT_BS::None; }));
    CHECK(Draft().prodId == "2317.TW");
}

TEST_CASE_FIXTURE(Bar, "on the day after its last one a contract gives way to the new near month")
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

TEST_CASE_FIXTURE(Bar, "one order is sent once")
{
    EnterWaitingPurchase();
    SUBCASE("a double click")
    {
        DoubleClick(Control(Send), {5, 5});
        CHECK(PumpUntil([&] { return Control(Send).IsWindowEnabled(); }));
    }
    SUBCASE("a burst of clicks that outlasts the answer")
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
        while (std::chrono::steady_clock::now() < end)
            Click(Control(Send));
    }
    SUBCASE("a click soon after the answer that waits until the button is on again")
    {
        Click(Control(Send));
        const auto answered = std::chrono::steady_clock::now();
        CHECK(PumpUntil([&] { return Control(Send).IsWindowEnabled(); }));
        const CSeenPicture picture(answered, answered + std::chrono::milliseconds(300));
        Click(Control(Send));
    }
    SUBCASE("clicks on and on after a slow answer, without a confirmation")
    {
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
        client.Do("delay order 1200");
        for (int click = 0; click < 4; ++click) {
            const auto next = std::chrono::steady_clock::now() + std::chrono::milliseconds(900);
            Click(Control(Send));
            CHECK(PumpUntil([&] { return std::chrono::steady_clock::now() > next; }));
        }
        client.Do("delay order 0");
    }
    SUBCASE("while it waits it is pressed again, or entered again with other figures")
    {
        client.prompts->answer = [&] {
            CHECK(ShowsText(*bar, "委託處理中"));
            for (int lots = 2; lots < 5; ++lots) {
                CHECK_FALSE(Control(Send).IsWindowEnabled());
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
            PressKey(VK_RETURN);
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

TEST_CASE_FIXTURE(Bar, "the bar no longer calls an order accepted once it is cancelled")
{
    EnterWaitingPurchase();
    COrder order = SendAndFind(client.stocks);
    order.serviceId = frame.sent.back().serviceId;
    REQUIRE(client.Send(order, AUTH_OPTION::Cancel));
    CHECK(PumpUntil([&] { return Form().GetNotice().text.empty(); }));
}

TEST_CASE_FIXTURE(Bar, "each click adds the order to the list once more, however quick")
{
    bar->EnableHandOver();
    EnterWaitingPurchase();
    frame.privateMessages.clear();
    DoubleClick(Control(HandOver), {5, 5});
    DoubleClick(Control(HandOver), {5, 5});
    CHECK(std::ranges::count(frame.privateMessages, CTestWindow::Notice{WM_TRADE_FRAME, TradeFrame::HandOverOrder})
          == 4);
}

TEST_CASE_FIXTURE(Bar, "what is typed after an order was added to the list begins the next one")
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

TEST_CASE_FIXTURE(Bar, "an order that is under way holds up no other, and its outcome touches none")
{
    DealMgr()->GetTradeSetting()->afterSecurities = AfterOrder::ClearAllSecurities;
    client.Do("delay order 500");  // so that the third question is open before the first answer
    int questions = 0;
    client.prompts->answer = [&] {
        if (const int question = ++questions; question == 1) {
            Click(Control(Sell));  // what is just being bought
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
            CHECK(PumpUntil([&] { return Control(Send).IsWindowEnabled(); }));
            CHECK(frame.sent.size() == 1);
        }
        return true;
    };
    EnterWaitingPurchase();
    Click(Control(Send));
    CHECK(Journal().size() == 3);
    CHECK(Draft().prodId == tsmc);
}

TEST_CASE_FIXTURE(Bar, "who types the same order again before its answer is told so, and goes on with the next one")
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

TEST_CASE_FIXTURE(Bar, "the answer to an order does not hide that the next one was not sent")
{
    CString problem = "本次並未送出";
    std::function<void()> tryNext;
    SUBCASE("by Enter")
    {
        tryNext = [&] {
            Type(Quantity, "2");
            PressKey(VK_RETURN);
        };
    }
    SUBCASE("by a click on the button that is off")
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

TEST_CASE_FIXTURE(Bar, "who presses Enter on and on sends his order once, and the next one when he has stopped")
{
    const auto press = [](int times, std::chrono::milliseconds gap) {
        for (int press = 0; press < times; ++press) {
            std::this_thread::sleep_for(gap);
            PressKey(VK_RETURN);
        }
    };
    EnterWaitingPurchase();
    press(14, std::chrono::milliseconds(100));
    CHECK(frame.sent.size() == 1);
    REQUIRE(PumpUntil([&] { return Control(Send).IsWindowEnabled(); }));
    press(4, {});
    CHECK(frame.sent.size() == 2);

    Type(Symbol, "2330");  // the next one begins with Enter, right after the former
    press(4, {});
    REQUIRE(frame.sent.size() == 3);
    press(1, {});
    TypeText(PriceText(Lowest(tsmc) + 1));
    press(3, {});
    REQUIRE(frame.sent.size() == 4);
    CHECK(frame.sent.back().price == Lowest(tsmc) + 1);
}

TEST_CASE_FIXTURE(Bar, "a refused price is corrected where it stands, however often Enter was pressed")
{
    EnterWaitingPurchase();
    Type(Price, "900.3");
    PressKey(VK_RETURN);
    TypeText("2");
    PressKey(VK_RETURN);
    PressKey(VK_RETURN);
    TypeText("5");
    PressKey(VK_RETURN);
    CHECK(Draft().vol == 2000);
    CHECK(frame.sent.empty());
}

TEST_CASE_FIXTURE(Bar, "of odd shares that were split, those that were not accepted stay to be sent")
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
    CHECK(PumpUntil([&] { return Control(Send).IsWindowEnabled(); }));
    Click(Control(Send));
    int shares = 0;
    for (const COrder& order : client.Orders())
        shares += order.state == OrderState::Working ? order.vol : 0;
    CHECK(shares == 2500);
}

TEST_CASE_FIXTURE(Bar, "the settings say what is cleared, and only after an order that was accepted")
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

TEST_CASE_FIXTURE(Bar, "orders from other windows only fill the form, with nothing guessed")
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
    order.priceType = NyT_PT::Market;  // which odd lots do not have
    REQUIRE(Form().SetOrder(order));
    CHECK(Form().GetDlgItemText(Price).empty());
}

TEST_CASE_FIXTURE(Bar, "the form names the page's symbol only when the page has left an order behind")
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

TEST_CASE_FIXTURE(Bar, "without a connection no form sends, and the support bits choose the tabs")
{
    EnterWaitingPurchase();
    client.TradeLogout();
    Click(Control(Send));  // before the bar was told
    DealMgr()->EnableDeal(FALSE);
    KeepPictures(*bar, "bar-logged-out");
    Open("期貨");
    CHECK_FALSE(Control(Send).IsWindowEnabled());
    CHECK(frame.sent.empty());
    CHECK(frame.privateMessages.back() == CTestWindow::Notice{WM_TRADE_FRAME, TradeFrame::PublishFocus});

    client.TradeLogin("demo");
    bar->GetActiveTradeDlgDealHelper()->EnableDeal({}, true);
    bar->SetSupportTrade(SupportTrade::Securities);
    CHECK_FALSE(bar->ChangeTrade(TRADE_TYPE::Futures));
    CHECK(bar->GetDealType() == NyT_DEAL::Securities);
    CHECK(SendAndFind(client.stocks).prodId == tsmc);
}

TEST_CASE_FIXTURE(Bar, "after a change of user the bar can order, also when its tab was chosen without a connection")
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

TEST_CASE_FIXTURE(Bar, "the next user's first order counts lots, though the one before left the bar at odd shares")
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

TEST_CASE_FIXTURE(Bar, "without a confirmation lots are asked about where the order before counted shares")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    const auto send = [&](int trade, bool yes) {  // the page or another bar has turned to it
        REQUIRE(bar->ChangeTrade(trade));
        EnterWaitingPurchase();
        Type(Quantity, "2");
        WhenModal([&](CWnd& question) {
            questions += ShowsText(question, "2 張");
            PressKey(yes ? 'Y' : VK_RETURN);
        });
        Click(Control(Send));
        CHECK(PumpUntil([&] { return Control(Send).IsWindowEnabled(); }));
        return frame.sent.size();
    };
    CHECK(std::pair(send(TRADE_TYPE::Securities, true), questions) == std::pair<std::size_t, int>(1, 0));
    CHECK(std::pair(send(TRADE_TYPE::OddShares, true), questions) == std::pair<std::size_t, int>(2, 0));
    CHECK(std::pair(send(TRADE_TYPE::OddShares, true), questions) == std::pair<std::size_t, int>(3, 0));
    CHECK(std::pair(send(TRADE_TYPE::Securities, false), questions) == std::pair<std::size_t, int>(3, 1));
    CHECK(std::pair(send(TRADE_TYPE::Securities, true), questions) == std::pair<std::size_t, int>(4, 2));
    CHECK(std::pair(send(TRADE_TYPE::Securities, true), questions) == std::pair<std::size_t, int>(5, 2));
}

TEST_CASE_FIXTURE(Bar, "a key that is held down acts in one window only")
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

TEST_CASE_FIXTURE(Bar, "what is typed after a click on a tab or a side goes to the field that comes next")
{
    Open("期貨價差");
    TypeText("TXFA7");
    CHECK(Form().GetDlgItemText(Symbol) == "TXFA7");
    Open("證券");
    Control(Price).SetFocus();
    Open("證券");
    TypeText("2330");
    PressKey(VK_RETURN);
    const COrder before = Draft();
    TypeText("900");
    CHECK(ShowsText(*bar, "請選擇買賣別"));
    CHECK(std::pair(Draft().price, Draft().vol) == std::pair(before.price, before.vol));
    Click(Control(Sell));
    TypeText("955");
    PressKey(VK_RETURN);
    TypeText("2");
    CHECK(std::tuple(Draft().bs, Draft().price, Draft().vol) == std::tuple('S', 955.0, 2000));
    Click(Control(Credit));
    PressKey(VK_RETURN);
    TypeText("956");
    CHECK(std::pair(Draft().price, Draft().vol) == std::pair(956.0, 2000));
    PressKey('B', WithAlt);
    PressKey(VK_RETURN);
    PressKey('S', WithAlt);
    TypeText("957");
    PressKey(VK_RETURN);
    CHECK(std::tuple(Draft().bs, Draft().price, Draft().vol) == std::tuple('S', 957.0, 2000));

    Control(Symbol).SetFocus();
    PressKey(VK_TAB, WithShift);
    PressKey(VK_TAB, WithShift);  // to the tabs
    PressKey(VK_RIGHT);
    TypeText("1504");
    CHECK(Form().GetDlgItemText(Symbol) == "1504");

    Open("期貨價差");
    Type(Symbol, "FITXN*1.TF");
    Type(OfLeg(Symbol, 1), "FITXN*2.TF");
    Click(Control(Buy));
    TypeText("-5");
    CHECK(Draft().price == -5);

    Open("期貨");
    for (const auto& [id, code] : {std::pair(Account, "TXFC5"), {Search, "MXFC5"}, {ClearAll, "2317"}}) {
        Control(id).SetFocus();
        TypeText(code);
        CHECK(Form().GetDlgItemText(Symbol) == code);
    }
}

TEST_CASE_FIXTURE(Bar,
                  "what is typed after a click into a price that is off goes nowhere, and the keys go on from there")
{
    Type(Symbol, "2330");
    Pick(TradeType, "盤後");
    for (const int off : {Price, PriceStep}) {
        Type(Quantity, "3");
        Click(Control(off));
        TypeText("54");
        PressKey(VK_DELETE);
        CHECK(Draft().vol == 3000);
    }
    CHECK(Form().GetDlgItemText(Price).empty());
    CHECK(Form().GetDlgItemText(Symbol) == "2330");
    Pick(TradeType, "整股");
    Control(PriceType).SetFocus();
    PressKey(VK_F4);
    PressKey(VK_DOWN);  // 市價
    PressKey(VK_TAB);
    CHECK(Draft().priceType == NyT_PT::Market);
    CHECK(Control(Quantity).HasFocus());
    Pick(TradeType, "盤後");
    Click(Control(PriceStep));
    PressKey(VK_TAB);
    TypeText("4");
    CHECK(Draft().vol == 4000);
}

TEST_CASE_FIXTURE(Bar, "who has closed a position by a click does not close with his next order")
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

TEST_CASE_FIXTURE(Bar, "who sells what he holds by a click does not sell it again with the next press")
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
    REQUIRE(PumpUntil([&] { return Control(Send).IsWindowEnabled(); }));
    SendAndFind(client.stocks);
    const auto sent = Journal(client.stocks).size();
    REQUIRE(PumpUntil([&] { return Control(Send).IsWindowEnabled(); }));
    Click(Control(Send));
    CHECK(Journal(client.stocks).size() == sent);
    CHECK(ShowsText(*bar, "請選擇買賣別"));
}

TEST_CASE_FIXTURE(Bar, "who orders by clicks on one price after another goes on with his side and quantity")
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

TEST_CASE_FIXTURE(Bar, "an order that was sent gives way to the next share chosen, unless it is being corrected")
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
        CHECK_FALSE(Form().GivesWayTo(next));
        return;
    }
    CHECK(Form().GivesWayTo(next));
    Type(Quantity, "2");
    CHECK_FALSE(Form().GivesWayTo(next));
}

TEST_CASE_FIXTURE(Bar,
                  "while an order waits for its answer, a press just after the page has turned is not for its share")
{
    using namespace std::chrono_literals;
    client.Do("delay order 500");
    EnterWaitingPurchase();
    std::vector<char> sides;
    client.prompts->answer = [&] {
        PostCall([&] {
            REQUIRE(Form().SetOrder({.tradeType = NyT_TT::WholeLots, .prodId = "2317.TW"}));
            const auto turned = std::chrono::steady_clock::now();
            for (const auto later : {200ms, 800ms}) {
                const CSeenPicture picture(turned + later, turned + later);
                Form().SendMessage(WM_COMMAND, Buy);
                sides.push_back(Draft().bs);
            }
        });
        return true;
    };
    const auto pressed = std::chrono::steady_clock::now() + 5s;
    const CSeenPicture picture(pressed, pressed);
    Click(Control(Send));
    CHECK(sides == std::vector<char>{NyT_BS::None, NyT_BS::Buy});
}

TEST_CASE_FIXTURE(Bar, "a side is for the share that the user has chosen, also where the page turned just before")
{
    REQUIRE(Form().SetOrder({.tradeType = NyT_TT::WholeLots, .prodId = "2317.TW"}));
    const auto pressed = std::chrono::steady_clock::now();
    const CSeenPicture picture(pressed, pressed);
    REQUIRE(Form().SetOrder({.tradeType = NyT_TT::WholeLots, .prodId = "2412.TW"}));
    Form().SendMessage(WM_COMMAND, Buy);
    CHECK(Draft().bs == NyT_BS::Buy);
}

TEST_CASE_FIXTURE(Bar, "a purchase on margin is still one after a new login")
{
    EnterWaitingPurchase();
    Pick(Credit, "融資");
    client.TradeLogout();
    DealMgr()->EnableDeal(FALSE);
    client.TradeLogin("demo");
    DealMgr()->EnableDeal(TRUE);
    CHECK(SendAndFind(client.stocks).orderType == NyT_OT::Margin);
}

TEST_CASE_FIXTURE(Bar, "who has no account of a kind is told so, not asked to choose one")
{
    for (const AccInfo& account : client.service->GetAccounts()) {
        if (account.kind == AccountKind::SubBrokerage)
            client.service->RemoveAccount(account);
    }
    Open("複委託");
    CHECK(ShowsText(*bar, "您沒有複委託帳號"));
}

TEST_CASE_FIXTURE(Bar, "an order that came too late for today isn't told like one of today")
{
    EnterWaitingPurchase();
    client.Do("time 20250303-133001");
    Click(Control(Send));
    CHECK(Form().GetNotice().text.starts_with("預約單"));
}

TEST_CASE_FIXTURE(Bar, "of several accounts only the one that is shown gets the order")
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

TEST_CASE_FIXTURE(Bar,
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

TEST_CASE_FIXTURE(Bar,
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

TEST_CASE_FIXTURE(Bar, "a lost order is not mixed up with the next one")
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
    SUBCASE("it arrives after all: an order on other terms is neither added nor shown as accepted")
    {
        WaitForLookUp();
        lost.sendState = SendState::NotSent;
        lost.keepsCid = true;
        REQUIRE(client.Send(lost));
        Type(Quantity, "3");
        Click(Control(Send));
        CHECK(ShowsText(*bar, "委託失敗"));
        CHECK(Journal().size() == 1);
        CHECK(SendAndFind(client.stocks).vol == 3000);
    }
}

TEST_CASE_FIXTURE(Bar, "the bar may go while a symbol is searched or an order confirmed")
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
