/*
 * Reads and changes the grant of the login: items, named values, rights and server addresses. The
 * accessors go through WithGrant, which locks the state for the one access and returns copies.
 * PlaceOf decides where an item is stored, for reading and writing alike. The functions for server
 * groups build on the items: they pair the lists of ids and names, pick a group and make its
 * servers the current ones.
 */
#include "modules/login/LoginInfo.h"

#include "modules/login/CachedLogin.h"
#include "modules/login/LoginState.h"

namespace {

template <class Use>
auto WithGrant(Use use)
{
    return TheLoginState().With([&](LoginState& state) { return use(state.grant); });
}

// Looks up without adding an entry, which operator[] would do. Works for items, values and rights;
// a missing right kind gives an empty list.
template <class Map>
typename Map::mapped_type ValueOrEmpty(const Map& map, const typename Map::key_type& key)
{
    const auto found = map.find(key);
    return found != map.end() ? found->second : typename Map::mapped_type();
}

// Only three items are stored by key. For others the key is dropped, so asking for FullUserId with
// the key "ignored" finds the same text as without a key.
std::pair<int, CString> PlaceOf(int item, cstr key)
{
    const bool hasKey =
        item == LoginItem::HelpAddress || item == LoginItem::BrokerValue || item == LoginItem::SubstituteExchange;
    return {item, hasKey ? key : CString()};
}

struct ServerGroup {
    CString id, name;
};

std::vector<ServerGroup> ServerGroups()
{
    const std::vector<CString> ids = Split(VELSGetLoginInfo(LoginItem::AllServerGroupIds), ',');
    const std::vector<CString> names = Split(VELSGetLoginInfo(LoginItem::AllServerGroupNames), ',');
    std::vector<ServerGroup> groups;
    // Pairs the lists by position and stops at the shorter one: ids "1,2,3" with names "a,b" give
    // two groups.
    for (std::size_t i = 0; i < std::min(ids.size(), names.size()); ++i)
        groups.push_back({ids[i], names[i]});
    return groups;
}

// Makes the first group the current one. With an empty list nothing is written.
BOOL ChooseFirst(const std::vector<ServerGroup>& groups)
{
    if (groups.empty())
        return FALSE;
    VELSSetLoginInfo(LoginItem::ServerGroupId, groups.front().id);
    VELSSetLoginInfo(LoginItem::ServerGroupName, groups.front().name);
    WithGrant([&](LoginGrant& grant) {
        // A group without an entry in groupServers keeps the present servers.
        if (const auto own = grant.groupServers.find(groups.front().id); own != grant.groupServers.end())
            grant.servers = own->second;
    });
    return TRUE;
}

// A text of blanks alone counts as missing and is replaced.
void Complete(CString& text, cstr further)
{
    if (Trimmed(text).empty())
        text = further;
}

}  // namespace

CString VELSGetLoginInfo(int item, cstr key)
{
    // The time comes from the server's clock, asked before the state is locked. The stored item
    // answers only when there is no server.
    if (const auto server = TheLoginServer(); server && item == LoginItem::ServerTime)
        return server->Now().Format("%Y%m%d-%H%M%S");
    return WithGrant([&](const LoginGrant& grant) { return ValueOrEmpty(grant.items, PlaceOf(item, key)); });
}

CString VELSGetUserInfo(int item, cstr key)
{
    return VELSGetLoginInfo(item, key);
}

// Passes no key, so an item that is stored by key gets its value under the empty key.
void VELSSetLoginInfo(int item, cstr text)
{
    VELSSetUserInfo(item, text);
}

void VELSSetUserInfo(int item, cstr text, cstr key)
{
    WithGrant([&](LoginGrant& grant) { grant.items[PlaceOf(item, key)] = text; });
}

void VELSCompleteLogin(const LoginGrant& further)
{
    WithGrant([&](LoginGrant& grant) {
        // The index operator adds a missing item as an empty text, which Complete then fills.
        for (const auto& [place, text] : further.items)
            Complete(grant.items[place], text);
        for (const auto& [kind, rights] : further.rights) {
            // Rights are completed by kind: a kind that already has some right gets nothing from
            // the other list.
            if (grant.rights[kind].empty())
                grant.rights[kind] = rights;
        }
        for (CString QuoteServers::*server :
             {&QuoteServers::html, &QuoteServers::database, &QuoteServers::push, &QuoteServers::pull})
            Complete(grant.servers.*server, further.servers.*server);
        // Port 0 stands for a port that was not granted.
        if (grant.servers.port == 0)
            grant.servers.port = further.servers.port;
    });
}

CString VELSGetUserExtraValue(cstr name)
{
    return WithGrant([&](const LoginGrant& grant) { return ValueOrEmpty(grant.values, name); });
}

CString VELSGetExtraValue(cstr name)
{
    return VELSGetUserExtraValue(name);
}

BOOL VELSSetExtra(cstr taggedValues)
{
    return WithGrant([&](LoginGrant& grant) { return ReadTaggedValues(taggedValues, grant); });
}

BOOL VELSSetTradeExtra(cstr taggedValues)
{
    return VELSSetExtra(taggedValues);
}

BOOL VELSSetUserExtra(cstr taggedValues)
{
    return VELSSetExtra(taggedValues);
}

std::vector<LoginRight> VELSGetLoginInfoAuth(RightKind kind)
{
    return WithGrant([&](const LoginGrant& grant) { return ValueOrEmpty(grant.rights, kind); });
}

QuoteServers VELSGetNyDSInfo()
{
    return WithGrant([](const LoginGrant& grant) { return grant.servers; });
}

CString VELSGetHtmlHost()
{
    // Port 0 means that the content server had no port at the login. Asks the login server again, since there may be
    // one by now.
    const CString granted = VELSGetNyDSInfo().html;
    // Any other address is returned as granted, and so is one with port 0 when the module has no
    // server.
    const auto server = granted.ends_with(":0") ? TheLoginServer() : nullptr;
    return server ? server->GrantBeforeLogin().servers.html : granted;
}

TORInfo VELSGetTORInfo()
{
    return WithGrant([](const LoginGrant& grant) { return grant.router; });
}

BOOL VELSServerGroupDefault()
{
    return ChooseFirst(ServerGroups());
}

// Chooses the group after the current one, so that repeated calls try all groups in turn.
BOOL VELSServerGroupNext(cstr name)
{
    const CString current = VELSGetLoginInfo(LoginItem::ServerGroupId);
    std::vector<ServerGroup> groups = ServerGroups();
    // Turns the list so that the current group comes first. With groups 1, 2, 3 and the current 2
    // it becomes 2, 3, 1, and erasing 2 leaves 3 as the next. If the current id is not in the
    // list, the order stays and the first match is chosen.
    std::ranges::rotate(groups, std::ranges::find(groups, current, &ServerGroup::id));
    // Also removes the current group, so the search fails when it is the only one with that name.
    std::erase_if(groups,
                  [&](const auto& group) { return group.id == current || (!name.empty() && group.name != name); });
    return ChooseFirst(groups);
}
