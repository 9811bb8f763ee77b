#pragma once

#include "platform/core/Files.h"

class CBitmap;

// Writes the picture to a file, whose extension tells the format. After a failure an existing file is unchanged.
Result<> SavePictureFile(const CBitmap& picture, const Path& file);
