#include "services/LoginServerList.h"

#include "modules/xml/XmlDoc.h"

CLoginInfo CLoginInfo::Load(const Path& folder)
{
    CXmlDoc document;
    document.LoadSettingsFile(folder / "Vels.cfg");
    const pugi::xml_node list = document.GetRoot().child("Server");

    CLoginInfo info{.EnableHostSel = list.attribute("EnableHostSel").as_int() != 0};
    for (const pugi::xml_node entry : list.children()) {
        const auto text = [&](const char* name) { return CString(entry.attribute(name).value()); };
        if (!text("IP").empty() && !text("Path").empty())
            info.servers.push_back({text("Name"), text("IP"), text("Path"), "", text("Backup").starts_with('1')});
    }
    return info;
}
