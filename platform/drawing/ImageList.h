#pragma once

#include "platform/drawing/Bitmap.h"

#include <vector>

// A list of pictures that all have the same size.
class CImageList {
public:
    BOOL Create(int width, int height);
    // Cuts the strip with this resource number into pictures `width` wide.
    BOOL Create(UINT bitmapId, int width, int grow, COLORREF maskColor);
    void DeleteImageList();

    // Cuts `strip` into pictures and adds them to the list. Returns the index of the first one, or -1 after a failure.
    int Add(const CBitmap* strip, COLORREF maskColor = CLR_NONE);

    int GetImageCount() const { return static_cast<int>(m_images.size()); }
    CSize GetImageSize() const { return m_size; }
    CBitmap GetImage(int index) const;  // empty for a wrong index

    BOOL Draw(CDC* dc, int index, CPoint topLeft, UINT style = ILD_TRANSPARENT) const;
    BOOL DrawTinted(CDC* dc, int index, CPoint topLeft, COLORREF color) const;

private:
    CSize m_size{0, 0};
    std::vector<CBitmap> m_images;
    bool m_isOutline = false;  // true: the pictures are drawn in the colour of the current theme
};
