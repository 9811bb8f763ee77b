// Writes the elements of the broker's answers, and the attributes of orders in them.
#pragma once

#include "platform/core/String.h"
#include "simulator/broker/Order.h"

namespace Pages {

struct Attribute {
    Attribute(std::string_view name, std::string_view text)
        : name(name)
        , value(text)
    {
    }

    template <class Number>
    requires std::is_arithmetic_v<Number> || std::is_enum_v<Number> Attribute(std::string_view name, Number number)
        : name(name)
    {
        if constexpr (std::is_same_v<Number, bool>)
            value.assign(1, number ? 'Y' : 'N');
        else if constexpr (std::is_enum_v<Number>)
            value = std::to_string(static_cast<int>(number));
        else
            value = fmt::to_string(number);
    }

    std::string name, value;
};

using Attributes = std::vector<Attribute>;

Attributes operator+(Attributes first, Attributes second);

CString Element(std::string_view name, const Attributes& attributes, std::string_view content = {});
CString Row(const Attributes& attributes, std::string_view content = {});

const char* SideText(Broker::Side side);
CString MomentText(Broker::Moment moment);
CString IdText(int id);  // id of an order, a plan or a subscription
CString FillNumber(std::size_t step);
CString MoneyText(Broker::Money money, Broker::Currency currency);
CString TimeText(int time);

// The trade type as the pages' attribute TT has it.
CString TradeTypeText(const Broker::Product& product, Broker::TradeType tradeType = Broker::TradeType::WholeLots);

// The numbers that the pages use for the trade types of stocks.
constexpr std::pair<int, Broker::TradeType> stockTradeTypes[] = {{0, Broker::TradeType::WholeLots},
                                                                 {1, Broker::TradeType::OddAfterHours},
                                                                 {2, Broker::TradeType::FixedPrice},
                                                                 {5, Broker::TradeType::Emerging},
                                                                 {7, Broker::TradeType::OddInSession}};

// The trade types of futures and options, in the order of the numbers by which the pages name them. ProductTypeOf
// returns such a number, or -1 for any other trade type.
constexpr Broker::TradeType byProductType[] = {Broker::TradeType::Future, Broker::TradeType::Option,
                                               Broker::TradeType::OptionCombination, Broker::TradeType::FutureSpread};
int ProductTypeOf(Broker::TradeType tradeType);

// Attributes for the terms of an order or a plan, without price and quantity.
Attributes TermsAttributes(const Broker::OrderRequest& request, const std::array<Broker::Leg, 2>& legs);

// Attributes that tell why a row was refused; none when it was accepted.
Attributes FaultAttributes(const Broker::Answer& answer);

Attributes OrderAttributes(const Broker::Order& order);
CString OrderDetails(const Broker::Order& order);

// Attributes of a fill. `step`: its index among the order's steps.
Attributes FillAttributes(const Broker::Order& order, std::size_t step);

}  // namespace Pages
