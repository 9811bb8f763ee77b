#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"
#include "platform/drawing/DrawingConstants.h"

#include <string_view>

class CTypeface;

// Latin letters are half as wide as Chinese ones: grids and charts.
constexpr const char* FACE_FIGURES = "WenQuanYi Zen Hei Mono";
// Menus, buttons and dialogs.
constexpr const char* FACE_INTERFACE = "WenQuanYi Zen Hei";

struct LOGFONT {
    int lfHeight = -16;    // pixels; negative: of the letters, positive: of the cell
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

// A face in one size. A cheap value; it measures alike on every device. Main thread only.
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
    // Widths add up: that of a text is the sum of its characters'.
    int GetTextWidth(std::string_view text) const;
    CSize GetTextExtent(std::string_view text) const { return {GetTextWidth(text), GetHeight()}; }

    CTypeface& GetTypeface() const;
    bool operator==(const CFont&) const = default;

private:
    CTypeface* m_typeface = nullptr;  // typefaces are shared and last as long as the process
};

using HFONT = const CFont*;
