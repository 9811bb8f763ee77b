// Saves how a main frame is arranged (its bars, colours and pages) and the keys that switch the view mode. The file is
// one of the user's, so that the arrangement follows him to another machine.
#pragma once

#include "platform/core/String.h"

class CRegConfig;

// GetDeskSection returns the full name of the section `name` in the frame's settings. If the user has settings of his
// own, `userSection` is his name followed by "Setting", and the result begins with his name, too. Otherwise
// `userSection` is "Setting".
CString GetDeskSection(cstr userSection, cstr name);
// BeginDeskSections gives a user with no settings of his own a copy of the shared ones.
void BeginDeskSections(const CRegConfig& frame, cstr userSection);

void WriteDeskFile(const CRegConfig& frame, cstr userSection);
// reads the file into the frame's settings; false: there is none
bool ReadDeskFile(const CRegConfig& frame, cstr userSection);
