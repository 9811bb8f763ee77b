#pragma once

#include "platform/drawing/Font.h"

#include <array>
#include <map>
#include <tuple>

enum class FontKind { Text, Digits, BoldDigits };

// A font, with the measures that are needed for columns and rows.
class CFontRef {
public:
    explicit CFontRef(const CFont& font);

    const CFont& GetFont() const { return m_font; }
    CSize CalcTextSize(std::string_view text) const { return m_font.GetTextExtent(text); }

    int GetHeight() const { return m_font.GetHeight(); }
    int GetDigitWidth() const { return m_digitWidth; }  // width of the widest digit
    int GetCjkWidth() const { return m_cjkWidth; }      // half the width of a Chinese character

private:
    CFont m_font;
    int m_digitWidth = 0;
    int m_cjkWidth = 0;
};

// Creates each font only once. The returned references are valid as long as this object.
class CFontMgr2 {
public:
    // the font sizes that a window can have, in pixels
    static constexpr std::array SIZES{10, 11, 12, 13, 14, 15, 16, 18, 20, 22, 24, 26, 28, 30, 32};
    static constexpr int MID_SIZE = 20;

    static int GetScreenDefaultFontSize();
    static int GetDefaultFontSize();  // the size that the user has chosen, or else the one that suits the screen

    // The size that is `steps` entries further in SIZES, but not beyond its ends. 0 if `size` is not in the list.
    static int StepFontSize(int size, int steps);

    // An empty face means the user's default face; a size of 0 or less, the default size.
    const CFontRef& GetFont(FontKind kind, int size, cstr face = {});
    const CFontRef& GetFontBySize(int size) { return GetFont(FontKind::Text, size); }

    static CString GetBuiltInFace(FontKind kind);
    static CString GetDefaultFace(FontKind kind);

private:
    std::map<std::tuple<CString, int, bool>, CFontRef> m_fonts;  // keyed by face, size and boldness
};

CFontMgr2& GetFontMgr();
