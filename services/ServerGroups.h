// The groups of quote servers that the login offers. The user may move the line to another.
#pragma once

#include "platform/core/String.h"

CString CurrentServerGroupID();
CString CurrentServerGroupName();
std::vector<CString> OtherServerGroupIDs();
std::vector<CString> OtherServerGroupNames();

// False, and the line stays, when there is no other group of that name or nobody is logged in.
bool HandleChangeServerGroup(cstr name);
