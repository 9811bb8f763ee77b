#include "frame/modes/MiniModeSettings.h"

#include "modules/xml/SettingsTable.h"
#include "modules/xml/XmlDoc.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr const char* fileName = "minimode.xml";
constexpr const char* keyNames[] = {"MiniKey", "HideKey"};

}  // namespace

MiniModeSettings MiniModeSettings::Load(const Path& userDataFolder)
{
    MiniModeSettings settings;
    CXmlDoc file;
    if (!file.LoadSettingsFile(userDataFolder / fileName))
        return settings;
    const pugi::xml_node root = file.GetRoot();
    for (std::size_t index = 0; index < settings.hotKeys.size(); ++index) {
        if (const UINT key = root.attribute(keyNames[index]).as_uint(); key >= VK_F1 && key <= VK_F12)
            settings.hotKeys[index] = key;
    }
    settings.place = AttrText<CRect>::Read(root.attribute("WindowRect").value()).value_or(CRect());
    settings.list.FromString(root.attribute("ListID").value());
    settings.fontSize = std::clamp(root.attribute("FontSize").as_int(), 0, std::ranges::max(CFontMgr2::SIZES));
    settings.fadeLimit = std::clamp(root.attribute("FadeLimit").as_int(), 0, deepestFade);
    return settings;
}

void MiniModeSettings::Save(const Path& userDataFolder) const
{
    const CXmlDoc file("MiniMode");
    pugi::xml_node root = file.GetRoot();
    for (std::size_t index = 0; index < hotKeys.size(); ++index)
        root.append_attribute(keyNames[index]) = hotKeys[index];
    root.append_attribute("WindowRect") = AttrText<CRect>::Write(place).c_str();
    root.append_attribute("ListID") = list.ToString().c_str();
    root.append_attribute("FontSize") = fontSize;
    root.append_attribute("FadeLimit") = fadeLimit;
    file.SaveSettingsFile(userDataFolder / fileName);
}
