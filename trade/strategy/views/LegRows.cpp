/*
 * Reads, replaces and changes the legs held in a report. The report's records are the only list of
 * legs, so the methods gather the rows from it again, and a leg is recognised by its order's
 * bucketKey. A shift of strikes or a new factor for the quantities is worked out for all legs
 * before the first row is changed.
 */
#include "trade/strategy/views/LegRows.h"

#include "modules/trade/logic/StockMgr2.h"
#include "trade/strategy/StrategyMgr.h"
#include "trade/strategy/views/ViewStrategyTitleReport.h"

#include <numeric>

namespace {

// Returns the next higher or lower strike of the same kind and expiry; null if there is none.
const CSymbolInfoFutOpt* FindNextStrike(cstr optionId, bool isHigher)
{
    const CSymbolInfoFutOpt* option = FindStrategyContract(optionId);
    if (!option)
        return nullptr;
    const CSymbolInfoFutOpt* next = nullptr;
    for (const COptSymbolList& month : TradeHub()->arrOption().GetStrikeMonth(optionId)->months) {
        for (const CSymbolInfoFutOpt& other : month) {
            const bool isSibling = other.lastTradingDate == option->lastTradingDate && other.isCall == option->isCall;
            // This relies on strikes in ascending order: the first higher one is kept, while lower
            // ones overwrite each other until the last. From 300 in 100, 200, 300, 400, higher
            // gives 400; lower takes 100, then 200.
            if (isSibling && (isHigher ? !next && other.strike > option->strike : other.strike < option->strike))
                next = &other;
        }
    }
    return next;
}

}  // namespace

std::vector<CDealRow*> CLegRows::GetAll() const
{
    return CViewStrategyTitleReport::RowsOf<CDealRow>(m_report);
}

std::vector<CDealRow*> CLegRows::GetTicked() const
{
    return CViewStrategyTitleReport::RowsOf<CDealRow>(m_report, true);
}

CDealRow* CLegRows::Find(cstr bucketKey) const
{
    for (CDealRow* row : GetAll()) {
        if (row->GetOrder().bucketKey == bucketKey)
            return row;
    }
    return nullptr;
}

std::vector<StrategyLeg> CLegRows::GetLegs() const
{
    std::vector<StrategyLeg> legs;
    for (const CDealRow* row : GetAll())
        legs.push_back(row->GetLeg());
    return legs;
}

void CLegRows::Add(StrategyLeg leg)
{
    m_report.AddRecord(std::make_unique<CDealRow>(std::move(leg)));
}

void CLegRows::Show(const std::vector<StrategyLeg>& legs)
{
    // GetAll returns a separate vector, so removing records doesn't disturb this loop.
    for (const CDealRow* row : GetAll()) {
        if (std::ranges::none_of(
                legs, [&](const StrategyLeg& leg) { return leg.order.bucketKey == row->GetOrder().bucketKey; }))
            m_report.GetRecords()->RemoveRecord(row);
    }
    for (const StrategyLeg& leg : legs) {
        if (CDealRow* row = Find(leg.order.bucketKey))
            row->TakeLeg(leg);
        else
            Add(leg);
    }
}

void CLegRows::Remove(const std::vector<StrategyLeg>& legs)
{
    for (const StrategyLeg& leg : legs) {
        if (const CDealRow* row = Find(leg.order.bucketKey); row && !row->IsLocked())
            m_report.GetRecords()->RemoveRecord(row);
    }
}

const CDealRow* CLegRows::ShiftStrikes(bool areHigher)
{
    // The targets are collected first, so that a missing strike is found before any row has
    // changed.
    std::vector<std::pair<CDealRow*, const CSymbolInfoFutOpt*>> moves;
    for (CDealRow* row : GetAll()) {
        if (row->GetOrder().dealType != NyT_DEAL::Options || row->IsLocked())
            continue;
        if (!moves.emplace_back(row, FindNextStrike(row->GetOrder().prodId, areHigher)).second)
            return row;
    }
    for (const auto& [row, contract] : moves)
        row->SetContract(*contract);
    return nullptr;
}

void CLegRows::Multiply(int times)
{
    // Quantities 2 and 4 have the common divisor 2. With `times` 3, parts is 6, and the rows get 6
    // and 12. If MOST_CONTRACTS were 10, parts could be at most 10 * 2 / 4 = 5, giving 5 and 10.
    int common = 0, most = 1;
    for (const CDealRow* row : GetAll()) {
        common = std::gcd(common, row->GetOrder().vol);
        most = std::max(most, row->GetOrder().vol);
    }
    // If all quantities are 0, so is their divisor, and the last loop would divide by it.
    common = std::max(common, 1);
    // All legs get the same factor, because other proportions would be another strategy. None may exceed
    // MOST_CONTRACTS.
    const int parts = std::min(common * times, CDealRow::MOST_CONTRACTS * common / most);
    for (CDealRow* row : GetAll())
        row->SetVolume(times == 1 ? 1 : row->GetOrder().vol / common * parts);
}
