// The groups of quote servers that the login offers. The user can change to another group.
#pragma once

#include "platform/core/String.h"

CString CurrentServerGroupID();
CString CurrentServerGroupName();
std::vector<CString> OtherServerGroupIDs();
std::vector<CString> OtherServerGroupNames();

// Connects to the group called `name`. False, and nothing changes, if there is no such other group or nobody is logged
// in.
bool HandleChangeServerGroup(cstr name);
