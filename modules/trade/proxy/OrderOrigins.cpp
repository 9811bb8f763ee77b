#include "modules/trade/proxy/OrderOrigins.h"

#include <cmath>

namespace {

constexpr double tolerance = 1e-4;

// Leaves out the day and the trade type, which an answer need not tell. At worst an order then counts as known although
// it is new, and the user is asked about it.
std::vector<CString> KeysOf(cstr accountId, const NyTP_ORDER_TERMS& order)
{
    std::vector<CString> keys;
    for (const auto& [kind, id] : {std::pair("No", &order.orderNo), std::pair("OID", &order.oid)}) {
        if (!id->empty())
            keys.push_back(fmt::format("{}_{}_{}_{}", accountId, order.product, kind, *id));
    }
    return keys;
}

bool IsAtMarket(const NyTP_ORDER_TERMS& order)
{
    return order.priceType == NyT_PT::Market || order.priceType == NyT_PT::MarketWithRange;
}

bool HasPriceOf(const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& sent)
{
    const bool hasFirstPrice = !order.details.empty() && order.details.front().action != DetailAction::Fill;
    const double firstPrice = hasFirstPrice ? order.details.front().price : order.price;
    const auto isAt = [&](double price) { return std::abs(firstPrice - price) < tolerance; };
    if (IsAtMarket(sent))
        return IsAtMarket(order) || isAt(0);
    const bool hasOwnPrice = sent.priceType == NyT_PT::Limit && sent.tradeType != NyT_TT::FixedPrice;
    return !IsAtMarket(order) && (!hasOwnPrice || isAt(sent.price));
}

// A broker may leave out the kind of price, the condition, the credit and the trade type. The order then seems to have
// the usual ones, so only unusual ones tell it apart from the one that was sent.
bool HasTermsOf(const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& sent)
{
    return order.product == sent.product && order.product2 == sent.product2 && order.side == sent.side
           && order.qtyOrdered == sent.qtyShares && HasPriceOf(order, sent)
           && (order.cond == NyT_COND::RestOfDay || order.cond == sent.cond)
           && (order.orderType == NyT_OT::Cash || sent.orderType != NyT_OT::Cash)
           && (order.tradeType != NyT_TT::FixedPrice || sent.tradeType == NyT_TT::FixedPrice);
}

}  // namespace

void COrderOrigins::NoteSending(cstr cid)
{
    m_memory.With([&](Memory& memory) { memory.sendings[cid] = ++memory.turn; });
}

void COrderOrigins::NoteOrder(cstr accountId, const NyTP_ORDER_TERMS& order, cstr cid)
{
    m_memory.With([&](Memory& memory) {
        const int turn = ++memory.turn;
        for (cstr key : KeysOf(accountId, order)) {
            Known& known = memory.orders.try_emplace(key, Known{turn}).first->second;
            if (!cid.empty())
                known.cid = cid;
        }
    });
}

bool COrderOrigins::IsOf(const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& row) const
{
    const std::vector<CString> keys = KeysOf(row.account.accountId, order);
    return !keys.empty() && HasTermsOf(order, row) && m_memory.With([&](const Memory& memory) {
        const auto sending = memory.sendings.find(row.cid);
        return sending != memory.sendings.end() && std::ranges::all_of(keys, [&](cstr key) {
                   const auto known = memory.orders.find(key);
                   if (known == memory.orders.end())
                       return true;
                   return known->second.cid.empty() ? known->second.turn > sending->second
                                                    : known->second.cid == row.cid;
               });
    });
}
