/*
 * Collects the volume traded at each price of one symbol and hands it, folded into price levels,
 * to a derived view to draw. Reload empties m_volumes and, for ten days, fills it with the stored
 * volumes of past days. Compose then adds the trades that have not been read yet, so m_volumes and
 * m_tradesRead must change together. The zoom and the period are kept in the mode data. A change
 * of either ends in OnLevelsReplaced and Recompose, so that a derived view can drop its scroll
 * position before it draws again.
 */
#include "panes/tick/volumes/TickPVHWnd.h"

#include "modules/quotes/History.h"
#include "modules/records/StockKey.h"
#include "panekit/framework/PageView.h"
#include "panes/tick/SymbolTraits.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_SYMBOL_HAS_NO = 39122;  // 本商品無
constexpr UINT IDS_CONVERGE = 43650;       // 收斂
constexpr UINT IDS_DIVERGE = 43651;        // 發散
constexpr UINT IDS_RESTORE = 43652;        // 回復
constexpr UINT IDS_ONE_DAY = 43653;        // 一日
constexpr UINT IDS_TEN_DAYS = 43654;       // 十日
constexpr UINT IDS_PRICE_TIP = 43660;      // 價位 : %s, 成交量 : %s
constexpr UINT IDS_BAND_TIP = 43661;       // 價位 : %s - %s, 累計成交量 : %s
constexpr UINT IDB_VIEW_BUTTONS = 57;

// Values of CTickModeData::m_pvhFreq
constexpr int ONE_DAY = 1;
constexpr int TEN_DAYS = 2;
constexpr int FINEST_ZOOM = 6;  // the zoom with the most price levels, also used until the user chooses one

// Each zoom doubles the limit: zoom 1 gives 10 levels, zoom 3 gives 10 << 2 = 40 and zoom 6 gives
// 320. Zoom 0 and values out of range count as 6.
int MostLevels(int zoom)
{
    return 10 << ((zoom >= 1 && zoom < FINEST_ZOOM ? zoom : FINEST_ZOOM) - 1);
}

// Reads a price, its number of shares and, for a band of prices, the upper and the lower price.
std::optional<CSession> ReadLevel(const TextRow& texts, const CStockKey& symbol)
{
    if (texts.size() < 2)
        return std::nullopt;
    const auto price = [&](int index) { return symbol.PriceFromDouble(std::atof(texts[index].c_str())); };
    const bool isBand = texts.size() >= 4;
    // Shares become lots: 5000 shares with a lot size of 1000 give a volume of 5. A lot size of 0
    // counts as 1, so that nothing is divided by zero. Without a band, the upper and the lower
    // price equal the price.
    const CSession level{price(0), price(isBand ? 2 : 0), price(isBand ? 3 : 0),
                         std::atof(texts[1].c_str()) / std::max(symbol.GetDBLotSize(), 1)};
    // The price of a spread can be zero or negative, so only other symbols need a price above
    // zero.
    return (level.price > 0 || symbol.IsSpread()) && level.volume > 0 ? std::optional(level) : std::nullopt;
}

}  // namespace

const MessageMap CTickPVHWnd::s_messages{&CTickScrollWnd::s_messages,
                                         {
                                             {Command{ID_CONVERGE}, &CTickPVHWnd::OnConverge},
                                             {Command{ID_DIVERGE}, &CTickPVHWnd::OnDiverge},
                                             {Command{ID_RESTORE}, &CTickPVHWnd::OnRestore},
                                             {Command{ID_ONE_DAY}, &CTickPVHWnd::OnOneDay},
                                             {Command{ID_TEN_DAYS}, &CTickPVHWnd::OnTenDays},
                                         }};

bool CTickPVHWnd::IsSymbolSupported(const CStockAttr& symbol)
{
    return TypeHas(symbol.GetSymbolType(), HasVolumeAtPrice);
}

// Reads the symbol's volumes. If another symbol was shown before, resets the zoom; the first symbol keeps the zoom that
// was loaded with the page.
void CTickPVHWnd::OnSymbolChanged()
{
    // Without a symbol the ID is empty. Removing the symbol resets the zoom as well, since the ID
    // before differs from the empty one.
    const CString id = GetStockKey() ? GetStockKey()->GetID() : CString();
    if (const CString before = std::exchange(m_symbolID, id); !before.empty() && before != id)
        GetModeData().m_pvhZoom = 0;
    Reload();
}

void CTickPVHWnd::OnNyDDataNotify(int event, const NyDNotify& notice, bool changed)
{
    // A changed tick list can affect trades already counted, so everything is read again. Stored
    // data matters only while ten days are shown.
    if (changed && (event == NyDEvent::SymbolTickListChange || (event == NyDEvent::DBDataChange && ShowsTenDays())))
        Reload();
    CTickScrollWnd::OnNyDDataNotify(event, notice, changed);
}

// Takes the first place that holds the point, among those noted with AddTip in the latest Compose.
// Returns its index, or -1 for no tip.
INT_PTR CTickPVHWnd::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const auto found = std::ranges::find_if(m_tipPlaces, [&](const auto& tip) { return tip.first.PtInRect(point); });
    if (found == m_tipPlaces.end() || !HasContent())
        return -1;
    const auto& [place, level] = *found;
    const CStockKey& symbol = *GetStockKey();
    const CString lower = symbol.GetPriceString(level.lower);
    const CString volume = FormatFieldValue(symbol, Field::Volume, level.volume);
    info->rect = place;
    info->uId = found - m_tipPlaces.begin();
    info->lpszText = level.upper == level.lower
                         ? Format(LoadString(IDS_PRICE_TIP), lower, volume)
                         : Format(LoadString(IDS_BAND_TIP), lower, symbol.GetPriceString(level.upper), volume);
    return static_cast<INT_PTR>(info->uId);
}

bool CTickPVHWnd::ShowsTenDays() const
{
    return GetModeData().m_pvhFreq == TEN_DAYS;
}

void CTickPVHWnd::Compose(CBoard& board, const CStockKey& symbol)
{
    // New trades come first, because the levels are made from m_volumes. The old tip places must
    // go before ComposeLevels, which can add new ones.
    TakeNewTrades(symbol);
    m_tipPlaces.clear();
    const std::vector<CSession> levels = m_volumes.GetLevels(MostLevels(GetModeData().m_pvhZoom));
    ComposeLevels(board, symbol, levels);
    if (levels.empty())
        board.AddText(GetContentRect(), LoadString(IDS_NO_TRADES_YET), GetColor(Color::BATitle), GetTextFont(),
                      DT_CENTER);
}

bool CTickPVHWnd::IsWaiting() const
{
    // One day is made from trades alone, so only ten days can wait for stored data.
    return ShowsTenDays() && NyDLacksDBData(GetStockKey()->GetBaseAttr().handle, DBBlock::VolumeByPriceOfTenDays);
}

// Returns the text shown if the symbol has no volumes by price. For TickKind::VolumeTable this text has the name of
// PriceVolumeTable.
CString CTickPVHWnd::GetUnsupportedNotice() const
{
    if (IsSymbolSupported(*GetStockKey()))
        return CTickScrollWnd::GetUnsupportedNotice();
    const int kind = GetKind() == TickKind::VolumeTable ? TickKind::PriceVolumeTable : GetKind();
    return LoadString(IDS_SYMBOL_HAS_NO) + GetTickKindCaption(kind);
}

void CTickPVHWnd::CreateButtons()
{
    constexpr std::pair<UINT, UINT> buttons[] = {{ID_CONVERGE, IDS_CONVERGE},
                                                 {ID_DIVERGE, IDS_DIVERGE},
                                                 {ID_RESTORE, IDS_RESTORE},
                                                 {ID_ONE_DAY, IDS_ONE_DAY},
                                                 {ID_TEN_DAYS, IDS_TEN_DAYS}};
    // Picture numbers start at 1 and follow the order of the array, so moving a button there also
    // changes its picture.
    int picture = 0;
    for (const auto& [id, tipId] : buttons)
        AddButton(id, IDB_VIEW_BUTTONS, ++picture, tipId);
}

void CTickPVHWnd::OnOneDay()
{
    SetPeriod(ONE_DAY);
}

void CTickPVHWnd::OnTenDays()
{
    SetPeriod(TEN_DAYS);
}

// Starts the count anew. With m_volumes emptied but m_tradesRead kept, today's earlier trades
// would be missing; the other way round, they would count twice.
void CTickPVHWnd::Reload()
{
    m_volumes.fnRemoveAll();
    m_tradesRead = 0;
    m_pastHoldsToday = false;
    if (GetStockKey() && ShowsTenDays())
        LoadPastDays(*GetStockKey());
    CheckButton(ID_ONE_DAY, !ShowsTenDays());
    CheckButton(ID_TEN_DAYS, ShowsTenDays());
    OnLevelsReplaced();
    Recompose();
}

void CTickPVHWnd::LoadPastDays(CStockKey& symbol)
{
    symbol.UpdateDBData(DBBlock::VolumeByPrice);
    symbol.UpdateDBData(DBBlock::VolumeByPriceOfTenDays);
    // If the ten-day block carries the trading date, today is already in it and TakeNewTrades adds
    // nothing. Otherwise the other block gives the past days, and today's trades are added to it.
    m_pastHoldsToday = symbol.GetDBDataDate(DBBlock::VolumeByPriceOfTenDays) == symbol.GetTradingDate();
    const int block = m_pastHoldsToday ? DBBlock::VolumeByPriceOfTenDays : DBBlock::VolumeByPrice;
    for (const DBItem& item : symbol.GetDBItems(block)) {
        if (const std::optional<CSession> level = ReadLevel(item.texts, symbol))
            m_volumes.fnAddRange(*level);
    }
}

void CTickPVHWnd::TakeNewTrades(const CStockKey& symbol)
{
    const SharedSeries<Trade>& trades = symbol.GetTrades();
    // Reload sets m_tradesRead to 0, so the loop below reads the new day from its first trade.
    if (trades.size() < m_tradesRead)  // a new day has begun, but its event has not arrived yet
        Reload();
    for (; m_tradesRead < trades.size() && !m_pastHoldsToday; ++m_tradesRead) {
        if (const Trade& trade = trades[m_tradesRead]; trade.volume > 0 && trade.price != NO_VALUE)
            m_volumes.fnReplaceTick(trade.price, trade.volume);
    }
}

// Changes to the nearest zoom with another number of price levels, if there is one.
void CTickPVHWnd::StepZoom(int step)
{
    const int current = GetModeData().m_pvhZoom;
    const auto countAt = [&](int zoom) { return m_volumes.GetLevels(MostLevels(zoom)).size(); };
    // Zooms with the same number of levels are passed over. With 30 prices, zooms 6 to 3 allow 320
    // to 40 levels and show all 30, so a step of -1 from zoom 0 goes on to zoom 2, which allows
    // 20.
    for (int zoom = (current > 0 ? current : FINEST_ZOOM) + step; zoom >= 1 && zoom <= FINEST_ZOOM; zoom += step) {
        if (countAt(zoom) != countAt(current))
            return SetZoom(zoom);
    }
}

// An unchanged zoom does not mark the page, but still calls OnLevelsReplaced, so Restore also
// brings a scrolled table back to its opening position.
void CTickPVHWnd::SetZoom(int zoom)
{
    if (std::exchange(GetModeData().m_pvhZoom, zoom) != zoom)
        GetHost().MarkPageModified(Modified::View);
    OnLevelsReplaced();
    Recompose();
}

// Choosing the stored period again changes nothing. Another period has other price levels, so the
// zoom goes back to 0 before they are read.
void CTickPVHWnd::SetPeriod(int period)
{
    if (std::exchange(GetModeData().m_pvhFreq, period) == period)
        return;
    GetModeData().m_pvhZoom = 0;
    GetHost().MarkPageModified(Modified::View);
    Reload();
}
