/*
 * Runs the broker inside the simulator and ties it to the market, the settings, the journal and
 * the tester's commands. Market events arrive through the listener: ticks pass through m_link,
 * which decides whether the broker hears of them, while seconds and day changes go straight to the
 * broker's clock. Commands call the broker directly and answer with JSON, a plain OK or an error
 * text. The context's mutex is shared with the broker and is held while the listener is added or
 * removed.
 */
#include "simulator/host/BrokerHost.h"

#include "simulator/control/ServiceContext.h"

#include <json/value.h>

using namespace Broker;

namespace {

constexpr int mostCases = 1'000'000;

Path JournalFileOf(const ServiceContext& context)
{
    return context.folder / "journal.db";
}

// Starts from the defaults in Tariff, so a key without a setting keeps its figure. Rates are
// written in percent, from 0 to 10, and amounts as whole numbers up to 100 million.
BrokerSettings ReadSettings(CEmbeddedSettings& settings)
{
    constexpr std::pair<const char*, Rate Tariff::*> percentages[] = {
        {"FeeRate", &Tariff::feeRate},
        {"TaxRate", &Tariff::taxRate},
        {"DayTradeTaxRate", &Tariff::dayTradeTaxRate},
        {"FundTaxRate", &Tariff::fundTaxRate},
        {"FuturesTaxRate", &Tariff::futuresTaxRate},
    };
    constexpr std::pair<const char*, Money Tariff::*> amounts[] = {
        {"FeeMin", &Tariff::feeMin},
        {"MarginFuture", &Tariff::marginFuture},
        {"MarginMini", &Tariff::marginMini},
        {"MarginOptionA", &Tariff::marginOptionA},
        {"MarginOptionB", &Tariff::marginOptionB},
    };
    for (const char* key : {"WebOrderBar", "Message"})
        // Only marks the keys as known, or the settings would complain about them. Their values are read at each login.
        std::ignore = settings.All(key);
    constexpr double highestPercentage = 10;
    constexpr int highestAmount = 100'000'000;

    BrokerSettings result;
    Tariff& tariff = result.tariff;
    for (const auto& [key, rate] : percentages) {
        // A rate is stored in steps of 1/ratePerPercent percent, so the default is turned back
        // into percent for the settings and the answer is scaled up again. Rounding matters:
        // truncating a product that lands just below a whole number would lose one step.
        const double byDefault = static_cast<double>(tariff.*rate) / ratePerPercent;
        tariff.*rate = std::llround(settings.Number(key, byDefault, 0, highestPercentage) * ratePerPercent);
    }
    for (const auto& [key, amount] : amounts)
        tariff.*amount = settings.Integer(key, static_cast<int>(tariff.*amount), 0, highestAmount);
    return result;
}

Json::Value ToJson(const Order& order)
{
    Json::Value json;
    json["oid"] = order.oid;
    json["orderNo"] = order.OrderNo();
    json["cid"] = order.request.cid;
    json["tradeDate"] = order.tradeDate;
    json["tradeType"] = static_cast<int>(order.request.tradeType);
    json["product"] = order.request.product;
    json["side"] = order.request.side == Side::Buy ? "B" : "S";
    json["price"] = FromPrice(order.request.price);
    json["quantity"] = order.request.quantity;
    json["filled"] = order.filled;
    json["cancelled"] = order.cancelled;
    json["state"] = static_cast<int>(order.state);
    json["code"] = order.code;
    return json;
}

Json::Value ToJson(const Statement& statement, const std::vector<Order>& orders)
{
    Json::Value json;
    json["tradeDate"] = statement.tradeDate;
    json["cash"] = statement.cash;
    json["reserved"] = statement.reserved;
    json["equity"] = statement.equity;
    for (const auto& [currency, purse] : statement.purses) {
        // TWD is skipped, so foreignCash is absent from the JSON unless there is a purse in
        // another currency.
        if (currency != Currency::TWD)
            json["foreignCash"][CodeOf(currency)] = ToDollars(purse.cash, currency);
    }
    // Set first so that an account without orders shows an empty list. Holdings and positions are
    // left out when there are none.
    json["orders"] = Json::arrayValue;
    for (const Order& order : orders)
        json["orders"].append(ToJson(order));
    for (const Holding& holding : statement.holdings) {
        Json::Value& held = json["holdings"][holding.product.code];
        held["custody"] = holding.groups[Holding::Custody].balance;
        held["margin"] = holding.groups[Holding::Margin].balance;
        held["short"] = holding.groups[Holding::Short].balance;
        held["odd"] = holding.groups[Holding::Odd].balance;
    }
    for (const OpenInterest& position : statement.openInterest)
        json["positions"][position.product.code][position.side == Side::Buy ? "long" : "short"] = position.quantity;
    return json;
}

// Carries out "order refuse CODE TEXT [N]", which makes the broker refuse the next N orders.
CommandAnswer RefuseOrders(COrderFaults& faults, const CCommandArguments& arguments)
{
    const auto code = arguments.Integer(0, 1, std::numeric_limits<int>::max());
    if (!code || arguments.Count() < 2)
        return CommandAnswer::Error("usage: order refuse CODE TEXT [N]");
    const int last = arguments.Count() - 1;
    // The last word is the count only if it is a number in range and not the sole word of the
    // text. "12 No credit 3" refuses three orders with "No credit", while "12 5" refuses one order
    // with the text "5".
    const auto count = last > 1 ? arguments.Integer(last, 0, mostCases) : std::nullopt;
    CString text = Trimmed(arguments.Rest(1));
    // Cuts the count off the end by its length, which works because the text was trimmed before.
    // "No credit 3" loses one character, and the blank that remains goes with the Trim below.
    if (count)
        text.resize(text.size() - arguments.Word(last).size());
    faults.Refuse(*code, text.Trim(), count.value_or(1));
    return CommandAnswer::Ok();
}

}  // namespace

// The broker is built on m_link, so m_link must stay declared before m_broker in the class. A
// journal that cannot be used does not stop the construction: it is reported as a complaint, and
// the commands are still added so that "reset" can be given.
CBrokerHost::CBrokerHost(ServiceContext& context, ITradingMarket& market, const CPastDays& history)
    : m_context(context)
    , m_market(market)
    , m_link(market, history, context.clock)
    , m_broker(m_link, context.habits, context.mutex, JournalFileOf(context), ReadSettings(context.settings))
{
    if (const std::string failure = m_broker.Failure(); !failure.empty())
        context.settings.Complain("journal.db cannot be used, so nobody can trade until a reset: " + failure);
    AddFaultCommands();
    AddBookCommands();

    // Once the journal has events, the clock may no longer be turned back behind them. The
    // listener is added last, when the broker is ready to take market events.
    const std::scoped_lock lock(context.mutex);
    if (m_broker.HasHistory())
        context.clock.ForbidRewind();
    market.AddListener(*this);
}

// The listener must go before the members do, or the market could call a broker that is already
// destroyed.
CBrokerHost::~CBrokerHost()
{
    const std::scoped_lock lock(m_context.mutex);
    m_market.RemoveListener(*this);
}

// Static, so the time can be read from the journal file before a host exists. A missing or invalid
// date gives no value.
std::optional<CTime> CBrokerHost::LastJournalMoment(const ServiceContext& context)
{
    const auto last = CJournal::LastMoment(JournalFileOf(context));
    return last && IsValidDate(last->date) ? std::optional(CTime(last->date, last->time)) : std::nullopt;
}

// NoteTick returns null for a tick that the broker need not see; otherwise it returns the code
// under which the broker knows the symbol.
void CBrokerHost::OnQuoteChanged(SymbolHandle symbol, Lot lot)
{
    if (const std::string* code = m_link.NoteTick(symbol, lot))
        m_broker.OnTick(*code);
}

void CBrokerHost::AddFaultCommands()
{
    m_context.commands.Add("order refuse", [this](const CCommandArguments& arguments) {
        return RefuseOrders(m_broker.Faults(), arguments);
    });

    using Force = void (COrderFaults::*)(int);
    constexpr std::pair<const char*, Force> faults[] = {
        {"order drop", &COrderFaults::Drop}, {"order lose", &COrderFaults::Lose}, {"order deny", &COrderFaults::Deny}};
    for (const auto& [name, force] : faults) {
        // The handler runs long after this loop, so it keeps its own copy of the member pointer.
        m_context.commands.Add(name, [this, force](const CCommandArguments& arguments) {
            // No argument means one order, so "order drop" equals "order drop 1". A word that is
            // not a number from 0 to mostCases, or a second word, gives the usage text.
            const auto count = arguments.Count() == 0 ? 1 : arguments.Integer(0, 0, mostCases);
            if (!count || arguments.Count() > 1)
                return CommandAnswer::Error("usage: order drop/lose/deny [N]");
            (m_broker.Faults().*force)(*count);
            return CommandAnswer::Ok();
        });
    }
}

void CBrokerHost::AddBookCommands()
{
    m_context.commands.AddPlain("orders", [this] {
        if (const std::string failure = m_broker.Failure(); !failure.empty())
            return CommandAnswer::Error("the journal cannot be used: " + failure);
        // One entry per account in accountTerms, keyed by its id, including accounts that have not
        // traded.
        Json::Value accounts;
        for (const AccountTerms& terms : accountTerms)
            accounts[terms.id] = ToJson(m_broker.StatementOf(terms.id), m_broker.ListedOrdersOf(terms.id));
        return CommandAnswer::Ok(ToJsonLine(accounts));
    });
    m_context.commands.AddPlain("reset", [this] {
        const Result<> done = m_broker.Reset();
        return done ? CommandAnswer::Ok() : CommandAnswer::Error(done.error().detail);
    });
    // Adds the broker's users to the state that the service reports. The list is made an array
    // first, so that it reads as empty and not as null when there are no users.
    m_context.commands.AddState([this](Json::Value& state) {
        Json::Value& traders = state["traders"] = Json::arrayValue;
        for (const std::string& user : m_broker.Users())
            traders.append(user);
    });
}
