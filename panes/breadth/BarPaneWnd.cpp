/*
 * Shows a bar for each light that is switched on. Subscribe turns the chosen ids into m_bars and
 * follows their data, and LayOut then gives those bars their rectangles, which painting, tool tips
 * and market events all use. The numbers aren't kept here: they are read anew through Read
 * whenever a bar is painted or a tip is wanted. A market event therefore only has to invalidate
 * the bars it concerns. The menu commands change m_select, from which the bars are built again.
 */
#include "panes/breadth/BarPaneWnd.h"

#include "panes/breadth/Plot.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDM_BAR_PANE = 8301;
constexpr UINT IDS_LIGHTS = 40157;  // 指示燈

constexpr int TIP_DELAY_MS = 1000;
constexpr int WIDEST_TIP = 32767;      // in pixels; so wide that only the text's own line breaks count
constexpr int LEAST_BAR_LETTERS = 11;  // in letters: with less room beside the titles, the bars stand below them
// LayOut stops shrinking the font at this size, even if the bars still don't fit.
constexpr int SMALLEST_EASY_SIZE = 14;

// The sheet gets this function rather than its result. GetAllBarIDs reads a table that is itself
// filled at program start, so a call from a static initializer in this file could find it empty.
std::vector<SettingsPage> MakePages()
{
    ChoiceItems bars;
    for (const int id : GetAllBarIDs())
        bars.emplace_back(id, GetBarNameID(id));
    return {{IDS_GENERAL_PAGE,
             {CheckField(IDS_SHOW_PANE_TITLE, &CBarModeData::m_showTitle),
              OrderedField(IDS_LIGHTS, &CBarModeData::m_barIDs, &CBarModeData::m_select, bars), FontField()}}};
}

constexpr UINT IDS_WINDOW_TYPE = 36003;  // 市場指示燈
const WindowType<CBarModeData, CBarPaneWnd> windowType(IDS_WINDOW_TYPE);
const SettingsSheet sheet{PaneMode::Bar, MakePages};

}  // namespace

const SettingsTable<CBarModeData> CBarModeData::s_settings{
    {"ShowTitle", &CBarModeData::m_showTitle, Required},
    {"BarID", &CBarModeData::m_barIDs, Required},
    {"Select", &CBarModeData::m_select, Required},
};

const MessageMap CBarPaneWnd::s_messages{
    &CMarketPaneWnd::s_messages,
    {
        {Command{ID_FIRST_LIGHT, ID_LAST_LIGHT}, &CBarPaneWnd::OnLight},
        {UpdateCommand{ID_FIRST_LIGHT, ID_LAST_LIGHT}, &CBarPaneWnd::OnUpdateLight},
    }};

CBarPaneWnd::CBarPaneWnd()
    : CMarketPaneWnd(IDM_BAR_PANE)
{
}

void CBarPaneWnd::AdjustContextMenu(CMenu* menu)
{
    CMenu& lights = menu->InsertPopup(1, LoadString(IDS_LIGHTS));
    // A command stands for a place in m_barIDs, so this loop must go through the list in the order
    // that OnLight and OnUpdateLight index it. The command range has 61 places; ids beyond them
    // get no menu item.
    for (UINT command = ID_FIRST_LIGHT; const int id : Settings().m_barIDs) {
        if (command <= ID_LAST_LIGHT)
            lights.AppendMenu(MF_STRING, command++, LoadString(GetBarNameID(id)));
    }
}

INT_PTR CBarPaneWnd::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    // Bars without room have an empty rectangle, which contains no point, so they never give a
    // tip.
    const auto bar = std::ranges::find_if(m_bars, [&](const Bar& one) { return one.rect.PtInRect(point); });
    if (bar == m_bars.end())
        return -1;
    if (info)
        *info = {m_hWnd, static_cast<UINT_PTR>(bar->id), bar->rect, DescribeBar(bar->name, Read(*bar))};
    return bar->id;
}

void CBarPaneWnd::CreateChildren()
{
    m_tips.Create(this);
    m_tips.SetDelayTime(TTDT_INITIAL, TIP_DELAY_MS);
    // A tool tip breaks its text into lines only after a maximum width has been set.
    m_tips.SetMaxTipWidth(WIDEST_TIP);
    m_tips.AddHitTestTool(this);
}

void CBarPaneWnd::Subscribe()
{
    m_bars.clear();
    for (const int id : Settings().m_barIDs) {
        // Ids that stand for no bar are dropped here, which keeps the precondition of ReadBar for
        // everything in m_bars. The bars follow the order of m_barIDs, not the order in which they
        // were switched on.
        if (GetBarTickKind(id) < 0 || std::ranges::count(Settings().m_select, id) == 0)
            continue;
        m_bars.push_back({id, LoadString(GetBarNameID(id))});
        Follow(GetBarSymbol(id), {GetBarTickKind(id)});
    }
}

void CBarPaneWnd::OnMarketEvent(int /*event*/, const NyDNotify& notice, bool isMine)
{
    if (!isMine)
        return;
    for (const Bar& bar : m_bars) {
        // Several bars can share one symbol, so the series must match too. New values don't move
        // anything, and repainting the bar's own rectangle is enough.
        if (EqualsNoCase(notice.symbol, GetBarSymbol(bar.id))
            && notice.As<SeriesDetail>().Touches(GetBarTickKind(bar.id)))
            InvalidateRect(bar.rect);
    }
}

// Places the bars. In a low window the gaps between them get smaller, then the font.
void CBarPaneWnd::LayOut()
{
    const int bottom = GetClientRect().bottom;
    // Starts from the user's font each time, so that the text grows again when the window does.
    // The conditions run in order: normal gaps, then gaps of one pixel, then a smaller font with
    // normal gaps again. PlaceBars stores the rectangles as it measures, so the last call made is
    // the layout that stays.
    m_font = Settings().m_font;
    while (PlaceBars(Measure::cellPadding) > bottom && PlaceBars(1) > bottom && m_font.GetSize() > SMALLEST_EASY_SIZE
           && m_font.Shrink()) {
    }
    Invalidate();
}

// Returns the bottom of the last bar.
int CBarPaneWnd::PlaceBars(int gap)
{
    const CFontRef& font = m_font.GetFont(FontKind::Text);
    const int letter = 2 * font.GetCjkWidth(), height = font.GetHeight();
    const int width = GetClientRect().Width();
    int titleWidth = 0;
    for (const Bar& bar : m_bars)
        titleWidth = std::max(titleWidth, font.CalcTextSize(bar.name).cx + Measure::cellPadding);
    // One decision for all bars, taken from the widest title, so that the bars keep a common left
    // edge.
    m_areTitlesAbove = titleWidth + LEAST_BAR_LETTERS * letter > width;

    const int margin = letter + Measure::cellPadding;
    // The space above the first bar is at most 2 pixels, however large the gap is.
    int top = std::min(gap, 2);
    for (Bar& bar : m_bars) {
        int left = margin;
        bar.titleRect = {};
        if (Settings().m_showTitle && m_areTitlesAbove) {
            bar.titleRect = {0, top, width, top + height};
            top += height;
        } else if (Settings().m_showTitle) {
            bar.titleRect = {Measure::cellPadding, top, titleWidth, top + height};
            left += titleWidth + letter / 2;
        }
        bar.rect = {left, top, width - margin, top + height};
        // A bar no wider than one letter is not drawn at all; PaintContent and OnToolHitTest both
        // rely on the empty rectangle.
        if (bar.rect.Width() <= letter)
            bar.rect = {};
        top += height + gap;
    }
    // Takes off the gap added after the last bar. With a height of 20, a gap of 1 and no titles,
    // two bars take 1 to 21 and 22 to 42, and the result is 42. Without bars it is zero or less,
    // which always fits.
    return top - gap;
}

void CBarPaneWnd::PaintContent(CDC* dc)
{
    for (const Bar& bar : m_bars) {
        dc->SetFont(m_font.GetFont(FontKind::Text).GetFont());
        dc->SetBkMode(TRANSPARENT);
        dc->SetTextColor(GetTitleColor(GetBarSymbol(bar.id)));
        if (!bar.titleRect.IsRectEmpty())
            dc->DrawText(bar.name, bar.titleRect, DT_CELL | (m_areTitlesAbove ? DT_CENTER : DT_LEFT));
        // After a market event mostly single bars are invalid; the others are skipped before their
        // values are read.
        if (!bar.rect.IsRectEmpty() && dc->RectVisible({0, bar.rect.top, GetClientRect().right, bar.rect.bottom}))
            DrawRatioBar(*dc, bar.rect, Read(bar));
    }
}

// Shows or hides the light that was chosen in the menu. The last visible one can't be hidden.
void CBarPaneWnd::OnLight(UINT command)
{
    CBarModeData& settings = Settings();
    // The subtraction is unsigned, so a command below the range would become a huge number and be
    // refused as well.
    if (command - ID_FIRST_LIGHT >= settings.m_barIDs.size())
        return;
    const int id = settings.m_barIDs[command - ID_FIRST_LIGHT];
    // If nothing was erased, the light was off and is switched on. If erasing left the list empty,
    // the light is put back: with {3}, choosing 3 gives {3} again.
    if (std::erase(settings.m_select, id) == 0 || settings.m_select.empty())
        settings.m_select.push_back(id);
    Resubscribe();
    SetPageModified(Modified::Settings);
}

void CBarPaneWnd::OnUpdateLight(CCmdUI* item)
{
    const std::size_t place = item->m_nID - ID_FIRST_LIGHT;
    const CBarModeData& settings = Settings();
    item->SetCheck(place < settings.m_barIDs.size() && std::ranges::count(settings.m_select, settings.m_barIDs[place]));
}

BarReading CBarPaneWnd::Read(const Bar& bar) const
{
    return ReadBar(bar.id, m_pool.GetPoolStockKey(GetBarSymbol(bar.id)));
}

void CBarPaneWnd::DrawRatioBar(CDC& dc, const CRect& outer, const BarReading& reading) const
{
    dc.FillSolidRect(outer, GetColorSet().GetColor(Color::BarBorder301));
    CRect main = outer.Deflated(1, 1), reference = main;
    // The thin reference band takes a third of the height: above the main band for Window, below
    // it for Snapshot. DescribeBar lists the rows in the same order, from top to bottom. With a
    // height of 18 and Window, the reference covers 1 to 6 and the main band 7 to 17; the pixel
    // between them keeps the border colour.
    if (reading.pairing == BarReading::Pairing::Window) {
        main.top += outer.Height() / 3;
        reference.bottom = main.top - 1;
    } else {
        main.bottom -= outer.Height() / 3;
        reference.top = main.bottom + 1;
    }
    DrawSegments(dc, reference, reading.reference, reading.segmentCount);
    DrawSegments(dc, main, reading.main, reading.segmentCount);

    const CPlotPainter painter(dc, GetColorSet(), m_font.GetFont(FontKind::Text));
    painter.DrawLeftLabel(LoadString(reading.leftLabelId), outer, outer.CenterPoint().y, Color::PriceNormal);
    painter.DrawRightLabel(LoadString(reading.rightLabelId), outer.Deflated(2, 0), outer.CenterPoint().y,
                           Color::PriceNormal);
}

void CBarPaneWnd::DrawSegments(CDC& dc, const CRect& band, const BarRow& row, int segmentCount) const
{
    constexpr int OF_TWO[] = {Color::ChartPriceDown, Color::ChartPriceUp};
    constexpr int OF_FIVE[] = {Color::BarDownLimit, Color::ChartPriceDown, Color::BarEqual, Color::ChartPriceUp,
                               Color::BarUpLimit};
    // Without values there are no shares to draw, so the band shows a plain background.
    if (row == BarRow{})
        return dc.FillSolidRect(band, GetColorSet().GetColor(Color::BarBG));
    const std::array<int, 5> ends = GetSegmentEnds(row, segmentCount);
    for (int segment = 0, left = band.left; segment < segmentCount; ++segment) {
        const int right = band.left + ends[segment] * band.Width() / 10000;
        // A segment without a value or without room leaves `left` as it is, so the next one starts
        // there and no gap appears.
        if (row[segment] == 0 || right <= left)
            continue;
        dc.FillSolidRect({left, band.top, right, band.bottom},
                         GetColorSet().GetColor(segmentCount == 2 ? OF_TWO[segment] : OF_FIVE[segment]));
        // Leaves one pixel of the border colour between segments. In a band of 200 pixels from 0,
        // ends of 2500 and 10000 give 0 to 50 and 51 to 200.
        left = right + 1;
    }
}
