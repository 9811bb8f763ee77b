/*
 * Holds the call and put pairs of one month or strike, keeps their quotes subscribed and derives
 * values from them. OpenProduct reads the contracts, LoadTable picks the rows, SubscribeVisible
 * follows some of them, and OnDataNotify then turns a quote event into the row it concerns. The
 * pool has two lists, one for the underlying and the futures, one for the contracts.
 * m_followedRows stores row numbers, so code that replaces or reorders m_rows must clear or
 * rebuild it. The at-the-money row and the money line must likewise be found again when the rows
 * or the underlying's price change.
 */
#include "trade/options/OptionTable.h"

#include "modules/records/OptionValues.h"
#include "trade/options/OptionProducts.h"

namespace {

constexpr int OPTION_GROUP_CLASS = 5;

// True for fields in which 0 means "no value".
bool IsZeroMissing(int field)
{
    using namespace Field;
    // Other fields, such as Change, keep 0 as a real value, so GetSortValue ranks them by it and
    // doesn't put them last.
    constexpr int fields[] = {Open, High, Low, Last, Bid, Ask, Average, ImpliedVolatility, ImpliedStrikeRatio};
    return std::ranges::count(fields, field) > 0;
}

}  // namespace

void COptionTable::OpenProduct(cstr product)
{
    Unsubscribe();
    // Compares with the old product, so this must come before m_product is set. If the same
    // product is opened again, its rows stay until LoadTable has something to replace them with.
    if (!EqualsNoCase(product, m_product))
        m_rows.clear();
    const CStaticKey attributes(product);
    m_product = product;
    m_spot = attributes.GetSpotID();
    m_related = attributes.GetExtAttrField(ExtAttr::RelatedContract).value_or("");
    m_chain = COptionChain::Load(product);
    SubscribeOwnSymbols();
}

void COptionTable::SetRelatedSymbol(cstr id)
{
    m_related = id;
    // The futures of each month are derived from m_related, so the whole list of own symbols has
    // to be made again.
    SubscribeOwnSymbols();
}

std::vector<CString> COptionTable::GetItems(OptionListKind kind) const
{
    std::vector<CString> items = m_chain.GetItems(kind);
    // The chain may no longer list the item whose rows are still shown. It is then put first, so
    // that it can still be selected: with 03 shown and 04, 05 listed, the result is 03, 04, 05.
    if (kind == m_kind && !m_rows.empty() && std::ranges::count(items, m_item) == 0)
        items.insert(items.begin(), m_item);
    return items;
}

void COptionTable::LoadTable(OptionListKind kind, cstr item, bool areStrikesAscending)
{
    std::vector<OptionPair> rows = m_chain.GetRows(kind, item);
    // If the chain has nothing for the item already shown, the old rows stay. For another kind or
    // item an empty result does replace them, as the old rows would belong to something else.
    if (!rows.empty() || kind != m_kind || item != m_item) {
        // Strikes come from the chain in ascending order. If the rows are months, the flag has no
        // effect.
        if (kind == OptionListKind::Months && !areStrikesAscending)
            std::ranges::reverse(rows);
        m_rows = std::move(rows);
    }
    m_kind = kind;
    m_item = item;
    // The stored row numbers belong to the old rows. Contracts are not subscribed here, so the
    // caller has to call SubscribeVisible next.
    m_followedRows.clear();
    SubscribeOwnSymbols();
}

void COptionTable::SortRows(const OptionSortKey& key)
{
    // Only subscribed rows have records. Without this, rows that are scrolled out of view would
    // have no value and would all sort last.
    SubscribeVisible(0, GetRowCount(), true);
    std::vector<std::pair<Points, OptionPair>> valued;
    for (int row = 0; row < GetRowCount(); ++row)
        valued.emplace_back(GetSortValue(row, key), m_rows[row]);
    // The key is a pair: first whether the value is missing, then the value, negated for
    // descending order. Descending 5, none, 8 gives (false, -5), (true, 0), (false, -8), sorted as
    // 8, 5, none. Equal rows keep their order in both directions.
    std::ranges::stable_sort(valued, {}, [&](const auto& entry) {
        return std::pair(!entry.first, entry.first.value_or(0) * (key.isAscending ? 1 : -1));
    });
    std::ranges::copy(valued | std::views::values, m_rows.begin());
    // Both steps renew row numbers that the sorting has made stale. All rows stay subscribed until
    // the caller next narrows the range.
    FindAtTheMoney();
    SubscribeVisible(0, GetRowCount(), true);
}

const OptionPair& COptionTable::GetRow(int row) const
{
    // Static, because the function returns a reference that must outlive the call.
    static const OptionPair none;
    return row >= 0 && row < GetRowCount() ? m_rows[row] : none;
}

int COptionTable::FindRow(cstr contract) const
{
    const auto found = std::ranges::find_if(m_rows, [&](const OptionPair& row) {
        // A pair may lack one side and then has an empty symbol there. An empty `contract` must
        // not match it.
        return !contract.empty() && (EqualsNoCase(row.call, contract) || EqualsNoCase(row.put, contract));
    });
    return found == m_rows.end() ? NONE : static_cast<int>(found - m_rows.begin());
}

CString COptionTable::GetFirstSymbol(OptionSide side) const
{
    const auto listed =
        std::ranges::find_if(m_rows, [side](const OptionPair& row) { return !row.GetSymbol(side).empty(); });
    return listed == m_rows.end() ? CString() : listed->GetSymbol(side);
}

void COptionTable::SubscribeVisible(int firstRow, int endRow, bool withPuts)
{
    // SubscribeOwnSymbols stores at least two entries, even if they are empty strings. The list is
    // therefore empty only before the first subscription or after Unsubscribe, and this line
    // brings the underlying and the futures back.
    if (m_ownSymbols.empty())
        SubscribeOwnSymbols();
    m_followedRows.clear();
    std::vector<CString> symbols;
    // The range is cut to the table: -2 to 50 with 20 rows subscribes rows 0 to 19.
    for (int row = std::max(firstRow, 0); row < std::min(endRow, GetRowCount()); ++row) {
        for (const OptionSide side : {OptionSide::Call, OptionSide::Put}) {
            cstr symbol = m_rows[row].GetSymbol(side);
            if (!symbol.empty() && (withPuts || side == OptionSide::Call)) {
                symbols.push_back(symbol);
                m_followedRows[symbol] = row;
            }
        }
    }
    m_pool.UpdateQuoteListWithData(m_contractList, Join(symbols, ","));
}

void COptionTable::Unsubscribe()
{
    m_pool.ClearPoolStockKey();
    m_ownSymbols.clear();
    m_followedRows.clear();
}

void COptionTable::Refresh()
{
    std::vector<CString> symbols = m_ownSymbols;
    std::ranges::copy(m_followedRows | std::views::keys, std::back_inserter(symbols));
    m_pool.UpdateStocksData(Join(symbols, ","));
    FindAtTheMoney();
}

bool COptionTable::IsListingChange(int event, const NyDNotify& notice) const
{
    switch (event) {
    case NyDEvent::ExchChange: return true;
    case NyDEvent::ExchSymbolChange:
        // A contract that was removed is found in the loaded chain. A new one isn't in it yet, so
        // any symbol of the option type counts too, even one of another product.
        return std::ranges::any_of(notice.As<ExchangeDetail>().symbols, [this](cstr symbol) {
            return HasContract(m_chain.GetPairs(), symbol) || CStaticKey(symbol).GetSymbolType() == SymbolType::Option;
        });
    case NyDEvent::InfoDataChange: {
        const int table = notice.As<NumberDetail>().number;
        return table == InfoTable::OptionProducts || table == InfoTable::ArbitrageContracts;
    }
    case NyDEvent::GroupTypeChange:
    case NyDEvent::GroupChange: return notice.As<GroupDetail>().groupClass == OPTION_GROUP_CLASS;
    // A table opened without a connection is still empty: load it now.
    case NyDEvent::SystemStatus: return m_rows.empty();
    default: return false;
    }
}

COptionTable::Change COptionTable::OnDataNotify(int event, const NyDNotify* notice)
{
    // 0 means that the event changed nothing in this pool. The notice is read only after this
    // test.
    if (m_pool.DoNyDSDataNotify(event, notice) == 0)
        return {};
    if (const auto followed = m_followedRows.find(notice->symbol); followed != m_followedRows.end())
        return {.row = followed->second};
    // What isn't a followed contract is taken for the underlying or the futures. The price may
    // have moved past a strike, so the marks are updated before the caller redraws.
    FindAtTheMoney();
    return {.isOwnSymbol = true};
}

CStockKey* COptionTable::GetFuturesKey(int row) const
{
    return m_pool.GetPoolStockKey(GetMonthFuturesID(m_related, GetRow(row).terms.month));
}

Points COptionTable::GetComputedValue(int row, OptionSide side, int field) const
{
    if (!IsArbitrageField(field))
        return GetOptionValue(GetRecord(row, side), field, GetSpot());
    // No arbitrage before the opening: nobody can trade at the prices of the simulated auction.
    if (IsPreMarketMonth() || !GetFuturesKey(row))
        return std::nullopt;
    // A row's arbitrage combines its call, its put and the futures of its month, so `side` plays
    // no part here.
    return CalcArbitrageCell(field, GetRow(row).terms.GetStrike(), GetBidAsk(GetRecord(row, OptionSide::Call)),
                             GetBidAsk(GetRecord(row, OptionSide::Put)), GetBidAsk(GetFuturesKey(row)));
}

// True before the opening and during its auction. Only one contract is checked for the whole month: the call at the
// money, or any other one if that isn't subscribed.
bool COptionTable::IsPreMarketMonth() const
{
    const CStockKey* contract = GetRecord(m_atTheMoney, OptionSide::Call);
    // The map is sorted by symbol, so this is the first symbol in that order and not the top row.
    if (!contract && !m_followedRows.empty())
        contract = m_pool.GetPoolStockKey(m_followedRows.begin()->first);
    if (!contract || !contract->IsQuoteValid())
        return false;
    const char state = contract->GetQuote().state;
    return state == TradingState::OpeningAuction || state == TradingState::BeforeOpen;
}

int COptionTable::GetLastTradingDate() const
{
    const OptionPair& first = GetRow(0);
    // Either side will do, since both belong to the same month and strike.
    return CStaticKey(first.call.empty() ? first.put : first.call).GetBaseAttr().lastTradingDate;
}

void COptionTable::SubscribeOwnSymbols()
{
    m_ownSymbols = {m_spot, m_related};
    for (const OptionPair& row : m_rows) {
        // Comparing with the last entry is enough to drop repeats, because rows of one month stand
        // together: 30 rows of month 03 add one id. If m_related is empty, the futures ids are
        // empty too, equal the last entry and are not added.
        if (const CString futures = GetMonthFuturesID(m_related, row.terms.month); futures != m_ownSymbols.back())
            m_ownSymbols.push_back(futures);
    }
    m_pool.UpdateQuoteListWithData(m_ownList, Join(m_ownSymbols, ","));
    FindAtTheMoney();
}

void COptionTable::FindAtTheMoney()
{
    const CStockKey* spot = GetSpot();
    // If the rows are months, they all have the same strike, so there is no row at the money and
    // no line.
    const int price = spot && m_kind == OptionListKind::Months ? spot->GetQuote().LastOrReference() : NO_VALUE;
    m_spotPrice = price > 0 ? spot->PriceToDouble(price) : 0;
    m_atTheMoney = price > 0 ? FindNearestStrike(m_rows, m_spotPrice) : NONE;

    const auto isAbove = [this](const OptionPair& row) { return row.terms.GetStrike() > m_spotPrice; };
    // Compares with the first row, so that it works for ascending and descending strikes alike. A
    // strike equal to the price counts as not above it.
    const auto isOtherSide = [&](const OptionPair& row) { return isAbove(row) != isAbove(m_rows.front()); };
    const auto line = std::ranges::find_if(m_rows, isOtherSide);
    // The line needs all rows from it onward to be on the other side. At a price of 112, strikes
    // 100, 110, 120 give row 2. The order 100, 120, 110 changes sides twice and gives NONE.
    const bool isParted = price > 0 && line != m_rows.end() && std::all_of(line, m_rows.end(), isOtherSide);
    m_moneyLine = isParted ? static_cast<int>(line - m_rows.begin()) : NONE;
}

bool COptionTable::IsInTheMoney(int row, OptionSide side) const
{
    const double strike = GetRow(row).terms.GetStrike();
    // A strike equal to the price is in the money for neither side.
    return m_spotPrice > 0 && (side == OptionSide::Call ? strike < m_spotPrice : strike > m_spotPrice);
}

Points COptionTable::GetSortValue(int row, const OptionSortKey& key) const
{
    if (IsArbitrageField(key.field) || IsOptionValue(key.field))
        return GetComputedValue(row, key.side, key.field);
    const CStockKey* contract = GetRecord(row, key.side);
    // The inner share counts as missing until the contract has traded, so such rows sort last.
    if (!contract || !contract->IsQuoteValid() || (key.field == Field::InnerShare && !contract->GetQuote().HasTraded()))
        return std::nullopt;
    const double value = contract->GetDoubleField(key.field);
    return value == NO_DOUBLE || (value == 0 && IsZeroMissing(key.field)) ? std::nullopt : Points(value);
}
