// Saves how a main frame is arranged (its bars, colours and pages) and the keys that switch the view mode. The file is
// one of the user's, so that the arrangement follows him to another machine.
#pragma once

#include "platform/core/String.h"

class CRegConfig;

// Returns the full name of the section `name` in the frame's settings. With the `userSection` "demoSetting", for a user
// with settings of his own, "BMBar" becomes "demoBMBar"; with "Setting" it stays "BMBar".
CString GetDeskSection(cstr userSection, cstr name);
// BeginDeskSections gives a user with no settings of his own a copy of the shared ones.
void BeginDeskSections(const CRegConfig& frame, cstr userSection);

void WriteDeskFile(const CRegConfig& frame, cstr userSection);
// reads the file into the frame's settings; false: there is none
bool ReadDeskFile(const CRegConfig& frame, cstr userSection);
