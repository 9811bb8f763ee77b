// How a main frame is arranged - its bars, colours and pages - as a file among the user's, so that it travels with
// them.
#pragma once

#include "platform/core/String.h"

class CRegConfig;

// `section` is that of the user in the frame's settings.
void WriteDeskFile(const CRegConfig& frame, cstr section);
bool ReadDeskFile(const CRegConfig& frame, cstr section);  // into the frame's settings; false: there is none
