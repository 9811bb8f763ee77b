#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"
#include "platform/drawing/DrawingConstants.h"

#include <memory>
#include <string_view>

class CDC;
class CSurface;

struct BITMAP {
    int bmWidth = 0;
    int bmHeight = 0;
};

// A picture that may have transparent pixels. Copies share their pixels.
class CBitmap {
public:
    CBitmap() = default;
    explicit CBitmap(std::shared_ptr<CSurface> surface)
        : m_surface(std::move(surface))
    {
    }

    BOOL CreateCompatibleBitmap(const CDC* dc, int width, int height);  // makes an opaque, black picture
    BOOL CreateTransparent(int width, int height);
    BOOL LoadBitmap(UINT id);
    BOOL LoadFromMemory(std::string_view fileBytes);  // PNG, JPEG, BMP, GIF, SVG
    // saves the picture in the format that the extension of `path` names
    BOOL SaveToFile(cstr path) const;
    void DeleteObject() { m_surface.reset(); }

    bool IsEmpty() const { return !m_surface; }
    CSize GetSize() const;
    int GetBitmap(BITMAP* info) const;
    COLORREF GetPixel(CPoint point) const;  // CLR_NONE outside and where fully transparent

    // These functions return a changed copy of the picture.
    CBitmap Cropped(const CRect& part) const;
    CBitmap Scaled(CSize size) const;
    CBitmap Masked(COLORREF transparentColor) const;
    CBitmap Tinted(COLORREF color) const;  // a picture in one colour, with the transparency of this one
    // Light and dark change places if the picture is dark and `ground` light, or the other way round. Hues stay.
    CBitmap TurnedFor(COLORREF ground) const;

    const std::shared_ptr<CSurface>& GetSurface() const { return m_surface; }

private:
    std::shared_ptr<CSurface> m_surface;
};
