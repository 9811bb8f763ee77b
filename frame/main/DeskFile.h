// How a main frame is arranged - its bars, colours and pages - and the keys that switch the view mode, as a file among
// the user's, so that they travel with them.
#pragma once

#include "platform/core/String.h"

class CRegConfig;

// A section of the frame's settings has the user's name before it where he keeps his own. `userSection` is his
// "Setting".
CString GetDeskSection(cstr userSection, cstr name);
// BeginDeskSections gives a user with no settings of his own a copy of the shared ones.
void BeginDeskSections(const CRegConfig& frame, cstr userSection);

void WriteDeskFile(const CRegConfig& frame, cstr userSection);
// reads the file into the frame's settings; false: there is none
bool ReadDeskFile(const CRegConfig& frame, cstr userSection);
