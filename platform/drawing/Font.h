#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"
#include "platform/drawing/DrawingConstants.h"

#include <string_view>

class CTypeface;

// The font of grids and charts: its Latin letters are half as wide as the Chinese ones, so that columns line up.
constexpr const char* FACE_FIGURES = "WenQuanYi Zen Hei Mono";
// The font of menus, buttons and dialogs.
constexpr const char* FACE_INTERFACE = "WenQuanYi Zen Hei";

struct LOGFONT {
    int lfHeight = -16;    // font size in pixels: negative for the letters alone, positive for the whole line
    int lfEscapement = 0;  // tenths of a degree, anticlockwise
    int lfWeight = FW_NORMAL;
    bool lfItalic = false;
    bool lfUnderline = false;
    bool lfStrikeOut = false;
    CString lfFaceName;  // a face that is not installed gives FACE_FIGURES

    bool operator==(const LOGFONT&) const = default;
};

struct TEXTMETRIC {
    int tmHeight = 0;
    int tmAscent = 0;
    int tmDescent = 0;
    int tmInternalLeading = 0;
    int tmExternalLeading = 0;
    int tmAveCharWidth = 0;
    int tmMaxCharWidth = 0;
};

// A font: a face in one size. Cheap to copy; texts are equally wide on every device. Main thread only.
class CFont {
public:
    CFont() = default;  // draws like the dialog font
    explicit CFont(const LOGFONT& description);
    CFont(cstr face, int letterPixels, int weight = FW_NORMAL);

    void DeleteObject() { m_typeface = nullptr; }

    const LOGFONT& GetLogFont() const;
    int GetLogFont(LOGFONT* description) const;
    CFont WithWeight(int weight) const;
    CFont WithUnderline() const;

    const TEXTMETRIC& GetMetrics() const;
    int GetHeight() const { return GetMetrics().tmHeight; }
    // The width of a text is the sum of its characters' widths.
    int GetTextWidth(std::string_view text) const;
    CSize GetTextExtent(std::string_view text) const { return {GetTextWidth(text), GetHeight()}; }

    CTypeface& GetTypeface() const;
    bool operator==(const CFont&) const = default;

private:
    CTypeface* m_typeface = nullptr;  // the glyphs of this font; equal fonts share them, and they are never deleted
};

using HFONT = const CFont*;
