/*
 * Presses orders through COrderGate::Admit and sorts the results into four answers. The fixture
 * switches the usual confirmation off, so with Asks::AsSet a question can only come from a doubt
 * that the gate has found. Press times are set ahead of the clock instead of waiting for them.
 * What is under way and the user's last choices live outside the fixture, so the cases must clear
 * them.
 */
#include "ui/trade/OrderGate.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/windows/SeenPicture.h"
#include "tests/support/Testing.h"
#include "tests/trading/TradingClient.h"

using namespace std::chrono_literals;
using Asks = COrderGate::Asks;

namespace {

struct CListeningWindow : CTestWindow {
    using CTestWindow::CTestWindow;

    // Returning TRUE keeps the gate from showing the reason in a slip. The text is copied because
    // the sender's string need not outlive the message.
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message != COrderGate::WM_ORDER_NOT_SENT)
            return CTestWindow::WindowProc(message, wParam, lParam);
        reason = *FromParam<const CString>(lParam);
        return TRUE;
    }

    CString reason;
};

// CFreshDataFolder must stay the first base, because its path is needed to construct
// CTradingClient.
struct Gate : CFreshDataFolder, CTradingClient {
    // Goes and Asked: there is a ticket, confirmed or still to be confirmed. Refused: no ticket,
    // but a reason. NotAgain: no ticket and no word, as for a double click.
    enum class Answer { Goes, Asked, Refused, NotAgain };

    Gate()
        : CTradingClient(GetPath())
    {
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    }

    static COrder Order(int shares) { return NewOrder("2330.TW", NyT_BS::Buy, 900, shares); }

    Answer Press(COrder order, std::chrono::milliseconds after = 1s, Asks asks = Asks::AsSet)
    {
        const auto pressed = std::chrono::steady_clock::now() + after;
        const CSeenPicture picture(pressed, pressed);
        const CRect product(0, 0, 50, 20);
        window.reason.clear();
        // The ticket ends with this function, and with it the sending, so a press that was let
        // through is not under way for the next one.
        const auto ticket = COrderGate::Admit(window, {&order}, AUTH_OPTION::New, {&product, 1}, asks);
        if (ticket)
            return ticket->IsConfirmed() ? Answer::Goes : Answer::Asked;
        return window.reason.empty() ? Answer::NotAgain : Answer::Refused;
    }

    // `part` is in screen coordinates. The covering window stays until `other` is reset.
    void Cover(const CRect& part)
    {
        other.emplace(part.Size());
        other->SetWindowPos(&CWnd::wndTopMost, part.left, part.top, 0, 0, SWP_NOSIZE);
    }

    // Registers an order as being sent without a ticket, so nothing ends it before Clear. It has
    // 1000 shares and the later press 2000: another quantity on the same side still counts as the
    // same order.
    void Begin()
    {
        std::vector<COrder> orders{Order(1000)};
        OrdersUnderWay().Begin(orders, OrderAction::New, std::chrono::steady_clock::now(),
                               std::chrono::steady_clock::now());
    }

    CListeningWindow window{{200, 100}};
    std::optional<CTestWindow> other;
};

}  // namespace

TEST_CASE_FIXTURE(Gate, "without a confirmation an order goes, is asked about, or is refused with a word")
{
    using enum Answer;
    const CRect place = window.GetWindowRect();
    const auto nothing = [] {};
    const auto missPress = [&] { NoteMissedPress(window); };
    const auto sendShares = [] { DealMgr()->SetLastUnit(AccountKind::Securities, 1); };
    // `after` is the time from the preparation to the press. A missed press still matters after
    // 300 ms but not after 2 s; an order under way silences a press after 100 ms and refuses one
    // after 1 s.
    const struct {
        const char* what;
        std::function<void()> before;
        int shares;
        std::chrono::milliseconds after;
        Asks asks;
        Answer answer;
    } cases[] = {
        {"nothing speaks against it", nothing, 2000, 1s, Asks::AsSet, Goes},
        {"the window wants it confirmed", nothing, 2000, 1s, Asks::Always, Asked},
        {"a press before was not taken", missPress, 2000, 300ms, Asks::AsSet, Asked},
        {"the same in a ladder", missPress, 2000, 300ms, Asks::InDoubtOnLadder, Refused},
        {"the same, seen since", missPress, 2000, 2s, Asks::AsSet, Goes},
        {"its product is covered",
         [&] {
             Cover({place.left, place.top, place.left + 20, place.bottom});
         },
         2000, 1s, Asks::AsSet, Asked},
        {"something else is covered",
         [&] {
             Cover({place.left + 100, place.top, place.right, place.bottom});
         },
         2000, 1s, Asks::AsSet, Goes},
        {"lots after shares", sendShares, 30'000, 1s, Asks::AsSet, Asked},
        {"one lot after shares", sendShares, 1000, 1s, Asks::AsSet, Asked},
        {"the second half of a double click", [&] { Begin(); }, 2000, 100ms, Asks::AsSet, NotAgain},
        {"the same is under way", [&] { Begin(); }, 2000, 1s, Asks::AsSet, Refused},
    };
    for (const auto& c : cases) {
        INFO(c.what);
        OrdersUnderWay().Clear();
        // Otherwise the unit set by sendShares would raise doubts in the cases after it.
        DealMgr()->ForgetLastChoices();
        other.reset();
        c.before();
        CHECK(Press(Order(c.shares), c.after, c.asks) == c.answer);
    }
    // The last case leaves its order under way, which would meet the next test.
    OrdersUnderWay().Clear();
}

TEST_CASE_FIXTURE(Gate, "no order outlasts its day unasked, and none its contract")
{
    using enum Answer;
    // Comparing text works because date and time have a fixed width, with 90000 written as 090000.
    // The times must not go back, or the wait would end at once on the old clock.
    const auto pressAt = [&](const char* time, const COrder& order) {
        Do(fmt::format("time {}", time));
        REQUIRE(PumpUntil([&] { return fmt::format("{}-{:06}", NyDGetServerDate(), NyDGetServerTime()) >= time; }));
        return Press(order);
    };
    const COrder share = Order(2000), future = NewOrder("FITXN03.TF", NyT_BS::Buy, 1, 1);
    COrder begun = share;
    // Only `begun` is noted on 3 March. The next day it is asked about, while `share`, which
    // carries no such note, goes at the same time.
    DealMgr()->NoteBegun(begun);
    CHECK(pressAt("20250303-110000", begun) == Goes);
    CHECK(pressAt("20250304-100000", begun) == Asked);
    CHECK(pressAt("20250304-100000", share) == Goes);

    CHECK(pressAt("20250304-133001", share) == Asked);
    COrder sent = share;
    REQUIRE(DealMgr()->GetOrderTDate(&sent));
    // After 13:30 the order would wait for another day, which is asked about once. With such an
    // order noted as sent, the next one at 13:40 goes, but the following day the question returns.
    DealMgr()->NoteSent({&sent});
    CHECK(pressAt("20250304-134000", share) == Goes);
    CHECK(pressAt("20250305-133001", share) == Asked);

    CHECK(pressAt("20250319-132900", future) == Goes);
    // Admit checks HasEnded before anything else, so an expired contract is refused outright and
    // cannot be confirmed.
    CHECK(pressAt("20250319-133001", future) == Refused);
    CHECK(window.reason.Contains("此商品已到期"));
}
