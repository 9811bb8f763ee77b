#pragma once

#include "platform/core/String.h"

// The installed faces, in order of their names.
std::vector<CString> ListFontFaces();

// The face that is drawn for `face`: stored pages may name one that isn't installed, which FACE_FIGURES replaces.
CString GetDrawnFace(cstr face);
