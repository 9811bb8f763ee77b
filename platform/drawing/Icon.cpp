#include "platform/drawing/Icon.h"

#include "platform/drawing/DC.h"
#include "platform/resources/PictureResource.h"

namespace {

CBitmap MakeIconPicture(UINT id, int sizePixels, COLORREF color)
{
    const std::optional<PictureResource> resource = LoadIconResource(id, sizePixels);
    CBitmap picture;
    if (!resource || !picture.LoadFromMemory(resource->png))
        return {};
    if (picture.GetSize().cy != sizePixels)
        picture = picture.Scaled({sizePixels, sizePixels});
    return resource->isMask ? picture.Tinted(color) : picture;
}

}  // namespace

CBitmap LoadIconPicture(UINT id, int sizePixels, COLORREF color)
{
    static std::map<std::tuple<UINT, int, COLORREF>, CBitmap> s_pictures;
    const auto [place, isNew] = s_pictures.try_emplace({id, sizePixels, color});
    if (isNew)
        place->second = MakeIconPicture(id, sizePixels, color);
    return place->second;
}

bool DrawIconPicture(CDC& dc, UINT id, const CRect& cell, int sizePixels, COLORREF color)
{
    const CBitmap picture = LoadIconPicture(id, sizePixels, color);
    dc.DrawBitmap(picture, cell.Centered(picture.GetSize()).TopLeft());
    return !picture.IsEmpty();
}
