#include "platform/drawing/ImageList.h"

#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/PictureResource.h"

BOOL CImageList::Create(int width, int height)
{
    DeleteImageList();
    m_size = {width, height};
    return width > 0 && height > 0;
}

BOOL CImageList::Create(UINT bitmapId, int width, int /*grow*/, COLORREF maskColor)
{
    CBitmap strip;
    if (!strip.LoadBitmap(bitmapId) || !Create(width, strip.GetSize().cy))
        return FALSE;
    // An outline drawing already has transparent pixels. `maskColor` must not be applied to it, since its lines may
    // have that colour.
    m_isOutline = LoadBitmapResource(bitmapId)->isMask;
    return Add(&strip, m_isOutline ? CLR_NONE : maskColor) == 0;
}

void CImageList::DeleteImageList()
{
    *this = {};
}

int CImageList::Add(const CBitmap* strip, COLORREF maskColor)
{
    if (!strip || m_size.cx <= 0 || strip->GetSize().cx < m_size.cx)
        return -1;
    const CBitmap source = maskColor == CLR_NONE ? *strip : strip->Masked(maskColor);
    const int first = GetImageCount();
    for (int x = 0; x + m_size.cx <= source.GetSize().cx; x += m_size.cx)
        m_images.push_back(source.Cropped({CPoint(x, 0), m_size}));
    return first;
}

CBitmap CImageList::GetImage(int index) const
{
    return index >= 0 && index < GetImageCount() ? m_images[index] : CBitmap();
}

BOOL CImageList::Draw(CDC* dc, int index, CPoint topLeft, UINT /*style*/) const
{
    if (m_isOutline)
        return DrawTinted(dc, index, topLeft, GetTheme().label);
    dc->DrawBitmap(GetImage(index), topLeft);
    return !GetImage(index).IsEmpty();
}

BOOL CImageList::DrawTinted(CDC* dc, int index, CPoint topLeft, COLORREF color) const
{
    dc->DrawBitmap(GetImage(index).Tinted(color), topLeft);
    return !GetImage(index).IsEmpty();
}
