/*
 * Lists prices and their volumes as text, in as many groups side by side as fit. The rows run down
 * one group and go on at the top of the next, so scrolling treats them as one long list.
 * GetTableMetrics settles font, widths and counts before anything is drawn. CTickPVHTableWnd1
 * shows the same table but sorts the levels by volume first.
 */
#include "panes/tick/volumes/TickPVHTableWnd.h"

#include "modules/records/StockKey.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_TRADE = 39001;         // 成交
constexpr UINT IDS_TOTAL_VOLUME = 39006;  // 總量

constexpr int GROUP_MARGINS = 44;
constexpr int FEWEST_ROWS_OF_A_PAGE = 5;  // if groups have fewer rows, a page step scrolls all groups at once

}  // namespace

static const TickView<CTickPVHTableWnd> byPrice{TickKind::PriceVolumeTable, CTickPVHWnd::IsSymbolSupported};
static const TickView<CTickPVHTableWnd1> byVolume{TickKind::VolumeTable, CTickPVHWnd::IsSymbolSupported};

void CTickPVHTableWnd::ComposeLevels(CBoard& board, const CStockKey& symbol, std::vector<CSession> levels)
{
    const auto [font, priceWidth, volumeWidth, groups, rowsPerGroup] = GetTableMetrics(symbol, levels);
    const int count = static_cast<int>(levels.size());
    const int rowsInView = groups * rowsPerGroup;
    // Until a top row is stored, the table starts around the last price. That row can be negative
    // near the start of the list, and `next` is used as an index below, so SetScrollState has to
    // return a row in range.
    int next = SetScrollState(count, rowsInView, m_topRow ? *m_topRow : GetCurrentPriceTopRow(levels, rowsInView));
    // Not stored while the table is empty, so that the first levels to arrive are still centred on
    // the last price.
    if (count > 0)
        m_topRow = next;
    // With 10 rows in each of three groups, a page step of 10 moves every group's rows over by one
    // group. With 4 rows it is 12, all that are in view.
    m_pageStep = rowsPerGroup >= FEWEST_ROWS_OF_A_PAGE ? rowsPerGroup : rowsInView;

    const CRect content = GetContentRect();
    const int groupWidth = content.Width() / groups;
    // A third goes before the price, between the two columns and after the volume: a group of 200
    // with widths of 50 and 60 has 90 spare, 30 for each place.
    const int spare = std::max(groupWidth - priceWidth - volumeWidth, 0);
    const CSize down(0, GetRowHeight());
    for (int group = 0; group < groups; ++group) {
        CRect price(CPoint(content.left + group * groupWidth + spare / 3, content.top), CSize(priceWidth, down.cy));
        CRect volume(CPoint(price.right + spare / 3, content.top), CSize(volumeWidth, down.cy));
        board.AddText(price, LoadString(IDS_TRADE), GetColor(Color::PVHTableTitle), GetTextFont(), DT_RIGHT);
        board.AddText(volume, LoadString(IDS_TOTAL_VOLUME), GetColor(Color::PVHTableTitle), GetTextFont(), DT_RIGHT);
        // `next` is not set back between groups, which is what makes each one continue the one
        // before.
        for (const int end = std::min(next + rowsPerGroup, count); next < end; ++next) {
            price.OffsetRect(down);
            volume.OffsetRect(down);
            AddRow(board, price, volume, levels[next], *font);
        }
    }
}

CTickPVHTableWnd::Metrics CTickPVHTableWnd::GetTableMetrics(const CStockKey& symbol,
                                                            const std::vector<CSession>& levels) const
{
    const CRect content = GetContentRect();
    // Searched for, because the levels may be sorted by volume. For an empty list both are the end
    // iterator and must not be read, hence the check below.
    const auto [lowest, highest] = std::ranges::minmax_element(levels, {}, &CSession::price);
    const auto measure = [&](const CFontRef& font) {
        const auto widthOf = [&](UINT titleId, cstr text) {
            // Titles keep the text font, so only the numbers get narrower when the font is
            // smaller.
            return std::max(GetTextFont().CalcTextSize(LoadString(titleId)).cx, font.CalcTextSize(text).cx);
        };
        int priceWidth = widthOf(IDS_TRADE, ""), volumeWidth = widthOf(IDS_TOTAL_VOLUME, "");
        if (!levels.empty())
            priceWidth = std::max(widthOf(IDS_TRADE, symbol.GetPriceString(lowest->price)),
                                  widthOf(IDS_TRADE, symbol.GetPriceString(highest->price)));
        for (const CSession& level : levels)
            volumeWidth =
                std::max<int>(volumeWidth, font.CalcTextSize(FormatFieldValue(symbol, Field::Volume, level.volume)).cx);
        return Metrics{&font, priceWidth, volumeWidth, 0, 0};
    };
    Metrics metrics = measure(GetDigitFont());
    // One digit's width is the least distance between the columns. The smaller font is tried once,
    // and its widths are used even if they are still too large.
    if (metrics.priceWidth + metrics.volumeWidth + GetDigitFont().GetDigitWidth()
        > content.Width())  // prices and volumes would overlap, so they get a smaller font
        metrics = measure(GetModeData().m_font.GetSmallerFont(FontKind::BoldDigits, 2));
    // One row is taken off for the titles. Both counts are at least 1, since the page layout
    // divides by the number of groups.
    metrics.rowsPerGroup = std::max(content.Height() / GetRowHeight() - 1, 1);
    metrics.groups = std::max(content.Width() / (metrics.priceWidth + metrics.volumeWidth + GROUP_MARGINS), 1);
    return metrics;
}

// The top row that puts the last price in the middle.
int CTickPVHTableWnd::GetCurrentPriceTopRow(const std::vector<CSession>& levels, int rowsInView) const
{
    const int last = GetStockKey()->GetQuote().last;
    const auto found = std::ranges::find_if(levels, [&](const CSession& level) { return level.Holds(last); });
    // With 30 rows in view, a last price in row 50 gives the top row 35. If no level holds the
    // last price, the list starts at its top.
    return found == levels.end() ? 0 : static_cast<int>(found - levels.begin()) - rowsInView / 2;
}

void CTickPVHTableWnd::AddRow(CBoard& board, const CRect& price, const CRect& volume, const CSession& level,
                              const CFontRef& font)
{
    const CStockKey& symbol = *GetStockKey();
    QuoteCell priceCell = MakeValueCell(symbol, Field::Last, level.price, GetColors());
    COLORREF volumeColor = GetPriceColor(GetColors(), &symbol, level.price);
    if (level.Holds(symbol.GetQuote().last)) {
        volumeColor = GetColor(Color::PVHTableCurrentVolume);
        // A cell with a background of its own keeps the text colour that was chosen along with it.
        if (!priceCell.ground)
            priceCell.color = GetColor(Color::PVHTableCurrentPrice);
    }
    board.AddFigure(price, std::move(priceCell), font);
    board.AddText(volume, FormatFieldValue(symbol, Field::Volume, level.volume), volumeColor, font, DT_RIGHT);
    // The joined rectangle also covers the space between price and volume, so the tip has no gap
    // there.
    AddTip(price | volume, level);
}

void CTickPVHTableWnd1::ComposeLevels(CBoard& board, const CStockKey& symbol, std::vector<CSession> levels)
{
    // `levels` is this method's own copy, so sorting it leaves the caller's list as it was.
    SortByVolume(levels);
    CTickPVHTableWnd::ComposeLevels(board, symbol, std::move(levels));
}
