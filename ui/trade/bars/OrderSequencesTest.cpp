// Sequences of keys and clicks, with several orders one after the other.
#include "ui/trade/bars/BarTesting.h"

using namespace FormControl;

// Each row is one run of keys through the form. In "2330⏎b 940⏎2⏎⏎" the Enters take code, price
// and quantity in turn, and the last one presses 下單.
TEST_CASE_FIXTURE(Bar, "what stands in the fields is what is sent")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    // An empty `sent` means that nothing may go out. That matters as much as the orders: a 6 typed
    // on the button starts a new code instead of a quantity, so the Enters after it must not send
    // the finished order. The next row shows that this order is kept until its code is typed
    // again.
    const struct {
        // `sent`: the orders; "?" at the end: the user was asked before the last one was sent
        const char *when, *keys, *sent;
    } cases[] = {
        {"the first order", "[商品]2330⏎b 940⏎2⏎⏎", "買2330 940 2張"},
        {"the same again", "2330⏎b⏎940⏎2⏎⏎ ⏎⏎⏎⏎⏎", "買2330 940 2張, 買2330 940 2張"},
        {"the same share at 939", "2330⏎b⏎940⏎2⏎⏎ ⏎⏎939⏎⏎⏎", "買2330 940 2張, 買2330 939 2張"},
        {"or from the side", "2330⏎b⏎940⏎2⏎⏎ +B939⏎⏎⏎", "買2330 940 2張, 買2330 939 2張"},
        {"the next share", "2330⏎b⏎940⏎2⏎⏎ 1504⏎b53⏎1⏎⏎", "買2330 940 2張, 買1504 53 1張"},
        {"another share after 20 lots of a cheap one", "1504⏎b⏎53⏎20⏎⏎ 2330⏎⏎940⏎⏎⏎", "買1504 53 20張, 買2330 940 1張"},
        {"the other side", "2330⏎b⏎940⏎2⏎⏎ +S946⏎⏎⏎", "買2330 940 2張, 賣2330 946 2張"},
        {"a wrong side seen in the half of a price", "2330⏎s 94+B0⏎2⏎⏎", "買2330 940 2張"},
        {"a wrong side seen at the quantity", "2330⏎s 940⏎+B10⏎⏎", "買2330 940 10張"},
        {"a wrong side seen on the button", "2330⏎b 940⏎2⏎+S⏎", "賣2330 940 2張"},
        {"a wrong price seen at the quantity", "2330⏎b 940⏎⇤941⏎2⏎⏎", "買2330 941 2張"},
        {"a finished order is dropped for the next", "2330⏎b 940⏎2⏎ 1504⏎b53⏎1⏎⏎", "買1504 53 1張"},
        {"a number on the button is no quantity", "2330⏎b 940⏎5⏎ 6⏎⏎⏎⏎", ""},
        {"and the order waits for its code", "2330⏎b 940⏎5⏎ 6⏎ 2330⏎⏎⏎⏎⏎", "買2330 940 5張"},
        {"with Tab, after a sale", "2330⏎s 940⏎2⏎⏎ 2330⇥b⇥941⇥1⇥⏎", "賣2330 940 2張, 買2330 941 1張"},
        {"a held Tab goes one field on", "2330⏎b 940⏎2⏎⏎ 2330⇥……………939⏎⏎⏎", "買2330 940 2張, 買2330 939 2張"},
        {"refused by the form", "1504⏎b 53.13⏎53⏎1⏎⏎", "買1504 53 1張"},
        {"refused, and the next order typed without a look", "1504⏎b 600⏎ 1504⏎b⏎53⏎1⏎", ""},
        {"a mistyped code", "233O+B⏎⏎⏎⏎", ""},
        {"a code that is still being typed", "2330⏎b 940⏎2⏎ 1504[下單]", ""},
        {"the side clicked beside a quantity", "2330⏎b 940⏎[買進]5⏎⏎", "買2330 940 5張"},
        {"the arrows choose the side", "1504⏎b↓↑ 53⏎1⏎⏎", "買1504 53 1張"},
        {"a price that is a code, too", "6669⏎+B⏎2330+B⏎2⏎⏎", "買6669 2330 2張"},
        {"as many lots as the price is high", "1314⏎+S9.7⏎+B10⏎⏎", "買1314 9.7 10張"},
        {"odd shares", "[零股]2330⏎b 940⏎30⏎⏎[證券]", "買2330 940 30股"},
        {"one lot after odd shares", "[零股]2330⏎b 940⏎12⏎⏎ 7801⏎b 88⏎1⏎⏎[證券]", "買2330 940 12股, 買7801 88 1張?"},
        {"a future typed among the shares", "FITX⏎b 22000⏎1⏎⏎[證券]", "買TXFC5 22000 1口"},
        {"and entered by a press on 下單", "FITX[下單]⏎b 22000⏎1⏎⏎[證券]", "買TXFC5 22000 1口"},
        {"back from a future, no side is left over", "1504⏎s 53⏎1⏎⏎ FITX⏎b 22000⏎1⏎⏎ 1504⏎⏎53⏎1⏎⏎",
         "賣1504 53 1張, 買TXFC5 22000 1口"},
        {"never from or to shares abroad", "[複委託]FITX⏎b⏎⏎⏎⏎[證券]", ""},
        {"two months of a future", "[期貨價差]TXFC5⏎TXFD5⏎b 50⏎2⏎⏎[證券]", "買TXFC5 TXFD5 50 2口"},
        {"a term chosen before the price", "2330⏎b[融資]941⏎1⏎⏎", "買2330 941 1張"},
        {"the side at the cursor, and none from the price", "[選擇權複式]TXO22000C5⏎TXO22200C5⏎+S⏎+B⏎-50+B⏎2⏎⏎[證券]",
         "賣TXO22000C5 買TXO22200C5 -50 2口"},
        {"two options", "[選擇權複式]TXO22000C5⏎TXO22200C5⏎b⏎s⏎-50⏎2⏎⏎[證券]", "買TXO22000C5 賣TXO22200C5 -50 2口"},
    };
    bool isAsked = false;
    // An assignment, not a comparison: it notes the question and answers yes, so the order still
    // goes out.
    client.prompts->answer = [&] { return isAsked = true; };
    for (const auto& c : cases) {
        INFO(std::string(c.when));
        // The rows share one bar and one frame, so the flag, the list of orders, the tab and the
        // fields are set back before each.
        isAsked = false;
        frame.sent.clear();
        Open("證券");
        Do("⎋");
        Do(c.keys);
        std::vector<CString> sent;
        std::ranges::transform(frame.sent, std::back_inserter(sent), ReadOrder);
        INFO(Form().GetNotice().text);
        // One text compares the number of orders, their sequence, their terms and whether there
        // was a question.
        CHECK(Join(sent, ", ") + (isAsked ? "?" : "") == c.sent);
    }
}

TEST_CASE_FIXTURE(Bar, "from 下單 Tab leads through the buttons and lists to the price, in each form")
{
    const auto walk = [&] {
        std::set<int> passed;
        Control(Send).SetFocus();
        // The limit of 12 ends the walk if Tab goes round without reaching the price; the check
        // after the loop then fails.
        for (int step = 0; step < 12 && !Control(Price).HasFocus(); ++step) {
            Do("⇥");
            passed.insert(CWnd::GetFocus()->GetDlgCtrlID());
        }
        CHECK(Control(Price).HasFocus());
        for (const int id : {Account, ClearAll, TradeType, Credit, Offset, Condition, PriceType}) {
            const CWnd* control = Form().GetDlgItem(id);
            // Holds in both directions: Tab must stop at a control that is enabled, and must not
            // stop at one that is disabled. A control that this form lacks gives null and counts
            // as not passed.
            CHECK_MESSAGE(passed.contains(id) == (control && control->IsWindowEnabled()), id);
        }
    };
    for (const char* order :
         {"[期貨]FITX⏎b", "[期貨價差]TXFC5⏎TXFD5⏎b", "[選擇權]TXO22000C5⏎b", "[選擇權複式]TXO22000C5⏎TXO22200C5⏎b⏎s",
          "[複委託]AAPL⏎b", "[興櫃]7801⏎b", "[零股]2330⏎b", "[證券]2330⏎b"}) {
        INFO(std::string(order));
        Do(order);
        walk();
    }
    // The list above ends with shares, so this is picked on their form. It may change which
    // controls are enabled, and `walk` reads that anew.
    Pick(TradeType, "盤後");
    walk();
}

TEST_CASE_FIXTURE(Bar, "the sum of two options does not become their difference")
{
    Do("[選擇權複式]TXO22000C5⏎TXO22200C5⏎b⏎b⏎130⏎");
    // Without this, the check below would also pass if the form had never taken the 130.
    REQUIRE(Draft().price == 130);
    Do("[賣出]");
    // With legs at 100 and 30 the sum is 130 but the difference 70, so a price typed for the one
    // must not stay for the other.
    CHECK(Draft().price != 130);
}

TEST_CASE_FIXTURE(Bar, "half a code waits while another program is in front")
{
    Do("[商品]23");
    CTestWindow other;
    other.SetForegroundWindow();
    // Lets the form handle the loss of the focus before the frame comes back to the front.
    PumpMessages();
    frame.SetForegroundWindow();
    Do("30⏎");
    // The 23 must still stand in the field, neither entered nor cleared, and the cursor after it:
    // only then does 30 make it 2330.
    CHECK(Draft().prodId == tsmc);
}
