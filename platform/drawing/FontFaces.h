#pragma once

#include "platform/core/String.h"

// The installed faces, in order of their names.
std::vector<CString> ListFontFaces();
