/*
 * Resolves a colour number through three sources in turn: the colours set by XML, the table of the
 * current style, and the active broker's XML. The theme does not tell which style it came from, so
 * FindCurrentStyle compares its bytes with the tokens of each style. ColorOfCurrentStyle caches
 * its answers in static variables without a lock.
 */
#include "modules/trade/logic/TradeColor.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/xml/XmlDoc.h"
#include "platform/drawing/Theme.h"

#include <cstring>

namespace {

std::optional<std::map<int, COLORREF>> ReadColorSet(cstr xml)
{
    CXmlDoc document;
    if (!document.LoadString(xml) || document.GetRootNodeName() != "colorset")
        return std::nullopt;
    std::map<int, COLORREF> colors;
    for (const pugi::xml_node color : document.GetRoot().children("color")) {
        const auto index = ParseNumber<int>(color.attribute("ID").value());
        const auto value = ParseNumber<COLORREF>(color.attribute("Value").value());
        // Elements without a numeric ID and Value are skipped, and a later duplicate wins. The
        // mask drops the top byte: 0xFF102030 becomes 0x102030.
        if (index && value)
            colors[*index] = *value & RGB(255, 255, 255);
    }
    return colors;
}

bool IsCurrent(const StyleTokens& tokens)
{
    return std::memcmp(&tokens, &static_cast<const StyleTokens&>(GetTheme()), sizeof tokens) == 0;
}

int FindCurrentStyle()
{
    for (int style = 0; style < colorStyleCount; ++style) {
        if (IsCurrent(LoadStyleTokens(style)))
            return style;
    }
    return 0;
}

// Keeps the colours until the theme changes, because price ladders ask for a colour in each cell.
std::optional<COLORREF> ColorOfCurrentStyle(int index)
{
    static StyleTokens theme{};
    static std::map<int, std::optional<COLORREF>> known;
    if (!IsCurrent(theme)) {
        theme = GetTheme();
        known.clear();
    }
    // A colour that the table lacks is kept too, as nullopt, so it is not looked up again.
    if (!known.contains(index))
        known[index] = LoadTableColor(ColorTable::Trade, index, FindCurrentStyle());
    return known[index];
}

}  // namespace

BOOL CTradeColor::SetColor(cstr xml)
{
    const auto colors = ReadColorSet(xml);
    // Invalid XML leaves the earlier colours in place. A valid set replaces them all, even if it
    // is empty.
    if (colors)
        m_setColors = *colors;
    return colors.has_value();
}

COLORREF CTradeColor::GetColor(int index) const
{
    if (m_setColors.contains(index))
        return m_setColors.at(index);
    if (const auto color = ColorOfCurrentStyle(index))
        return *color;
    auto brokers = ReadColorSet(DealMgr()->GetConfigObject().resourceXml[ITSConfig::Colors]);
    // For a number that the broker's set lacks, operator[] adds 0, which is black.
    return brokers ? (*brokers)[index] : RGB(0, 0, 0);
}

COLORREF GetColor(int index)
{
    return CDealMgr::oColor.GetColor(index);
}
