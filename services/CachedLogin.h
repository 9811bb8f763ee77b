// What the last login granted is kept between runs, so that menus and lists are right before the next one.
#pragma once

#include "platform/core/String.h"

// Writes the login module's present items and rights in the form of a server's answer.
CString BuildCachedLoginXml();

void SaveCachedLogin();
CString LoadCachedLogin();
