// Keeps what the last login has granted, so that menus and lists are right before the next login.
#pragma once

#include "platform/core/String.h"

// Returns the present items and rights of the login module, in the form of a server's answer.
CString BuildCachedLoginXml();

void SaveCachedLogin();
CString LoadCachedLogin();
