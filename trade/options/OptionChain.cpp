/*
 * Turns the option contracts of a product into pairs of a call and a put, and answers which
 * months, strikes and rows a user can choose. Load collects the symbols, parses the attribute text
 * of each and hands the usable ones to BuildSeries, which sorts them and merges both sides.
 * GetItems and GetRows depend on that order for ascending months and strikes. The texts that
 * GetItems returns are the ones GetRows accepts as its item.
 */
#include "trade/options/OptionChain.h"

#include "market/RelatedSymbols.h"
#include "modules/records/StockAttr.h"

#include <set>

namespace {

// Serves both as the sort key and as the test for one pair, so the two can't disagree. Strikes
// compare as numbers, which makes "100" and "100.0" the same. Suffixes compare as text, which puts
// "W2" before the regular "W6".
auto OrderOf(const OptionContractInfo& terms)
{
    return std::tuple(terms.year, ToInt(terms.month), ToUpper(terms.suffix), terms.GetStrike());
}

std::vector<CString> GetRelatedOptionSymbols(cstr product)
{
    std::vector<CString> series =
        Split(CStaticKey(product).GetExtAttrField(ExtAttr::FurtherOptionSeries).value_or(""), ',', EmptyParts::Skip);
    // The product goes last. BuildSeries lets a later symbol replace an earlier one with the same
    // terms and side, so the product's own contract wins over one of a further series.
    series.push_back(product);
    std::vector<CString> symbols;
    for (cstr id : series)
        std::ranges::move(GetRelatedSymbolIDs(id, Relation::Contracts), std::back_inserter(symbols));
    return symbols;
}

}  // namespace

CString OptionContractInfo::FormatMonthLabel() const
{
    return fmt::format("{}/{}{}", year, month, IsWeekly() ? suffix : CString());
}

std::optional<OptionContractInfo> ParseContractAttributes(cstr text)
{
    const auto valueOf = [&](cstr key) { return Trimmed(CStockAttr::ParseExtAttr(text, key).value_or("")); };
    const CString year = valueOf("V1"), side = valueOf("V4"), weekMark = valueOf("V5"), week = valueOf("V6");
    OptionContractInfo terms{.year = ToInt(year), .month = valueOf("V2"), .strike = valueOf("V3")};
    if (year.empty() || terms.month.empty() || terms.strike.empty() || side.empty())
        return std::nullopt;
    // Any other side text that isn't empty makes the contract a put.
    terms.isCall = EqualsNoCase(side, "C");
    // A week mark without a week number leaves the contract regular; "W" and "2" together give
    // "W2".
    if (!weekMark.empty() && !week.empty())
        terms.suffix = weekMark + week;
    return terms;
}

COptionChain COptionChain::Load(cstr product)
{
    std::vector<OptionRowInfo> contracts;
    for (cstr symbol : GetRelatedOptionSymbols(product)) {
        if (const auto terms = ParseContractAttributes(CStaticKey(symbol).GetExtendAttr(ExtAttr::OptionContract)))
            contracts.push_back({symbol, *terms});
    }
    return BuildSeries(std::move(contracts));
}

COptionChain COptionChain::BuildSeries(std::vector<OptionRowInfo> contracts)
{
    std::ranges::stable_sort(contracts, {}, [](const OptionRowInfo& row) { return OrderOf(row.contract); });
    COptionChain chain;
    for (const auto& [symbol, terms] : contracts) {
        // Sorting has put equal terms next to each other, so a look at the last pair is enough.
        // The pair keeps the strike text of its first contract.
        if (chain.m_pairs.empty() || OrderOf(chain.m_pairs.back().terms) != OrderOf(terms))
            chain.m_pairs.push_back({{}, terms});
        (terms.isCall ? chain.m_pairs.back().call : chain.m_pairs.back().put) = symbol;
    }
    return chain;
}

std::vector<CString> COptionChain::GetItems(OptionListKind kind) const
{
    std::vector<CString> items;
    if (kind == OptionListKind::Months) {
        for (const OptionPair& pair : m_pairs) {
            if (const CString label = pair.terms.FormatMonthLabel(); items.empty() || items.back() != label)
                items.push_back(label);
        }
        return items;
    }
    // A strike recurs in several months, not side by side, so duplicates are found by value.
    std::set<double> seen;
    for (const OptionPair& pair : m_pairs) {
        if (seen.insert(pair.terms.GetStrike()).second)
            items.push_back(pair.terms.strike);
    }
    std::ranges::sort(items, {}, [](cstr strike) { return ToDouble(strike); });
    return items;
}

CString COptionChain::GetDefaultItem(OptionListKind kind) const
{
    if (m_pairs.empty())
        return {};
    // If all contracts are weekly, the first month listed is taken instead.
    const auto regular = std::ranges::find_if(m_pairs, [](const OptionPair& pair) { return !pair.terms.IsWeekly(); });
    return kind == OptionListKind::Months && regular != m_pairs.end() ? regular->terms.FormatMonthLabel()
                                                                      : GetItems(kind).front();
}

std::vector<OptionPair> COptionChain::GetRows(OptionListKind kind, cstr item) const
{
    const bool isMonth = kind == OptionListKind::Months;
    std::vector<OptionPair> rows;
    for (const OptionPair& pair : m_pairs) {
        const CString month = pair.terms.FormatMonthLabel();
        if (isMonth ? EqualsNoCase(month, item) : ParseNumber<double>(item) == pair.terms.GetStrike())
            rows.emplace_back(pair).label = isMonth ? pair.terms.strike : month;
    }
    return rows;
}

bool HasContract(const std::vector<OptionPair>& rows, cstr symbol)
{
    // A pair with one side unlisted holds an empty symbol, which an empty argument would otherwise
    // match.
    return !symbol.empty() && std::ranges::any_of(rows, [&](const OptionPair& pair) {
        return EqualsNoCase(pair.call, symbol) || EqualsNoCase(pair.put, symbol);
    });
}

int FindNearestStrike(const std::vector<OptionPair>& rows, double price)
{
    const auto nearest = std::ranges::min_element(
        rows, {}, [price](const OptionPair& row) { return std::abs(row.terms.GetStrike() - price); });
    return nearest == rows.end() ? -1 : static_cast<int>(nearest - rows.begin());
}
