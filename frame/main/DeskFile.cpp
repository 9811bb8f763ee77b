#include "frame/main/DeskFile.h"

#include "app/ViewModes.h"
#include "app/settings/Config.h"
#include "modules/xml/XmlDoc.h"
#include "pages/model/PageFile.h"
#include "platform/settings/RegConfig.h"

namespace {

constexpr std::string_view mainSection = "Setting";
constexpr const char* sections[] = {mainSection.data(), "BMBar", "CustomBar0", "CustomBar1"};
constexpr const char* hotKeySection = "HotKeys";
constexpr int hotKeys[] = {CHotkeySetting::MiniKey, CHotkeySetting::HideKey};
// Settings that are not saved in the file, since they belong to the machine or name the customers of a sales user.
constexpr const char* leftOut[] = {"WindowRect", "Maximized", "Recent", "BID", "Accounts"};

Path DeskFile()
{
    return GetConfig().GetUserDataFolder() / "Desk.xml";
}

bool Travels(cstr section, cstr name)
{
    return std::ranges::count(sections, section) > 0
           && std::ranges::none_of(leftOut, [&](const char* start) { return StartsWithNoCase(name, start); });
}

// True when the setting may be read from the file, which may come from somebody else. The program opens the last pages
// without a question, and writes all settings anew at each change.
bool IsHarmless(cstr name, cstr value)
{
    constexpr std::size_t longestValue = 64 << 10;
    if (value.size() > longestValue)
        return false;
    return !StartsWithNoCase(name, "LastUrl") || StartsWithNoCase(name, "LastUrlTitle") || MayOpenByItself(value);
}

}  // namespace

CString GetDeskSection(cstr userSection, cstr name)
{
    return userSection.Left(userSection.size() - mainSection.size()) + name;
}

void BeginDeskSections(const CRegConfig& frame, cstr userSection)
{
    if (!frame.GetNames(userSection).empty())
        return;  // the user has settings of his own already, so he needs no copy of the shared ones
    for (const char* shared : sections)
        frame.BeginSection(GetDeskSection(userSection, shared), shared);
}

void WriteDeskFile(const CRegConfig& frame, cstr userSection)
{
    const CXmlDoc document("Desk");
    const auto add = [&](cstr section, cstr name, cstr text) {
        pugi::xml_node value = document.GetRoot().append_child("Value");
        value.append_attribute("Section") = section.c_str();
        value.append_attribute("Name") = name.c_str();
        value.append_attribute("Text") = text.c_str();
    };
    for (const char* each : sections) {
        const CString stored = GetDeskSection(userSection, each);
        for (cstr name : frame.GetNames(stored)) {
            if (Travels(each, name))
                add(each, name, frame.Load(stored, name, ""));
        }
    }
    for (const int key : hotKeys)
        add(hotKeySection, fmt::to_string(key), fmt::to_string(GetViewModes()->GetHotkey(key)));
    document.SaveSettingsFile(DeskFile());
}

bool ReadDeskFile(const CRegConfig& frame, cstr userSection)
{
    CXmlDoc document;
    if (!document.LoadSettingsFile(DeskFile()))
        return false;
    for (const pugi::xml_node value : document.GetRoot().children("Value")) {
        const CString from = value.attribute("Section").value(), name = value.attribute("Name").value();
        if (const CString text = value.attribute("Text").value(); Travels(from, name) && IsHarmless(name, text))
            frame.Save(GetDeskSection(userSection, from), name, text);
        else if (from == hotKeySection)
            GetViewModes()->ChangeHotkey(ToInt(name), static_cast<UINT>(ToInt(text)));
    }
    return true;
}
