// CEffectPaneWnd: the line with the main symbol's newest bar.
#include "app/symbols/SymbolText.h"
#include "modules/utility/Frequency.h"
#include "panes/effect/EffectPaneWnd.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/marks/DrawFunc.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_DOLLARS = 41055;         // 元
constexpr UINT IDS_POINTS = 41056;          // 點
constexpr UINT IDS_LAST = 60066;            // 成交
constexpr UINT IDS_CHANGE = 60067;          // 漲跌
constexpr UINT IDS_CHANGE_PERCENT = 60068;  // 漲幅%
constexpr UINT IDS_VOLUME = 60069;          // 單量
constexpr UINT IDS_TOTAL_VOLUME = 60070;    // 總量

// One group on the line: label, value and unit. The color goes to the value and the triangle,
// while the label and the unit are drawn in the plain text color.
struct TitleItem {
    CString label;
    CString value;
    COLORREF color = 0;
    CString unit{};
    std::optional<COLORREF> ground{};
    std::optional<ArrowDirection> triangle{};
};

// A type in neither list gets an empty text, so its price is shown without a unit.
CString GetPriceUnit(int symbolType)
{
    constexpr int IN_DOLLARS[] = {1, 12}, IN_POINTS[] = {2, 3, 4, 6, 13, 14};
    if (std::ranges::count(IN_DOLLARS, symbolType) > 0)
        return LoadString(IDS_DOLLARS);
    return std::ranges::count(IN_POINTS, symbolType) > 0 ? LoadString(IDS_POINTS) : CString();
}

std::vector<TitleItem> MakeItems(const CStockKey& symbol, const CKBarSeries& bars, const CColorSet& colors)
{
    // The change needs a bar before the newest one. With fewer than two bars the title shows just
    // the name.
    if (bars.GetCount() < 2)
        return {};
    const VELHistData& bar = bars[bars.GetCount() - 1];
    // The reference is the close of the bar before, whatever the frequency: on bars shorter than a
    // day, the change is not measured from the previous day.
    const int reference = bars[bars.GetCount() - 2].close, change = bar.close - reference;
    const COLORREF text = colors.GetColor(Color::Text), trend = GetSignColor(colors, change);

    TitleItem last{LoadString(IDS_LAST), symbol.GetPriceString(bar.close), trend, GetPriceUnit(symbol.GetSymbolType())};
    if (CFrequencyUtility::IsDAdjustD(bars.GetFrequency()))
        last.ground = GetLimitGround(colors, symbol, Field::Last, bar.close);
    // On a limit ground the trend color gives way to the quote color of the same field.
    if (last.ground)
        last.color = GetQuoteFieldColor(colors, &symbol, Field::Last, bar.close);
    // The value carries no sign, because the triangle tells the direction: a fall from 100 to 95
    // shows 5 with a triangle pointing down. An unchanged price has no triangle.
    TitleItem moved{LoadString(IDS_CHANGE), symbol.GetPriceString(std::abs(change)), trend};
    if (change != 0)
        moved.triangle = change > 0 ? ArrowDirection::Up : ArrowDirection::Down;
    // Volumes come from the symbol's fields and not from the bar. Negative values are shown as 0.
    const auto volume = [&](UINT label, int field, COLORREF color) {
        return TitleItem{LoadString(label),
                         FormatFieldValue(symbol, field, std::max(symbol.GetDoubleField(field), 0.0)), color,
                         GetVolumeUnitText(symbol)};
    };
    return {{{}, CTime(bar.date, 0).Format("%Y/%m/%d"), text},
            last,
            moved,
            {LoadString(IDS_CHANGE_PERCENT), CStockAttr::GetPriceChangeRatioString(bar.close, reference), trend},
            volume(IDS_VOLUME, Field::Volume,
                   GetQuoteFieldColor(colors, &symbol, Field::Volume, symbol.GetField(Field::Volume))),
            volume(IDS_TOTAL_VOLUME, Field::TotalVolume, text)};
}

}  // namespace

// Draws the main symbol's name and the figures of its newest bar, as far as they fit.
void CEffectPaneWnd::DrawTitleBar(CDC& dc)
{
    const CEffectModeData& settings = Settings();
    const CColorSet& colors = GetColorSet();
    const CFont& words = settings.GetLargerFont(FontKind::Text).GetFont();
    const CFont& digits = settings.GetLargerFont(FontKind::Digits).GetFont();
    const CEffectCompareWnd::Curve* main = m_chart.GetMainCurve();
    cstr id = settings.m_symbolID;

    const ScopedState state(dc);
    dc.SetBkMode(TRANSPARENT);
    // The label is rebuilt at each drawing and comes before the test for a main curve, so the name
    // appears even while there are no bars to read.
    m_name = {id, main ? main->symbol.get() : nullptr,
              GetSymbolDisplayText(id, settings.m_showSymbolID ? ShownId::Yes : ShownId::No), words, m_titleBar};
    m_name.Draw(*this, dc, colors, GetSymbolNameColor(id, &colors), m_isNameHovered);
    if (!main)
        return;

    const int gap = digits.GetTextWidth("9");
    int x = m_name.GetRight() + gap;
    // Reserves the next piece of the line: the rectangle starts at the old x, and x moves on by
    // its width. The order of the calls is therefore the order on the screen.
    const auto take = [&](CSize size) {
        return CRect(CPoint(std::exchange(x, x + size.cx), m_titleBar.Centered(size).top), size);
    };
    const auto write = [&](cstr text, const CFont& font, COLORREF color, std::optional<COLORREF> ground = {}) {
        const CRect rect = take(font.GetTextExtent(text));
        if (ground)
            dc.FillSolidRect(rect, *ground);
        dc.SetFont(font);
        dc.SetTextColor(color);
        dc.TextOut(rect.left, rect.top, text);
    };
    for (const TitleItem& item : MakeItems(*main->symbol, main->bars, colors)) {
        // The triangle takes two thirds of the digits' height, 10 pixels for 15. It is 0 when
        // there is none, so the width sum below needs no separate case.
        const int triangle = item.triangle ? digits.GetHeight() * 2 / 3 : 0;
        // The whole item is measured before any of it is drawn, so none is cut in the middle. With
        // x at 300, 40 for label and unit, 4 for the half gap, 10 for the triangle and 50 for the
        // value, the end is 404, which is too much for a bar that ends at 400. The first item that
        // does not fit also ends the line for those after it, even shorter ones.
        if (x + words.GetTextWidth(item.label + item.unit) + gap / 2 + triangle + digits.GetTextWidth(item.value)
            > m_titleBar.right)
            break;
        write(item.label, words, colors.GetColor(Color::Text));
        x += gap / 2;
        if (item.triangle)
            CDrawFunc::DrawTriangle(dc, *item.triangle, item.color, take({triangle, triangle}));
        write(item.value, digits, item.color, item.ground);
        write(item.unit, words, colors.GetColor(Color::Text));
        x += gap;
    }
}
