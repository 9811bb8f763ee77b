/*
 * Drives an order bar with simulated keys, clicks, held keys and composed text, and checks what a
 * user would meet: the words shown, the focus, the draft and the orders that leave. Do plays a
 * string of keys and button names, while Type, Click and PressKey act singly. Prompts are answered
 * by client.prompts->answer, or by a WhenModal callback once COrderDialogs is installed; either
 * must be set before the key that sends. Orders are read from frame.sent or from the Journal, and
 * loops empty frame.sent between rounds so that one round's order is not counted in the next.
 */
#include "modules/trade/logic/OrderConfirmDlg.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/BarTesting.h"
#include "ui/trade/bars/FormControls.h"

#include <random>

using namespace FormControl;

TEST_CASE_FIXTURE(OrderBar, "a purchase is made with the keys alone, through the real confirmation")
{
    // With COrderDialogs the confirmation is a modal window, so the keys inside it have to come
    // from a WhenModal callback.
    DealMgr()->SetPrompts(std::make_shared<COrderDialogs>());
    KeepPictures(*bar, "bar-empty");
    Click(Control(Symbol));
    // The side is chosen while the code is still empty; the button that sends must name it
    // already.
    PressKey('B', WithAlt);
    CHECK(Control(Send).GetWindowText().starts_with("買進"));
    Click(Control(Symbol));
    TypeText("2330");
    PressKey(VK_RETURN);
    PressKey('B');
    PressKey(VK_RETURN);
    // Enter has led from the code to the side and from there to the price, so these digits need no
    // click on the price field.
    TypeText(PriceText(Lowest(tsmc)));
    PressKey(VK_DOWN);  // has no effect: this is the lowest price of the day
    PressKey(VK_UP);
    PressKey(VK_RETURN);
    TypeText("2");
    // The arrow adds one lot: 2 becomes 3, which is 3000 shares in the amount below.
    PressKey(VK_UP);
    PressKey(VK_RETURN);
    CHECK(Journal().empty());
    CHECK(ShowsText(*bar, "台積電"));
    // Compares the first character of the amount with the whole millions. At a price of 900, for
    // instance, 900 × 3000 = 2,700,000 must begin with 2.
    CHECK(ToInt(Form().GetDlgItemText(Amount).Left(1)) == static_cast<int>(Draft().price * 3000 / 1e6));

    // Registered before the Enter that opens the dialog, because that key press does not return
    // until the dialog is closed.
    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    PressKey(VK_RETURN);
    CHECK(ShowsText(*bar, "未送出"));
    // Three Enters pass the code, the side and the price, which the declined order has left in
    // place; the 4 then replaces the quantity of 3.
    Do("⏎⏎⏎4⏎");
    WhenModal([](CWnd& confirmation) {
        CHECK(ShowsText(confirmation, "4 張"));
        PressKey('Y');  // Y without Alt does not answer the question, but begins the next symbol code
        // Proves that the plain Y left the question open; otherwise the Alt+Y after it would have
        // no dialog to answer.
        REQUIRE(confirmation.ContinueModal());
        PressKey('Y', WithAlt);
    });
    PressKey(VK_RETURN);
    KeepPictures(*bar, "bar-securities");
    REQUIRE(Journal().size() == 1);
    const COrder order = client.Orders().at(0);
    // The price is one step above the lowest, from the single arrow that had an effect, and 4 lots
    // are 4000 shares.
    CHECK(std::tuple(order.prodId, order.bs, order.price, order.vol) == std::tuple(tsmc, 'B', Lowest(tsmc) + 1, 4000));
}

TEST_CASE_FIXTURE(OrderBar, "a code is read as lists write it, with the name behind it")
{
    Type(Symbol, "2412 中華電");
    CHECK(Draft().prodId == "2412.TW");
    // The name belongs to another code, so the entry is refused and the draft keeps 2412.TW from
    // the entry before.
    Type(Symbol, "2412 台積電");
    CHECK(Draft().prodId == "2412.TW");
    CHECK(ShowsText(*bar, "商品代碼錯誤"));
}

TEST_CASE_FIXTURE(OrderBar, "a press enters a name that is still being composed")
{
    // Three ways to leave the field in the middle of a composition: the button that sends, another
    // field, and a key with Alt. The composed name must be taken over before the press has its own
    // effect.
    const std::function<void()> presses[] = {[&] { Click(Control(Send)); }, [&] { Click(Control(Price)); },
                                             [] { PressKey('B', WithAlt); }};
    for (const auto& press : presses) {
        Click(Control(Symbol));
        // Sets another product in each round, so that 2412.TW in the check can only come from the
        // text composed in that round.
        TypeText("2330");
        PressKey(VK_RETURN);
        Click(Control(Symbol));
        ComposeText("中華電");
        press();
        CHECK(Draft().prodId == "2412.TW");
    }
    // The press on the button that sends is among the three, yet entering the name must not let an
    // order out.
    CHECK(Journal().empty());
}

TEST_CASE_FIXTURE(OrderBar, "what is wrong is told at its field and goes to nobody")
{
    // Each row spoils one field of an order that is otherwise ready, and names a part of the
    // message expected for it. A comma in the wrong place, as in 1,01, counts as no number rather
    // than as 101.
    const struct {
        int field;
        const char *typed, *told;
    } cases[] = {
        {Symbol, "9999x", "商品代碼錯誤"}, {Symbol, "TSM", "不適用此交易類別"},
        {Price, "", "請輸入委託價格"},     {Price, "9e2", "不是正確的數字"},
        {Price, "900.3", "升降單位"},      {Price, "90000009", "不可大於"},
        {Price, "90", "漲跌停"},           {Quantity, "", "請填入委託數量"},
        {Quantity, "0", "須大於零"},       {Quantity, "100001", "單筆上限 499 張"},
        {Quantity, "2.5", "請輸入整數"},   {Quantity, "1,01", "不是正確的數字"},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.typed));
        // Clears what the row before has left, so that its wrong text cannot cause this row's
        // message.
        PressKey(VK_ESCAPE);
        EnterWaitingPurchase();
        Type(c.field, c.typed);
        Click(Control(Send));
        CHECK(ShowsText(*bar, c.told));
        CHECK(Control(c.field).HasFocus());
        // The field shows the beginning of the wrong text, not its end.
        CHECK(dynamic_cast<CEdit&>(Control(c.field)).PosFromChar(0).x > 0);
    }
    KeepPictures(*bar, "bar-wrong");
    CHECK(frame.sent.empty());
}

TEST_CASE_FIXTURE(OrderBar, "an order beyond the user's own limits is refused at the field that breaks them")
{
    using Safety = CTradeSafeSetting;
    // No confirmation stands between the button and the limits, so an order that is kept back here
    // was stopped by the limits themselves.
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    Safety& safety = DealMgr()->GetTradeSetting()->safety;
    safety.maxUnits = 2;
    safety.bans = Safety::LimitUp | Safety::MarginPurchase;
    safety.excludedProducts = {"2317.TW"};
    // Apart from the excluded product, the rows use 1504 and go wrong in one point: the price 59
    // meets the ban on LimitUp, 3 lots exceed maxUnits of 2, and 融資 meets the ban on
    // MarginPurchase.
    const struct {
        int rule;
        const char* keys;
        int refusedAt;
    } cases[] = {
        {Safety::ExcludedList, "2317⏎⏎", Symbol},
        {Safety::PriceBan, "1504⏎b59⏎⏎", Price},
        {Safety::MaxUnits, "1504⏎b54⏎3⏎⏎", Quantity},
        {Safety::CreditBan, "1504⏎b54⏎1[融資][下單]", Credit},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.keys));
        // The limits stay set throughout, and the mask switches on one rule per round, so a
        // refusal can be traced to the rule that the row names.
        safety.stockMask = c.rule;
        Do("[商品]⎋");
        Do(c.keys);
        CHECK(ShowsText(*bar, "下單保險設定"));
        CHECK(CWnd::GetFocus() == &Control(c.refusedAt));
        CHECK(frame.sent.empty());
    }
}

TEST_CASE_FIXTURE(OrderBar, "whatever became of an order, the next one can be typed at once")
{
    // Three outcomes of the first order times four ways to type the next give twelve rounds. The
    // four ways differ in how they go from field to field: Enter, Tab, Alt keys or clicks.
    for (const char* end : {"accepted", "refused", "declined"}) {
        for (const char* next : {"1504⏎b 54⏎2⏎⏎", "1504⇥b⇥54⇥2⇥⏎", "1504+B⏎54⏎2⏎⏎", "1504[買進][價格]54⏎2⏎⏎"}) {
            INFO(std::string(end), " ", std::string(next));
            // Brings the first order as far as the button that sends; the outcome is then
            // prepared, and the single Enter further down sets it off.
            Do("[清除]1301⏎b 55⏎3⏎");
            if (CString(end) == "refused")
                client.Do("order refuse 77 closed 1");
            client.prompts->answer = [&] { return CString(end) != "declined"; };
            Do("⏎");
            // Without this the answer for "declined" would hold back the next order too.
            client.prompts->answer = [] { return true; };
            frame.sent.clear();
            Do(next);
            REQUIRE(frame.sent.size() == 1);
            // Product, price and quantity all differ from the first order (1301, 55, 3 lots), so
            // anything left over from it would show here.
            CHECK(ReadOrder(frame.sent[0]) == "買1504 54 2張");
        }
    }
}

TEST_CASE_FIXTURE(OrderBar, "a refused order is corrected and sent again")
{
    Do("[商品]1504⏎b 54⏎3⏎");
    // The refusal is prepared before the Enter that sends, since it applies to an order still to
    // come.
    client.Do("order refuse 77 closed 1");
    Do("⏎");
    REQUIRE(ShowsText(*bar, "closed"));
    // Three Enters keep the code, the side and the price, 1 replaces the 3 lots, and the last two
    // Enters go to the button and press it.
    Do("⏎⏎⏎1⏎⏎");
    // The refused order counts as sent as well, hence two; the corrected one is the second.
    REQUIRE(frame.sent.size() == 2);
    CHECK(ReadOrder(frame.sent[1]) == "買1504 54 1張");
}

TEST_CASE_FIXTURE(OrderBar, "wherever the keys are after an order, the next one can be typed blindly")
{
    // Makes the HandOver button visible; it serves both as one of the outcomes and as one of the
    // places for the focus.
    bar->EnableHandOver();
    const struct {
        const char *tab, *first, *next, *id, *price;
    } kinds[] = {
        {"期貨", "MXFC5", "FITX", "FITXN03.TF", "22000"},  // typing "F" begins the code, and must not choose FOK
        {"複委託", "AAPL", "TSM", "TSM.US", "200"},        // typing "S" begins the code, and must not choose 賣出
    };
    // What is done at the place before typing: nothing, a list opened and closed again, or a list
    // opened and its next entry taken.
    const std::initializer_list<UINT> visits[] = {{}, {VK_F4, VK_ESCAPE}, {VK_F4, VK_DOWN, VK_RETURN}};
    for (const auto& kind : kinds) {
        Open(kind.tab);
        for (const char* end : {"accepted", "refused", "not confirmed", "added to the list"}) {
            for (const int place : {Symbol, Account, Search, Buy, Sell, Credit, Offset, Condition, PriceType, PriceStep,
                                    QuantityStep, Send, ClearAll, HandOver}) {
                CWnd* control = Form().GetDlgItem(place);
                for (const auto& visit : visits) {
                    // Skips places that this form does not have or has disabled, and the visits
                    // with keys where the control is no list.
                    if (!control || !control->IsWindowEnabled()
                        || (!dynamic_cast<CComboBox*>(control) && visit.size() > 0))
                        continue;
                    INFO(std::string(kind.tab), " ", std::string(end), " ", place, " ", visit.size());
                    Do(fmt::format("⎋⎋{}⏎+B⏎{}⏎3⏎", kind.first, kind.price));
                    client.prompts->answer = [&] { return CString(end) != "not confirmed"; };
                    if (CString(end) == "refused")
                        client.Do("order refuse 77 closed 1");
                    Click(Control(CString(end) == "added to the list" ? HandOver : Send));
                    // Drops the first order, whatever became of it, so that the count below is
                    // about the second one.
                    frame.sent.clear();

                    control->SetFocus();
                    for (const UINT key : visit)
                        PressKey(key);
                    // Typed without a click into the code field: wherever the focus is, the first
                    // letter has to find its way there.
                    Do(fmt::format("{}⏎+B⏎{}⏎2⏎⏎", kind.next, kind.price));
                    INFO(Form().GetNotice().text);
                    REQUIRE(frame.sent.size() == 1);
                    const COrder& sent = frame.sent[0];
                    // Dividing by the unit makes the quantity comparable between futures and
                    // foreign shares: 2 were typed in both kinds.
                    CHECK(std::tuple(sent.prodId, sent.bs, sent.price, sent.vol / sent.GetVolUnit())
                          == std::tuple(kind.id, 'B', ToDouble(kind.price), 2));
                }
            }
        }
    }
}

TEST_CASE_FIXTURE(OrderBar, "a code of another kind turns the bar to its form, and the order goes on there")
{
    // ordered is the volume in the order that goes out, so 2 lots of shares appear as 2000 and 2
    // futures as 2. A 0 marks a code that must lead to no order from that tab.
    const struct {
        const char *tab, *code, *id, *price;
        int tradeType, ordered;
    } cases[] = {
        {"證券", "MXFC5", "FIMTX03.TF", "22000", NyT_TT::Futures, 2},
        {"證券", "FIMTX", "FIMTX03.TF", "22000", NyT_TT::Futures, 2},
        {"期貨", "1504", "1504.TW", "54", NyT_TT::WholeLots, 2000},
        {"零股", "FITX", "FITXN03.TF", "22000", NyT_TT::Futures, 2},
        {"期貨", "1504", "1504.TW", "54", NyT_TT::WholeLots, 2000},  // though 零股 was the last tab for shares
        {"零股", "7801", "7801.TE", "86.4", NyT_TT::Emerging, 2000},
        {"證券", "7801", "7801.TE", "86.4", NyT_TT::Emerging, 2000},
        {"複委託", "1504", "", "54", 0, 0},  // 複委託 is for foreign stocks, where 1504 is another one
        {"證券", "TSM", "", "200", 0, 0},
        {"證券", "TSE", "", "22000", 0, 0},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.tab), " ", c.code);
        Open(c.tab);
        Do(fmt::format("[商品]{}⏎+B⏎{}⏎2⏎⏎", c.code, c.price));
        // Empties the list while reading it, so the next row starts from nothing.
        const std::vector<COrder> sent = std::exchange(frame.sent, {});
        REQUIRE(sent.size() == (c.ordered > 0));
        if (c.ordered > 0)
            CHECK(std::tuple(sent[0].prodId, sent[0].tradeType, sent[0].price, sent[0].vol)
                  == std::tuple(c.id, c.tradeType, ToDouble(c.price), c.ordered));
    }
}

TEST_CASE_FIXTURE(OrderBar, "two shares that are ordered with the same keys go through the same fields")
{
    // doctest runs the case once per SUBCASE from its beginning, and the flag carries the choice
    // into the loops that both runs share.
    bool isSearched = false;
    SUBCASE("typed") {}
    SUBCASE("searched")
    {
        isSearched = true;
    }
    Control(Symbol).SetFocus();
    for (const char* side : {"+B", "b", "␣"}) {
        // Clears before the first of the two codes but not between them, so the second is typed
        // over an order that was just sent.
        PressKey(VK_ESCAPE);
        for (const char* code : {"1504", "1301"}) {
            INFO(std::string(side), " ", code);
            if (isSearched) {
                // The callback types into the search window, where the line break at the end
                // confirms the code. It is set before the click, which does not return while that
                // window is open.
                WhenModal([&](CWnd&) { TypeText(CString(code) + "\n"); });
                Click(Control(Search));
            } else {
                Do(CString(code) + "⏎");
            }
            // No quantity is typed. The Enter after 54 leads to it, the next accepts the usual one
            // lot, and the last sends.
            Do(CString(side) + "⏎54⏎⏎⏎");
            REQUIRE(frame.sent.size() == 1);
            CHECK(ReadOrder(std::exchange(frame.sent, {})[0]) == fmt::format("買{} 54 1張", code));
        }
    }
}

TEST_CASE_FIXTURE(OrderBar, "two spreads that are typed with the same keys go through the same fields, also corrected")
{
    Open("期貨價差");
    for (const char* far : {"TXFD5", "TXFE5"}) {
        Do(fmt::format("TXFC5⏎{}⏎+B⏎50⏎2⏎⏎", far));
        REQUIRE(frame.sent.size() == 1);
        const COrder sent = std::exchange(frame.sent, {})[0];
        CHECK(std::tuple(NyDGetTradeID(sent.prodId2), sent.price, sent.vol) == std::tuple(CString(far), 50.0, 2));
    }
    // Makes the first order of the loop below a refused one, so that its second order is a
    // correction.
    client.Do("order refuse 77 closed 1");
    for (const char* far : {"TXFD5", "TXFE5"}) {
        // Only the second leg is typed anew. The first leg, the side, the price of 50 and the
        // quantity stand from the order before and are passed with Enter.
        Type(OfLeg(Symbol, 1), far);
        Do("⏎⏎⏎⏎");
        REQUIRE(frame.sent.size() == 1);
        CHECK(NyDGetTradeID(std::exchange(frame.sent, {})[0].prodId2) == far);
    }
}

TEST_CASE_FIXTURE(OrderBar, "the sides of two options are chosen with letters, or with the space bar and the arrows")
{
    // The rows depend on their order: those that do not begin with Escape start from the sides
    // that the row before has chosen. The second row, for example, has to turn B and S into S and
    // B. No row types a price; an Enter passes over it.
    const struct {
        const char* keys;
        std::pair<char, char> sides;
    } cases[] = {{"⎋TXO22000C5⏎TXO22200C5⏎␣⏎→⏎⏎2⏎⏎", {'B', 'S'}},
                 {"TXO22000C5⏎TXO22200C5⏎s⏎b⏎⏎2⏎⏎", {'S', 'B'}},  // the cursor is on the side that is already chosen
                 {"⎋TXO22000C5⏎TXO22200C5⏎→⏎→⏎⏎2⏎⏎", {'S', 'S'}},
                 {"TXO22000C5⏎TXO22200C5⏎b⏎b⏎⏎2⏎⏎", {'B', 'B'}}};
    Open("選擇權複式");
    for (const auto& c : cases) {
        Do(c.keys);
        INFO(Form().GetNotice().text);
        REQUIRE(frame.sent.size() == 1);
        const COrder sent = std::exchange(frame.sent, {})[0];
        CHECK(std::tuple(sent.GetLegSides(), sent.vol) == std::tuple(c.sides, 2));
    }
}

TEST_CASE_FIXTURE(OrderBar, "the broker gets the quantity that was typed, or nothing")
{
    constexpr const char* overseas = "SIM0-2000001";
    Open("複委託");
    // The product and the side are entered once and must outlast the orders and the refusals of
    // the rows below.
    Type(Symbol, "AAPL");
    Click(Control(Buy));
    // ordered is 0 where nothing may go out. Digits of full width and spaces around a number are
    // accepted, and 2.0 counts as 2, but 2.5 is neither rounded nor cut.
    const struct {
        const char* typed;
        int ordered;
    } cases[] = {
        {"1,010", 1010}, {"１０", 10}, {"12000", 12000}, {" 7 ", 7}, {"2.0", 2}, {"2.5", 0},
        {"1,01", 0},     {"1e3", 0},   {"-5", 0},        {"0", 0},   {"", 0},    {" ", 0},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.typed));
        // The journal grows from row to row, so its earlier size is also the index of the order
        // that this row may add.
        const auto before = Journal(overseas).size();
        Type(Quantity, c.typed);
        Click(Control(Send));
        const Json::Value orders = Journal(overseas);
        CHECK(orders.size() == before + (c.ordered > 0));
        // An order must carry the typed number; a refused text must still stand in the field as it
        // was typed, so that the user can correct it.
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
    // 100 foreign shares would turn into 100 lots if the number stayed, so changing the market
    // empties the field.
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
    // If the double click chose only the digits before the point, typing 851 would leave 851.5.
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
    // The order is replaced from outside the form after the refusal. The 3 must then become the
    // quantity of this order, 3 lots or 3000 shares, and neither touch the refused order nor begin
    // a code.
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
    // Patterns of hasty typing: the wrong side first and then the right one, the side after the
    // quantity, a price in the quantity field, or a second order straight after the first.
    const char* const slips[] = {
        "{code}⏎{side}{price}⏎{units}",          "{code}⏎+{other}+{side}{price}⏎{units}",
        "{code}⏎+{other}{price}+{side}⏎{units}", "{code}⇥+{other}{price}⇥+{side}{units}",
        "{code}⏎+{other}{price}⏎{units}+{side}", "{code}⏎+{other}{price}⏎{units}⏎+{side}⏎",
        "{code}⏎{side}{wrong}⏎⇤{price}⏎{units}", "{code}⏎{side}{price}⏎{wrong}⏎{units}",
        "{code}⏎{side}{price}⏎{units}⏎{units}⏎", "{code}[買進]{price}[下單]{code}[賣出][下單]"};
    // A fixed seed gives the same random numbers on every run, so a failure can be repeated.
    std::mt19937 random(1504);
    // A remainder is used because the standard distributions may give other numbers with another
    // library.
    const auto pick = [&](std::size_t count) { return static_cast<int>(random() % count); };
    int sent = 0;
    for (const auto& kind : kinds) {
        Open(kind.tab);
        for (int round = 0; round < 150; ++round) {
            const char side = "BS"[pick(2)];
            // Prices lie in six steps from the lowest, 52 to 57 for the shares and 300 to 350 for
            // the options. The wrong one is the step after these, 58 or 360, so it cannot be
            // mistaken for an intended price. Units run from 2 to 9.
            CString keys =
                fmt::format(fmt::runtime(slips[pick(std::size(slips))]), fmt::arg("code", kind.codes[pick(3)]),
                            fmt::arg("side", side), fmt::arg("other", side == 'B' ? 'S' : 'B'),
                            fmt::arg("price", kind.lowest + pick(6) * kind.step),
                            fmt::arg("wrong", kind.lowest + 6 * kind.step), fmt::arg("units", 2 + pick(8)));
            INFO(keys);
            // About one round in four ends without the two Enters, so that the next round begins
            // on top of an unfinished order.
            Do(keys + (pick(4) ? "⏎⏎" : ""));
            sent += static_cast<int>(std::exchange(frame.sent, {}).size());
        }
    }
    // Guards against a run that proves nothing: of the 300 rounds, more than 100 must really send.
    CHECK(sent > 100);
}

TEST_CASE_FIXTURE(OrderBar, "after a declined order its code can be typed again, and its price comes after the side")
{
    EnterWaitingPurchase();
    client.prompts->answer = [] { return false; };
    Click(Control(Send));
    Control(Symbol).SetFocus();
    // Chooses the old code as a whole, so that 2330 replaces it instead of being added to it.
    PressKey('A', WithControl);
    TypeText("2330");
    // Alt+S has to lead to the price as well, for 900 is typed without any further key.
    PressKey('S', WithAlt);
    TypeText("900");
    CHECK(std::tuple(Draft().prodId, Draft().bs, Draft().price)
          == std::tuple(CString(tsmc), char{NyT_BS::Sell}, 900.0));
}

TEST_CASE_FIXTURE(OrderBar, "what is typed after an order was added to the list begins the next one")
{
    bar->EnableHandOver();
    EnterWaitingPurchase();
    // Entering the purchase may have sent notices to the frame, and the count has to start from
    // none.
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
    // Here the button has the focus but is not pressed: the typing below must begin a new order
    // without adding the old one.
    SUBCASE("or on its button, in place of adding")
    {
        Control(HandOver).SetFocus();
        CHECK(countAdded() == 0);
    }
    frame.privateMessages.clear();
    // No side is typed. The digits of the price come when it is the side's turn, and have to go on
    // to the price field.
    for (const CString& text : {CString("2412"), PriceText(Lowest("2412.TW")), CString("3")}) {
        TypeText(text);
        PressKey(VK_RETURN);
    }
    CHECK(std::tuple(Draft().prodId, Draft().price, Draft().vol)
          == std::tuple(CString("2412.TW"), Lowest("2412.TW"), 3000));
    // None of the Enters above may press the HandOver button again.
    CHECK(countAdded() == 0);
}

TEST_CASE_FIXTURE(OrderBar,
                  "who types the same order again before its answer is told so, and goes on with the next one")
{
    // Types a whole purchase except for its price, which the second of the two Enters in a row
    // accepts as it stands.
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
        // The flag is cleared before the nested typing, because the order for 1301 asks this same
        // question again; without that the callback would call itself without end.
        if (std::exchange(isFirst, false)) {
            enter("1504", "2");
            CHECK(ShowsText(*bar, "本次並未送出"));
            enter("1301", "3");
        }
        return true;
    };
    Control(Symbol).SetFocus();
    enter("1504", "1");
    // The order for 1301 is finished inside the question about the first one and therefore goes
    // out earlier. The repeated 1504 with 2 lots is missing, and the first keeps its 1 lot.
    REQUIRE(frame.sent.size() == 2);
    CHECK(std::pair(frame.sent[0].prodId, frame.sent[0].vol) == std::pair(CString("1301.TW"), 3000));
    CHECK(std::pair(frame.sent[1].prodId, frame.sent[1].vol) == std::pair(CString("1504.TW"), 1000));
}

TEST_CASE_FIXTURE(OrderBar, "a held Enter stops at the button that sends")
{
    Do("[商品]1504⏎b 53⏎2");
    // This real press moves the focus to the button; the repeats after it arrive there and must
    // not press it.
    PressKey(VK_RETURN);
    for (int repeat = 0; repeat < 20; ++repeat)
        RepeatKey(VK_RETURN);
    CHECK(Control(Send).HasFocus());
    CHECK(frame.sent.empty());
}

TEST_CASE_FIXTURE(OrderBar, "a refused price is corrected where it stands, however often Enter was pressed")
{
    // The 5 is meant as a quantity by someone who did not see the refusal. The focus has to stay
    // at the price, so it must not count as one.
    Do("[商品]2330⏎b 900.3⏎⏎⏎ 5⏎⏎");
    CHECK(Control(Price).HasFocus());
    // 900 has to replace whatever stands in the price field; added to it, it would not give the
    // price checked below.
    Do("900⏎2⏎⏎");
    REQUIRE(frame.sent.size() == 1);
    CHECK(ReadOrder(frame.sent[0]) == "買2330 900 2張");
}

TEST_CASE_FIXTURE(OrderBar, "a key that is held down acts in one window only")
{
    DealMgr()->SetPrompts(std::make_shared<COrderDialogs>());
    EnterWaitingPurchase();
    Type(Quantity, "2");
    PressKey(VK_RETURN);
    // The press before has moved to the button, and its repeat must not open the confirmation.
    RepeatKey(VK_RETURN);
    REQUIRE(frame.sent.empty());

    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    PressKey(VK_RETURN);
    // Escape has closed the dialog and is still held, so its repeat reaches the bar, where a new
    // press would clear the order.
    RepeatKey(VK_ESCAPE);
    CHECK(Draft().prodId == tsmc);

    EnterWaitingPurchase();
    WhenModal([](CWnd&) {
        // Posted, so that both keys are in the queue before the first one closes the dialog.
        CWnd::GetFocus()->PostMessage(WM_KEYDOWN, VK_RETURN, MAKELPARAM(1, KF_REPEAT));
        CWnd::GetFocus()->PostMessage(WM_SYSKEYDOWN, 'Y', 1);
    });
    Click(Control(Send));
    // The Alt+Y that confirmed is still held when the bar has the focus again; it must neither
    // send a second order nor change the draft.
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
    // Opening the tab that is already open has to bring the focus from the price back to the code,
    // or 2330 would be typed as a price.
    Open("證券");
    Do("2330⏎900[賣出]⏎2");
    CHECK(ReadFields(Form()) == "賣2330 900 2張");
    Click(Control(Credit));
    Do("⏎956");
    CHECK(ReadFields(Form()) == "賣2330 956 2張");
    // Alt+B leads to the price, and the later Alt+S changes the side without losing the 955 just
    // typed.
    Control(Symbol).SetFocus();
    Do("+B955+S⏎");
    CHECK(ReadFields(Form()) == "賣2330 955 2張");

    Control(Symbol).SetFocus();
    PressKey(VK_TAB, WithShift);  // moves the focus to the tabs
    PressKey(VK_RIGHT);
    TypeText("1504");
    CHECK(Form().GetDlgItemText(Symbol) == "1504");

    Open("期貨價差");
    // The price of a spread may be negative, so a minus sign typed at the side has to go on to the
    // price as a digit does.
    Do("TXFC5⏎TXFD5⏎b-5");
    CHECK(Draft().price == -5);

    Open("期貨");
    for (const auto& [id, code] : {std::pair(Account, "TXFC5"), {Search, "MXFC5"}, {ClearAll, "2317"}}) {
        Control(id).SetFocus();
        TypeText(code);
        CHECK(Form().GetDlgItemText(Symbol) == code);
    }
    for (const int button : {Send, ClearAll}) {
        Control(button).SetFocus();
        // A composition begun on a button has to move to the code field at its first sign. Ending
        // it with nothing must leave the field empty.
        ComposeText("ㄉ");
        CHECK(Control(Symbol).HasFocus());
        ComposeText("");
        CHECK(Form().GetDlgItemText(Symbol).empty());
    }
}

TEST_CASE_FIXTURE(OrderBar,
                  "a click on a price of the form's own quotes fills it in; a second one leads to the quantity")
{
    // Wide enough for the quotes to be painted, since the click below needs the place of the
    // painted text.
    bar->MoveWindow({0, 0, 1400, 200});
    Do("[商品]1504⏎b 53⏎2⏎");
    const CPoint ask = FindPaintedText(Control(QuoteLine), "委賣")->rect.CenterPoint();
    Click(Control(QuoteLine), ask);
    CHECK(Control(Send).HasFocus());
    CHECK(Draft().bs == NyT_BS::Sell);
    // The ask is what a buyer would have to pay, so the expected price is asked for with Buy
    // although the draft now sells.
    CHECK(Draft().price == COrderUtil::GetFitPrice("1504.TW", NyT_BS::Buy));
    CHECK(Draft().vol == 1000);  // the other side begins a new order, with the usual quantity
    DoubleClick(Control(QuoteLine), ask);
    CHECK(Control(Quantity).HasFocus());
}

TEST_CASE_FIXTURE(OrderBar, "an order without a price of its own says so, and becomes one at a limit by a number")
{
    Do("[商品]2330⏎b");
    Pick(TradeType, "盤後");
    CHECK(ShowsText(Control(Price), "定盤價"));
    CHECK(Control(Send).GetWindowText() == "盤後買進 1 張");
    // 盤後 trades at a fixed price. The number is refused and not dropped in silence, and even
    // another side and the button do not let the order out.
    Do("[價格]940⏎");
    CHECK(ShowsText(*bar, "不可指定價格"));
    Do("[賣出][下單]");
    CHECK(frame.sent.empty());
    Pick(TradeType, "整股");

    Control(PriceType).SetFocus();
    PressKey(VK_F4);
    PressKey(VK_DOWN);  // chooses 市價
    PressKey(VK_RETURN);
    CHECK(Draft().priceType == NyT_PT::Market);
    CHECK(ShowsText(Control(Price), "市價"));
    // Typing 941 over 市價 has to bring back an order at a limit; otherwise the order would go out
    // without this number.
    Do("[買進]941⏎3⏎⏎");
    REQUIRE(frame.sent.size() == 1);
    CHECK(ReadOrder(frame.sent[0]) == "買2330 941 3張");
}
