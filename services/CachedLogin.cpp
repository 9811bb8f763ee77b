/*
 * Turns the login module's current state into XML and keeps it in the secret settings.
 * BuildCachedLoginXml reads items, extra values and rights at the moment of the call, so
 * SaveCachedLogin must run while they are still present. LoadCachedLogin returns the text as
 * stored and leaves parsing to its caller.
 */
#include "services/CachedLogin.h"

#include "modules/login/LoginInfo.h"
#include "modules/xml/XmlDoc.h"
#include "services/UserProfile.h"

namespace {

// What is stored of a login, with the names in the file. The session's key and times are left out, since they are of no
// use after its end.
constexpr std::pair<const char*, int> items[] = {
    {"App", LoginItem::Applications},         {"Exch", LoginItem::Exchanges},
    {"News", LoginItem::NewsProviders},       {"LastAuthTime", LoginItem::RightsChangedAt},
    {"DefExch", LoginItem::DefaultExchanges}, {"DefExchPush", LoginItem::PushExchanges},
    {"UserIDFull", LoginItem::FullUserId},    {"SysMsgSeq", LoginItem::MessageSequence},
};

// These names occur in `items` too. There the element holds a text; here each right gets an
// element of its own with attributes. With two exchange rights, `Exch` thus occurs three times,
// once with a text and twice with attributes, and a reader must tell them apart.
constexpr std::pair<const char*, RightKind> rightKinds[] = {
    {"App", RightKind::Application}, {"Exch", RightKind::Exchange}, {"News", RightKind::News}};

void WriteRight(pugi::xml_node element, const LoginRight& right)
{
    // Rights that are not in force are written as well, marked "N".
    const std::pair<const char*, CString> attributes[] = {
        {"ID", right.id},
        {"StartDate", right.startDate},
        {"EndDate", right.endDate},
        {"Valid", right.isInForce ? "Y" : "N"},
        {"Substitute", right.substitute},
        {"ExchTitle", right.exchangeTitle},
        {"RealExch", right.realExchange},
    };
    for (const auto& [name, value] : attributes)
        element.append_attribute(name) = value.c_str();
}

}  // namespace

CString BuildCachedLoginXml()
{
    const CXmlDoc document("Result");
    pugi::xml_node data = document.GetRoot().append_child("Data");
    data.append_attribute("Code") = VelsResult::Accepted;
    const auto add = [&](const char* name, cstr text) { data.append_child(name).text() = text.c_str(); };

    for (const auto& [name, item] : items)
        add(name, VELSGetLoginInfo(item));
    for (const char* name : {"Features", "UIFunc", "FullMenuKey", "HtmlKey", "DataSet"})
        add(name, VELSGetUserExtraValue(name));
    for (const auto& [name, kind] : rightKinds) {
        for (const LoginRight& right : VELSGetLoginInfoAuth(kind))
            WriteRight(data.append_child(name), right);
    }
    return XmlTextOf(document.GetRoot());
}

void SaveCachedLogin()
{
    SaveSecretSetting("CachedLogin", BuildCachedLoginXml());
}

CString LoadCachedLogin()
{
    return LoadSecretSetting("CachedLogin");
}
