#include "services/SystemMessage.h"

#include "modules/xml/XmlDoc.h"
#include "services/accounts/TradeSvcAccount.h"

namespace {

enum AddresseeKind { Application = 1, User, UserPrefix, Account, AccountPrefix };

// True if the user has the account `addressee`, written as its kind and ID, such as "1,SIM0-0000001".
bool HasAccount(cstr addressee, bool isPrefix)
{
    const std::vector<CString> parts = Split(addressee, ',');
    return parts.size() == 2 && CTradeSvcAccountVector::HasAccount(ToInt(parts[0]), parts[1], isPrefix);
}

bool IsWebAddress(cstr address)
{
    return StartsWithNoCase(address, "http://") || StartsWithNoCase(address, "https://");
}

bool IsAddressed(pugi::xml_node addressee, cstr applicationId, cstr fullUserId)
{
    const CString id = addressee.text().get();
    switch (addressee.attribute("Type").as_int(-1)) {
    case Application: return EqualsNoCase(id, applicationId);
    case User: return EqualsNoCase(id, fullUserId);
    case UserPrefix: return StartsWithNoCase(fullUserId, id);
    case Account: return HasAccount(id, false);
    case AccountPrefix: return HasAccount(id, true);
    default: return false;
    }
}

}  // namespace

std::optional<SystemMessage> SystemMessage::Read(std::string_view xml, cstr applicationId, cstr fullUserId)
{
    CXmlDoc document;
    if (!document.LoadStringA(xml))
        return std::nullopt;
    const pugi::xml_node root = document.GetRoot();
    const auto textOf = [&](const char* name) { return Trimmed(CXmlUtil::GetValue(root, name).value_or("")); };
    const int type = root.attribute("Type").as_int(-1);

    const CString rootName = document.GetRootNodeName();
    const bool isKnownForm = rootName == "RTMsg2" || (rootName == "Msg" && type != Announcement);
    if (!isKnownForm || textOf("AppID") != applicationId || !IsAddressed(root.child("ID"), applicationId, fullUserId))
        return std::nullopt;
    return SystemMessage{
        .type = type,
        .time = textOf(type == Announcement ? "Date" : "FrameTime"),
        .text = textOf("Text"),
        .serverGroup = textOf("ServerGroup"),
        .language = textOf("Lang").empty() ? CString("TW") : textOf("Lang"),
        .title = textOf("Title"),
        .source = textOf("SourceID"),
        .address = IsWebAddress(textOf("Url")) ? textOf("Url") : CString(),
        .sequence = ParseNumber<int>(textOf("SeqNo")).value_or(-1),
        .addresseeKind = root.child("ID").attribute("Type").as_int(),
        .addressee = textOf("ID"),
    };
}
