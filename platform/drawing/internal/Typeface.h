#pragma once

#include "platform/drawing/Font.h"

#include <QFont>
#include <QRawFont>
#include <array>
#include <deque>
#include <unordered_map>

class QPainter;

// A font's glyphs and their widths, each looked up once. Every character takes a whole number of pixels and is placed
// by itself: measuring is a sum, and drawing needs no text layout.
class CTypeface {
public:
    static CTypeface& For(const LOGFONT& description);

    explicit CTypeface(const LOGFONT& description);

    const LOGFONT& GetDescription() const { return m_description; }
    const TEXTMETRIC& GetMetrics();
    const QFont& GetQtFont();
    int GetWidth(std::string_view text);
    // How many bytes of the text, in whole characters, fit into `width`.
    std::size_t FittingLength(std::string_view text, int width);
    void Draw(QPainter& painter, CPoint baseline, std::string_view text);  // draws with the painter's pen

private:
    struct Glyph {
        const QRawFont* font = nullptr;  // the font that draws this character; null: nothing is drawn for it
        quint32 index = 0;
        int width = -1;  // -1: not looked up yet
    };

    const Glyph& GetGlyph(char32_t character);
    Glyph LookUp(char32_t character);

    LOGFONT m_description;
    std::optional<QFont> m_font;
    TEXTMETRIC m_metrics;
    std::deque<QRawFont> m_rawFonts;  // the font itself, then others for the characters that it lacks
    std::array<Glyph, 128> m_asciiGlyphs;
    std::unordered_map<char32_t, Glyph> m_otherGlyphs;
};

// Removes the first character of a text that is not empty, and returns it. A byte that is no UTF-8 gives U+FFFD.
char32_t TakeCharacter(std::string_view& text);
