#include "platform/drawing/internal/Typeface.h"

#include "platform/drawing/FontFaces.h"
#include "platform/drawing/internal/QtBridge.h"

#include <QFontMetrics>
#include <QGlyphRun>
#include <QPainter>
#include <QTextLayout>
#include <QVarLengthArray>
#include <bit>

namespace {

constexpr int DEFAULT_LETTER_PIXELS = 16;
constexpr int LARGEST_LETTER_PIXELS = 2000;
constexpr int SPACES_PER_TAB = 4;

void FitCellHeight(QFont& font, int cellPixels)
{
    for (int letters = cellPixels; letters > 0; --letters) {
        font.setPixelSize(letters);
        if (QFontMetrics(font).height() <= cellPixels)
            return;
    }
}

}  // namespace

char32_t TakeCharacter(std::string_view& text)
{
    constexpr char32_t replacement = 0xFFFD;
    const auto first = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (first < 0x80)
        return first;

    const int length = std::countl_one(first);
    if (length < 2 || length > 4)
        return replacement;
    char32_t character = first & (0x7F >> length);
    for (int i = 1; i < length; ++i) {
        if (text.empty() || (text.front() & 0xC0) != 0x80)
            return replacement;
        character = character << 6 | (text.front() & 0x3F);
        text.remove_prefix(1);
    }
    return character;
}

CTypeface& CTypeface::For(const LOGFONT& description)
{
    static auto& all = *new std::deque<CTypeface>;  // never destroyed, like the Qt application
    const auto found = std::ranges::find(all, description, &CTypeface::m_description);
    return found != all.end() ? *found : all.emplace_back(description);
}

CTypeface::CTypeface(const LOGFONT& description)
    : m_description(description)
{
}

const QFont& CTypeface::GetQtFont()
{
    if (m_font)
        return *m_font;
    EnsureQtApplication();
    QFont& font = m_font.emplace(ToQt(GetDrawnFace(m_description.lfFaceName)));
    font.setBold(m_description.lfWeight > FW_NORMAL);
    font.setItalic(m_description.lfItalic);
    font.setStyleStrategy(QFont::NoSubpixelAntialias);
    const int height = std::clamp(m_description.lfHeight, -LARGEST_LETTER_PIXELS, LARGEST_LETTER_PIXELS);
    if (height > 0)
        FitCellHeight(font, height);
    else
        font.setPixelSize(height < 0 ? -height : DEFAULT_LETTER_PIXELS);

    const QFontMetrics metrics(font);
    m_metrics = {.tmHeight = metrics.height(),
                 .tmAscent = metrics.ascent(),
                 .tmDescent = metrics.height() - metrics.ascent(),
                 .tmInternalLeading = metrics.height() - font.pixelSize(),
                 .tmAveCharWidth = GetWidth("0"),
                 .tmMaxCharWidth = GetWidth("國")};
    return font;
}

const TEXTMETRIC& CTypeface::GetMetrics()
{
    GetQtFont();  // sets them
    return m_metrics;
}

const CTypeface::Glyph& CTypeface::GetGlyph(char32_t character)
{
    Glyph& glyph = character < m_asciiGlyphs.size() ? m_asciiGlyphs[character] : m_otherGlyphs[character];
    if (glyph.width < 0)
        glyph = LookUp(character);
    return glyph;
}

CTypeface::Glyph CTypeface::LookUp(char32_t character)
{
    const QFont& font = GetQtFont();
    if (character < U' ')
        return {.width = character == U'\t' ? SPACES_PER_TAB * GetGlyph(U' ').width : 0};

    const QString text = QString::fromUcs4(&character, 1);
    Glyph glyph{.width = qRound(QFontMetricsF(font).horizontalAdvance(text))};
    QTextLayout layout(text, font);
    layout.beginLayout();
    layout.createLine();
    layout.endLayout();
    const QList<QGlyphRun> runs = layout.glyphRuns();
    if (runs.isEmpty() || runs.front().isEmpty())
        return glyph;

    const QRawFont rawFont = runs.front().rawFont();
    const auto known = std::ranges::find(m_rawFonts, rawFont);
    glyph.font = known != m_rawFonts.end() ? &*known : &m_rawFonts.emplace_back(rawFont);
    glyph.index = runs.front().glyphIndexes().front();
    return glyph;
}

int CTypeface::GetWidth(std::string_view text)
{
    int width = 0;
    while (!text.empty())
        width += GetGlyph(TakeCharacter(text)).width;
    return width;
}

std::size_t CTypeface::FittingLength(std::string_view text, int width)
{
    for (std::string_view rest = text; !rest.empty();) {
        const std::size_t taken = text.size() - rest.size();
        width -= GetGlyph(TakeCharacter(rest)).width;
        if (width < 0)
            return taken;
    }
    return text.size();
}

void CTypeface::Draw(QPainter& painter, CPoint baseline, std::string_view text)
{
    QVarLengthArray<quint32, 64> indexes;
    QVarLengthArray<QPointF, 64> places;
    const QRawFont* font = nullptr;
    const auto drawRun = [&] {
        if (indexes.isEmpty())
            return;
        QGlyphRun run;
        run.setRawFont(*font);
        run.setRawData(indexes.data(), places.data(), static_cast<int>(indexes.size()));
        painter.drawGlyphRun(ToQt(baseline), run);
        indexes.clear();
        places.clear();
    };

    for (int x = 0; !text.empty();) {
        const Glyph& glyph = GetGlyph(TakeCharacter(text));
        if (glyph.font) {
            if (glyph.font != font)
                drawRun();
            font = glyph.font;
            indexes.append(glyph.index);
            places.append(QPointF(x, 0));
        }
        x += glyph.width;
    }
    drawRun();
}
