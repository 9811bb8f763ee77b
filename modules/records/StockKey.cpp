// CStockKey: set-up, refreshing and tables. Its fields, ticks and history have files of their own.
#include "modules/records/StockKey.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/History.h"
#include "modules/quotes/Quotes.h"

#include <utility>

namespace {

// Public functions that take a series number check it here before they use it as an index into a
// SeriesSet.
bool IsSeries(int series)
{
    return series >= 0 && series < static_cast<int>(SeriesSet().size());
}

// True when the two quotes are the same. Compares only a few fields, because every change of a quote changes at least
// one of them.
bool ShowsTheSame(const Quote& a, const Quote& b)
{
    const auto essence = [](const Quote& quote) {
        return std::tie(quote.tradingDate, quote.state, quote.time, quote.last, quote.totalVolume, quote.tradeCount,
                        quote.bids, quote.asks, quote.simulated.time);
    };
    return essence(a) == essence(b);
}

// Compares the number of minutes and the current minute; finished minutes are not looked at.
bool ShowsTheSame(const MinuteSeries& a, const MinuteSeries& b)
{
    return a.size() == b.size() && a.current == b.current;
}

// True when the two series are the same. Compares the values only if they are in different buffers: a growing series
// keeps its buffer, and old values never change.
bool ShowsTheSame(const FieldSeries& a, const FieldSeries& b)
{
    return a.values.size() == b.values.size()
           && (a.values.begin() == b.values.begin() || std::ranges::equal(a.values, b.values));
}

// Replaces `held` by `fresh`. True when the two differ.
template <class Data>
bool Take(Data& held, Data fresh)
{
    // The comparison has to come before the move, which overwrites `held`.
    const bool isNew = !ShowsTheSame(held, fresh);
    held = std::move(fresh);
    return isNew;
}

// The tables belong to the program, not to one key: what one CStockKey loads, the others use.
std::map<int, TextTable>& InfoTables()
{
    static std::map<int, TextTable> tables;
    return tables;
}

}  // namespace

CStockKey::CStockKey() = default;

CStockKey::~CStockKey()
{
    Unsubscribe();
}

bool CStockKey::Setup(cstr id)
{
    return Setup(NyDGetBaseAttr(id));
}

// Drops everything tied to the former symbol, including its subscription. The new symbol is not
// subscribed here; UpdateQuote, UpdateTick and AddFixPage do that when needed.
bool CStockKey::Setup(SharedAttr attr)
{
    Unsubscribe();
    SetBaseAttr(std::move(attr));
    m_day = {};
    m_blocks.clear();
    m_fixPages.reset();
    m_followedSeries = m_updatedSeries = {};
    m_quoteUpdated = m_fixPageUpdated = m_isFrozen = false;
    return IsKnown();
}

// Returns a separate key that holds one finished day, or null if the snapshot has no known symbol.
std::unique_ptr<CStockKey> CStockKey::GetHistDaily(int date) const
{
    const QuoteSnapshot snapshot = NyDGetHistDailyData(Handle(), date);
    auto day = std::make_unique<CStockKey>();
    if (!day->Setup(snapshot.attr))
        return nullptr;
    // Must follow Setup, which clears both m_day and m_isFrozen. The minutes are built from the
    // day's trades. Once frozen, the key ignores updates and notices, so live data cannot
    // overwrite the day.
    day->m_day = {snapshot, CMinuteBuilder().Update(snapshot.trades), CMinuteBuilder().Update(snapshot.oddTrades)};
    day->m_isFrozen = true;
    return day;
}

void CStockKey::Subscribe()
{
    if (!m_subscription && IsKnown())
        m_subscription = NyDAddQuote(GetID());
}

void CStockKey::Unsubscribe()
{
    // Sets the member to 0 along with the removal, so a second call does nothing.
    if (m_subscription)
        NyDRemoveQuote(std::exchange(m_subscription, 0));
}

void CStockKey::LoadQuote()
{
    if (!m_isFrozen)
        SetQuoteData(NyDGetQuote(Handle()));
}

void CStockKey::SetQuoteData(QuoteSnapshot snapshot)
{
    // Read before the snapshot is replaced. A new trading date brings new attributes, such as
    // other decimals or sessions; a snapshot without attributes leaves the present ones in place.
    const int dateBefore = GetTradingDate();
    m_day.snapshot = std::move(snapshot);
    if (m_day.snapshot.attr && GetTradingDate() != dateBefore)
        SetBaseAttr(m_day.snapshot.attr);
}

// Subscribes before it reads the quote, so that no change in between is lost.
bool CStockKey::UpdateQuote()
{
    if (m_isFrozen)
        return false;
    Subscribe();
    // A copy, since LoadQuote replaces the quote that GetQuote returns.
    const Quote before = GetQuote();
    LoadQuote();
    // After a notice, Refresh has already read the new quote and a comparison would find no
    // change. The flag still reports it, until the next notice that concerns this key.
    return m_quoteUpdated || !ShowsTheSame(before, GetQuote());
}

bool CStockKey::UpdateTick(int series)
{
    if (m_isFrozen || !IsSeries(series))
        return false;
    Subscribe();
    // On the first call the count is compared with 0 instead of the former count, so trades that
    // came earlier with the quote still count as new for the caller.
    const bool isFirstTime = !m_followedSeries[series];
    m_followedSeries.set(series);
    const int countBefore = GetTickCurrentIndex(series);
    if (isFirstTime || series == TickSeries::Trades || series == TickSeries::OddTrades)
        LoadQuote();
    const bool isNew = LoadSeries(series) || GetTickCurrentIndex(series) != (isFirstTime ? 0 : countBefore);
    return isNew || IsTickUpdated(series);
}

void CStockKey::RemoveTickID(int series)
{
    if (!IsSeries(series))
        return;
    // Refresh no longer reads the series from now on. The minutes stay in m_day, because several
    // series share them.
    m_followedSeries.reset(series);
    m_day.fieldSeries.erase(series);
}

void CStockKey::UpdateData()
{
    if (!m_isFrozen)
        NyDUpdateData(GetID());
}

void CStockKey::ClearBuffer()
{
    if (!m_isFrozen)
        NyDClearBuffer(Handle());
}

bool CStockKey::IsTickUpdated(int series) const
{
    return IsSeries(series) && m_updatedSeries[series];
}

bool CStockKey::LoadSeries(int series)
{
    switch (series) {
    // Trades are read with the quote, except those of bills, which have more fields than a Trade
    case TickSeries::Trades:
        return GetSymbolType() == SymbolType::BillTrades
               && Take(m_day.fieldSeries[series], NyDGetFieldSeries(Handle(), series));
    case TickSeries::OddTrades: return false;
    case TickSeries::Minutes:
    case TickSeries::ChartMinutes: return Take(m_day.minutes, NyDGetMinutes(Handle()));
    case TickSeries::MinuteStatistics:
        // Stored without a comparison, so the result tells whether the minutes changed, not the
        // statistics.
        m_day.fieldSeries[series] = NyDGetFieldSeries(Handle(), series);
        return LoadSeries(TickSeries::Minutes);
    case TickSeries::OddMinutes:
        LoadSeries(TickSeries::Minutes);  // also reads the prices of whole lots, to compare those of odd lots
        return Take(m_day.oddMinutes, NyDGetMinutes(Handle(), Lot::Odd));
    default: return Take(m_day.fieldSeries[series], NyDGetFieldSeries(Handle(), series));
    }
}

bool CStockKey::IsConcernedBy(int event, const NyDNotify& notice) const
{
    if (m_isFrozen || !IsKnown())
        return false;
    if (event == NyDEvent::ExchChange)
        return notice.As<ExchangeDetail>().exchange == GetExchID();
    if (event == NyDEvent::ExchSymbolChange)
        return std::ranges::any_of(notice.As<ExchangeDetail>().symbols, [&](cstr id) { return IsMyID(id); });
    // The symbol's text is compared just when the notice has no handle.
    return notice.handle ? notice.handle == Handle() : IsMyID(notice.symbol);
}

bool CStockKey::OnNyDSDataNotify(int event, const NyDNotify* notice)
{
    if (!notice || !IsConcernedBy(event, *notice))
        return false;

    // The flags describe the latest event that concerns this key. Clearing them after the test
    // above keeps them intact when notices for other symbols arrive.
    m_quoteUpdated = m_fixPageUpdated = false;
    m_updatedSeries.reset();
    switch (event) {
    case NyDEvent::ExchChange:
    case NyDEvent::ExchSymbolChange:
    case NyDEvent::Sunrise: Restart(); break;
    case NyDEvent::SymbolChange:
    case NyDEvent::SymbolTick: {
        const SeriesSet series = notice->As<SeriesDetail>().series;
        // A notice that names no series stands for all of them.
        Refresh(series.none() ? ~series : series);
        break;
    }
    case NyDEvent::SymbolTickListChange: Refresh(~SeriesSet()); break;
    case NyDEvent::SymbolFixPageChange: ReloadFixPages(); break;
    case NyDEvent::DBDataChange:
        for (auto& [block, items] : m_blocks)
            items = NyDGetDBData(Handle(), block);
        break;
    }
    return true;
}

// Reads the quote and the followed series again. Everything in `touched` is marked as updated, even if nothing new was
// read: when a pane and its view both pass on the same event, both must repaint.
void CStockKey::Refresh(SeriesSet touched)
{
    LoadQuote();
    m_quoteUpdated = true;
    m_updatedSeries = touched;
    // Unfollowed series keep their mark in m_updatedSeries but are not read. The loop shifts the
    // set right, so bit 0 belongs to `series` at each turn, and it ends after the last series that
    // is left.
    touched &= m_followedSeries;
    for (int series = 0; touched.any(); ++series, touched >>= 1) {
        if (touched[0])
            LoadSeries(series);
    }
}

// Starts the day again but keeps the subscription, the followed series and the requested blocks,
// which Setup would drop.
void CStockKey::Restart()
{
    // If the directory returns nothing, the old attributes stay and the key does not lose its ID.
    if (SharedAttr attr = NyDGetBaseAttr(GetID()))
        SetBaseAttr(std::move(attr));
    // Cleared before Refresh, so that no trades or minutes of the old day remain for series that
    // are not read again.
    m_day = {};
    Refresh(~SeriesSet());
    ReloadFixPages();
    for (auto& [block, items] : m_blocks)
        items = NyDGetDBData(Handle(), block);
}

bool CStockKey::UpdateDBData(int block)
{
    // Creates the entry even if no items come back, so later DBDataChange events and Restart read
    // this block again.
    m_blocks[block] = NyDGetDBData(Handle(), block);
    return GetDBItemCount(block) > 0;
}

const std::vector<DBItem>& CStockKey::GetDBItems(int block) const
{
    static const std::vector<DBItem> none;
    const auto found = m_blocks.find(block);
    return found == m_blocks.end() ? none : found->second;
}

const TextRow* CStockKey::GetDBItemStringArrayAt(int block, int index) const
{
    // The pointer leads into the block's items and must not be kept past the next reading of that
    // block.
    return index >= 0 && index < GetDBItemCount(block) ? &GetDBItems(block)[index].texts : nullptr;
}

int CStockKey::GetDBDataDate(int block) const
{
    // Remains -1 when the block has no items.
    int newest = -1;
    for (const DBItem& item : GetDBItems(block))
        newest = std::max(newest, item.date);
    return newest;
}

CString CStockKey::GetDBBlockData(int block) const
{
    CString text;
    for (const DBItem& item : GetDBItems(block))
        text += Join(item.texts, "");
    return text;
}

bool CStockKey::AddFixPage()
{
    Subscribe();
    // An empty result is stored too. It marks the pages as requested, so ReloadFixPages asks for
    // them again.
    m_fixPages = NyDGetFixPages(Handle());
    return !m_fixPages->empty();
}

void CStockKey::ReloadFixPages()
{
    // Reports an update whenever pages were requested, whether or not their content changed.
    m_fixPageUpdated = m_fixPages.has_value();
    if (m_fixPages)
        AddFixPage();
}

const std::vector<FixPage>& CStockKey::GetFixPages() const
{
    static const std::vector<FixPage> none;
    return m_fixPages ? *m_fixPages : none;
}

const TextTable& CStockKey::GetInfoArray(int table)
{
    TextTable& rows = InfoTables()[table];
    // A table is fetched at its first use and then kept. One that came back empty is asked for
    // again at each call.
    if (rows.empty())
        rows = NyDGetInfoTable(table);
    return rows;
}

// The first cell of a row is its key, and the first match wins. The pointer becomes invalid when
// SetInfoData or FreeInfoData clears the table.
const TextRow* CStockKey::GetInfoStringArray(int table, cstr key)
{
    for (const TextRow& row : GetInfoArray(table)) {
        if (!row.empty() && EqualsNoCase(row.front(), key))
            return &row;
    }
    return nullptr;
}

void CStockKey::SetInfoData(int table)
{
    // Loads nothing itself: the next GetInfoArray finds the table empty and fetches it.
    InfoTables()[table].clear();
}

void CStockKey::FreeInfoData()
{
    // Ends the life of the tables, so references from GetInfoArray must not be used afterwards.
    InfoTables().clear();
}
