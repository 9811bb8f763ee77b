/*
 * Drives the broker through its public calls against an exchange whose clock, prices and order
 * books are set by hand. A test first changes the exchange and then tells the broker of a tick or
 * a clock step, upon which the broker looks at the market. Orders go in through the Desk fixture,
 * and the checks read orders and statements back. The journal in the fixture's folder outlives the
 * broker object, so a test can restart the broker on it, damage it, or have a writing process
 * killed, and then compare the books.
 */
#include "simulator/broker/Broker.h"

#include "platform/core/Calendar.h"
#include "simulator/broker/Cashier.h"
#include "simulator/broker/Plans.h"
#include "tests/support/Testing.h"

#include <csignal>
#include <random>
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Broker;

namespace {

// The accounts are told apart by what they may trade: a stock order that is sent to the futures
// account is refused with WrongTradeType.
constexpr const char* stocks = "SIM0-0000001";
constexpr const char* futures = "SIM0-1000001";
constexpr const char* overseas = "SIM0-2000001";
// Dates are plain yyyymmdd numbers. monday + 1 and expiry + 1 are valid dates because they stay
// within the month; longer steps have to go through AddDays.
constexpr int monday = 20240108, expiry = 20240117;
// What the two accounts hold before their first trade. The checks count from these values, so they
// must agree with what the broker gives a new account.
constexpr Money startCash = 10'000'000, startMargin = 2'000'000;

// A market without a will of its own: its data is public, and nothing moves until a test changes
// it. It does not call the broker, so a change is noticed with the next OnTick, OnClock or
// request.
struct CTestExchange : IExchange {
    CTestExchange()
    {
        Add({"2330", "台積電", ProductKind::Stock, 1000}, 100);
        Add({"0050", "台灣50", ProductKind::Fund, 1000}, 100);
        Add({"TXFA4", "台指01", ProductKind::Future, 1, 200, 0, expiry}, 18000);
        Add({"TXFB4", "台指02", ProductKind::Future, 1, 200}, 18050);
        Add({"TXO18200A4", "買權", ProductKind::Call, 1, 50, ToPrice(18200), expiry}, 100);
        Add({"TXO18200M4", "賣權", ProductKind::Put, 1, 50, ToPrice(18200), expiry}, 300);
        // The index stands 200 points below the strike of the call. This takes 200 * 50 = 10,000
        // off the margin of 46,000 that a sold call would otherwise tie up, as the case "option
        // sold" expects.
        quotes["TXO18200A4"].underlying = ToPrice(18000);
        Add({"7801", "興櫃股", ProductKind::EmergingStock, 1000}, 100);
        Add({"0005.HK", "港股", ProductKind::ForeignStock, 400, 100, 0, 0, Currency::HKD}, 70.5);
        // Two limits of 0 mean that the product has no price limits. An emerging stock can
        // therefore be ordered at 150, although its reference price is 100.
        for (const char* code : {"7801", "0005.HK"})
            quotes[code].limitUp = quotes[code].limitDown = 0;
    }

    // Adds a product, or replaces it together with its quote. The quote is stamped with the first
    // Monday and an open market whatever the clock says, so on a later day Go must follow.
    void Add(const Product& product, double reference)
    {
        products[product.code] = product;
        quotes[product.code] = {monday, Phase::Open, ToPrice(reference), ToPrice(reference * 1.1),
                                ToPrice(reference * 0.9)};
        // The customer buys at the reference price and sells one point lower, with ten lots on
        // either side. For 2330 that is 10,000 shares bid at 99 and 10,000 offered at 100.
        Show(product.code, reference - 1, reference, 10 * product.lotSize);
    }

    // Replaces the whole book by one level on each side, so deeper levels that a test has set are
    // gone.
    void Show(const std::string& code, double bid, double ask, Quantity quantity)
    {
        MarketView& quote = quotes[code];
        quote.bids = {{{ToPrice(bid), quantity}}};
        quote.asks = {{{ToPrice(ask), quantity}}};
        // The last trade is taken to be at the ask and of the full quantity. The closing price and
        // the triggers of plans follow from this.
        quote.last = ToPrice(ask);
        quote.lastQuantity = quantity;
        // Marks the book as a new one, whose volume can be traded afresh. A test that writes to
        // bids or asks directly leaves the serial as it is, and what earlier orders have taken
        // then stays taken.
        ++quote.serial;
    }

    // Moves the clock and stamps the quotes with the new date and phase. Prices, limits and books
    // stay those of the day before, unless a test changes them too.
    void Go(Moment to, Phase phase)
    {
        now = to;
        for (auto& [code, quote] : quotes) {
            quote.tradingDate = to.date;
            quote.phase = phase;
        }
    }

    Moment Now() const override { return now; }
    // WeekdayOf counts from Sunday as 0 to Saturday as 6, and both leave no remainder when divided
    // by 6. There are no holidays.
    bool IsTradingDay(int date) const override { return WeekdayOf(date) % 6 != 0; }
    // From Friday (5) the step is 8 - 5 = 3 days, from Saturday 2, and from Sunday (0) 1, so the
    // weekend leads to Monday.
    int NextTradingDay(int date) const override { return AddDays(date, WeekdayOf(date) < 5 ? 1 : 8 - WeekdayOf(date)); }
    std::optional<Product> FindProduct(const std::string& code) const override
    {
        return products.contains(code) ? std::optional(products.at(code)) : std::nullopt;
    }
    // The board is ignored: odd lots and whole lots are filled from the same book.
    std::optional<MarketView> QuoteOf(const std::string& code, Board) const override
    {
        return quotes.contains(code) ? std::optional(quotes.at(code)) : std::nullopt;
    }
    // One price step for all products: 95.2 is off the grid, 110.5 is on it.
    Price StepAt(const std::string&, Price) const override { return ToPrice(0.5); }
    // Throws for a code that has not been added, unlike FindProduct, which returns nullopt.
    int LastTradingDateOf(const std::string& code, int) const override { return products.at(code).lastTradingDate; }

    // Has no value until a test enters the close of that date. Until then expired contracts cannot
    // be settled and stay open.
    std::optional<Price> IndexCloseOn(int date) const override
    {
        return indexCloses.contains(date) ? std::optional(ToPrice(indexCloses.at(date))) : std::nullopt;
    }

    Price RateOf(Currency) const override { return ToPrice(4); }

    std::map<int, double> indexCloses;
    Moment now{monday, 100000};
    std::map<std::string, Product> products;
    std::map<std::string, MarketView> quotes;
};

// Fields that are not set here keep the defaults of OrderRequest. The price is a limit: with the
// usual book a purchase at 100 or more is filled at once at 100, and one at 95 waits.
OrderRequest Stock(Side side, double price, Quantity quantity, Credit credit = Credit::Cash)
{
    return {.account = stocks,
            .credit = credit,
            .product = "2330",
            .side = side,
            .price = ToPrice(price),
            .quantity = quantity};
}

// Trades the near contract TXFA4, whose last trading day is expiry. With the automatic offset a
// sale first closes what has been bought and then opens a position with the rest.
OrderRequest Future(Side side, double price, Quantity quantity, Offset offset = Offset::Automatic)
{
    return {.account = futures,
            .tradeType = TradeType::Future,
            .product = "TXFA4",
            .side = side,
            .price = ToPrice(price),
            .quantity = quantity,
            .offset = offset};
}

// Takes the request by value, so the caller's request stays as it was and can serve as the pattern
// for further cases.
template <class Change>
OrderRequest With(OrderRequest request, Change change)
{
    change(request);
    return request;
}

// Desk: a broker, and a customer who holds 5,000 shares of 2330, bought at 100.
struct Desk {
    Desk() { Start(); }

    // Starts the broker, or restarts it on the same journal. Exchange and folder stay, so whatever
    // the new broker knows of earlier trades comes from the file. The login gives a new trade key;
    // a refused login does not end the test, because the test with the damaged journal goes on
    // from there.
    void Start()
    {
        // The old broker has to let go of the journal first: a broker that finds its journal in
        // use serves nobody.
        broker.reset();
        broker.emplace(exchange, habits, mutex, folder / "journal.db", BrokerSettings{{}, {{"2330", 5'000}}});
        key = broker->LogIn("demo").value_or("");
    }

    // value() throws when the connection broke. Tests that expect a lost answer therefore call the
    // broker directly.
    Answer Place(const OrderRequest& request) { return broker->Place(key, {&request, 1}).value().at(0); }
    Answer Change(const ChangeRequest& request) { return broker->Change(key, {&request, 1}).value().at(0); }

    Answer Set(const PlanRequest& request) { return broker->SetPlan(key, request).value(); }

    Answer Transact(const Business& business) { return broker->Transact(key, {&business, 1}).value().at(0); }

    // There is no call of its own for this: the cancellation travels as a Business, and the broker
    // hands its decide function the Office to work on.
    Answer CancelSliced(const char* account, int id)
    {
        return Transact(
            {account, [&](const Office& office) { return CancelPlan(office, account, PlanKind::Sliced, id); }});
    }

    // The book must be in place before OnTick, because OnTick carries only the code and the broker
    // fetches the quote itself.
    void Tick(const std::string& code, double bid, double ask, Quantity quantity)
    {
        exchange.Show(code, bid, ask, quantity);
        broker->OnTick(code);
    }

    // Lets the broker see the new time at once. Tests that call exchange.Go instead leave it
    // unaware until the next tick, clock step or restart.
    void Go(Moment to, Phase phase)
    {
        exchange.Go(to, phase);
        broker->OnClock();
    }

    // Returns a copy of the order as it is now, so it has to be called again after each step. It
    // ends the test if the account has no such order on the present trade date, which is also so
    // for orders of an earlier day.
    Order Find(const Answer& answer, const char* account = stocks) const
    {
        const auto orders = broker->OrdersOf(account);
        const auto found = std::ranges::find(orders, answer.oid, &Order::oid);
        REQUIRE(found != orders.end());
        return *found;
    }

    Statement Books(const char* account = stocks) const { return broker->StatementOf(account); }
    // Looks at the first holding only, which is enough as long as the customer holds no stock but
    // 2330.
    HoldingGroup Held(Holding::Group group) const { return Books().holdings.at(0).groups[group]; }

    // Puts the money and the orders of two accounts into one text, to be compared before and after
    // a restart. It includes the priority, because a restart that changed the queue would show
    // only in later fills.
    std::string Summary() const
    {
        std::string text;
        for (const char* account : {stocks, futures}) {
            text += fmt::format("{} {} {};", Books(account).cash, Books(account).reserved, Books(account).equity);
            for (const Order& order : broker->OrdersOf(account))
                text += fmt::format("{} {} {} {} {};", order.oid, int(order.state), order.filled, order.limit,
                                    order.priority);
        }
        return text;
    }

    // Has another process do the next steps, and kills it a while after it has confirmed `count` of them. Returns the
    // last confirmed step: the next one may have been under way.
    int WorkUntilKilled(int confirmed, int count, const std::function<bool(int step)>& work)
    {
        // The broker is closed before the fork. A SQLite connection must not be carried into a
        // child process, and the child has to open the journal itself.
        broker.reset();
        int answers[2];
        REQUIRE(pipe(answers) == 0);
        const pid_t child = fork();
        if (child == 0) {
            Start();
            // The number is sent only after work has returned true, so whatever the parent reads
            // has been confirmed by the broker. The loop ends when work returns false or the pipe
            // fails.
            for (int n = confirmed + 1; work(n) && write(answers[1], &n, sizeof n) > 0;)
                ++n;
            // Leaves without running destructors or exit handlers. Otherwise the child would
            // delete the data folder that the parent still needs, and go on with the test runner.
            _exit(1);
        }
        // As long as the parent held the writing end open, read would never report the end of the
        // pipe after the child's death.
        close(answers[1]);
        // Goes on reading after the kill, because confirmed numbers can still be in the pipe. For
        // count = 3 the kill follows 411 microseconds after the third number, and a fourth or
        // fifth may have been sent by then.
        for (int heard = 1; read(answers[0], &confirmed, sizeof confirmed) > 0; ++heard) {
            if (heard == count)
                usleep(137 * count), kill(child, SIGKILL);
        }
        close(answers[0]);
        // Waits until the child is really gone. Only then are its locks on the journal released,
        // so that the next Start can open it.
        waitpid(child, nullptr, 0);
        return confirmed;
    }

    // The order of the members matters. They are destroyed from the last to the first, so the
    // broker goes before the mutex, habits and exchange that it refers to, and before the folder
    // with its journal.
    CFreshDataFolder folder;
    CTestExchange exchange;
    CHabits habits;
    std::recursive_mutex mutex;
    std::optional<CBroker> broker;
    std::string key;
};

}  // namespace

TEST_CASE_FIXTURE(Desk, "an order that breaks a rule is refused with its reason and reserves nothing")
{
    using R = OrderRequest;
    const R buy = Stock(Side::Buy, 95, 1000);
    // Halts one fund only, so that the cases with 2330 get as far as the rule they are meant to
    // break.
    exchange.quotes["0050"].phase = Phase::Halted;
    // Most cases break a rule by a small step. 1500 is no multiple of the lot of 1000, and 110.5
    // is one step above the limit of 110. NaN is neither below nor above a limit, so a plain
    // comparison would let it pass. Eleven futures need 11 * 184,000 = 2,024,000 of margin, and
    // the account has 2,000,000.
    const struct {
        R request;
        Refusal refusal;
    } cases[] = {
        {With(buy, [](R& r) { r.account = "SIM0-9"; }), Refusal::UnknownAccount},
        {With(buy, [](R& r) { r.product = "9999"; }), Refusal::UnknownProduct},
        {With(buy, [](R& r) { r.product = "0050"; }), Refusal::Halted},
        {With(buy, [](R& r) { r.account = futures; }), Refusal::WrongTradeType},
        {With(buy, [](R& r) { r.tradeType = TradeType(77); }), Refusal::WrongTradeType},
        {Stock(Side::None, 95, 1000), Refusal::NoSide},
        {Stock(Side::Buy, 95, 1500), Refusal::BadQuantity},
        {Stock(Side::Buy, 95, -1000), Refusal::BadQuantity},
        {Stock(Side::Buy, 95, 500'000), Refusal::BadQuantity},
        {With(buy, [](R& r) { r.tradeType = TradeType::OddInSession; }), Refusal::BadQuantity},
        {Stock(Side::Buy, 95.2, 1000), Refusal::OffGrid},
        {Stock(Side::Buy, 110.5, 1000), Refusal::OutsideLimits},
        {Stock(Side::Sell, std::nan(""), 1000), Refusal::OutsideLimits},
        {With(Future(Side::Buy, 0, 1), [](R& r) { r.priceType = PriceType::Market; }), Refusal::BadCondition},
        {Stock(Side::Buy, 95, 1000, Credit::SellFirst), Refusal::BadCredit},
        {Stock(Side::Buy, 100, 100'000), Refusal::NotEnoughCash},  // enough cash for the shares, but not for the fee
        {Stock(Side::Sell, 105, 6000), Refusal::NotEnoughHeld},
        {Stock(Side::Sell, 105, 1000, Credit::Margin), Refusal::NotEnoughHeld},
        {Future(Side::Buy, 17000, 11), Refusal::NotEnoughMargin},
        {Future(Side::Sell, 18000, 1, Offset::Close), Refusal::NotEnoughHeld},
    };
    for (const auto& c : cases) {
        // The difference of the two pointers is the index of the case, which a failed check then
        // prints.
        INFO("case ", &c - cases);
        const Answer answer = Place(c.request);
        CHECK(answer.code == int(c.refusal));
        CHECK(!answer.text.empty());
        CHECK(answer.orderNo.empty());
    }
    CHECK(Books().cash - Books().reserved == startCash);
    CHECK(Books(futures).cash - Books(futures).reserved == startMargin);

    // The same request has nothing wrong with it but its trade key, so the refusal can only come
    // from the logout.
    broker->LogOut(key);
    CHECK(Place(buy).code == int(Refusal::NotLoggedIn));
}

TEST_CASE_FIXTURE(Desk, "open orders count against the cover until they are taken back")
{
    // 1000 of the 5,000 shares stay free, so the later sale of 2000 is refused.
    const Answer sale = Place(Stock(Side::Sell, 105, 4000));
    // 100,000 * 95 = 9,500,000 leaves less than 500,000, and the next purchase needs 6000 * 95 =
    // 570,000.
    const Answer purchase = Place(Stock(Side::Buy, 95, 100'000));
    CHECK(Place(Stock(Side::Sell, 105, 2000)).code == int(Refusal::NotEnoughHeld));
    CHECK(Place(Stock(Side::Buy, 95, 6000)).code == int(Refusal::NotEnoughCash));

    // A quantity can only be lowered, even though the customer holds 5,000 shares. Going down to
    // 3000 then frees enough for a sale of 2000.
    CHECK(Change({stocks, sale.oid, Action::Quantity, 5000}).code == int(Refusal::QuantityMustFall));
    CHECK(Change({stocks, sale.oid, Action::Quantity, 3000}).code == 0);
    CHECK(Place(Stock(Side::Sell, 105, 2000)).code == 0);

    // The new price would need 100,000 * 105 = 10,500,000. The refused change leaves the order as
    // it was, so it can still be cancelled below.
    CHECK(Change({stocks, purchase.oid, Action::Price, 0, ToPrice(105)}).code == int(Refusal::NotEnoughCash));
    // The OID exists, but in another account, and is treated like one that does not. A
    // ChangeRequest without an action cancels.
    CHECK(Change({futures, purchase.oid}).code == int(Refusal::UnknownOrder));
    CHECK(Change({stocks, purchase.oid}).code == 0);
    CHECK(Change({stocks, purchase.oid}).code == int(Refusal::NothingLeft));
    // The two sales are still open. They tie up shares, not cash.
    CHECK(Books().reserved == 0);
}

TEST_CASE_FIXTURE(Desk, "the volume shown is shared out by price, then time; a new price goes to the back")
{
    // Placed first, but at 94. When its price is raised to 95 it has to queue behind the order
    // that was already there.
    const Answer moved = Place(Stock(Side::Buy, 94, 2000));
    const Answer older = Place(Stock(Side::Buy, 95, 2000));
    const Answer better = Place(Stock(Side::Buy, 96, 2000));
    Change({stocks, moved.oid, Action::Price, 0, ToPrice(95)});

    // 3000 shares come within reach of the orders: 2000 go to the best price, 1000 to the older
    // order at 95, and nothing is left for the moved one.
    Tick("2330", 94, 94.5, 3000);
    broker->OnClock();  // the order book is the same as before, so nothing more is filled
    CHECK(Find(better).state == OrderState::Filled);
    CHECK(Find(better).AveragePrice() == ToPrice(96));  // an order that waits in the book is filled at its own price
    CHECK(Find(older).filled == 1000);
    CHECK(Find(moved).filled == 0);

    // A new book with 3000 shares serves the remaining 1000 of the older order and then the 2000
    // of the moved one.
    Tick("2330", 94, 95, 3000);
    CHECK(Find(older).AveragePrice() == ToPrice(95));
    CHECK(Find(moved).state == OrderState::Filled);
    CHECK(Books().reserved == 0);

    const Answer chased = Place(Stock(Side::Buy, 90, 1000));
    // The volume of the last book is used up, so a new one is needed. The raised order then comes
    // in as a buyer who accepts up to 97, and pays the 95 that is asked.
    Tick("2330", 94, 95, 3000);
    Change({stocks, chased.oid, Action::Price, 0, ToPrice(97)});
    CHECK(Find(chased).AveragePrice() == ToPrice(95));
}

TEST_CASE_FIXTURE(Desk, "an order larger than the best offer goes on to the next ones, up to its limit")
{
    // The test writes to the book directly and leaves its serial alone, so the volume that the
    // first order takes is still missing for the later ones.
    MarketView& quote = exchange.quotes["2330"];
    quote.asks = {{{ToPrice(100), 3000}, {ToPrice(100.5), 134'000}, {ToPrice(102), 1000}}};
    const Order order = Find(Place(Stock(Side::Buy, 101, 20'000)));
    CHECK(order.state == OrderState::Filled);
    // 3000 shares at 100 and the other 17,000 at 100.5. The level at 102 lies beyond the limit of
    // 101.
    CHECK(order.priceTimesFilled == ToPrice(100) * 3000 + ToPrice(100.5) * 17'000);

    // The first order has used up 20,000 of the shares offered at 100: only 1000 are left within the limit.
    quote.asks = {{{ToPrice(100), 21'000}, {ToPrice(102), 1000}}};
    OrderRequest request = Stock(Side::Buy, 101, 2000);
    request.condition = Condition::FillOrKill;
    // A killed order must not use up volume either, or the next order would not find its 1000
    // shares.
    CHECK(Find(Place(request)).filled == 0);
    request.condition = Condition::ImmediateOrCancel;
    CHECK(Find(Place(request)).filled == 1000);
}

TEST_CASE_FIXTURE(Desk, "fill or kill takes all or nothing, immediate or cancel what there is")
{
    // 12,000 shares are wanted and 10,000 are on offer. The killed order takes none of them, so
    // the second order still finds the full 10,000.
    OrderRequest request = Stock(Side::Buy, 100, 12'000);
    request.condition = Condition::FillOrKill;
    CHECK(Find(Place(request)).cancelled == 12'000);

    request.condition = Condition::ImmediateOrCancel;
    const Order order = Find(Place(request));
    CHECK(order.filled == 10'000);
    CHECK(order.cancelled == 2000);
    // The state is Cancelled although most of the order was filled: what became of the remainder
    // decides.
    CHECK(order.state == OrderState::Cancelled);
}

TEST_CASE("each kind of trade moves the right money")
{
    using R = OrderRequest;
    const auto odd = [](R& r) { r.tradeType = TradeType::OddInSession; };
    const auto fund = [](R& r) { r.product = "0050"; };
    const auto option = [](R& r) { r.product = "TXO18200A4", r.tradeType = TradeType::Option; };
    // Sells TXFA4 at 17,999 and buys TXFB4 at 18,050. The price of such a pair is the second leg
    // less the first, here 51.
    const auto spread = [](R& r) { r.product2 = "TXFB4", r.side2 = Side::Buy, r.tradeType = TradeType::FutureSpread; };
    const struct {
        const char* what;
        std::vector<R> requests;  // the orders; purchases are filled at 100 (futures at 18,000), sales at one less
        // The expected change of cash, with each charge cut to a whole number: the tax on a future
        // bought at 18,000 is 72, and on two sold at 17,999 it is 143, not 144. Shares bought and
        // sold on the same day pay 148 of tax on 99,000 instead of 297. The sale of an option
        // shows margin and charges only, because the premium received is tied up too.
        Money cash;
    } cases[] = {
        {"purchase", {Stock(Side::Buy, 101, 1000)}, -100'000 - 142},
        {"least fee", {With(Stock(Side::Buy, 100, 10), odd)}, -1000 - 20},
        {"sale", {Stock(Side::Sell, 99, 1000)}, 99'000 - 141 - 297},
        {"day trade", {Stock(Side::Buy, 100, 1000), Stock(Side::Sell, 99, 1000)}, -1000 - 142 - 141 - 148},
        {"fund", {With(Stock(Side::Buy, 100, 1000), fund), With(Stock(Side::Sell, 99, 1000), fund)}, -1000 - 283 - 99},
        {"on margin", {Stock(Side::Buy, 100, 1000, Credit::Margin)}, -40'000 - 142},
        {"short, covered",
         {Stock(Side::Sell, 99, 1000, Credit::Short), Stock(Side::Buy, 100, 1000, Credit::Short)},
         -1000 - 283 - 297},
        {"future", {Future(Side::Buy, 18000, 1)}, -184'000 - 20 - 72},
        {"future, turned round",
         {Future(Side::Buy, 18000, 1), Future(Side::Sell, 17999, 2)},
         -184'000 - 200 - 60 - 72 - 143},
        {"option bought", {With(Future(Side::Buy, 100, 2), option)}, -10'000 - 40 - 10},
        {"option sold", {With(Future(Side::Sell, 99, 1), option)}, -(46'000 - 10'000) - 20 - 4},
        {"spread", {With(Future(Side::Sell, 51, 1), spread)}, -184'000 - 40 - 71 - 72},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.what));
        // A new desk for each case, because the fills use up the book and change what the customer
        // holds.
        Desk desk;
        const char* account = c.requests[0].account.c_str();
        const Money before = desk.Books(account).cash;
        for (const R& request : c.requests)
            CHECK(desk.Find(desk.Place(request), account).state == OrderState::Filled);
        CHECK(desk.Books(account).cash - before == c.cash);
        CHECK(desk.Books(account).reserved == 0);
    }
}

TEST_CASE_FIXTURE(Desk, "the close fills after-hours orders and ends the others; the next day takes over")
{
    const Answer waiting = Place(Stock(Side::Buy, 95, 1000));
    // Has no price of its own: it waits for the close and is then filled at the closing price.
    const Answer atClose = Place(With(Stock(Side::Buy, 0, 2000), [](auto& r) { r.tradeType = TradeType::FixedPrice; }));
    // Leaves 4,700 shares, which the books split into 4000 in whole lots and 700 odd ones. With
    // the 2000 bought at the close, custody holds 6000 the next day.
    Place(With(Stock(Side::Sell, 99, 300), [](auto& r) { r.tradeType = TradeType::OddInSession; }));
    CHECK(Find(atClose).filled == 0);

    Go({monday, 133000}, Phase::Closed);
    CHECK(Find(waiting).state == OrderState::Cancelled);
    // The reason tells the customer that his order ended with the day, and was not cancelled by hand.
    CHECK(Find(waiting).codeText == LapseText::DayOver);
    CHECK(Find(atClose).AveragePrice() == ToPrice(100));
    const Answer early = Place(Stock(Side::Buy, 100, 1000));
    // 120 is above Monday's limit of 110. The order is taken all the same, because it is for the
    // next day and is judged by the limits of that day at the opening.
    const Answer tooHigh = Place(Stock(Side::Buy, 120, 1000));
    CHECK(Find(early).state == OrderState::PreOrder);

    Go({monday + 1, 80000}, Phase::BeforeOpen);
    CHECK(broker->OrdersOf(stocks).size() == 2);
    const HoldingGroup held = Held(Holding::Custody);
    // The cost and the tied amount are compared with themselves, which leaves them out of this
    // check.
    CHECK(held == HoldingGroup{6000, 6000, 2000, 0, 0, 0, held.cost, held.tied});
    CHECK(Held(Holding::Odd).yesterday == 700);
    // Monday's trades are paid on Wednesday. Their net sum equals the change of cash, since cash
    // moves as soon as a trade is done.
    CHECK(Books().settlements.at(0).payDate == monday + 2);
    CHECK(Books().settlements.at(0).net == Books().cash - startCash);

    Go({monday + 1, 90000}, Phase::Open);
    CHECK(Find(early).state == OrderState::Filled);
    CHECK(Find(tooHigh).code == int(Refusal::OutsideLimits));
    CHECK(Books().reserved == 0);
}

TEST_CASE_FIXTURE(Desk, "in the evening the day's orders are still listed, but count no more")
{
    // Counts the orders in the whole-day news of the stock account. News of single changes does
    // not touch the count, so a new value shows that the broker has sent the whole day again.
    struct : IBrokerListener {
        void OnAccountNews(const AccountNews& news) override
        {
            if (news.isWholeDay && news.account->id == std::string(stocks))
                listed = news.reports.size();
        }
        std::size_t listed = 0;
    } client;
    broker->AddListener(client);
    Place(Stock(Side::Buy, 100, 1000));
    // By now the trade date has moved on to Tuesday. Monday's order is sent again as part of the
    // listed orders, while the shares bought on Monday no longer count as bought today.
    Go({monday, 143000}, Phase::Closed);
    CHECK(client.listed == 1);
    CHECK(Held(Holding::Custody).bought == 0);
    Place(Stock(Side::Buy, 100, 1000));
    // Monday's order and the pre-order for Tuesday. At midnight Tuesday begins and Monday's order
    // leaves the list.
    CHECK(broker->ListedOrdersOf(stocks).size() == 2);
    Go({monday + 1, 0}, Phase::BeforeOpen);
    CHECK(client.listed == 1);
    CHECK(broker->ListedOrdersOf(stocks).size() == 1);
}

TEST_CASE_FIXTURE(Desk, "a pre-order is filled on its own day, also when the clock jumps into the open market")
{
    Go({monday, 133000}, Phase::Closed);
    const Answer early = Place(Stock(Side::Buy, 100, 1000));

    // Goes past the broker on purpose: the first it hears of the new day is a tick in the open
    // market. It has to change the day before it fills the order.
    exchange.Go({monday + 1, 100000}, Phase::Open);
    broker->OnTick("2330");
    broker->OnClock();
    CHECK(Find(early).state == OrderState::Filled);
    // Yesterday's balance is still 5000, so the 1000 new shares belong to Tuesday and not to
    // Monday.
    CHECK(Held(Holding::Custody).yesterday == 5000);
}

TEST_CASE_FIXTURE(Desk, "a pre-order without a price of its own goes by the prices of its day")
{
    Go({monday, 134000}, Phase::Closed);
    const Answer answer = Place(With(Stock(Side::Buy, 0, 1000), [](auto& r) { r.priceType = PriceType::LimitUp; }));
    CHECK(Find(answer).state == OrderState::PreOrder);
    exchange.Add(exchange.products["2330"], 120);  // the new day opens above the limit of the day before
    Go({monday + 1, 90000}, Phase::Open);
    // The limit up of the new day, 120 * 1.1 = 132, and not Monday's 110. The order is still
    // filled at the 120 that is asked.
    CHECK(Find(answer).request.price == ToPrice(132));
    CHECK(Find(answer).AveragePrice() == ToPrice(120));
    CHECK(Books().reserved == 0);
    // The limit became known only at the opening. A restart has to bring back the same value.
    const std::string before = Summary();
    Start();
    CHECK(Summary() == before);
}

TEST_CASE_FIXTURE(Desk, "two legs without a price fill together: at the market, or inside a range of their last prices")
{
    OrderRequest spread = Future(Side::Sell, 0, 1);
    spread.tradeType = TradeType::FutureSpread;
    spread.product2 = "TXFB4";
    spread.side2 = Side::Buy;
    spread.condition = Condition::ImmediateOrCancel;
    // The last prices of the legs are 50 apart. With the second ask at 18,200 the pair would trade
    // at 18,200 - 17,999 = 201, which is within the range; at 18,300 it would be 301, which is
    // not. A market order has no such bound.
    const struct {
        PriceType priceType;
        double secondAsk;
        Quantity filled;
    } cases[] = {{PriceType::MarketWithRange, 18200, 1},
                 {PriceType::MarketWithRange, 18300, 0},
                 {PriceType::Market, 18300, 1},
                 {PriceType::LimitUp, 18050, 0}};
    for (const auto& c : cases) {
        INFO("case ", &c - cases);
        spread.priceType = c.priceType;
        // Changes the ask but not the last price, so the range stays where it was.
        exchange.quotes["TXFB4"].asks[0].price = ToPrice(c.secondAsk);
        CHECK(Find(Place(spread), futures).filled == c.filled);
    }
    // Neither leg may ever be filled without the other.
    CHECK(Books(futures).openInterest.at(0).quantity == Books(futures).openInterest.at(1).quantity);
}

TEST_CASE_FIXTURE(Desk, "until a contract trades, a position is worth what is bid for it")
{
    Place(Future(Side::Buy, 18'000, 1));
    Tick("TXFA4", 18'100, 18'101, 5);
    // A last price of 0 means that the contract has not traded yet. The position bought at 18,000
    // is then valued at the bid of 18,100.
    exchange.quotes["TXFA4"].last = 0;
    CHECK(Books(futures).openInterest.at(0).gain == 100 * 200);
}

TEST_CASE_FIXTURE(Desk, "what two legs have opened is one position, until one of its contracts is closed alone")
{
    // Writes the positions as text, such as "-3TXFA4 +3TXFB4;" for a pair. A single position has a
    // second leg with quantity 0, which is left out. It also checks that the gains by position and
    // the gains by contract have the same sum.
    const auto listed = [&] {
        std::string text;
        Money gain = 0;
        for (const ListedInterest& position : Books(futures).listedInterest) {
            gain += position.first.gain + position.second.gain;
            for (const OpenInterest& leg : {position.first, position.second}) {
                if (leg.quantity > 0)
                    text += fmt::format("{}{}{} ", leg.side == Side::Buy ? '+' : '-', leg.quantity, leg.product.code);
            }
            text.back() = ';';
        }
        for (const OpenInterest& position : Books(futures).openInterest)
            gain -= position.gain;
        CHECK(gain == 0);
        return text;
    };
    // The limits lie 1000 points away from the market, so the orders are filled at once at the
    // prices in the book.
    const auto trade = [&](Side side, Quantity quantity) {
        Place(Future(side, side == Side::Buy ? 19000 : 17000, quantity));
    };
    const auto spread = [&](Side near, Quantity quantity) {
        OrderRequest order = Future(near, near == Side::Sell ? 500 : -500, quantity);
        order.tradeType = TradeType::FutureSpread;
        order.product2 = "TXFB4";
        order.side2 = Opposite(near);
        CHECK(Find(Place(order), futures).filled == quantity);
    };
    trade(Side::Sell, 1);
    spread(Side::Sell, 3);
    CHECK(listed() == "-1TXFA4;-3TXFA4 +3TXFB4;");
    // Four contracts of TXFA4 are sold by now. The purchase first closes the single one and then
    // takes one out of the pairs, which leaves one TXFB4 alone and two pairs.
    trade(Side::Buy, 2);
    CHECK(listed() == "+1TXFB4;-2TXFA4 +2TXFB4;");
    Start();
    CHECK(listed() == "+1TXFB4;-2TXFA4 +2TXFB4;");
    // A spread in the opposite direction closes a pair as a whole and leaves the single TXFB4
    // untouched.
    spread(Side::Buy, 1);
    CHECK(listed() == "+1TXFB4;-1TXFA4 +1TXFB4;");
    spread(Side::Buy, 1);
    CHECK(listed() == "+1TXFB4;");
}

TEST_CASE_FIXTURE(Desk, "a pair ties up what the two can lose together, until one contract is closed alone")
{
    exchange.Add({"TXO18400A4", "買權", ProductKind::Call, 1, 50, ToPrice(18400), expiry}, 60);
    exchange.quotes["TXO18400A4"].underlying = ToPrice(18000);
    constexpr Side buy = Side::Buy, sell = Side::Sell;
    constexpr const char *low = "TXO18200A4", *high = "TXO18400A4", *put = "TXO18200M4";
    // Amounts are for one pair, and the orders are for two. With opposite sides the price is the
    // second leg less the first, so buying at 100 and selling at 59 gives -41. With equal sides it
    // is the sum, 99 + 299 = 398. The charges are 20 for each leg and the taxes of both legs.
    const struct {
        const char *first, *second;
        Side side, side2;
        double price;
        Money tied, charges;
    } cases[] = {
        {low, high, buy, sell, -41, (100 - 59) * 50, 40 + 5 + 2},  // two calls, dearer one bought: costs the difference
        // Two calls, the dearer one sold: the customer can lose the gap between the strikes, less the premiums
        // received.
        {high, low, buy, sell, 39, (200 - (99 - 60)) * 50, 40 + 3 + 4},
        // A call and a put sold: only one of them can lose, so the higher margin is enough.
        {low, put, sell, sell, 398, 46'000, 40 + 4 + 14},
        {low, put, buy, buy, 400, 400 * 50, 40 + 5 + 15},  // a call and a put bought: costs both premiums
        // A call bought and a put sold: the call does not cover the put, so premium and margin are both needed.
        {low, put, buy, sell, 199, 100 * 50 + 46'000, 40 + 5 + 14},
        {"TXFA4", "TXFB4", sell, buy, 51, 184'000, 40 + 71 + 72},  // a spread of two futures: needs the margin of one
    };
    for (const auto& c : cases) {
        INFO("case ", &c - cases);
        // The third letter of the code tells options (TXO) from futures (TXF).
        const OrderRequest order{.account = futures,
                                 .tradeType =
                                     c.first[2] == 'O' ? TradeType::OptionCombination : TradeType::FutureSpread,
                                 .product = c.first,
                                 .product2 = c.second,
                                 .side = c.side,
                                 .side2 = c.side2,
                                 .price = ToPrice(c.price),
                                 .quantity = 2};
        const Money before = Books(futures).cash;
        CHECK(Find(Place(order), futures).filled == 2);
        const Statement held = Books(futures);
        // Allows a difference of 2, because the broker rounds the taxes of both legs together.
        CHECK(std::abs(before - held.cash - 2 * (c.tied + c.charges)) <= 2);
        Money margin = 0;
        for (const ListedInterest& position : held.listedInterest)
            margin += position.first.margin + position.second.margin;
        CHECK(margin == 2 * c.tied);

        // Closes both legs, one after the other. Only gains and charges are left then.
        for (const std::size_t leg : {0, 1}) {
            // The copy keeps the second leg of the pair, but its trade type makes it an order for
            // a single contract. After the first closing the other leg stands alone until the next
            // round.
            OrderRequest closing = order;
            closing.tradeType = c.first[2] == 'O' ? TradeType::Option : TradeType::Future;
            closing.product = leg == 0 ? c.first : c.second;
            closing.side = Opposite(leg == 0 ? c.side : c.side2);
            closing.priceType = PriceType::Market;
            closing.condition = Condition::ImmediateOrCancel;
            CHECK(Find(Place(closing), futures).filled == 2);
        }
        CHECK(Books(futures).openInterest.empty());
        // With no position left, cash and equity must be the same. Margin that was not given back
        // would show here.
        CHECK(Books(futures).cash == Books(futures).equity);
    }
    // Adds up over all cases what each step gained and was charged. Nothing else may have moved
    // the cash, neither before nor after the restart.
    Money gains = 0;
    for (const Order& order : broker->OrdersOf(futures)) {
        for (const OrderStep& step : order.steps)
            gains += step.closings[0].gain + step.closings[1].gain - step.fee - step.tax;
    }
    CHECK(Books(futures).cash == startMargin + gains);
    Start();
    CHECK(Books(futures).cash == startMargin + gains);
}

TEST_CASE_FIXTURE(Desk,
                  "a waiting pair reserves what it would tie up, and its cover is not sold without money for the rest")
{
    exchange.Add({"TXO18400A4", "買權", ProductKind::Call, 1, 50, ToPrice(18400), expiry}, 60);
    OrderRequest order{.account = futures,
                       .tradeType = TradeType::OptionCombination,
                       .product = "TXO18200A4",
                       .product2 = "TXO18400A4",
                       .side = Side::Buy,
                       .side2 = Side::Sell,
                       .price = ToPrice(-30),
                       .quantity = 10};
    const Order waiting = Find(Place(order), futures);
    // The pair could trade at 59 - 100 = -41, so a limit of -30 waits. It reserves the 30 points
    // that it may cost, 10 * 30 * 50 = 15,000, and its fees.
    CHECK(Books(futures).reserved == 10 * 30 * 50 + waiting.feeReserve);

    // The reduced order reserves as much as a new order for 4 contracts.
    Change({futures, waiting.oid, Action::Quantity, 4});
    const Money reduced = Books(futures).reserved;
    const Answer small = Place(With(order, [](OrderRequest& r) { r.quantity = 4; }));
    CHECK(Books(futures).reserved == 2 * reduced);
    Change({futures, small.oid});
    Change({futures, waiting.oid});
    CHECK(Books(futures).reserved == 0);

    order.price = ToPrice(-41);
    // One book offers 10 contracts, so six new books are needed for 60 spreads. Both legs are
    // shown again each time.
    for (int i = 0; i < 6; ++i) {
        Tick("TXO18200A4", 99, 100, 10);
        Tick("TXO18400A4", 59, 60, 10);
        CHECK(Find(Place(order), futures).filled == 10);
    }
    // The spreads were paid in full when they were opened: their loss does not lower what can be withdrawn.
    Tick("TXO18200A4", 49, 50, 10);
    CHECK(Books(futures).Withdrawable(Currency::TWD) == Books(futures).cash);
    Tick("TXO18200A4", 99, 100, 10);
    order.tradeType = TradeType::Option;
    order.side = Side::Sell;
    order.price = ToPrice(99);
    order.quantity = 60;
    // The bought calls cover the 60 calls sold at 18,400. If they were sold alone, the rest would
    // need its full margin, and the account does not have it.
    CHECK(Place(order).code == int(Refusal::NotEnoughMargin));

    Go({monday + 1, 90000}, Phase::Open);
    Money carried = 0;
    for (const OpenInterest& position : Books(futures).carriedInterest)
        carried += position.margin;
    // The positions are carried into the next day with the same amount tied up: 41 points for each
    // spread.
    CHECK(carried == 60 * 41 * 50);
}

TEST_CASE_FIXTURE(Desk, "emerging stocks trade at any limit, in lots or in less than one, and for cash only")
{
    // The book offers the stock at 100. 300 shares at 150 are filled, and 2000 at 50 wait. 1300 is
    // refused because it is neither a number of whole lots nor less than one.
    const auto buy = [&](double price, Quantity quantity, Credit credit = Credit::Cash) {
        OrderRequest order = Stock(Side::Buy, price, quantity, credit);
        order.tradeType = TradeType::Emerging;
        order.product = "7801";
        return Place(order);
    };
    CHECK(Find(buy(150, 300)).filled == 300);
    CHECK(Find(buy(50, 2000)).IsOpen());
    CHECK(buy(100, 1300).code == int(Refusal::BadQuantity));
    CHECK(buy(100, 1000, Credit::Margin).code == int(Refusal::BadCredit));
}

TEST_CASE_FIXTURE(Desk, "foreign money is counted in cents of its own currency, and each cent that moves is listed")
{
    const auto trade = [&](Side side, double price) {
        return Place({.account = overseas,
                      .tradeType = TradeType::SubBrokerage,
                      .credit = Credit::OverseasLimit,
                      .product = "0005.HK",
                      .side = side,
                      .price = ToPrice(price),
                      .quantity = 400});
    };
    const auto withdraw = [&](const char* cid, Money amount) {
        return Transact({overseas, [&](const Office& office) {
                             return Withdraw(office, {overseas, cid, "", Currency::HKD, amount});
                         }});
    };
    // The last two digits are cents. 400 shares at 70.5 cost 28,200.00 and charges of 70.50 and
    // 28.20; sold at 69.5 they bring 27,800.00 less 69.50 and 27.80.
    constexpr Money start = 2'000'000'00, paid = 28'200'00 + 70'50 + 28'20, received = 27'800'00 - 69'50 - 27'80;
    trade(Side::Buy, 71);
    CHECK(Books(overseas).purses[Currency::HKD].cash == start - paid);
    trade(Side::Sell, 69);
    CHECK(trade(Side::Sell, 69).code == int(Refusal::NotEnoughHeld));

    CHECK(withdraw("all", start).code == int(Refusal::NotEnoughCash));
    // The odd cent would be lost if the amount were rounded to whole dollars anywhere.
    const Answer taken = withdraw("once", 1'000'01);
    // The same CID with the same amount returns the first answer and pays nothing more. With
    // another amount it is refused, so a CID cannot stand for two withdrawals.
    CHECK(withdraw("once", 1'000'01) == taken);
    CHECK(withdraw("once", 5'00).code == int(Refusal::TakenWithOtherTerms));
    Go({monday + 1, 90000}, Phase::Open);
    Start();

    // The opening balance is listed as a movement too, so the sum has to equal the cash that is
    // left.
    Money moved = 0;
    for (const Movement& movement : broker->PastOf(overseas).movements)
        moved += movement.currency == Currency::HKD ? movement.amount : 0;
    CHECK(moved == start - paid + received - 1'000'01);
    CHECK(Books(overseas).purses[Currency::HKD].Available() == moved);
    CHECK(Books(overseas).purses[Currency::USD].cash == 300'000'00);
}

TEST_CASE_FIXTURE(Desk, "an order that the closing price reaches takes part in the closing auction")
{
    const Answer order = Place(Stock(Side::Buy, 98, 5000));
    // Does not tell the broker, so it sees this book first at the close. The closing price is
    // 97.5, within the limit of 98, and 2000 shares were traded at it.
    exchange.Show("2330", 97, 97.5, 2000);
    Go({monday, 133000}, Phase::Closed);
    CHECK(Find(order).filled == 2000);
    CHECK(Find(order).cancelled == 3000);
}

TEST_CASE_FIXTURE(Desk, "shares sold first and not bought back are a short position the next day")
{
    Place(Stock(Side::Sell, 99, 7000, Credit::SellFirst));
    // 5,000 shares are held and 7000 sold, so custody goes below zero for the rest of the day.
    // Overnight the 2000 missing shares become a short position, and the equity must add up in
    // both forms.
    CHECK(Held(Holding::Custody).balance == -2000);
    CHECK(Books().cash + Books().holdings.at(0).equity == Books().equity);
    Go({monday + 1, 90000}, Phase::Open);
    CHECK(Held(Holding::Custody).balance == 0);
    CHECK(Held(Holding::Short).yesterday == 2000);
    CHECK(Books().cash + Books().holdings.at(0).equity == Books().equity);
}

TEST_CASE_FIXTURE(Desk, "a CID gets its first answer again, also after a lost answer and a restart")
{
    OrderRequest request = Stock(Side::Buy, 100, 1000);
    request.cid = "one";
    // A lost request never places anything. A dropped one loses only its answer, so the repetition
    // with the same CID has to come back with one order and not two.
    broker->Faults().Lose(1);
    CHECK(!broker->Place(key, {&request, 1}));
    CHECK(broker->OrdersOf(stocks).empty());
    broker->Faults().Drop(1);
    CHECK(!broker->Place(key, {&request, 1}));

    const Answer answer = Place(request);
    Start();
    CHECK(Place(request) == answer);
    CHECK(broker->OrdersOf(stocks).size() == 1);

    request.cid = "two";
    // The fault applies to one request. The second answer is still "no" because the refusal was
    // kept under the CID.
    broker->Faults().Refuse(77, "no", 1);
    CHECK(Place(request).code == 77);
    CHECK(Place(request).text == "no");
}

TEST_CASE("expired contracts are settled in cash at the close of the index, once")
{
    // A future bought at 18,000 gains 300 points, and one sold at 17,999 loses 301. The call is
    // worth 18,300 - 18,200 = 100, exactly what it cost. The put expires worthless, so its whole
    // premium is lost or won, and no charges arise.
    const struct {
        const char* code;
        Side side;
        Money gain, charges;  // expected when the contract expires with the index at 18,300
    } cases[] = {
        {"TXFA4", Side::Buy, 300 * 200, 20 + 73}, {"TXFA4", Side::Sell, -301 * 200, 20 + 73},
        {"TXO18200A4", Side::Buy, 0, 20 + 18},    {"TXO18200A4", Side::Sell, -1 * 50, 20 + 18},
        {"TXO18200M4", Side::Buy, -300 * 50, 0},  {"TXO18200M4", Side::Sell, 299 * 50, 0},
    };
    for (const auto& c : cases) {
        INFO("case ", &c - cases);
        Desk desk;
        OrderRequest request = Future(c.side, 0, 1);
        request.product = c.code;
        request.tradeType = desk.exchange.products[c.code].IsOption() ? TradeType::Option : TradeType::Future;
        // The price comes from the book itself, so the order is filled at once.
        request.price = c.side == Side::Buy ? desk.exchange.quotes[c.code].asks[0].price
                                            : desk.exchange.quotes[c.code].bids[0].price;
        const OrderStep fill = desk.Find(desk.Place(request), futures).steps.back();

        desk.Go({expiry, 140000}, Phase::Closed);
        CHECK(desk.Place(request).code == int(Refusal::Expired));
        desk.Go({expiry + 1, 90000}, Phase::Open);
        CHECK(desk.Books(futures).openInterest.size() == 1);  // stays open until the index has its closing price

        desk.exchange.indexCloses[expiry] = 18300;
        // The first start finds the closing price and settles. The second must not do it again.
        for (int restart = 0; restart < 2; ++restart) {
            desk.Start();
            CHECK(desk.Books(futures).openInterest.empty());
            CHECK(desk.Books(futures).cash == startMargin + c.gain - c.charges - fill.fee - fill.tax);
        }
    }
}

TEST_CASE_FIXTURE(Desk, "a plan is released once, when its day, time, price and volume have come")
{
    // The sale may be released on Tuesday or Wednesday, from 10:00:00 on, once 3000 shares trade
    // at 95 or lower. Its own limit is 90, so it is filled as soon as it is released.
    PlanRequest stop{.order = Stock(Side::Sell, 90, 2000),
                     .trigger = {monday + 1, monday + 2, 100000, Reach::AtOrBelow, ToPrice(95), 3000}};
    stop.order.cid = "stop";
    // The answer is lost but the plan is stored. Sent again after a restart, the same CID leads to
    // plan 1 and not to a second one.
    broker->Faults().Drop(1);
    CHECK(!broker->SetPlan(key, stop));
    Start();
    CHECK(Set(stop).oid == 1);
    PlanRequest edited = stop;
    edited.trigger.price = ToPrice(96);
    CHECK(Set(edited).code == int(Refusal::TakenWithOtherTerms));

    // Shows a price and moves the clock, then tells whether an order exists by now. The calls
    // below each miss one condition: the day, the time by a second, the price by one step, and the
    // volume.
    const auto releasesAt = [&](Moment now, double price, Quantity volume) {
        exchange.Show("2330", price - 1, price, volume);
        Go(now, Phase::Open);
        return !broker->OrdersOf(stocks).empty();
    };
    CHECK(!releasesAt({monday, 110000}, 95, 3000));
    CHECK(!releasesAt({monday + 1, 95959}, 95, 3000));
    CHECK(!releasesAt({monday + 1, 100000}, 95.5, 3000));
    CHECK(!releasesAt({monday + 1, 100001}, 95, 2000));
    // All conditions are met for the first time. The second such tick comes after a restart and
    // must not release the plan again, so 5,000 - 2000 = 3000 shares remain.
    Tick("2330", 94, 95, 3000);
    Start();
    Tick("2330", 93, 94, 3000);
    CHECK(Set(stop).code == 0);
    CHECK(broker->OrdersOf(stocks).size() == 1);
    CHECK(Held(Holding::Custody).balance == 3000);
}

TEST_CASE_FIXTURE(Desk, "slices keep their pause over a restart; a refusal, a cancel or the last day ends a plan")
{
    const auto sliced = [](Side side, double price, Quantity quantity, Quantity slice) {
        return PlanRequest{PlanKind::Sliced, Stock(side, price, quantity), {.slice = slice, .pauseSecs = 60}};
    };
    // Plans are numbered from 1 in the order they were set, so the plan with this id stands at
    // index id - 1.
    const auto released = [&](int id) { return Books().plans.at(id - 1).released; };
    // The first slice of each plan goes out at once. The sale can release 2000 twice; the third
    // slice finds only 1000 free shares, and the refusal ends the plan at 4000.
    const int tooMany = Set(sliced(Side::Sell, 105, 9000, 2000)).oid,
              whole = Set(sliced(Side::Buy, 95, 3000, 2000)).oid,
              cancelled = Set(sliced(Side::Buy, 95, 9000, 1000)).oid;
    // A slice of 500 is not a whole lot. The plan is refused when it is set, and so is a price off
    // the grid.
    CHECK(Set(sliced(Side::Buy, 95, 3000, 500)).code == int(Refusal::BadTrigger));
    CHECK(Set(sliced(Side::Buy, 95.2, 3000, 1000)).code == int(Refusal::OffGrid));
    CHECK(CancelSliced(futures, cancelled).code == int(Refusal::UnknownOrder));
    CHECK(CancelSliced(stocks, cancelled).code == 0);
    Set({.order = Stock(Side::Buy, 95, 1000), .trigger = {.price = ToPrice(105)}});

    Start();
    // 59 seconds after the first slices the pause of 60 is not over. A restart that forgot it
    // would release the next slice here.
    Go({monday, 100059}, Phase::Open);
    CHECK(released(whole) == 2000);
    for (const int time : {100100, 100200, 100300})
        Go({monday, time}, Phase::Open);
    CHECK(released(whole) == 3000);
    CHECK(released(cancelled) == 1000);
    CHECK(released(tooMany) == 4000);
    CHECK(Books().plans.at(tooMany - 1).code == int(Refusal::NotEnoughHeld));

    // The price now passes the 105 that the last plan waited for. That plan was for Monday only
    // and must not release an order on Tuesday.
    exchange.Show("2330", 105, 106, 0);
    Go({monday + 1, 100000}, Phase::Open);
    CHECK(Books().plans.empty());
    CHECK(broker->OrdersOf(stocks).empty());
}

TEST_CASE_FIXTURE(Desk, "the journal of an older version is read and written on")
{
    Place(Stock(Side::Buy, 95, 1000));
    const std::string before = Summary();
    broker.reset();
    sqlite3* file = nullptr;
    sqlite3_open((folder / "journal.db").c_str(), &file);
    // Removes two columns to get a file as an older version wrote it. The broker has to add them
    // again before it can write.
    CHECK(sqlite3_exec(file, "ALTER TABLE events DROP COLUMN subject; ALTER TABLE events DROP COLUMN leg1_last_date",
                       nullptr, nullptr, nullptr)
          == SQLITE_OK);
    sqlite3_close(file);

    Start();
    CHECK(Summary() == before);
    // The next OID is 2, so the old order was counted and the new one could be stored.
    CHECK(Place(Stock(Side::Buy, 95, 1000)).oid == 2);
}

TEST_CASE_FIXTURE(Desk, "whatever was traded, a restart gives the same books and the end of the day frees all reserves")
{
    // A fixed seed lets a failure be repeated. The remainder is used because the distributions of
    // the standard library may differ from one library to the next.
    std::mt19937 random(1);
    const auto below = [&](int count) { return static_cast<int>(random() % count); };
    const Credit credits[] = {Credit::Cash, Credit::Margin, Credit::Short, Credit::SellFirst};
    for (int i = 0; i < 400; ++i) {
        const Side side = below(2) ? Side::Buy : Side::Sell;
        Place(Stock(side, 97 + below(7), 1000 * (1 + below(4)), credits[below(4)]));
        const int newest = Place(Future(side, 17997 + below(7), 1 + below(3), Offset(below(4)))).oid;
        // Picks one of the eight latest OIDs, which may be filled, cancelled or refused by now.
        // Odd ones are tried on the stock account and even ones on the futures account; a wrong
        // guess is merely refused, which belongs to the mixture.
        const int oid = newest - below(8);
        Change(
            {oid % 2 ? stocks : futures, oid, Action(3 + below(3)), oid % 2 ? 1000 : 1, ToPrice(oid % 2 ? 99 : 17999)});
        const int move = below(7);
        // The prices overlap with those of the orders, and the volume can be 0, so some orders are
        // filled, some in part, and some wait.
        Tick("2330", 96 + move, 97 + move, 1000 * below(4));
        Tick("TXFA4", 17996 + move, 17997 + move, below(3));
    }
    const std::string before = Summary();
    Start();
    CHECK(Summary() == before);

    Go({monday, 140000}, Phase::Closed);
    CHECK(Books().reserved == 0);
    CHECK(Books(futures).reserved == 0);
}

TEST_CASE_FIXTURE(Desk, "killed at any moment, it comes back with every order it had confirmed and none twice")
{
    // One share at 90 stays below the market and waits. The step number serves as CID, and since
    // orders are placed one by one it must equal the OID.
    const auto requestNumber = [](int n) {
        return With(Stock(Side::Buy, 90, 1),
                    [&](OrderRequest& r) { r.cid = std::to_string(n), r.tradeType = TradeType::OddInSession; });
    };
    bool isPlanned = false;
    SUBCASE("placed") {}
    SUBCASE("released by a plan that is due at once")
    {
        isPlanned = true;
    }
    const auto send = [&](int n) { return isPlanned ? Set({.order = requestNumber(n)}) : Place(requestNumber(n)); };

    int confirmed = 0;
    for (int round = 1; round <= 8; ++round) {
        // Begins again after the last confirmed step. If the following one had reached the journal
        // before the kill, it is sent a second time with the same CID and must not create another
        // order.
        confirmed = WorkUntilKilled(confirmed, round, [&](int n) { return send(n).code == 0; });
        Start();
        const std::vector<Order> orders = broker->OrdersOf(stocks);
        REQUIRE(confirmed >= round);
        // One order more than confirmed is allowed: it was written, but the process died before it
        // could report it.
        CHECK((std::ssize(orders) == confirmed || std::ssize(orders) == confirmed + 1));
        for (const Order& order : orders) {
            // For a plan the CID belongs to the plan. Plans and orders are numbered alike here,
            // because each plan releases one order.
            const std::string cid = isPlanned ? Books().plans.at(order.oid - 1).order.cid : order.request.cid;
            CHECK(cid == std::to_string(order.oid));
        }
    }
}

TEST_CASE_FIXTURE(Desk, "killed at any moment, it pays for each subscription once and settles each contract once")
{
    constexpr int weeks = 60, daysPerWeek = 7;
    const auto mondayOf = [](int week) { return AddDays(monday, daysPerWeek * week); };
    for (const char* issuer : {"2002", "2882", "2412", "2317"})
        exchange.Add({issuer, "", ProductKind::Stock, 1000}, 100);
    // Each week has a future of its own that expires on that week's Monday, 10 points above its
    // purchase price.
    for (int week = 1; week <= weeks; ++week) {
        exchange.Add({std::to_string(week), "", ProductKind::Future, 1, 200, 0, mondayOf(week)}, 18000);
        exchange.indexCloses[mondayOf(week)] = 18010;
    }
    // One step: goes to the week's Monday, which also settles the contract of the week before,
    // subscribes, and buys a future on its last trading day. Both requests use the week as CID, so
    // a step that was cut short can be repeated.
    const auto trade = [&](int week) {
        if (week > weeks)
            return false;
        const std::string name = std::to_string(week);
        Go({mondayOf(week), 100000}, Phase::Open);
        const SubscriptionRequest subscription{stocks, broker->OfferOn(mondayOf(week))->product.code, name};
        const OrderRequest buy = With(Future(Side::Buy, 18000, 1), [&](OrderRequest& r) { r.product = r.cid = name; });
        return broker->Subscribe(key, subscription)->code == 0 && Place(buy).code == 0;
    };

    int confirmed = 0;
    for (int round = 0; confirmed < weeks; ++round) {
        // The old value is kept to check for progress; without any, the loop would not end. The
        // number of steps before the kill goes round from 1 to 4.
        const int before = std::exchange(confirmed, WorkUntilKilled(confirmed, 1 + round % 4, trade));
        REQUIRE(confirmed > before);
    }
    // The clock has moved only in the other processes and still stands at the first Monday here.
    // The new broker must find the last contract expired when it starts.
    exchange.Go({mondayOf(weeks + 1), 100000}, Phase::Open);
    Start();
    constexpr Money fee = 20, tax = 72;  // charged when a future is bought, and again when it expires
    // Each subscription costs 95,000 and a fee of 20. Paying one twice, or missing one, would
    // change the sum.
    CHECK(Books().cash == startCash - weeks * (95'000 + fee));
    CHECK(Books(futures).cash == startMargin + weeks * (10 * 200 - 2 * (fee + tax)));
    CHECK(Books().reserved + Books(futures).reserved == 0);
    CHECK(Books(futures).openInterest.empty());
}

TEST_CASE_FIXTURE(Desk, "an order that cannot be written gets no answer and does not exist")
{
    const OrderRequest request = Stock(Side::Buy, 100, 1000);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    // Lowers only the soft limit to 0, so that no file can grow. The hard limit stays, because an
    // ordinary process could not raise it again.
    const rlimit fullDisk{0, usual.rlim_max};
    // By default this signal ends the process. When it is ignored, the write fails with an error
    // that the broker can handle.
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &fullDisk);
    const CBroker::Answers answers = broker->Place(key, {&request, 1});
    // Put back before the first check, since the test runner may have to write its own output to a
    // file.
    setrlimit(RLIMIT_FSIZE, &usual);

    CHECK(!answers);
    CHECK(broker->OrdersOf(stocks).empty());
    // The order must be missing not only in memory but also in the journal.
    Start();
    CHECK(Books().cash == startCash);
}

TEST_CASE_FIXTURE(Desk, "a journal that is damaged or in use is left as it is, and nobody trades on it")
{
    // The desk is logged in, and a reset is refused as long as somebody is.
    CHECK(!broker->Reset());
    // A second broker on the same file must neither serve anybody nor reset what the first one is
    // using.
    CBroker second(exchange, habits, mutex, folder / "journal.db", {});
    CHECK(second.LogIn("demo").error() == Refusal::OutOfService);
    CHECK(!second.Reset());

    broker.reset();
    const std::string garbage(8192, 'x');
    REQUIRE(WriteFileAtomically(folder / "journal.db", garbage));
    Start();
    CHECK(!broker->Failure().empty());
    CHECK(Place(Stock(Side::Buy, 100, 1000)).code == int(Refusal::OutOfService));
    // The broker must not have touched the damaged file, byte for byte, because something in it
    // might still be saved.
    CHECK(*ReadFile(folder / "journal.db") == garbage);

    // The login at the start failed, so nobody is logged in and the reset may go ahead. It keeps
    // the old file under another name.
    CHECK(broker->Reset());
    CHECK(broker->LogIn("demo"));
    CHECK(*ReadFile(folder / "journal.db.damaged") == garbage);
}
