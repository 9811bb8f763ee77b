/*
 * Turns the XML text of a login result into the items, rights, servers and values of a LoginGrant.
 * ReadCachedLogin checks the document first and then hands each child of Data to ReadElement,
 * which looks the name up in three tables and files unknown names under the named values.
 * ReadTaggedValues uses no table: each of its tags becomes a named value.
 */
#include "modules/login/CachedLogin.h"

#include "modules/xml/XmlDoc.h"
#include "platform/core/Loopback.h"

namespace {

// App, Exch and News are also in rightsByElement. ReadElement tells the two uses apart by the ID
// attribute.
const std::map<std::string_view, int> itemsByElement = {
    {"NyDKey", LoginItem::DataKey},
    {"App", LoginItem::Applications},
    {"Exch", LoginItem::Exchanges},
    {"News", LoginItem::NewsProviders},
    {"LastAuthTime", LoginItem::RightsChangedAt},
    {"DefExch", LoginItem::DefaultExchanges},
    {"DefExchPush", LoginItem::PushExchanges},
    {"UserIDFull", LoginItem::FullUserId},
    {"ServerTime", LoginItem::ServerTime},
    {"AutoLogoutTime", LoginItem::AutoLogoutTime},
    {"SysMsgSeq", LoginItem::MessageSequence},
};

const std::map<std::string_view, RightKind> rightsByElement = {
    {"App", RightKind::Application}, {"Exch", RightKind::Exchange}, {"News", RightKind::News}};

// Pointers to members let one assignment in ReadElement serve all four addresses.
const std::map<std::string_view, CString QuoteServers::*> serversByElement = {
    {"HTMLServer", &QuoteServers::html},
    {"DBServer", &QuoteServers::database},
    {"RTServer", &QuoteServers::push},
    {"RTServerPull", &QuoteServers::pull},
};

// A missing attribute gives an empty text. Only the exact value "Y" puts the right in force.
LoginRight RightOf(pugi::xml_node element)
{
    const auto text = [&](const char* name) { return CString(element.attribute(name).value()); };
    return {text("ID"),         text("StartDate"), text("EndDate"), text("Valid") == "Y",
            text("Substitute"), text("ExchTitle"), text("RealExch")};
}

// The order of the cases matters: <Exch ID="3" Valid="Y"/> becomes a right, while <Exch>1,3</Exch>
// falls through to the items.
void ReadElement(pugi::xml_node element, LoginGrant& grant)
{
    const std::string_view name = element.name();
    const CString text = element.text().get();
    if (rightsByElement.contains(name) && element.attribute("ID")) {
        grant.rights[rightsByElement.at(name)].push_back(RightOf(element));
    } else if (itemsByElement.contains(name)) {
        // Stands before the test for empty text, so an empty element clears its item.
        grant.items[{itemsByElement.at(name), ""}] = text;
    } else if (name == "HelpSite") {
        for (const pugi::xml_node application : element.children("App"))
            grant.items[{LoginItem::HelpAddress, application.attribute("ID").value()}] =
                application.attribute("Help").value();
    } else if (text.empty()) {
        // From here on an empty element changes nothing: <HTMLServer/> keeps the address that the
        // grant already has.
        return;
    } else if (serversByElement.contains(name)) {
        // Keeps the present address of a content server on this machine. The stored one is outdated, because the server
        // gets another port at each start.
        if (name != "HTMLServer" || !IsLoopbackHost(grant.servers.html))
            grant.servers.*serversByElement.at(name) = text;
    } else if (name == "RTPort") {
        grant.servers.port = ToInt(text);
    } else {
        grant.values[name] = text;
    }
}

}  // namespace

bool ReadCachedLogin(cstr resultXml, LoginGrant& grant)
{
    CXmlDoc document;
    if (!document.LoadString(resultXml) || !document.GetRoot().child("Data"))
        return false;
    // ReadElement appends rights, so the old ones must go first or a second reading would double
    // them. Items and values are overwritten by name, and those that the text does not mention
    // stay.
    grant.rights.clear();
    for (const pugi::xml_node element : document.GetRoot().child("Data").children()) {
        if (element.type() == pugi::node_element)
            ReadElement(element, grant);
    }
    return true;
}

bool ReadTaggedValues(cstr taggedValues, LoginGrant& grant)
{
    CXmlDoc document;
    // The wrapper gives the tags a common root, whose children the loop visits.
    if (!document.LoadString("<Values>" + taggedValues + "</Values>"))
        return false;
    for (const pugi::xml_node element : document.GetRoot().children()) {
        if (element.type() == pugi::node_element)
            grant.values[element.name()] = element.text().get();
    }
    return true;
}
