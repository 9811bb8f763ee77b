#pragma once

#include <array>
#include <atomic>
#include <string>
#include <string_view>

// Habit: something that other servers do, and the embedded ones only when a tester asks for it.
enum class Habit {
    NoTrades,           // the quote server has none of the day's trades
    ZeroPrices,         // every Nth trade of a symbol comes with the price 0
    GivesUp,            // the quote servers of the first server group give up each connection; 2: those of both groups
    FewItems,           // the login leaves out what the broker's record has, too
    KeyWrong,           // the login service calls the session's key wrong as soon as quotes are asked for
    ContentElsewhere,   // the content server is on another machine, which does not exist
    RedirectedUploads,  // the cloud answers an upload with a redirect to a page, and stores nothing
    WeakTags,           // the cloud compresses its answers, and therefore weakens the names of the lists' versions

    OtherClock,      // the broker's clock is ahead of the market's by so many seconds
    RepeatedCids,    // an order is placed although its CID has been used before
    LateOrders,      // orders are not answered, and carried out after so many milliseconds
    Busy,            // orders are carried out, but the answer is that the broker is busy
    NoCids,          // no CID is returned
    BareRows,        // answers leave out what can be done without
    RefusedState,    // the state that a refused order has
    Blanks,          // texts in answers end in blanks
    LateAcceptance,  // each report is followed by one of the order's acceptance
    NoReports,       // orders are never reported
    LateLists,       // lists of orders and fills are so many seconds old
    LateHoldings,    // lists of holdings and positions are so many seconds old
    NoFillNumbers,   // fills have no numbers
    NoSteps,         // lists of orders tell no steps
    NumbersAnew,     // OIDs and order numbers begin anew for each product, those of futures and options each day

    Count
};

// CHabits: the habits that are on. Any thread may call it.
class CHabits {
public:
    int Get(Habit habit) const { return m_values[static_cast<int>(habit)]; }  // 0: off
    bool Has(Habit habit) const { return Get(habit) != 0; }

    bool Set(std::string_view name, int value);  // false: no habit has this name
    void ClearAll();

    std::string Describe() const;  // the habits that are on, with their values, and the names of all

private:
    std::array<std::atomic<int>, static_cast<int>(Habit::Count)> m_values{};
};
