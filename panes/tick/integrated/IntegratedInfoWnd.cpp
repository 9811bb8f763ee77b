// The integrated views: asks at the upper right and bids at the lower left, with two charts or two panels of figures
// beside them.
#include "panes/tick/TickKinds.h"
#include "panes/tick/chart/TickChartWnd.h"
#include "panes/tick/integrated/PaneKWnd.h"
#include "panes/tick/quote/BookLayout.h"
#include "panes/tick/quote/TickQuoteWnd.h"
#include "platform/drawing/DC.h"

namespace {

// The tick chart at the lower right of the integrated view. It adapts a copy of the settings, so
// the pane's own settings stay as the user chose them.
class CPaneChartWnd : public CTickChartWnd {
public:
    PaneKind GetPaneKind() const override { return PaneKind::Plain; }

protected:
    void AdaptSettings(CTickModeData& copy) const override
    {
        const CTickModeData& pane = GetModeData();
        // The reset comes first, so that the line, label, scale and percent settings taken from
        // the pane below are the ones that stand.
        copy.ResetChartToPlain();
        copy.m_volume = VolumeDisplay::None;
        copy.m_lineWidth = pane.m_lineWidth;
        copy.m_lineColor = pane.m_lineColor;
        copy.m_yLabel = pane.m_yLabel;
        copy.m_yScale = pane.m_yScale;
        copy.m_percent = pane.m_percent;
    }
};

// Makes the font smaller until all levels of one side fit into `height`.
CFontSize FitBook(CFontSize font, int height)
{
    constexpr int smallestSize = 12;
    // The loop works entirely in its condition: Shrink() comes last, so a font that fits or is
    // already at the smallest size is left alone. With five levels and a height of 85 it goes on
    // until the bold digits are at most 17 high. It also ends when Shrink() returns false, so the
    // result may still be too tall; Compose() then shows fewer levels.
    while (height < BOOK_LEVELS * font.GetFont(FontKind::BoldDigits).GetHeight() && font.GetSize() > smallestSize
           && font.Shrink()) {
    }
    return font;
}

// The bids or the asks of an integrated view. The best price is the one nearest to the other side.
class CPaneBABaseWnd : public CTickBoardWnd {
public:
    explicit CPaneBABaseWnd(Book::Side side)
        : m_side(side)
    {
    }

protected:
    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        const CRect room = GetClientRect().Deflated(SIDE_MARGIN, 1);
        const CFontSize font = FitBook(GetModeData().m_font, room.Height());
        const CFontRef& digits = font.GetFont(FontKind::BoldDigits);
        // Each level gets an equal share of the height, but never less than its digits need and at
        // most one and a half normal rows. With five levels, 16 high digits and normal rows of 18,
        // a room of 100 gives rows of 20, and a room of 60 gives 16 instead of 12.
        const int rowHeight = std::clamp(room.Height() / BOOK_LEVELS, digits.GetHeight(), GetRowHeight() * 3 / 2);
        // Only whole rows count, so 60 / 16 shows three levels. One level remains even if the room
        // is lower than a row.
        const int levels = std::clamp(room.Height() / rowHeight, 1, BOOK_LEVELS);
        // Spare height goes to the outer edge: asks are pushed down and bids start at the top, so
        // that the two best prices meet at the middle of the view. Five rows of 18 in a room from
        // 0 to 100 put the asks at 10.
        const int top = m_side == Book::Asks ? room.bottom - levels * rowHeight : room.top;
        CBookLayout(board, symbol, ReadBook(symbol), {GetColors(), font.GetFont(FontKind::Text), digits})
            .AddQueue({room.left, top, room.right, top + rowHeight}, m_side, levels);
    }

private:
    Book::Side m_side;
};

// A single column of figures. Its fields are fixed at construction and do not depend on the
// symbol.
class CPaneInfoWnd : public CTickQuoteWnd {
public:
    explicit CPaneInfoWnd(std::vector<int> fields)
        : m_fields(std::move(fields))
    {
    }

protected:
    PanelLayout MakeLayout(const CStockKey&) const override
    {
        return {.upper = m_fields, .columns = 1, .isSpread = true};
    }

private:
    std::vector<int> m_fields;
};

// Holds the four views, passes changes and data notices on to them and decides where they stand.
// It draws only the frame itself.
class CIntegratedInfoWnd : public CTickChildWnd {
public:
    CIntegratedInfoWnd()
        : CIntegratedInfoWnd(std::make_unique<CPaneKWnd>(), std::make_unique<CPaneChartWnd>())
    {
    }

    void OnSymbolChanged() override { Tell(&CTickChildWnd::OnSymbolChanged); }
    void OnFontChanged() override { Tell(&CTickChildWnd::OnFontChanged); }
    void OnColorSetChanged() override { Tell(&CTickChildWnd::OnColorSetChanged); }

    void OnShowContent(bool shown) override
    {
        for (const auto& view : m_views)
            view->OnShowContent(shown);
        // Arrange() also sets the visibility of the views, which depends on HasContent().
        Arrange();
    }

    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override
    {
        for (const auto& view : m_views)
            view->OnNyDDataNotify(event, notice, changed);
        // Other events leave the places alone. An event that restarts the symbol may bring another
        // limit or last price, and with it another overlap.
        if (changed && RestartsSymbol(event))
            Arrange();
    }

protected:
    // `gap` is the space between these two views and the bids and asks.
    CIntegratedInfoWnd(std::unique_ptr<CTickChildWnd> topLeft, std::unique_ptr<CTickChildWnd> bottomRight, int gap = 0)
        : m_gap(gap)
        , m_views{std::move(topLeft), std::make_unique<CPaneBABaseWnd>(Book::Asks),
                  std::make_unique<CPaneBABaseWnd>(Book::Bids), std::move(bottomRight)}
    {
    }

    void Draw(CDC& dc) override { dc.FrameSolidRect(GetClientRect(), GetColors().GetColor(Color::ChartBorder)); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    int OnCreate(CREATESTRUCT* cs)
    {
        // In the order of m_views. Both the asks and the bids are created as TickKind::Quote.
        constexpr int KINDS[] = {TickKind::KChart, TickKind::Quote, TickKind::Quote, TickKind::Chart};
        for (size_t index = 0; index < m_views.size(); ++index)
            if (!m_views[index]->CreateChild(this, KINDS[index]))
                return -1;
        // The views are created before the base class handles the message. A -1 from either step
        // makes Windows give up the creation of the whole view.
        return CTickChildWnd::OnCreate(cs);
    }

    void Tell(void (CTickChildWnd::*change)())
    {
        // The call through the member pointer is still virtual, so each view runs its own
        // override. The views hear of the change before they are placed anew.
        for (const auto& view : m_views)
            (*view.*change)();
        Arrange();
    }

    // Bids and asks overlap by the width of a price, so that all ten prices stand in one column.
    void Arrange()
    {
        const CStockKey* symbol = GetStockKey();
        // The higher of limit-up and last price stands for the widest price to expect. Without a
        // symbol only the spare digit added below is measured.
        const CString price =
            symbol ? symbol->GetPriceString(std::max(symbol->GetQuote().limitUp, symbol->GetQuote().last)) : "";
        const auto [left, top, right, bottom] = GetClientRect().Deflated(1, 1);
        // The 2 is what the bids and asks lose to their margins of 1 above and below, so the price
        // is measured in the font that these views choose for such a height.
        const CFontSize font = FitBook(GetModeData().m_font, (bottom - top) / 2 - 2);
        // Half the width goes to each side of the middle. A text 60 wide gives 30: around x = 300
        // the asks start at 270 and the bids end at 330, which leaves a common strip of 60.
        const int overlap = font.GetFont(FontKind::BoldDigits).CalcTextSize(price + "9").cx / 2;
        const int x = (left + right) / 2, y = (top + bottom) / 2;
        // The other two views keep clear of that strip and of the gap. In the example, a gap of 20
        // ends the upper left view at 250 and starts the lower right one at 350.
        const CRect places[] = {{left, top, x - overlap - m_gap, y},
                                {x - overlap, top, right, y},
                                {left, y, x + overlap, bottom},
                                {x + overlap + m_gap, y, right, bottom}};
        for (size_t index = 0; index < m_views.size(); ++index) {
            m_views[index]->MoveWindow(places[index]);
            // In a narrow window a place can have no width left, and its view is then hidden.
            // SW_SHOWNA shows a view without activating it.
            m_views[index]->ShowWindow(HasContent() && !places[index].IsRectEmpty() ? SW_SHOWNA : SW_HIDE);
        }
        Invalidate();
    }

    const int m_gap;
    std::array<std::unique_ptr<CTickChildWnd>, 4> m_views;  // upper left, upper right, lower left, lower right
};

const MessageMap CIntegratedInfoWnd::s_messages{&CTickChildWnd::s_messages,
                                                {
                                                    {WM_CREATE, &CIntegratedInfoWnd::OnCreate},
                                                    {WM_SIZE, &CIntegratedInfoWnd::Arrange},
                                                }};

// The same arrangement with six figures in either corner instead of the charts, kept 20 away from
// the bids and asks.
class CIntegratedInfoTwoWnd : public CIntegratedInfoWnd {
public:
    CIntegratedInfoTwoWnd()
        : CIntegratedInfoWnd(
            std::make_unique<CPaneInfoWnd>(std::vector<int>{Field::Last, Field::Change, Field::ChangePercent,
                                                            Field::Volume, Field::TotalVolume, Field::Time}),
            std::make_unique<CPaneInfoWnd>(std::vector<int>{Field::High, Field::Low, Field::Open, Field::Average,
                                                            Field::Amplitude, Field::TradedValue}),
            20)
    {
    }
};

// The condition given to both views below: true for the four listed types and false for any other.
bool HasQueues(const CStockAttr& symbol)
{
    constexpr int TYPES[] = {SymbolType::Stock, SymbolType::Futures, SymbolType::Option, SymbolType::ForeignStock};
    return std::ranges::count(TYPES, symbol.GetSymbolType()) > 0;
}

const TickView<CIntegratedInfoWnd> withCharts{TickKind::Integrated, HasQueues};
const TickView<CIntegratedInfoTwoWnd> withFigures{TickKind::IntegratedTwo, HasQueues};

}  // namespace
