// Bitmaps, icons and cursors: PNG files with an alpha channel, without mask colours.
#pragma once

#include "platform/core/Types.h"

#include <optional>
#include <string_view>

struct PictureResource {
    std::string_view png;  // the bytes of the PNG file, valid until the program ends
    int width = 0, height = 0;
    int imageWidth = 0;      // width of one image in a strip; the whole width for a single picture
    bool isMask = false;     // true: the picture has only a shape, which is drawn in any colour
    int hotX = 0, hotY = 0;  // for cursors: the pixel that points
};

// A picture, or a strip of images side by side, such as the frames of an animation.
std::optional<PictureResource> LoadBitmapResource(UINT id);

// The icon in the size nearest to `size`: there are 16, 20 (tool bars), 24 and 32 pixels. A command's icon has the
// command's number.
std::optional<PictureResource> LoadIconResource(UINT id, int size);

std::optional<PictureResource> LoadCursorResource(UINT id);
