#include "services/LoginServerList.h"

#include "modules/xml/XmlDoc.h"
#include "platform/settings/RegConfig.h"

namespace {

// Moves the login servers from the machine's settings, where an installer has put them, to the file.
void TakeOverMachineServers(const Path& file)
{
    const CRegConfig machine("Machine\\Vels");
    const CXmlDoc document("Config");
    pugi::xml_node list = document.GetRoot().append_child("Server");
    list.append_attribute("EnableHostSel") = machine.Load("", "EnableSelectHost", 0) != 0 ? 1 : 0;
    for (const char* name : {"Primary", "Backup"}) {
        const CString server = machine.Load("", name, "");
        const int slash = server.Find('/');
        if (slash <= 0)
            continue;
        pugi::xml_node entry = list.append_child("Vels");
        entry.append_attribute("Name") = "";
        entry.append_attribute("IP") = server.Left(slash).c_str();
        entry.append_attribute("Path") = server.Mid(slash + 1).c_str();
        entry.append_attribute("Backup") = EqualsNoCase(name, "Backup") ? 1 : 0;
    }
    if (list.first_child() && document.SaveSettingsFile(file))
        machine.DeleteSection("");
}

}  // namespace

CLoginInfo CLoginInfo::Load(const Path& folder)
{
    const Path file = folder / "Vels.cfg";
    if (!FileExists(file))
        TakeOverMachineServers(file);
    CXmlDoc document;
    document.LoadSettingsFile(file);
    const pugi::xml_node list = document.GetRoot().child("Server");

    CLoginInfo info{.EnableHostSel = list.attribute("EnableHostSel").as_int() != 0};
    for (const pugi::xml_node entry : list.children()) {
        const auto text = [&](const char* name) { return CString(entry.attribute(name).value()); };
        if (!text("IP").empty() && !text("Path").empty())
            info.servers.push_back({text("Name"), text("IP"), text("Path"), "", text("Backup").starts_with('1')});
    }
    return info;
}
