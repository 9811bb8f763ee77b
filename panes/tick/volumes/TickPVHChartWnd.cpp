/*
 * Draws the volume at each price as a horizontal bar between a price axis and a volume axis.
 * MakePlot first fixes the price range, the largest volume and the margins for the labels, and the
 * drawing methods all convert prices and volumes to pixels through that plot. The frame comes
 * first and the bars last, so that they lie over the background and the grid lines.
 */
#include "panes/tick/volumes/TickPVHChartWnd.h"

#include "modules/records/StockKey.h"
#include "platform/drawing/Theme.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr int LABEL_GAP = Measure::cellPadding;
constexpr int EDGE = 3;
constexpr int MOST_PRICE_STEPS = 9;
constexpr int THICKEST_BAR = 9;

// Returns the smallest distance between the bars of two prices, in pixels.
int GetRoomForBars(const VolumePlot& plot, const std::vector<CSession>& levels)
{
    // The levels come highest price first and y grows downwards, so the differences are positive.
    // A single level has the whole height of the frame.
    int room = plot.frame.Height();
    for (std::size_t index = 1; index < levels.size(); ++index)
        room = std::min(room, plot.PriceToY(levels[index].price) - plot.PriceToY(levels[index - 1].price));
    return room;
}

}  // namespace

static const TickView<CTickPVHChartWnd> view{TickKind::PriceVolumeChart, CTickPVHWnd::IsSymbolSupported};

void CTickPVHChartWnd::ComposeLevels(CBoard& board, const CStockKey& symbol, std::vector<CSession> levels)
{
    VolumePlot plot = MakePlot(symbol, levels);
    const int line = GetAxisFont().GetHeight();
    const bool hasVolumeAxis = plot.frame.Width() >= 3 * line;
    // MakePlot has kept room on the right for half a volume label. Without that axis the frame
    // takes the room back.
    if (!hasVolumeAxis)
        plot.frame.right = GetContentRect().right;
    AddFrame(board, plot.frame);
    if (levels.empty() || plot.frame.Height() < 2 * line)
        return;
    AddPriceAxis(board, plot, symbol);
    if (hasVolumeAxis)
        AddVolumeAxis(board, plot, symbol);
    AddBars(board, plot, levels);
}

VolumePlot CTickPVHChartWnd::MakePlot(const CStockKey& symbol, const std::vector<CSession>& levels) const
{
    const Quote& quote = symbol.GetQuote();
    VolumePlot plot{.frame = GetContentRect(), .axisMax = GetVolumeAxisMax(GetMaxVolume(levels))};
    plot.topPrice = levels.empty() ? quote.reference : levels.front().price;
    plot.bottomPrice = levels.empty() ? quote.reference : levels.back().price;
    // A single price has no range to draw, so the next price above and below is added, except
    // beyond a daily limit.
    if (levels.size() == 1) {
        if (plot.topPrice != quote.limitUp)
            plot.topPrice = symbol.FindUpperPrice(plot.topPrice);
        if (plot.bottomPrice != quote.limitDown)
            plot.bottomPrice = symbol.FindLowerPrice(plot.bottomPrice);
        // Keeps the range at 1 or more, even if the price is at both limits.
        plot.topPrice = std::max(plot.topPrice, plot.bottomPrice + 1);
    }
    // Only the two end prices are measured; labels in between are taken to be no wider.
    const int priceWidth = std::max(MeasureLabel(symbol.GetPriceString(plot.topPrice)),
                                    MeasureLabel(symbol.GetPriceString(plot.bottomPrice)));
    const int volumeWidth = MeasureLabel(FormatFieldValue(symbol, Field::Volume, plot.axisMax));
    const int line = GetAxisFont().GetHeight() + 1;
    // The end labels are centred on the frame's edges, so half of each sticks out. Below, the
    // volume labels start half a line under the frame and are one line high, which makes one and a
    // half lines.
    plot.frame.DeflateRect(priceWidth + LABEL_GAP, line / 2 + EDGE, volumeWidth / 2 + EDGE, 3 * line / 2 + EDGE);
    plot.inset = THICKEST_BAR / 2 + 2;
    return plot;
}

void CTickPVHChartWnd::AddFrame(CBoard& board, const CRect& frame) const
{
    board.AddBox(frame, GetColor(Color::ChartBorder));
    // The inner box leaves one pixel of the outer one visible as the border.
    board.AddBox(frame.Deflated(1, 1), GetColor(Color::ChartBG));
}

void CTickPVHChartWnd::AddPriceAxis(CBoard& board, const VolumePlot& plot, const CStockKey& symbol) const
{
    const int line = GetAxisFont().GetHeight();
    const auto addLabel = [&](int price) {
        const int y = plot.PriceToY(price);
        const CRect place(GetContentRect().left, y - line / 2, plot.frame.left - LABEL_GAP, y - line / 2 + line);
        board.AddFigure(place, MakeValueCell(symbol, Field::Last, price, GetColors()), GetAxisFont());
    };
    addLabel(plot.topPrice);
    addLabel(plot.bottomPrice);

    const int spread = symbol.FindSpread(plot.topPrice);
    const int range = plot.topPrice - plot.bottomPrice;
    const int slots = std::max(plot.frame.Height() / (line + 1) - 1, 1);
    // Rounds up, so that the labels don't need more slots than there are. A range of 1000 with a
    // spread of 50 has 20 price steps; in 8 slots that gives 3 of them, a step of 150.
    int step = spread * std::max((range / spread + slots - 1) / slots, 1);
    // Limits the axis to MOST_PRICE_STEPS whole steps however high the frame is. In the same
    // example 1000 / 500 + 1 is 3 again, so 150 stays.
    step = std::max(step, spread * (range / (spread * (MOST_PRICE_STEPS + 1)) + 1));
    // Ends a full step below the top price, whose label is already there. `place` advances by the
    // plain step, so adjustments by CheckUpperPrice don't add up.
    for (int place = plot.bottomPrice + step; plot.topPrice - symbol.CheckUpperPrice(place) >= step; place += step) {
        const int price = symbol.CheckUpperPrice(place);
        const int y = plot.PriceToY(price);
        addLabel(price);
        board.AddDottedLine({plot.frame.left + 1, y, plot.frame.right - 1, y + 1}, GetColor(Color::ChartGrid));
    }
}

void CTickPVHChartWnd::AddVolumeAxis(CBoard& board, const VolumePlot& plot, const CStockKey& symbol) const
{
    const int textWidth = MeasureLabel(FormatFieldValue(symbol, Field::Volume, plot.axisMax));
    const int count = GetVolumeLabelCount(plot.axisMax, plot.frame.Width(), textWidth, MeasureLabel("00"));
    const int labelWidth = textWidth + MeasureLabel("00");
    const int top = plot.frame.bottom + GetAxisFont().GetHeight() / 2;
    // `count` is the number of intervals, so there is one label more: with 4 and an axis up to
    // 200, these are 0, 50, 100, 150 and 200. A count of 0 draws none.
    for (int mark = 0; count > 0 && mark <= count; ++mark) {
        const double volume = plot.axisMax * mark / count;
        const int x = plot.VolumeToX(volume);
        board.AddText({x - labelWidth / 2, top, x + labelWidth / 2, top + GetAxisFont().GetHeight()},
                      FormatFieldValue(symbol, Field::Volume, volume), GetColor(Color::PVHChartTitle), GetAxisFont(),
                      DT_CENTER);
        if (mark > 0 && mark < count)
            board.AddDottedLine({x, plot.frame.top + 1, x + 1, plot.frame.bottom - 1}, GetColor(Color::ChartGrid));
    }
}

void CTickPVHChartWnd::AddBars(CBoard& board, const VolumePlot& plot, const std::vector<CSession>& levels)
{
    const int room = GetRoomForBars(plot, levels);
    const int reach = room / 2 + 1;  // a tip opens this far from a bar, because thin bars are hard to hit
    // Leaves space between bars: with a room of 8, half is 2 and the bar is 5 pixels high. With
    // little room it is 0, which still gives one pixel.
    const int half = std::clamp(room / 2, 1, THICKEST_BAR + 1) / 2;  // the height above and below a bar's middle row
    const int left = plot.frame.left + 1;
    CRect current;
    for (const CSession& level : levels) {
        const int y = plot.PriceToY(level.price);
        // Even the smallest volume gets a bar one pixel wide.
        const CRect bar(left, y - half, std::max(plot.VolumeToX(level.volume), left) + 1, y + half + 1);
        board.AddBox(bar, GetColor(Color::PVHChartLine));
        // The tip covers the full width of the frame, so it also opens to the right of a short
        // bar.
        AddTip(CRect(left, y - reach, plot.frame.right, y + reach) & plot.frame, level);
        if (level.Holds(GetStockKey()->GetQuote().last))
            current = bar;
    }
    board.AddBox(current, GetColor(Color::PVHChartCurrentVolume));  // drawn last, so that no other bar covers it
}
