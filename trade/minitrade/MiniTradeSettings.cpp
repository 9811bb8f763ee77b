/*
 * Keeps the settings in one XML document, read once and written back whole whenever a value is
 * set. Load has to come first, because the getters and setters work on the root element that it
 * provides.
 */
#include "trade/minitrade/MiniTradeSettings.h"

#include "ui/style/FontMgr.h"

namespace {

// A file without a Version attribute reads as 0, so it counts as too old and is replaced.
constexpr int oldestVersion = 110;
constexpr const char *fontSizeName = "MiniTradeFontSize", *linkName = "MiniTradeSyn", *quotePage = "TickQuote";

constexpr const char* newFile =
    "<Mode Version='117' MiniTradeFontSize='{}'><TickQuote MiniTradeSyn='1' /><Optional />"
    "<Treasury ID= '52F10142-C3F5-4f8b-AFA2-EC35474C243E' Name= 'Default' CycleTime= '10' "
    "Value= '1,2,47,49,50,48,78,79,51,52,101,102,8,9,6,77,80,13,103'/><Commision /><Trunover /></Mode>";

}  // namespace

void CMiniTradeSettings::Load(const Path& userDataFolder)
{
    m_file = userDataFolder / "MiniTradeQuote.xml";
    if (m_document.LoadSettingsFile(m_file) && m_document.GetRootNodeName() == "Mode"
        && m_document.GetRoot().attribute("Version").as_int() >= oldestVersion)
        return;
    // The braces in the template take the screen's default font size, so a new file starts with
    // the same size that GetFontSize falls back to.
    std::ignore = m_document.LoadString(fmt::format(newFile, CFontMgr2::GetScreenDefaultFontSize()));
    m_document.SaveSettingsFile(m_file);
}

int CMiniTradeSettings::GetFontSize() const
{
    const int size = m_document.GetRoot().attribute(fontSizeName).as_int(CFontMgr2::GetScreenDefaultFontSize());
    // Keeps a size that was edited by hand within the smallest and largest of SIZES; it need not
    // be one of them.
    return std::clamp(size, std::ranges::min(CFontMgr2::SIZES), std::ranges::max(CFontMgr2::SIZES));
}

void CMiniTradeSettings::SetFontSize(int size)
{
    Set(m_document.GetRoot(), fontSizeName, size);
}

bool CMiniTradeSettings::IsLinked() const
{
    return m_document.GetRoot().child(quotePage).attribute(linkName).as_bool(true);
}

void CMiniTradeSettings::SetLinked(bool isLinked)
{
    pugi::xml_node root = m_document.GetRoot();
    // A file that Load accepted may lack this element, so it is added at the first change. Until
    // then IsLinked reports true.
    Set(root.child(quotePage) ? root.child(quotePage) : root.append_child(quotePage), linkName, isLinked);
}

void CMiniTradeSettings::Set(pugi::xml_node element, const char* name, int value)
{
    (element.attribute(name) ? element.attribute(name) : element.append_attribute(name)).set_value(value);
    m_document.SaveSettingsFile(m_file);
}
