/*
 * Groups the flat list of contracts from the quote module into products, months and contracts, and
 * finds them again by underlying, symbol or strike. Load sorts first and then builds the groups in
 * one pass. Most lookups return pointers into these containers, or null when nothing fits, so a
 * pointer holds only as long as its container stays unchanged.
 */
#include "modules/trade/logic/options/OptionSeries.h"

#include "modules/quotes/Directory.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Calendar.h"

namespace {

// The result points into `range`, which therefore must not be a temporary.
template <class Range, class Fits>
auto FirstThat(const Range& range, Fits fits)
{
    const auto found = std::ranges::find_if(range, fits);
    return found != range.end() ? &*found : nullptr;
}

// False for continuous contracts, which are other names of real months, and for spreads.
bool IsContract(const BaseAttr& attr)
{
    return !attr.tradeCode.empty() && attr.lastTradingDate > 0 && attr.readId.empty()
           && attr.subType == SubType::Common;
}

// Cuts off the last letter of the product code, which tells the kind of contract: "TXO" and "TXF" give "TX".
CString UnderlyingCodeOf(const BaseAttr& attr)
{
    return attr.productCode.Left(2);
}

CString WeekOf(const BaseAttr& attr)
{
    // The week stands between this key and the next semicolon: "A=1;V6=x;B=2" gives "x". Contracts
    // without option terms have an empty week.
    constexpr std::string_view weekKey = "V6=";
    const auto terms = attr.extended.find(ExtAttr::OptionContract);
    return terms != attr.extended.end() ? GetSubstringBefore(GetSubstringAfter(terms->second, weekKey), ";")
                                        : CString();
}

const CSymbolInfoFutOpt* FindIn(const CStrikeMonth& series, cstr symbol)
{
    for (const COptSymbolList& month : series.months) {
        if (const auto* contract =
                FirstThat(month, [&](const CSymbolInfoFutOpt& c) { return EqualsNoCase(c.id, symbol); }))
            return contract;
    }
    return nullptr;
}

}  // namespace

const CSymbolInfoFutOpt* COptSymbolList::GetOptSymbolInfo(int strike, bool isCall) const
{
    return FirstThat(*this, [&](const CSymbolInfoFutOpt& contract) {
        return contract.strike == strike && contract.isCall == isCall;
    });
}

// Works on a copy of the first month and strips it down to one strike, so the caller owns the
// result.
COptSymbolList CStrikeMonth::GetNearestStrikeList(double price) const
{
    if (months.empty())
        return {};
    COptSymbolList list = months.front();
    // The list must not be empty here. If two strikes are equally near, the first and therefore
    // lower one wins: 18050 between 18000 and 18100 gives 18000.
    const int nearest = std::ranges::min(list, {}, [&](const CSymbolInfoFutOpt& contract) {
                            return std::abs(contract.strike - price);
                        }).strike;
    std::erase_if(list, [&](const CSymbolInfoFutOpt& contract) { return contract.strike != nearest; });
    return list;
}

CFutOptSymbolArray CFutOptSymbolArray::Load(int symbolType)
{
    std::vector<SharedAttr> contracts = NyDGetAllBaseAttrs();
    std::erase_if(contracts, [&](const SharedAttr& attr) { return attr->type != symbolType || !IsContract(*attr); });
    // The loop below compares each contract only with the last group, so contracts of one product
    // and date must be neighbours. `!isCall` is false for calls, which puts each call before its
    // put.
    std::ranges::sort(contracts, {}, [](const SharedAttr& attr) {
        return std::tuple(std::string_view(attr->productCode), attr->lastTradingDate, attr->strike, !attr->isCall);
    });

    CFutOptSymbolArray all;
    for (const SharedAttr& attr : contracts) {
        const int expiry = attr->lastTradingDate;
        if (all.empty() || all.back().code != attr->productCode)
            all.push_back({attr->productCode, attr->spotId, {}, UnderlyingCodeOf(*attr)});
        std::vector<COptSymbolList>& months = all.back().months;
        // Months are told apart by the exact last trading date, so two expiries in one calendar
        // month become two entries. front() is valid because a new month gets its first contract
        // right away.
        if (months.empty() || months.back().front().lastTradingDate != expiry)
            months.emplace_back();
        months.back().push_back({attr->id, attr->name, attr->type, YearOf(expiry), MonthOf(expiry), expiry,
                                 attr->isCall, attr->strike, attr->multiplier, WeekOf(*attr)});
    }
    return all;
}

const CStrikeMonth* CFutOptSymbolArray::LookupFromTargetID(cstr targetId) const
{
    // Searches by the product code of the underlying, which is that of the monthly options. A search by `targetId`
    // could find weekly options, since they have the same underlying.
    if (const SharedAttr target = NyDGetBaseAttr(targetId); target && !target->productCode.empty())
        return FirstThat(*this, [&](const CStrikeMonth& series) { return series.code == target->productCode; });
    // Reached only if the target is unknown or has no product code. A known product without a
    // series gives null above.
    return FirstThat(*this, [&](const CStrikeMonth& series) { return EqualsNoCase(series.targetId, targetId); });
}

const CStrikeMonth* CFutOptSymbolArray::GetStrikeMonth(cstr symbol) const
{
    return FirstThat(*this, [&](const CStrikeMonth& series) { return FindIn(series, symbol) != nullptr; });
}

const CSymbolInfoFutOpt* CFutOptSymbolArray::GetFutOptSymbolInfo(cstr symbol) const
{
    const CStrikeMonth* series = GetStrikeMonth(symbol);
    return series ? FindIn(*series, symbol) : nullptr;
}

const CStrategyPack::Leg* CStrategyPack::FindSymbol(cstr id) const
{
    // If a contract has two legs, the first one is returned.
    return FirstThat(legs, [&](const Leg& leg) { return EqualsNoCase(leg.contract.id, id); });
}
