/*
 * Turns rows of the classification into groups of sectors, names the indices a market is compared
 * with, works out percentages, and keeps the members of one owner. Rows are grouped first; a group
 * is then looked up by key or by market. CSectorMembers requests its block when the owner is set
 * and reads it again on notices, so its list may be empty at first.
 */
#include "panes/sectors/SectorTable.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/History.h"
#include "modules/utility/Frequency.h"

namespace {

enum Column { MarketName, Market, HasParts, PartName, Part, LeastCount };

constexpr int LARGEST_CHANGE = 100000;  // in hundredths of a percent; a larger value counts as invalid

std::optional<double> GetChangeSince(const CStockKey& symbol, int tradingDays)
{
    const SharedSeries<VELHistData> days = symbol.GetHistData(FREQ_DAY);
    // Finds the first bar not older than the trading date, or the end if today's bar is missing;
    // either will do, as only earlier bars are read. With 5 days, a price of 110 and a close of
    // 100 five bars back, the result is 10. With only 4 earlier bars there is none.
    const auto today = std::ranges::lower_bound(days, symbol.GetTradingDate(), {}, &VELHistData::date);
    const int price = symbol.GetQuote().LastOrReference();
    if (today - days.begin() < tradingDays || today[-tradingDays].close <= 0 || price == NO_VALUE)
        return std::nullopt;
    return 100.0 * price / today[-tradingDays].close - 100;
}

}  // namespace

std::vector<SectorGroup> ReadSectorGroups(const TextTable& rows)
{
    std::vector<SectorGroup> groups;
    bool hasParts = false;
    for (const TextRow& row : rows) {
        if (row.size() < LeastCount)
            continue;
        // The first row in a run of one market decides for the whole run whether parts count. A
        // group grows only while its key repeats in neighbouring rows, so the table must keep them
        // together.
        if (groups.empty() || groups.back().GetMarket() != row[Market])
            hasParts = row[HasParts] != "0";
        const CString key = row[Market] + "," + (hasParts ? row[Part] : "");
        if (groups.empty() || groups.back().key != key)
            groups.push_back({key, row[MarketName], hasParts ? row[PartName] : ""});
        cstr symbol = row[row.size() - 2];
        groups.back().symbols.push_back(symbol);
        groups.back().names[symbol] = row.back();
    }
    return groups;
}

const SectorGroup* FindSectorGroup(const std::vector<SectorGroup>& groups, cstr market, cstr key)
{
    // A given key takes precedence, and the market is then ignored. The result points into
    // `groups` and is valid only while that vector is left unchanged.
    const auto found = std::ranges::find_if(groups, [&](const SectorGroup& group) {
        return key.empty() ? market.empty() || group.GetMarket() == market : EqualsNoCase(group.key, key);
    });
    return found == groups.end() ? nullptr : &*found;
}

std::vector<CString> GetReferenceIndices(cstr market, cstr subExchange)
{
    if (market == "1" && (subExchange == "T" || subExchange == "O"))
        return {subExchange == "T" ? "TSE.TW" : "OTC.TW"};
    if (market == "2")
        return {"000001.SH", "399106.SZ"};
    if (market == "3")
        return {"HSI.HK"};
    return {};
}

CString GetComplementIndex(const CStockAttr& reference)
{
    if (reference.GetExchID() == Exchange::Shanghai)
        return "399001.SZ";
    if (reference.GetExchID() != Exchange::Taiwan)
        return {};
    return reference.GetSubExchange() == "O" ? "TSE.TW" : "OTC.TW";
}

std::vector<CString> GetMarketSectors(const CStockAttr& reference)
{
    const int exchange = reference.GetExchID();
    const bool isMainland = exchange == Exchange::Shanghai || exchange == Exchange::Shenzhen;
    const char* group = isMainland ? "G12M10050" : exchange == Exchange::HongKong ? "G12M20050" : "G10010050";
    std::vector<CString> ids;
    for (const SymbolInfo& symbol : NyDGetGroupSymbol(GroupClass::Sectors, group))
        ids.push_back(symbol.id);
    return ids;
}

std::optional<double> GetPercent(const CStockKey* symbol, int field)
{
    if (!symbol || !symbol->IsQuoteValid())
        return std::nullopt;
    if (field == SHARE_GAP_FIELD) {
        const auto share = GetPercent(symbol, Field::TurnoverShare);
        const auto average = GetPercent(symbol, Field::AverageTurnoverShare);
        return share && average ? std::optional(*share - *average) : std::nullopt;
    }
    if (field >= WEEK_CHANGE_FIELD && field <= QUARTER_CHANGE_FIELD) {
        constexpr int TRADING_DAYS[] = {5, 20, 60};
        return GetChangeSince(*symbol, TRADING_DAYS[field - WEEK_CHANGE_FIELD]);
    }
    const double value = symbol->GetDoubleField(field);
    if (value == NO_DOUBLE || std::abs(value) > LARGEST_CHANGE)
        return std::nullopt;
    // The quote holds a change in hundredths of a percent, so 250 becomes 2.5, and an average
    // share as a fraction, so 0.03 becomes 3. The limit above applies to the unscaled value.
    return field == Field::ChangePercent ? value / 100 : field == Field::AverageTurnoverShare ? value * 100 : value;
}

void CSectorMembers::SetOwner(cstr id, int block)
{
    m_block = block;
    if (m_owner.Setup(id))
        m_owner.UpdateQuote();
    Read();
}

bool CSectorMembers::OnDataNotify(int event, const NyDNotify& notice)
{
    const bool mayChangeThem = event == NyDEvent::DBDataChange || event == NyDEvent::Sunrise;
    return mayChangeThem && m_owner.OnNyDSDataNotify(event, &notice) && Read();
}

bool CSectorMembers::IsWaiting() const
{
    return m_owner.IsKnown() && NyDLacksDBData(m_owner.GetBaseAttr().handle, m_block);
}

bool CSectorMembers::Read()
{
    const TextRow* item =
        m_owner.IsKnown() && m_owner.UpdateDBData(m_block) ? m_owner.GetDBItemStringArrayAt(m_block, 0) : nullptr;
    const auto members = item && !item->empty() ? Split(item->front(), ',', EmptyParts::Skip) : std::vector<CString>();
    // Without an item the list becomes empty. True only if the new list differs from the old one,
    // so a notice that brings the same members causes no reload.
    return std::exchange(m_members, members) != members;
}
