#include "services/ServerGroups.h"

#include "modules/login/LoginInfo.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

namespace {

std::vector<CString> AllBut(int listItem, cstr current)
{
    auto groups = Split(VELSGetLoginInfo(listItem), ',', EmptyParts::Skip);
    if (const auto found = std::ranges::find(groups, current); found != groups.end())
        groups.erase(found);
    return groups;
}

}  // namespace

CString CurrentServerGroupID()
{
    return VELSGetLoginInfo(LoginItem::ServerGroupId);
}

CString CurrentServerGroupName()
{
    return VELSGetLoginInfo(LoginItem::ServerGroupName);
}

std::vector<CString> OtherServerGroupIDs()
{
    return AllBut(LoginItem::AllServerGroupIds, CurrentServerGroupID());
}

std::vector<CString> OtherServerGroupNames()
{
    return AllBut(LoginItem::AllServerGroupNames, CurrentServerGroupName());
}

bool HandleChangeServerGroup(cstr name)
{
    return GetLoginState() == ConnState::In && GetMgrNyd().SwapServerGroup(name);
}
