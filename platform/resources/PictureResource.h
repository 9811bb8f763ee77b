// Bitmaps, icons and cursors as PNG files with an alpha channel; there are no mask colours.
#pragma once

#include "platform/core/Types.h"

#include <optional>
#include <string_view>

struct PictureResource {
    std::string_view png;  // valid until the process ends
    int width = 0, height = 0;
    int imageWidth = 0;      // of one image in a strip; the whole width for a single picture
    bool isMask = false;     // true: only the alpha counts, and whoever draws the picture tints it by state
    int hotX = 0, hotY = 0;  // cursors
};

// A picture or a strip of images side by side. The frames of an animation are a strip too.
std::optional<PictureResource> LoadBitmapResource(UINT id);

// A command's icon has the command's number. Made in 16, 20 (tool bars), 24 and 32 pixels; gives the nearest of them.
std::optional<PictureResource> LoadIconResource(UINT id, int size);

std::optional<PictureResource> LoadCursorResource(UINT id);
