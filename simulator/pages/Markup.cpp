#include "simulator/pages/Markup.h"

#include "tsplugin/protocol/Texts.h"

namespace Pages {
namespace {

using namespace Broker;

// What names an order in each of its rows and details.
Attributes Identity(const Order& order)
{
    const OrderRequest& request = order.request;
    Attributes common{{"TDate", order.tradeDate},
                      {"AID", request.account},
                      {"OID", fmt::format("{:08}", order.oid)},
                      {"OrderNo", order.OrderNo()},
                      {"CID", request.cid},
                      {"Source", request.source},
                      {"BS", SideText(request.side)},
                      {"Cond", std::string(1, static_cast<char>(request.condition))},
                      {"PriceType", request.priceType}};
    if (!IsDerivative(order)) {
        const auto found = std::ranges::find(stockTradeTypes, request.tradeType, &std::pair<int, TradeType>::second);
        const int tradeType = found != std::end(stockTradeTypes) ? found->first : -1;
        return std::move(common)
               + Attributes{{"TT", tradeType},
                            {"OT", request.credit},
                            {"StockID", request.product},
                            {"StockName", order.legs[0].product.name}};
    }
    return std::move(common)
           + Attributes{{"ProductType", ProductTypeOf(request.tradeType)},
                        {"CommID", request.product},
                        {"CommName", order.legs[0].product.name},
                        {"CommID2", request.product2},
                        {"CommName2", order.legs[1].product.name},
                        {"BS2", SideText(request.side2)},
                        {"Offset", request.offset},
                        {"Currency", "TWD"},
                        {"Session", 0}};
}

}  // namespace

Attributes operator+(Attributes first, Attributes second)
{
    std::ranges::move(second, std::back_inserter(first));
    return first;
}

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

CString MomentText(Moment moment)
{
    return fmt::format("{:08} {:06}", moment.date, moment.time);
}

int ProductTypeOf(TradeType tradeType)
{
    const auto found = std::ranges::find(byProductType, tradeType);
    return found != std::end(byProductType) ? static_cast<int>(found - byProductType) : -1;
}

bool IsDerivative(const Order& order)
{
    return ProductTypeOf(order.request.tradeType) >= 0;
}

Attributes OrderAttributes(const Order& order)
{
    const OrderRequest& request = order.request;
    const Quantity current = request.quantity - order.cancelled;
    const bool hasOwnPrice = !request.IsMarket() && request.tradeType != TradeType::FixedPrice;
    const CString created = MomentText(order.steps.front().when);
    return Identity(order)
           + Attributes{{"Price", FromPrice(request.price)},
                        {"Qoriginal", request.quantity},
                        {"Qcurrent", current},
                        {"Qnext", current},
                        {"Qmatched", order.filled},
                        {"AvgPrice", FromPrice(order.AveragePrice())},
                        {"MatchPrice", FromPrice(order.AveragePrice())},
                        {"Amt", order.amount},
                        {"State", order.state},
                        {"StateMsg", StateText(order.state)},
                        {"IsPreOrder", order.state == OrderState::PreOrder},
                        {"CanCancel", order.IsOpen()},
                        {"CanModify", order.IsOpen()},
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
        const Quantity takenBack = step.action == Action::Quantity || step.action == Action::Cancel ? step.quantity : 0;
        current -= takenBack;
        Attributes own{{"Action", step.action},
                       {"ODID", i},
                       {"CreateTime", MomentText(step.when)},
                       {"ConfirmTime", MomentText(step.when)},
                       {"Qcancel", takenBack},
                       {"Qcurrent", current}};
        Attributes rest = step.action == Action::Fill ? FillAttributes(order, i)
                                                      : Identity(order) + Attributes{{"Price", FromPrice(step.price)}};
        subrows += Element("Subrow", std::move(own) + std::move(rest));
    }
    return Element("Detail", {}, subrows);
}

Attributes FillAttributes(const Order& order, std::size_t index)
{
    const OrderStep& step = order.steps[index];
    Attributes fill = Identity(order)
                      + Attributes{{"OMID", fmt::format("{:04}", index)},
                                   {"MatchTime", fmt::format("{:06}", step.when.time)},
                                   {"Price", FromPrice(step.price)},
                                   {"Qmatched", step.quantity},
                                   {"QtyMatch", step.quantity},
                                   {"Amt", step.amount},
                                   {"Fee", step.fee},
                                   {"Tax", step.tax}};
    if (IsDerivative(order))
        fill.emplace_back("PriceMatch", FromPrice(step.legPrices[0]));
    if (order.request.HasTwoLegs())
        fill.insert(fill.end(), {{"PriceMatch2", FromPrice(step.legPrices[1])}, {"QtyMatch2", step.quantity}});
    return fill;
}

}  // namespace Pages
