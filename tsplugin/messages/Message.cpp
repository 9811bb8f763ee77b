/*
 * Finds the messages that a command sends, and supplies the sort keys for the rows of their
 * answers. CreateMessageParsers checks the market against the service flags, then searches one
 * catalogue joined from the lists of all subjects. The sort functions are not called here: message
 * tables hold pointers to them. Each turns a row into a key whose smallest value comes first.
 */
#include "tsplugin/messages/Message.h"

namespace Ts {
namespace {

// A missing attribute gives empty text, not null.
View ValueOf(pugi::xml_node row, const char* attribute)
{
    return row.attribute(attribute).value();
}

// Negated, so that later comes first: -20240102 is less than -20240101.
SortKey Falling(View date, View time)
{
    return {-std::int64_t{ToInt(date)}, -std::int64_t{ToInt(time)}, {}};
}

// Any one of the three flags opens the futures market. Markets not listed, such as Mixed, need no
// flag.
bool IsAllowed(int serviceFlags, int marketType)
{
    switch (marketType) {
    case Market::Securities:
    case Market::Subscription: return serviceFlags & Service::Securities;
    case Market::Futures: return serviceFlags & (Service::Futures | Service::Options | Service::OptionCombination);
    case Market::SubBrokerage: return serviceFlags & Service::SubBrokerage;
    default: return true;
    }
}

}  // namespace

SortKey NewestFirst(pugi::xml_node row)
{
    const View created = ValueOf(row, "CreateTime");
    return Falling(DateOf(created), TimeOf(created));
}

SortKey NewestFillFirst(pugi::xml_node row)
{
    return Falling(ValueOf(row, "TDate"), ValueOf(row, "MatchTime"));
}

SortKey ByStock(pugi::xml_node row)
{
    return {0, 0, ValueOf(row, "StockID")};
}

// The comparison gives 0 for types 0 and 3 and 1 for the rest; CommID decides within each group.
SortKey FuturesThenOptions(pugi::xml_node row)
{
    constexpr int future = 0, futuresSpread = 3;
    const int type = ToInt(ValueOf(row, "ProductType"));
    return {type != future && type != futuresSpread, 0, ValueOf(row, "CommID")};
}

bool CXMLParser::NeedsPassword(int level) const
{
    constexpr int withTrades = 0, always = 1;
    return level == always || (level == withTrades && (flags & WithPassword));
}

// The catalogue is built on the first call and then kept. Matches are returned in its order, so
// the order of the lists is the order of sending.
std::vector<const CXMLParser*> CreateMessageParsers(int serviceFlags, int marketType, int command)
{
    static const std::vector<Command> catalogue = OrderMessages() + StockQueries() + FuturesQueries() + AccountQueries()
                                                  + FuturesMoneyMessages() + SubBrokerageQueries()
                                                  + SubBrokerageMoneyMessages();
    if (!IsAllowed(serviceFlags, marketType))
        return {};
    std::vector<const CXMLParser*> found;
    for (const Command& known : catalogue) {
        if (known.marketType == marketType && std::ranges::count(known.numbers, command) > 0)
            found.push_back(known.message);
    }
    return found;
}

}  // namespace Ts
