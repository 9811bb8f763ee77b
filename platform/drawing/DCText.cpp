// CDC: breaking, placing and drawing text.
#include "platform/drawing/DC.h"
#include "platform/drawing/LineBreaks.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/internal/Canvas.h"
#include "platform/drawing/internal/Typeface.h"

namespace {

constexpr std::string_view ELLIPSIS = "...";

// The text without the marks of access keys: "(&F)" shows as "(F)", "&&" as "&". No letter is underlined: only links
// are.
std::string WithoutPrefixes(std::string_view text)
{
    std::string shown;
    for (std::size_t i = 0; i < text.size(); ++i)
        shown += text[i] == '&' && i + 1 < text.size() ? text[++i] : text[i];
    return shown;
}

std::size_t FirstCharacterLength(std::string_view text)
{
    std::string_view rest = text;
    TakeCharacter(rest);
    return text.size() - rest.size();
}

bool IsWordByte(char byte)
{
    return static_cast<unsigned char>(byte) < 0x80 && byte != ' ';
}

// The length of the first line that fits into `width`. Lines end between Chinese characters and at spaces; inside a
// word only when the word fills the whole line.
std::size_t FirstLineLength(CTypeface& typeface, std::string_view paragraph, int width)
{
    const std::size_t fitting = typeface.FittingLength(paragraph, width);
    if (fitting == paragraph.size())
        return fitting;
    for (std::size_t end = fitting; end > 0; --end) {
        const bool insideCharacter = (paragraph[end] & 0xC0) == 0x80;
        const bool insideWord = IsWordByte(paragraph[end - 1]) && IsWordByte(paragraph[end]);
        if (!insideCharacter && !insideWord && !StartsWithClosingMark(paragraph.substr(end)))
            return end;
    }
    return std::max(fitting, FirstCharacterLength(paragraph));
}

std::vector<std::string_view> BreakIntoLines(CTypeface& typeface, std::string_view text, int width, UINT format)
{
    if (format & DT_SINGLELINE)
        return {text};
    std::vector<std::string_view> lines;
    do {
        std::string_view paragraph = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(paragraph.size() + 1, text.size()));
        if (paragraph.ends_with('\r'))
            paragraph.remove_suffix(1);
        do {
            const std::size_t length =
                format & DT_WORDBREAK ? FirstLineLength(typeface, paragraph, width) : paragraph.size();
            const std::string_view line = paragraph.substr(0, length);
            lines.push_back(length < paragraph.size() ? line.substr(0, line.find_last_not_of(' ') + 1) : line);
            paragraph.remove_prefix(std::min(paragraph.find_first_not_of(' ', length), paragraph.size()));
        } while (!paragraph.empty());
    } while (!text.empty());
    return lines;
}

// The number or code at the end of a name, which tells a contract, an account or a page from its neighbours: "22000C"
// of "台指選12W5 22000C", "0000103" of "SIM0-0000103". Empty when the last word has no digit.
std::string_view TellingEnd(std::string_view line)
{
    const auto isLetter = [](unsigned char byte) { return byte < 0x80 && std::isalnum(byte); };
    const auto begin = std::ranges::find_if_not(line | std::views::reverse, isLetter).base();
    const std::string_view end(begin, line.end());
    const bool isWord = begin != line.begin() && (begin[-1] == ' ' || begin[-1] == '-');
    return isWord && std::ranges::any_of(end, [](unsigned char byte) { return std::isdigit(byte); })
               ? end
               : std::string_view();
}

// Shortens "台指選12W5 22000C(TX522000L6)" by the code in brackets, which repeats the name.
std::string_view WithoutCode(std::string_view line)
{
    const std::string_view name = line.substr(0, line.rfind('('));
    return line.ends_with(')') && !TellingEnd(name).empty() ? name : line;
}

std::string Shortened(CTypeface& typeface, std::string_view line, int width)
{
    line = WithoutCode(line);
    if (typeface.GetWidth(line) <= width)
        return std::string(line);
    const int room = width - typeface.GetWidth(ELLIPSIS);
    std::string_view end = TellingEnd(line);
    if (typeface.GetWidth(end) > room)
        end = {};
    return std::string(line.substr(0, typeface.FittingLength(line, room - typeface.GetWidth(end))))
        .append(ELLIPSIS)
        .append(end);
}

int LeftOfLine(const CRect& rect, int width, UINT format)
{
    if (format & DT_CENTER)
        return rect.left + (rect.Width() - width) / 2;
    return format & DT_RIGHT ? rect.right - width : rect.left;
}

int TopOfText(const CRect& rect, int height, UINT format)
{
    if (!(format & DT_SINGLELINE))
        return rect.top;
    if (format & DT_VCENTER)
        return rect.top + (rect.Height() - height) / 2;
    return format & DT_BOTTOM ? rect.bottom - height : rect.top;
}

// Draws one line of text into `cell`, which is as large as the text. With a turned font the text is turned about
// `anchor`.
void DrawTextLine(CCanvas& canvas, const CRect& cell, CPoint anchor, std::string_view text)
{
    const DCState& state = canvas.m_state;
    CTypeface& typeface = state.font.GetTypeface();
    const LOGFONT& font = typeface.GetDescription();
    constexpr int overhang = 2;  // pixels by which bold letters stick out
    QPainter* const painter = font.lfEscapement != 0 ? canvas.Begin() : canvas.BeginWithin(cell.Inflated(overhang, 0));
    if (!painter || text.empty())
        return;

    if (font.lfEscapement != 0) {
        painter->translate(ToQt(anchor));
        painter->rotate(-font.lfEscapement / 10.0);
        painter->translate(-ToQt(anchor));
        canvas.GetSurface()->LoadedStamp() = 0;
    }
    if (state.bkMode == OPAQUE) {
        painter->fillRect(ToQt(cell), ToQColor(state.bkColor));
        canvas.CoverTexts(cell);
    }

    const QColor color = ToQColor(state.textColor);
    const int baseline = cell.top + typeface.GetMetrics().tmAscent;
    painter->setPen(color);
    typeface.Draw(*painter, {cell.left, baseline}, text);
    if (font.lfUnderline)
        painter->fillRect(cell.left, baseline + 2, cell.Width(), 1, color);
    if (font.lfStrikeOut)
        painter->fillRect(cell.left, cell.CenterPoint().y, cell.Width(), 1, color);
    if (CSurface::RecordsTexts())
        canvas.AddText({text, canvas.ToSurface(cell), state.textColor});
}

void DrawLineInRect(CDC& dc, CCanvas& canvas, std::string_view line, const CRect& bounds, int top, UINT format)
{
    CTypeface& typeface = dc.GetFont().GetTypeface();
    std::string shortened;
    int width = typeface.GetWidth(line);
    if (format & DT_END_ELLIPSIS && width > bounds.Width()) {
        line = shortened = Shortened(typeface, line, bounds.Width());
        width = typeface.GetWidth(line);
    }

    const CRect cell(CPoint(LeftOfLine(bounds, width, format), top), CSize(width, typeface.GetMetrics().tmHeight));
    std::optional<ScopedClip> clip;
    if (!(format & DT_NOCLIP) && (cell & bounds) != cell)
        clip.emplace(dc, bounds);
    DrawTextLine(canvas, cell, cell.TopLeft(), line);
}

}  // namespace

bool StartsWithClosingMark(std::string_view text)
{
    constexpr std::string_view marks[] = {"，", "。", "、", "；", "：", "！", "？", "）", "」", "』"};
    return std::ranges::any_of(marks, [&](std::string_view mark) { return text.starts_with(mark); });
}

int CDC::DrawText(std::string_view text, const CRect& rect, UINT format)
{
    CRect copy = rect;
    return DrawText(text, &copy, format);
}

int CDC::DrawText(std::string_view text, CRect* rect, UINT format)
{
    std::string withoutPrefixes;
    if (!(format & DT_NOPREFIX) && text.find('&') != text.npos)
        text = withoutPrefixes = WithoutPrefixes(text);

    CTypeface& typeface = GetFont().GetTypeface();
    const std::vector<std::string_view> lines = BreakIntoLines(typeface, text, rect->Width(), format);
    const int lineHeight = typeface.GetMetrics().tmHeight;
    const int height = lineHeight * static_cast<int>(lines.size());
    if (format & DT_CALCRECT) {
        int width = 0;
        for (std::string_view line : lines)
            width = std::max(width, typeface.GetWidth(line));
        *rect = {rect->TopLeft(), CSize(width, height)};
        return height;
    }
    if (rect->IsRectEmpty() && !(format & DT_NOCLIP))
        return height;

    // The first line is drawn whole, even above or below `rect`: many labels are a little lower than their font.
    int top = TopOfText(*rect, height, format);
    const CRect bounds(rect->left, std::min(rect->top, top), rect->right, std::max(rect->bottom, top + lineHeight));
    for (std::string_view line : lines) {
        DrawLineInRect(*this, *m_canvas, line, bounds, top, format);
        top += lineHeight;
    }
    return height;
}

void CDC::TextOut(int x, int y, std::string_view text)
{
    const CSize size = GetTextExtent(text);
    const UINT across = GetTextAlign() & TA_CENTER;
    const UINT down = GetTextAlign() & TA_BASELINE;
    const int left = across == TA_CENTER ? x - size.cx / 2 : across == TA_RIGHT ? x - size.cx : x;
    const int top = down == TA_BASELINE ? y - GetFont().GetMetrics().tmAscent : down == TA_BOTTOM ? y - size.cy : y;
    DrawTextLine(*m_canvas, {CPoint(left, top), size}, {x, y}, text);
}

CSize CDC::GetTextExtent(std::string_view text) const
{
    return GetFont().GetTextExtent(text);
}
