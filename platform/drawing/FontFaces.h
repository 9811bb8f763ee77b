#pragma once

#include "platform/core/String.h"

// The installed faces, in order of their names.
std::vector<CString> ListFontFaces();

// GetDrawnFace returns the face in which texts with `face` are drawn. A stored page may name a face that isn't
// installed; FACE_FIGURES then replaces it.
CString GetDrawnFace(cstr face);
