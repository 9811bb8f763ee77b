#include "frame/main/DeskFile.h"

#include "app/settings/Config.h"
#include "modules/xml/XmlDoc.h"
#include "pages/model/PageUrl.h"
#include "platform/settings/RegConfig.h"

namespace {

constexpr const char* userSection = "Setting";
constexpr const char* sections[] = {userSection, "BMBar", "CustomBar0", "CustomBar1"};
// These belong to the machine.
constexpr const char* leftOut[] = {"WindowRect", "Maximized", "Recent"};

Path DeskFile()
{
    return GetConfig().GetUserDataFolder() / "Desk.xml";
}

bool Travels(cstr section, cstr name)
{
    return std::ranges::count(sections, section) > 0
           && std::ranges::none_of(leftOut, [&](const char* start) { return StartsWithNoCase(name, start); });
}

// The page is opened at once, so a file from elsewhere must not name one on the web.
bool IsHarmless(cstr name, cstr value)
{
    CPageUrl url;
    return !StartsWithNoCase(name, "LastUrl") || StartsWithNoCase(name, "LastUrlTitle") || value.empty()
           || (url.Parse(value) && (url.GetKind() == UrlKind::Page || url.GetKind() == UrlKind::Module));
}

}  // namespace

void WriteDeskFile(const CRegConfig& frame, cstr section)
{
    const CXmlDoc document("Desk");
    for (const char* each : sections) {
        const CString stored = each == userSection ? section : CString(each);
        for (cstr name : frame.GetNames(stored)) {
            if (!Travels(each, name))
                continue;
            pugi::xml_node value = document.GetRoot().append_child("Value");
            value.append_attribute("Section") = each;
            value.append_attribute("Name") = name.c_str();
            value.append_attribute("Text") = frame.Load(stored, name, "").c_str();
        }
    }
    document.SaveSettingsFile(DeskFile());
}

bool ReadDeskFile(const CRegConfig& frame, cstr section)
{
    CXmlDoc document;
    if (!document.LoadSettingsFile(DeskFile()))
        return false;
    for (const pugi::xml_node value : document.GetRoot().children("Value")) {
        const CString from = value.attribute("Section").value(), name = value.attribute("Name").value();
        if (const CString text = value.attribute("Text").value(); Travels(from, name) && IsHarmless(name, text))
            frame.Save(from == userSection ? section : from, name, text);
    }
    return true;
}
