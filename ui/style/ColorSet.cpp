/*
 * Supplies the colours, style sheets, chart styles and mouse cursors that belong to a style. The
 * XML resource is read once, at the first call of Table(), into a constant table that all
 * CColorSet objects share. GetStyleColor then adapts the colours for rising and falling prices to
 * the user's scheme. That scheme is looked up at each call, so changing it needs no reloading.
 */
#include "ui/style/ColorSet.h"

#include "app/settings/SysParam.h"
#include "modules/xml/XmlDoc.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Wnd.h"
#include "ui/style/ChartStyle.h"

#include <utility>

namespace {

constexpr UINT IDR_COLOR_SETS = 141;
// Entries with these two numbers carry text in BlockData. ReadStyle tests for them before it takes
// a number as that of a colour.
constexpr int CSS_ENTRY = 370;
constexpr int CHART_STYLE_ENTRY = 382;

// Ids of the mouse cursors for the black style. The blue style has others, and all remaining styles share a third kind.
constexpr UINT IDCUR_CROSS_ON_BLACK = 992;
constexpr UINT IDCUR_ALT_ON_BLACK = 996;
constexpr UINT IDCUR_FIRST_TOOL_ON_BLACK = 1401;
constexpr UINT TOOL_CURSORS_APART = 50;

struct Style {
    // Colours that the resource does not define stay 0, which is black.
    std::array<COLORREF, Color::Count> colors{};
    CString css;
    CString chartStyle;
};

struct StyleTable {
    bool isLoaded = false;
    std::array<Style, colorStyleCount> styles;
    std::array<std::vector<COLORREF>, 3> palettes;
};

bool IsStyle(int style)
{
    return style >= 0 && style < colorStyleCount;
}

Style ReadStyle(pugi::xml_node colorSet)
{
    Style style;
    for (const auto entry : colorSet.children("color")) {
        const int number = entry.attribute("ID").as_int(-1);
        const auto red = entry.attribute("R"), green = entry.attribute("G"), blue = entry.attribute("B");
        if (number == CSS_ENTRY)
            style.css = entry.child("BlockData").text().get();
        else if (number == CHART_STYLE_ENTRY)
            style.chartStyle = entry.child("BlockData").text().get();
        else if (number >= 0 && number < Color::Count && red && green && blue)
            style.colors[number] = RGB(red.as_int(), green.as_int(), blue.as_int());
    }
    return style;
}

// Reads the colours of a palette. Each row lists several, in the form "(r,g,b),(r,g,b) ...".
std::vector<COLORREF> ReadPalette(pugi::xml_node list)
{
    std::vector<COLORREF> palette;
    for (const auto row : list.children("Color")) {
        // "(1,2,3),(4,5,6)" gives six parts, from "(1" to "6)". Three at a time make a colour, and
        // an incomplete group at the end is dropped.
        auto parts = Split(row.attribute("RGB").value(), ',');
        for (std::size_t i = 0; i + 2 < parts.size(); i += 3)
            palette.push_back(RGB(ToInt(parts[i].TrimLeft(" ({")), ToInt(parts[i + 1]), ToInt(parts[i + 2])));
    }
    return palette;
}

StyleTable ReadStyleTable()
{
    StyleTable table;
    CXmlDoc document;
    table.isLoaded = document.LoadString(LoadRawResource(IDR_COLOR_SETS)).has_value();
    for (const auto colorSet : document.GetRoot().children("Colorset")) {
        if (const int style = colorSet.attribute("style").as_int(-1); IsStyle(style))
            table.styles[style] = ReadStyle(colorSet);
    }
    auto list = document.GetRoot().child("SelectSymbolColor").child("List");
    for (auto& palette : table.palettes)
        palette = ReadPalette(std::exchange(list, list.next_sibling("List")));
    return table;
}

const StyleTable& Table()
{
    // Initialised only once, even if several threads arrive together. References into it stay
    // valid until the program ends.
    static const StyleTable table = ReadStyleTable();
    return table;
}

// Pairs of colours for rising and falling prices. They are exchanged if the user wants it so.
constexpr std::pair<int, int> upAndDown[] = {{Color::PriceUp, Color::PriceDown},
                                             {Color::PriceUpLimitBK, Color::PriceDownLimitBK},
                                             {Color::ChartPriceUp, Color::ChartPriceDown},
                                             {Color::VolumeDiffUp, Color::VolumeDiffDown},
                                             {Color::KChartBarPriceUp, Color::KChartBarPriceDown},
                                             {Color::KChartBarPriceUp, Color::KChartBar3},
                                             {Color::BarUpLimit, Color::BarDownLimit},
                                             {Color::BarBid, Color::BarAsk},
                                             {Color::TickChartMax, Color::TickChartMin},
                                             {Color::QuoteToolTipSuspendUpBG, Color::QuoteToolTipSuspendDownBG}};

COLORREF ByUpDownScheme(const Style& style, int number)
{
    // The first pair with the number counts. KChartBarPriceUp is in two pairs and is exchanged
    // with KChartBarPriceDown, while KChartBar3 finds its partner in the later pair.
    for (const auto& [up, down] : upAndDown) {
        if (number == up || number == down)
            return CColorSet::OfTrend(number == up, style.colors[up], style.colors[down]);
    }
    return style.colors[number];
}

std::optional<COLORREF> ChosenColor(const UserColors& colors, int id, int style)
{
    const auto found = colors.find(id);
    return found == colors.end() ? std::nullopt : found->second[style];
}

UINT CursorKindOf(int style)
{
    return std::min(style, 2);
}

}  // namespace

void CColorSet::ApplyStyle(int style)
{
    m_selectedStyle = IsStyle(style) ? style : STYLE_BLACK;
}

void CColorSet::SetStyleOverride(std::optional<int> style)
{
    // An override other than black counts as white; no value removes the override.
    m_overrideStyle = style && *style != STYLE_BLACK ? STYLE_WHITE : style;
}

COLORREF CColorSet::GetStyleColor(int number, int style)
{
    if (!IsStyle(style) || number < 0 || number >= Color::Count)
        return 0;
    const Style& colors = Table().styles[style];
    // The table holds the colours for RedUp. The other schemes go through the pairs.
    return GetSysParam().UpDownColors == SysParamValues::UpDownScheme::RedUp ? colors.colors[number]
                                                                             : ByUpDownScheme(colors, number);
}

COLORREF CColorSet::OfTrend(bool isUp, COLORREF up, COLORREF down)
{
    const SysParamValues& chosen = GetSysParam();
    if (chosen.UpDownColors == SysParamValues::UpDownScheme::Own)
        return isUp ? chosen.UpColor : chosen.DownColor;
    // With RedUp each trend gets its own colour. In the remaining scheme the right side is false,
    // so a rising price gets `down` and a falling one `up`.
    return isUp == (chosen.UpDownColors == SysParamValues::UpDownScheme::RedUp) ? up : down;
}

COLORREF CColorSet::GetSeriesColor(int series) const
{
    if (series < 0 || series >= SERIES_COLOR_COUNT)
        series = SERIES_COLOR_COUNT - 1;
    // The ids lie in two separate runs: series 12 is Benchmark10 + 2.
    return GetColor(series < 10 ? Color::Benchmark0 + series : Color::Benchmark10 + series - 10);
}

std::optional<COLORREF> CColorSet::GetFieldColor(int field) const
{
    return ChosenColor(GetSysParam().FieldColor, field, GetStyle());
}

COLORREF CColorSet::GetSymbolClassColor(int colorClass) const
{
    return ChosenColor(GetSysParam().SymbolColor, colorClass, GetStyle()).value_or(GetColor(Color::SymbolIDName));
}

COLORREF CColorSet::ReadableOn(COLORREF ground, COLORREF chosen) const
{
    constexpr double leastContrast = 2;
    // Below this ratio the chosen colour would hardly stand out from its ground, so the style's
    // text colour replaces it.
    return ContrastRatio(ground, chosen) < leastContrast ? GetColor(Color::Text) : chosen;
}

const CString& CColorSet::GetCSSText() const
{
    return Table().styles[GetStyle()].css;
}

const CString& GetChartStyleText(const CColorSet& colors)
{
    return Table().styles[colors.GetStyle()].chartStyle;
}

UINT CColorSet::GetCursorID() const
{
    // Goes by m_selectedStyle, so SetStyleOverride does not change the cursor. The possible ids
    // are 992, 993 and 994.
    return IDCUR_CROSS_ON_BLACK + CursorKindOf(m_selectedStyle);
}

UINT CColorSet::GetAltCursorID() const
{
    return IDCUR_ALT_ON_BLACK + CursorKindOf(m_selectedStyle);
}

UINT CColorSet::GetCursorBaseID() const
{
    // The three groups start at 1401, 1451 and 1501.
    return IDCUR_FIRST_TOOL_ON_BLACK + TOOL_CURSORS_APART * CursorKindOf(m_selectedStyle);
}

const std::vector<COLORREF>& CColorSet::GetPalette(int index)
{
    // `at` throws std::out_of_range unless the index is 0, 1 or 2.
    return Table().palettes.at(index);
}

bool LoadColorSets()
{
    // The first use of the table reads the resource; a failure is remembered and not tried again.
    return Table().isLoaded;
}

CColorSet* GetFrameColorSet(CWnd* window)
{
    // Starts with the window itself, so the nearest host wins.
    for (; window; window = window->GetParent()) {
        if (auto* host = dynamic_cast<IColorSetHost*>(window))
            return host->GetColorSet();
    }
    // Shared by all windows without a host, and returned for null. A style applied to it shows in
    // each of them.
    static CColorSet black;
    return &black;
}
