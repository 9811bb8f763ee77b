/*
 * Checks the memory of sent orders with fixed times instead of a real clock, so no test has to
 * wait. The tests begin and leave orders, mostly through a small helper class, settle some of them
 * with an outcome at a chosen time, and then ask what a further press would find. The orders
 * handed back after Begin have the CID and sending number by which later answers are matched. The
 * last test also writes files below DataFolder().
 */
#include "modules/trade/logic/OrdersUnderWay.h"

#include <doctest/doctest.h>

using namespace std::chrono_literals;
using State = COrdersUnderWay::State;
using Same = COrdersUnderWay::Same;

namespace {

constexpr COrdersUnderWay::Time start{1h};

COrder Buy(double price = 100)
{
    return {.bs = NyT_BS::Buy, .price = price, .vol = 1000, .prodId = "2330.TW", .accountId = "A"};
}

struct Memory : COrdersUnderWay {
    // Begin writes the new CID and sending number into `orders`, so callers must go on with the
    // returned copy and not with the order they passed in.
    COrder Send(COrder order, OrderAction action = OrderAction::New,
                std::optional<COrdersUnderWay::Time> pressedAt = start)
    {
        std::vector<COrder> orders{order};
        Begin(orders, action, pressedAt, start);
        Leave({&orders[0]}, action, start);
        return orders[0];
    }

    // Settles a copy. The caller's own order keeps its state, and one sent order can be answered
    // several times.
    COrder Answer(COrder order, SendState state, COrdersUnderWay::Time at, OrderAction action = OrderAction::New)
    {
        order.sendState = state;
        Settle(order, action, at);
        return order;
    }
};

}  // namespace

TEST_CASE("a second press on the same order is told from one that is meant")
{
    // Marks a row without an answer: Answer is not called then.
    constexpr auto never = 24h;
    // Times count from `start`. A double click is judged by `pressed`, not by `handled`: a press
    // at 200ms is JustSent even if handled at 2s. An acceptance after 600ms must have been visible
    // for a while: with `seen` at 1490ms, 890ms later, the state is still UnderWay; at 1690ms,
    // 1090ms later, it is None. A refusal or an Unknown outcome counts sooner, here with `seen` at
    // 690ms.
    const struct {
        const char* when;
        std::chrono::milliseconds answered;
        SendState outcome;
        std::chrono::milliseconds seen, pressed, handled;
        State state;
    } cases[] = {
        {"the second half of a double click", 50ms, SendState::Accepted, 150ms, 200ms, 200ms, State::JustSent},
        {"the same, while the program was busy", 50ms, SendState::Refused, 0ms, 200ms, 2s, State::JustSent},
        {"before the answer", never, SendState::Unknown, 390ms, 400ms, 400ms, State::UnderWay},
        {"before the answer, handled after it", 400ms, SendState::Accepted, 290ms, 300ms, 600ms, State::UnderWay},
        {"before it was painted", 400ms, SendState::Accepted, 390ms, 2s, 2s, State::UnderWay},
        {"just after a quick answer", 400ms, SendState::Accepted, 440ms, 450ms, 450ms, State::None},
        {"just after a slow one", 600ms, SendState::Accepted, 1490ms, 1500ms, 1500ms, State::UnderWay},
        {"once that was seen", 600ms, SendState::Accepted, 1690ms, 1700ms, 1700ms, State::None},
        {"after a slow refusal, to correct it", 600ms, SendState::Refused, 690ms, 700ms, 700ms, State::None},
        {"no answer yet", never, SendState::Unknown, 5990ms, 6s, 6s, State::Unanswered},
        {"no answer came", 600ms, SendState::Unknown, 690ms, 700ms, 700ms, State::Unanswered},
    };
    for (const OrderAction action : {OrderAction::New, OrderAction::Cancel, OrderAction::Price}) {
        for (const auto& c : cases) {
            INFO(c.when);
            Memory memory;
            COrder order = Buy();
            order.oid = "7";
            const COrder sent = memory.Send(order, action);
            if (c.answered != never)
                memory.Answer(sent, c.outcome, start + c.answered, action);
            // Looks for the order as it was before Send, so a new one must be recognized by its
            // contents, not by the CID from Begin.
            CHECK(memory.Find(order, action, Same::Side, {start + c.pressed, start + c.seen}, start + c.handled)
                  == c.state);
        }
    }
}

TEST_CASE("which order is the same")
{
    const COrder sent = Buy();
    COrder sale = sent, other = sent, elsewhere = sent, dearer = sent, touched = sent;
    sale.bs = NyT_BS::Sell;
    other.prodId = "2317.TW";
    elsewhere.accountId = "B";
    dearer.price = 101;
    // The same value as `price`, yet a filled userPrice is enough to make it a different order.
    touched.userPrice = 100;
    const struct {
        const char* which;
        const COrder& order;
        bool isSameInForm, isSameInList;
    } cases[] = {
        {"itself", sent, true, true},
        {"another side", sale, false, false},
        {"another product", other, false, false},
        {"another account", elsewhere, false, false},
        {"another price", dearer, true, false},
        {"a touch order", touched, false, false},
    };
    Memory memory;
    memory.Send(sent);
    for (const auto& c : cases) {
        INFO(c.which);
        const auto isSame = [&](Same same) {
            // An empty Press has its times at Time::max(), so the result depends on the equality
            // of the orders and not on a double click.
            return memory.Find(c.order, OrderAction::New, same, {}, start + 1s) == State::UnderWay;
        };
        CHECK(isSame(Same::Side) == c.isSameInForm);
        CHECK(isSame(Same::Price) == c.isSameInList);
    }
}

TEST_CASE("the user is asked about an unanswered order until he has agreed or its outcome is known")
{
    constexpr auto now = start + 10s;
    Memory memory;
    const auto stateOf = [&](const COrder& order) {
        return memory.Find(order, OrderAction::New, Same::Price, {}, now);
    };
    const COrder first = memory.Send(Buy());
    for (const SendState state : {SendState::Unknown, SendState::Missing}) {
        memory.Answer(first, state, start + 5s);
        CHECK(stateOf(Buy()) == State::Unanswered);
    }
    COrder changed = first;  // the same row of a list, with another price
    changed.price = 101;
    // `changed` still has the CID of `first` and is found in spite of its price. A fresh order at
    // 101 lacks that CID and matches nothing.
    CHECK(stateOf(changed) == State::Unanswered);
    CHECK(stateOf(Buy(101)) == State::None);
    const auto unanswered = [&](const COrder& order) {
        return memory.FindUnanswered(order, OrderAction::New, Same::Side, now);
    };
    REQUIRE(unanswered(changed).size() == 1);
    memory.StopAskingAbout(*unanswered(changed).front(), OrderAction::New);
    CHECK(stateOf(Buy()) == State::None);
    CHECK(unanswered(Buy()).empty());

    // The user's consent covers one sending. The next one has its own entry, and he is asked about
    // it again.
    const COrder second = memory.Send(Buy());
    CHECK(second.cid != first.cid);
    memory.Answer(second, SendState::Unknown, start + 5s);
    CHECK(stateOf(Buy()) == State::Unanswered);
    memory.Answer(second, SendState::Refused, start + 6s);
    CHECK(stateOf(Buy()) == State::None);

    COrder stored = Buy(90);  // from a list that was stored before the program's last start
    stored.cid = "stored";
    // This order never went through Begin here, so Settle itself has to add it to the memory.
    memory.Answer(stored, SendState::Missing, start);
    CHECK(stateOf(Buy(90)) == State::Unanswered);

    COrder touch = Buy(80);
    touch.userPrice = 85;
    const COrder fired = memory.Send(touch, OrderAction::New, std::nullopt);
    CHECK(memory.Find(Buy(80), OrderAction::New, Same::Price, {}, start + 1s) == State::None);
    memory.Answer(fired, SendState::Missing, start + 5s);
    // Once sent, the touch order counts as a plain one at 80 and does not equal `touch`. The two
    // unanswered orders are those at 90 and 80, as Same::Side ignores the price; `first` was
    // agreed to and `second` refused.
    CHECK(stateOf(Buy(80)) == State::Unanswered);
    CHECK(unanswered(Buy(80)).size() == 2);
    CHECK(stateOf(touch) == State::None);
}

TEST_CASE("when a sending ends, orders that were declined are not sent, and others have their latest outcome")
{
    Memory memory;
    std::vector<COrder> declined{Buy()}, sent{memory.Send(Buy())};
    memory.Begin(declined, OrderAction::New, start, start);
    CHECK(memory.IsAnyUnderWay());
    // These answers reach the memory but not the vector `sent`, so End has to bring Missing, the
    // later outcome, into it. `declined` was begun but never left, and therefore ends as NotSent.
    memory.Answer(sent[0], SendState::Unknown, start + 1s);
    memory.Answer(sent[0], SendState::Missing, start + 2s);
    memory.End(declined, OrderAction::New, start + 3s);
    memory.End(sent, OrderAction::New, start + 3s);
    CHECK(!memory.IsAnyUnderWay());
    CHECK(declined[0].sendState == SendState::NotSent);
    CHECK(sent[0].sendState == SendState::Missing);
}

TEST_CASE("an order without an answer is remembered after a restart, and after another user's login")
{
    const auto isDayOver = [](const COrder& order) { return order.marketDay < 20250304; };
    const auto login = [&](Memory& memory, const char* user) {
        return memory.RememberIn(DataFolder() / user / "Orders.xml", isDayOver, start).size();
    };
    const auto send = [](Memory& memory, double price, int marketDay) {
        std::vector<COrder> orders{Buy(price)};
        memory.Begin(orders, OrderAction::New, start, start);
        // Must be set before Leave, which writes the file: the next login judges by the stored
        // day.
        orders[0].marketDay = marketDay;
        memory.Leave({&orders[0]}, OrderAction::New, start);
        return orders[0];
    };
    // Loaded orders are Unanswered at once, whereas one sent in this session would still be
    // UnderWay after 1s.
    const auto isAskedAbout = [](const Memory& memory, double price) {
        return memory.Find(Buy(price), OrderAction::New, Same::Price, {}, start + 1s) == State::Unanswered;
    };

    Memory memory;
    login(memory, "first");
    const COrder answered = send(memory, 99, 20250304);
    send(memory, 98, 20250303);
    const COrder lost = send(memory, 100, 20250304);
    memory.Answer(answered, SendState::Accepted, start);
    memory.Save();
    CHECK(login(memory, "second") == 0);
    CHECK(!isAskedAbout(memory, 100));
    send(memory, 97, 20250304);
    // Of four orders one comes back: 99 was answered and saved, 98 is from a day that is over, and
    // 97 is in the other user's file.
    CHECK(login(memory, "first") == 1);
    CHECK(isAskedAbout(memory, 100));

    Memory restarted;
    CHECK(login(restarted, "first") == 1);
    CHECK(isAskedAbout(restarted, 100));
    CHECK(!restarted.IsAnyUnderWay());
    // The answer is matched with an order loaded from the file, so what identifies it must survive
    // the restart.
    restarted.Answer(lost, SendState::Refused, start);
    CHECK(!isAskedAbout(restarted, 100));
}
