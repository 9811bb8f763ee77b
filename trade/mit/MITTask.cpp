/*
 * Decides whether a trade fires a touch order and which price the order then carries. The
 * constructor fixes the direction, the sessions and the trading day; CheckTask later compares
 * trades with them, using scaled integers so that no rounding of doubles can spoil the comparison.
 * Orders with a negative price code get a market price type at once, the others get their limit
 * price when they fire.
 */
#include "trade/mit/MITTask.h"

#include "modules/quotes/Monitors.h"
#include "modules/records/StockAttr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "trade/helpers/KeloOrder.h"

#include <boost/uuid/random_generator.hpp>
#include <boost/uuid/uuid_io.hpp>

CMITTask::CMITTask(COrder order, int priceCode, double lastPrice)
    : m_id(to_string(boost::uuids::random_generator()()))
    , m_priceCode(priceCode)
    , m_order(std::move(order))
{
    const CStaticKey symbol(m_order.prodId);
    m_touchPrice = symbol.PriceFromDouble(m_order.userPrice);
    // With a last price of 100, a touch price of 105 waits for trades at 105 or above, and one of
    // 95 for trades at 95 or below. An equal price counts as AtOrAbove.
    m_condition = m_touchPrice >= symbol.PriceFromDouble(lastPrice) ? AtOrAbove : AtOrBelow;
    m_sessions = GetTradeSessions(&symbol);
    m_order.sourceCode = OrderSource::TouchOrder;
    // Sets the trading day that HasEnded compares with later ones.
    DealMgr()->GetOrderTDate(&m_order);
    if (priceCode < 0)
        ApplyMarketPrice();
    else
        m_order.price = m_order.userPrice;
}

CTaskRecord CMITTask::GetRecord() const
{
    return {.key = m_id, .order = ParamOf(m_order), .touchPrice = m_order.userPrice, .priceCode = m_priceCode};
}

bool CMITTask::HasEnded() const
{
    // Asks for the current trading day on a copy, so that the day fixed in m_order survives the
    // comparison.
    COrder now = m_order;
    return m_order.HasEnded() || (DealMgr()->GetOrderTDate(&now) && now.tradeDate > m_order.tradeDate);
}

CString CMITTask::Describe() const
{
    return fmt::format("Acc:{} BS:{} Vol:{} Offset:{} Cond:{} SymbolID:{}", m_order.accountId, m_order.bs, m_order.vol,
                       CTradeFormatUtil::GetOffserString(m_order.offset), CTradeFormatUtil::GetCondString(m_order.cond),
                       m_order.prodId);
}

bool CMITTask::CheckTask(const MatchRecord& tick)
{
    const int price = tick.trade.price;
    const bool touches = m_condition == AtOrAbove ? price >= m_touchPrice : price <= m_touchPrice;
    // A price of 0 means no trade here; without this test it would fire each task that waits for a
    // fall.
    if (!touches || price == 0 || price == NO_VALUE)
        return false;
    if (!CheckTime(tick.trade.time)) {
        MITLog().Info("CMITTask::CheckTime Fail - Symbol:{} Time:{}", m_order.prodId, tick.trade.time);
        return false;
    }
    m_order.realPrice = CStockAttr(tick.attr).PriceToDouble(price);
    if (m_priceCode >= 0)
        m_order.price = GetTradePrice(tick);
    return true;
}

void CMITTask::ApplyMarketPrice()
{
    if (m_order.dealType != NyT_DEAL::Securities) {
        m_order.priceType = m_priceCode == MITPriceCode::Market ? NyT_PT::Market : NyT_PT::MarketWithRange;
        m_order.cond = NyT_COND::ImmediateOrCancel;
    } else if (DealMgr()->IsTradeSimType(CDealMgr::SimQuestion::IsSimulated)) {
        // Simulated securities orders get the day's limit price instead of a market type: the
        // upper one to buy, the lower one to sell. Their `cond` stays as it was given.
        m_order.priceType = m_order.bs == NyT_BS::Buy ? NyT_PT::LimitUp : NyT_PT::LimitDown;
    } else {
        m_order.priceType = NyT_PT::Market;
        m_order.cond = NyT_COND::RestOfDay;
    }
}

// False outside the trading sessions. The closing trade doesn't count either: an order sent after it would be too late.
bool CMITTask::CheckTime(int secsOfDay) const
{
    return std::ranges::any_of(m_sessions, [&](const TradeSession& session) {
        const bool hasBegun = secsOfDay >= session.start, goesOn = secsOfDay < session.end;
        // A session may run past midnight. From 54000 to 18000 seconds, 3600 counts because it
        // lies before the end, while 36000 fails both tests.
        return session.start <= session.end ? hasBegun && goesOn : hasBegun || goesOn;
    });
}

double CMITTask::GetTradePrice(const MatchRecord& tick) const
{
    const CStockAttr symbol(tick.attr);
    // Starts from the touch price, not from the price of the trade. With code 2 and price steps of
    // 0.5, a touch price of 100 gives 101 to buy and 99 to sell; code 0 gives 100.
    int price = m_touchPrice;
    for (int step = 0; step < m_priceCode; ++step)
        price = m_order.bs == NyT_BS::Buy ? symbol.FindUpperPrice(price) : symbol.FindLowerPrice(price);
    // A limit of 0 means that there is none; taking it as a bound would pull the price down to 0.
    if (tick.limitUp > 0)
        price = std::min(price, tick.limitUp);
    if (tick.limitDown > 0)
        price = std::max(price, tick.limitDown);
    return symbol.PriceToDouble(price);
}
