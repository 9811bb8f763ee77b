#pragma once

#include "platform/core/Files.h"

class CBitmap;

// The ending tells the format. A failure leaves the file as it was.
Result<> SavePictureFile(const CBitmap& picture, const Path& file);
