#pragma once

#include "platform/core/String.h"

// The installed faces, in order of their names.
std::vector<CString> ListFontFaces();

// Stored pages name faces that do not exist here: FACE_FIGURES is drawn in their place.
CString GetDrawnFace(cstr face);
