/*
 * Finds picture records in the current module and reads them into PictureResource, where `png` is
 * a view into the module and not a copy.
 */
#include "platform/resources/PictureResource.h"

#include "platform/resources/ResourceModule.h"

#include <algorithm>

namespace {

constexpr int ICON_SIZES[] = {32, 24, 20, 16};

PictureResource ReadPicture(CRecordReader& reader)
{
    // The fields are read in the order of the record, which the braces guarantee.
    return {
        .png = reader.Bytes(),
        .width = reader.Number(),
        .height = reader.Number(),
        .imageWidth = reader.Number(),
        .isMask = reader.Number() != 0,
        .hotX = reader.Number(),
        .hotY = reader.Number(),
    };
}

}  // namespace

std::optional<PictureResource> LoadBitmapResource(UINT id)
{
    return ReadResource(ResourceKind::Bitmap, id, ReadPicture);
}

std::optional<PictureResource> LoadIconResource(UINT id, int size)
{
    // On a tie the first entry wins, so the larger size is taken: 22 is 2 away from both 24 and 20
    // and gives 24.
    const int nearest = std::ranges::min(ICON_SIZES, {}, [size](int made) { return std::abs(made - size); });
    return ReadResource(ResourceKind::Icon, id, ReadPicture, std::to_string(nearest));
}

std::optional<PictureResource> LoadCursorResource(UINT id)
{
    return ReadResource(ResourceKind::Cursor, id, ReadPicture);
}
