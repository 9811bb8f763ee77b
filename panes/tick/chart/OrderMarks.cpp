/*
 * Lays out an arrow and rows of text for the orders of each side. Buys are placed first and
 * collect in m_marks, so the sales have to find room around them. For each side the oldest orders
 * are dropped until one of four placements fits, and among those that fit, one whose texts leave
 * the price curve free is preferred. If nothing fits, the side gets no marks.
 */
#include "panes/tick/chart/OrderMarks.h"

#include "panes/tick/chart/ChartDay.h"
#include "platform/resources/Resources.h"
#include "ui/style/Colors.h"

namespace {

constexpr int GAP = 2;

struct SideLook {
    UINT text;
    int color;
};

// The look depends on both flags: a filled order is shown as bought or sold, a waiting one as a
// bid or an ask.
SideLook LookOf(const ChartOrder& order)
{
    constexpr SideLook BID{39011, Color::TickBidLine};     // 委買
    constexpr SideLook ASK{39012, Color::TickAskLine};     // 委賣
    constexpr SideLook BOUGHT{40153, Color::TickBuyLine};  // 買
    constexpr SideLook SOLD{40154, Color::TickSellLine};   // 賣
    return order.isFilled ? (order.isBuy ? BOUGHT : SOLD) : (order.isBuy ? BID : ASK);
}

struct Placement {
    bool isAbove;
    bool isRight;
};

class COrderPlacer {
public:
    COrderPlacer(const CChartDay& day, const ChartPlan& plan)
        : m_day(day)
        , m_plan(plan)
        , m_digits(GetMarkFont(day.GetSettings(), ChartMark::Tag))
        , m_words(GetMarkFont(day.GetSettings(), ChartMark::Title))
        , m_rowHeight(std::max(m_digits.GetHeight(), m_words.GetHeight()))
    {
    }

    std::vector<ChartMark> Place()
    {
        PlaceSide(true);
        PlaceSide(false);
        return m_marks;
    }

private:
    void PlaceSide(bool isBuy);
    // An order without a price is placed at the last price of the quote, so its mark moves when
    // the quote does.
    int PriceOf(const ChartOrder& order) const { return order.price.value_or(m_day.GetSymbol().GetQuote().last); }
    std::optional<CPoint> FindOrderPoint(const ChartOrder& order) const;
    std::vector<ChartMark> Stack(std::span<const ChartOrder> orders, CPoint point, Placement placement) const;
    bool Fits(const ChartMark& mark) const;

    const CChartDay& m_day;
    const ChartPlan& m_plan;
    const CFontRef& m_digits;
    const CFontRef& m_words;
    int m_rowHeight;
    std::vector<ChartMark> m_marks;
};

// Places the marks of the buy or sell orders, if possible beside the price line. Drops the oldest orders until all
// marks fit and the first remaining order is in view.
void COrderPlacer::PlaceSide(bool isBuy)
{
    std::vector<ChartOrder> ofSide = m_day.GetOrders();
    std::erase_if(ofSide, [&](const ChartOrder& order) { return order.isBuy != isBuy; });
    // No more rows than the price area can hold are tried: a height of 100 and rows of 14 leave
    // the 7 newest orders. An area lower than one row gives 0, and the loop does not run.
    const std::size_t rows = m_plan.areas[ChartArea::Price].rect.Height() / m_rowHeight;
    // In order of preference. Buys try above right, below right, below left, above left; sales
    // start below right and mirror the rest.
    const Placement placements[] = {{isBuy, true}, {!isBuy, true}, {!isBuy, false}, {isBuy, false}};

    // Dropping the front order also moves the arrow, because the next order's point becomes the
    // anchor of the whole stack.
    for (auto orders = std::span(ofSide).last(std::min(rows, ofSide.size())); !orders.empty();
         orders = orders.subspan(1)) {
        const std::optional<CPoint> point = FindOrderPoint(orders.front());
        if (!point)
            continue;
        std::vector<std::vector<ChartMark>> fitting;
        for (const Placement placement : placements) {
            if (std::vector<ChartMark> marks = Stack(orders, *point, placement);
                std::ranges::all_of(marks, [this](const ChartMark& mark) { return Fits(mark); }))
                fitting.push_back(std::move(marks));
        }
        if (fitting.empty())
            continue;
        // The arrow has no text and is left out of this test, since it points at the price curve
        // and would often touch it.
        const auto isClear = [this](const std::vector<ChartMark>& marks) {
            return std::ranges::none_of(marks, [this](const ChartMark& mark) {
                return !mark.text.empty() && CoversCurve(m_day, m_plan, mark.rect, CurveName::Price);
            });
        };
        const auto clear = std::ranges::find_if(fitting, isClear);
        const std::vector<ChartMark>& marks = clear != fitting.end() ? *clear : fitting.front();
        m_marks.insert(m_marks.end(), marks.begin(), marks.end());
        return;
    }
}

// FindOrderPoint returns the point at which the chart marks an order; nullopt if that is out of view. Orders from
// before the open are marked at the open.
std::optional<CPoint> COrderPlacer::FindOrderPoint(const ChartOrder& order) const
{
    // In the lightning style a place comes from a trade, otherwise from the start of the order's
    // minute: 09:05:42 is second 32742, and 32742 - 42 = 32700 is 09:05:00.
    const int place = m_day.IsLightningStyle() ? m_day.FindTradeForTime(order.time)
                                               : m_day.GetTimeAxis().GetPlace(order.time - order.time % 60);
    if (place < m_plan.places.firstPlace || !m_day.GetRanges().price.Contains(PriceOf(order)))
        return std::nullopt;
    return CPoint(m_plan.places.ToX(place), m_plan.areas[ChartArea::Price].ClampedY(PriceOf(order)));
}

std::vector<ChartMark> COrderPlacer::Stack(std::span<const ChartOrder> orders, CPoint point, Placement placement) const
{
    // The arrow is 2 * wing + 1 pixels wide, an odd number, so its tip can lie exactly on point.x.
    // Digits 7 wide give a wing of 4 and an arrow of 9.
    const int wing = m_digits.GetDigitWidth() / 2 + 1;
    int top = placement.isAbove ? point.y - m_rowHeight : point.y + 1;
    const CRect arrow(point.x - wing, top, point.x + wing + 1, top + m_rowHeight);
    std::vector<ChartMark> marks{
        {placement.isAbove ? ChartMark::ArrowDown : ChartMark::ArrowUp, arrow, {}, LookOf(orders.front()).color}};

    for (const ChartOrder& order : orders) {
        const CString price = m_day.GetSymbol().GetPriceString(PriceOf(order));
        const CString side = LoadString(LookOf(order).text);
        const CSize priceSize(m_digits.CalcTextSize(price).cx + 2 * GAP, m_rowHeight);
        const CSize sideSize(m_words.CalcTextSize(side).cx + GAP, m_rowHeight);
        // On the left each row gets its own start, so that rows of different widths all end at the
        // arrow.
        const int left = placement.isRight ? arrow.right : arrow.left - priceSize.cx - sideSize.cx;
        marks.push_back({ChartMark::Tag, {CPoint(left, top), priceSize}, price, Color::ChartTimeLabel});
        marks.push_back({ChartMark::Title, {CPoint(left + priceSize.cx, top), sideSize}, side, LookOf(order).color});
        // The first row is level with the arrow; later orders move away from the price, upwards or
        // downwards.
        top += placement.isAbove ? -m_rowHeight : m_rowHeight;
    }
    return marks;
}

// True if `mark` overlaps no other mark. A mark with a text must also lie within the price area, an arrow need not.
bool COrderPlacer::Fits(const ChartMark& mark) const
{
    const CRect& area = m_plan.areas[ChartArea::Price].rect;
    return (mark.text.empty() || (mark.rect & area) == mark.rect)
           && std::ranges::none_of(m_marks, [&](const ChartMark& other) { return other.rect.Intersects(mark.rect); });
}

}  // namespace

std::vector<ChartMark> LayoutOrderMarks(const CChartDay& day, const ChartPlan& plan)
{
    return COrderPlacer(day, plan).Place();
}
