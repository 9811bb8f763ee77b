#pragma once

#include "platform/core/Files.h"

class CBitmap;

// The extension of `file` tells the format. After a failure an existing file is unchanged.
Result<> SavePictureFile(const CBitmap& picture, const Path& file);
