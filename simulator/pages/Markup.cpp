/*
 * Turns orders and their steps into the XML text of the answers. Values are first collected as
 * lists of attributes, joined with operator+ in the order of output, and Element then writes and
 * escapes them. OrderAttributes describes an order as it stands now, while OrderDetails replays
 * its steps from the first and leaves the fills to FillAttributes. All three build on Identity,
 * and through it on TermsAttributes, so an attribute added there appears in rows, subrows and
 * fills alike. No state is kept between calls.
 */
#include "simulator/pages/Markup.h"

#include "protocol/envelope/Texts.h"

namespace Pages {
namespace {

using namespace Broker;

// Depends on the table byProductType, so a trade type added there also takes the derivative
// branches in TermsAttributes and FillAttributes.
bool IsDerivative(const OrderRequest& request)
{
    return ProductTypeOf(request.tradeType) >= 0;
}

// The attributes that identify an order. All of its rows and details have them.
Attributes Identity(const Order& order)
{
    return Attributes{{"TDate", order.tradeDate}, {"OID", IdText(order.number)}, {"OrderNo", order.OrderNo()}}
           + TermsAttributes(order.request, order.legs);
}

// The order's price before the step at `index`.
Price PriceBefore(const Order& order, std::size_t index)
{
    // Steps back over fills, because their price is that of the trade and not the order's. With
    // the steps new, fill, price and index 2, it passes the fill and returns the price of step 0.
    // For index 0 it returns that step's own price.
    while (index > 0 && order.steps[--index].action == Action::Fill)
        continue;
    return order.steps[index].price;
}

// Returns the price, price type and condition that the order had before its price was last changed.
Attributes FormerTerms(const Order& order)
{
    // Searches from the end, so the first match is the latest change. The test comes before the
    // decrement, which keeps the unsigned index from wrapping inside the loop and lets an empty
    // list pass.
    for (std::size_t i = order.steps.size(); i-- > 0;) {
        if (order.steps[i].action == Action::Price) {
            return {{"OrgPrice", FromPrice(PriceBefore(order, i))},
                    {"OrgPriceType", order.steps[i].formerPriceType},
                    {"OrgCond", std::string(1, order.request.condition)}};
        }
    }
    return {};
}

}  // namespace

// Keeps the order of both lists and does not look for equal names. The names must differ, since
// XML forbids an attribute twice in one element.
Attributes operator+(Attributes first, Attributes second)
{
    std::ranges::move(second, std::back_inserter(first));
    return first;
}

// Escapes the attribute values but not the name or the content, so content must be finished XML.
// Without content the element closes itself.
CString Element(std::string_view name, const Attributes& attributes, std::string_view content)
{
    CString xml = "<";
    xml += name;
    for (const Attribute& attribute : attributes) {
        xml.append(" ").append(attribute.name).append("=\"");
        Ts::AppendEscapedXml(xml, attribute.value);
        xml += '"';
    }
    xml += content.empty() ? "/>" : fmt::format(">{}</{}>", content, name);
    return xml;
}

CString Row(const Attributes& attributes, std::string_view content)
{
    return Element("Row", attributes, content);
}

const char* SideText(Side side)
{
    if (side == Side::Buy)
        return "B";
    return side == Side::Sell ? "S" : "";
}

// The zeros keep the width fixed: a time of 93005 becomes 093005, and texts sort in order of time.
CString MomentText(Moment moment)
{
    return fmt::format("{:08} {:06}", moment.date, moment.time);
}

CString IdText(int id)
{
    return fmt::format("{:08}", id);
}

// FillAttributes passes the index among all steps of the order, so the numbers may have gaps and
// are unique only within one order. Step 7 gives 0007.
CString FillNumber(std::size_t step)
{
    return fmt::format("{:04}", step);
}

CString MoneyText(Money money, Currency currency)
{
    return currency == Currency::TWD ? std::to_string(money) : fmt::format("{:.2f}", ToDollars(money, currency));
}

CString TimeText(int time)
{
    return fmt::format("{:06}", time);
}

// The number of the trade type; for a foreign stock its market, "HK" or "US".
CString TradeTypeText(const Product& product, TradeType tradeType)
{
    if (product.kind == ProductKind::ForeignStock)
        return product.currency == Currency::HKD ? "HK" : "US";
    // The product overrules the type passed in, so a caller that relies on the default argument
    // still gets 5 for an emerging stock.
    if (product.kind == ProductKind::EmergingStock)
        tradeType = TradeType::Emerging;
    const auto found = std::ranges::find(stockTradeTypes, tradeType, &std::pair<int, TradeType>::second);
    return std::to_string(found != std::end(stockTradeTypes) ? found->first : -1);
}

int ProductTypeOf(TradeType tradeType)
{
    // The position in the table is the number itself: Future is 0 and FutureSpread 3. Reordering
    // the table would change what the pages receive.
    const auto found = std::ranges::find(byProductType, tradeType);
    return found != std::end(byProductType) ? static_cast<int>(found - byProductType) : -1;
}

// The codes come from the request but the names from the legs, so the two must match. The
// derivative branch writes the attributes of the second leg even for an order with one leg.
Attributes TermsAttributes(const OrderRequest& request, const std::array<Leg, 2>& legs)
{
    Attributes common{{"AID", request.account},
                      {"CID", request.cid},
                      {"Source", request.source},
                      {"BS", SideText(request.side)},
                      {"Cond", std::string(1, request.condition)},
                      {"PriceType", request.priceType}};
    if (!IsDerivative(request)) {
        const Currency currency = legs[0].product.currency;
        if (request.tradeType == TradeType::Emerging)
            common.insert(common.end(), {{"PromoteBroker", request.marketMaker}, {"PayType", request.payType}});
        if (request.tradeType == TradeType::SubBrokerage) {
            // Decides the settlement currency: a product in HKD settles in HKD if paid in foreign
            // money, otherwise in TWD.
            const bool isInOwnMoney = request.payType == OrderCodes::Settlement::ForeignMoney;
            common.insert(common.end(), {{"Currency", CodeOf(currency)},
                                         {"SettleCurrency", CodeOf(isInOwnMoney ? currency : Currency::TWD)},
                                         {"Session", 0}});
        }
        return std::move(common)
               + Attributes{{"TT", TradeTypeText(legs[0].product, request.tradeType)},
                            {"OT", request.credit},
                            {"StockID", request.product},
                            {"StockName", legs[0].product.name}};
    }
    return std::move(common)
           + Attributes{{"ProductType", ProductTypeOf(request.tradeType)},
                        {"CommID", request.product},
                        {"CommName", legs[0].product.name},
                        {"CommID2", request.product2},
                        {"CommName2", legs[1].product.name},
                        {"CommLongName", legs[0].product.name},
                        {"CommLongName2", legs[1].product.name},
                        {"BS2", SideText(request.side2)},
                        {"Offset", request.offset},
                        {"Currency", "TWD"},
                        {"Session", 0}};
}

Attributes FaultAttributes(const Answer& answer)
{
    return answer.code != 0 ? Attributes{{"ErrCode", answer.code}, {"ErrMsg", answer.text}} : Attributes();
}

Attributes OrderAttributes(const Order& order)
{
    const OrderRequest& request = order.request;
    // Fills do not reduce this: of 10 ordered, with 3 cancelled and 4 filled, Qcurrent is 7 and
    // Qmatched 4.
    const Quantity current = request.quantity - order.cancelled;
    const bool hasOwnPrice = !request.IsMarket() && request.tradeType != TradeType::FixedPrice;
    // Needs at least one step, since front() on an empty list is undefined.
    const CString created = MomentText(order.steps.front().when);
    return Identity(order) + FormerTerms(order)
           + Attributes{{"Price", FromPrice(request.price)},
                        {"Qoriginal", request.quantity},
                        {"Qcurrent", current},
                        {"Qnext", current},
                        {"Qmatched", order.filled},
                        {"AvgPrice", FromPrice(order.AveragePrice())},
                        {"MatchPrice", FromPrice(order.AveragePrice())},
                        {"Amt", MoneyText(order.amount, order.GetCurrency())},
                        {"Fee", MoneyText(order.fee, order.GetCurrency())},
                        {"State", order.state},
                        {"StateMsg", StateText(order)},
                        {"IsPreOrder", order.state == OrderState::PreOrder},
                        {"CanCancel", order.IsOpen()},
                        {"CanModify", order.IsOpen()},
                        {"CanCancelPreDelete", order.state == OrderState::PreOrder},
                        {"CanHigh", order.IsOpen() && hasOwnPrice},
                        {"Closed", !order.IsOpen()},
                        {"CreateTime", created},
                        {"ConfirmTime", created}};
}

CString OrderDetails(const Order& order)
{
    CString subrows;
    Quantity current = order.request.quantity;
    for (std::size_t i = 0; i < order.steps.size(); ++i) {
        const OrderStep& step = order.steps[i];
        // In these two actions the step's quantity is the amount taken away, in a fill the amount
        // traded. From 10, a reduction by 3 leaves 7, and a fill of 4 after it still shows 7.
        const Quantity takenBack = step.action == Action::Quantity || step.action == Action::Cancel ? step.quantity : 0;
        current -= takenBack;
        Attributes own{{"Action", step.action},
                       {"ODID", i},
                       {"CreateTime", MomentText(step.when)},
                       {"ConfirmTime", MomentText(step.when)},
                       {"Qcancel", takenBack},
                       {"Qcurrent", current}};
        if (step.action == Action::Price)
            own.insert(own.end(),
                       {{"PriceBefore", FromPrice(PriceBefore(order, i))}, {"PriceAfter", FromPrice(step.price)}});
        // FillAttributes already contains the identity and the price; adding them for a fill as
        // well would repeat the names.
        Attributes rest = step.action == Action::Fill ? FillAttributes(order, i)
                                                      : Identity(order) + Attributes{{"Price", FromPrice(step.price)}};
        subrows += Element("Subrow", std::move(own) + std::move(rest));
    }
    return Element("Detail", {}, subrows);
}

// The index must be that of an existing fill step; it is not checked. Price is the step's own
// price, while PriceMatch and PriceMatch2 give those of the legs.
Attributes FillAttributes(const Order& order, std::size_t index)
{
    const OrderStep& step = order.steps[index];
    Attributes fill = Identity(order)
                      + Attributes{{"OMID", FillNumber(index)},
                                   {"MatchTime", fmt::format("{:06}", step.when.time)},
                                   {"Price", FromPrice(step.price)},
                                   {"Qmatched", step.quantity},
                                   {"QtyMatch", step.quantity},
                                   {"Amt", MoneyText(step.amount, order.GetCurrency())},
                                   {"Fee", MoneyText(step.fee, order.GetCurrency())},
                                   {"Tax", MoneyText(step.tax, order.GetCurrency())}};
    if (IsDerivative(order.request))
        fill.emplace_back("PriceMatch", FromPrice(step.legPrices[0]));
    if (order.request.HasTwoLegs())
        fill.insert(fill.end(), {{"PriceMatch2", FromPrice(step.legPrices[1])}, {"QtyMatch2", step.quantity}});
    return fill;
}

}  // namespace Pages
