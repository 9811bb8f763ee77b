/*
 * Builds the text that names an indicator line from the indicator's parameters, its symbol or its
 * stored text. The functions share one signature and keep no state, so a title follows directly
 * from its arguments. Most wording is loaded from string resources on each call. BandTitle and
 * ChannelTitle both ask BandOf where a line lies and differ only in how they print the distance.
 */
#include "app/symbols/SymbolText.h"
#include "charts/formulas/Averages.h"
#include "charts/formulas/ZigZag.h"
#include "charts/indicators/kinds/Kinds.h"
#include "modules/quotes/QuoteTypes.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/InfoLists.h"

namespace {

constexpr UINT IDS_AVERAGE_TYPE_BASE = 44090;      // SMA; EMA and WMA follow
constexpr UINT IDS_AVERAGE = 41173;                // MA
constexpr UINT IDS_UPPER_BAND = 41129;             // UB
constexpr UINT IDS_LOWER_BAND = 41130;             // LB
constexpr UINT IDS_BIAS = 44107;                   // 乖離率
constexpr UINT IDS_TWO_PERIODS = 41206;            // %d-%d%s
constexpr UINT IDS_FULL_WIDTH_DIGIT_BASE = 57001;  // ０; the other digits follow
constexpr UINT IDS_HOLDINGS = 21400;               // 持股
constexpr UINT IDS_NET_BUYING_TOTAL = 21401;       // 累計買賣超
constexpr UINT IDS_NET_BUYING = 21402;             // 買賣超
constexpr UINT IDS_INDICATOR_VALUE = 21403;        // 指標值

struct Band {
    CString side;
    int offset;  // distance from the middle line, in the unit of the parameters
};

// Series run from the topmost band down to the lowest, with the middle line at index
// GetBandsPerSide. With two bands per side and p[1] = 50, series 0 gives an upper band at 100 and
// series 1 one at 50. Series 2 is the middle line and gives nullopt, and series 4 is a lower band
// at 2 * p[2].
std::optional<Band> BandOf(const TAParams& p, int series)
{
    const int above = GetBandsPerSide(p) - series;
    if (above == 0)
        return std::nullopt;
    return above > 0 ? Band{LoadString(IDS_UPPER_BAND), above * p[1]} : Band{LoadString(IDS_LOWER_BAND), -above * p[2]};
}

}  // namespace

CString AverageTitle(const TASpec&, const CTAIndexArgument& argument, int, bool)
{
    const int type = argument.Param[1];
    // The type is added to a resource id below, so a value out of range would load an unrelated
    // string. Such a type leaves only the period in the title.
    const bool isKnown = type >= 0 && AverageType{type} <= AverageType::Weighted;
    return Format("%s%d", isKnown ? LoadString(IDS_AVERAGE_TYPE_BASE + type) : CString(), argument.Param[0]);
}

CString BandTitle(const TASpec& spec, const CTAIndexArgument& argument, int series, bool)
{
    // The offset is in hundredths here: 200 prints as 2.00. ChannelTitle prints the same field as
    // a whole percentage.
    if (const auto band = BandOf(argument.Param, series))
        return Format("%s%.2f", band->side, band->offset / 100.0);
    return Format("%s%s%d", LoadString(spec.name), LoadString(IDS_AVERAGE), argument.Param[0]);
}

CString ChannelTitle(const TASpec&, const CTAIndexArgument& argument, int series, bool)
{
    if (const auto band = BandOf(argument.Param, series))
        return Format("%s_%d%%", band->side, band->offset);
    return Format("%s%d", LoadString(IDS_AVERAGE), argument.Param[0]);
}

CString StopTitle(const TASpec& spec, const CTAIndexArgument& argument, int, bool)
{
    const TAParams& p = argument.Param;
    // The third parameter is in tenths, the others in hundredths: 2, 20 and 100 print as 0.020,
    // 0.200 and 10.000.
    return Format("%s(%.3f, %.3f, %.3f)", LoadString(spec.name), p[0] / 100.0, p[1] / 100.0, p[2] / 10.0);
}

CString ZigZagTitle(const TASpec& spec, const CTAIndexArgument& argument, int, bool)
{
    return Format(ZigZagUnit{argument.Param[1]} == ZigZagUnit::Percent ? "%s_%d%%" : "%s%d", LoadString(spec.name),
                  argument.Param[0]);
}

CString BiasDifferenceTitle(const TASpec&, const CTAIndexArgument& argument, int, bool)
{
    CString title = Format(LoadString(IDS_TWO_PERIODS), argument.Param[0], argument.Param[1], LoadString(IDS_BIAS));
    // The digits are swapped after formatting because %d writes only ASCII digits. This reaches
    // every digit in the title, not just the periods.
    for (int digit = 0; digit <= 9; ++digit)
        title.Replace(std::to_string(digit), LoadString(IDS_FULL_WIDTH_DIGIT_BASE + digit));
    return title;
}

CString NetBuyingTitle(const TASpec& spec, const CTAIndexArgument& argument, int series, bool omitName)
{
    // Lines after the first have the same title for a market index as for other symbols.
    if (series > 0)
        return LoadString(IDS_NET_BUYING);
    const CString name = omitName ? CString() : LoadString(spec.name);
    // This test must match CTAProductNetBuying::ShowsTotal, which decides what the first line
    // holds.
    return name + LoadString(argument.SymbolType == SymbolType::MarketIndex ? IDS_NET_BUYING_TOTAL : IDS_HOLDINGS);
}

CString ComparedSymbolTitle(const TASpec&, const CTAIndexArgument& argument, int, bool)
{
    // Only the part before the first comma is the symbol. Without a comma, find returns npos and
    // substr keeps the whole text.
    return GetSymbolDisplayText(argument.Text.substr(0, argument.Text.find(',')), ShownId::Yes);
}

CString ListEntryTitle(const TASpec& spec, const CTAIndexArgument& argument, int, bool omitName)
{
    return omitName ? LoadString(IDS_INDICATOR_VALUE) : GetInfoItemName(argument.Text, spec.data.list);
}
