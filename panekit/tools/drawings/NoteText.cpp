/*
 * Turns the settings of a note into a font, breaks its text into lines by measuring one character
 * after the other, and paints the lines downwards from the top of a box. DrawNote uses one font
 * for both measuring and painting, so that the line breaks suit the painted text.
 */
#include "panekit/tools/drawings/NoteText.h"

#include "platform/core/Encoding.h"
#include "platform/drawing/Scoped.h"

CFont MakeNoteFont(const NoteInfo& note)
{
    constexpr int smallestPoints = 6, largestPoints = 72, pointsPerInch = 72, pixelsPerInch = 96;
    // A negative number such as -1 has all style bits set and would switch on bold, italic and
    // underline together.
    const int style = std::max(note.FontStyle, 0);
    // A negative lfHeight sets the height of the characters, not of the cell: 12 points give -12 *
    // 96 / 72 = -16 pixels.
    return CFont(LOGFONT{
        .lfHeight = -std::clamp(note.FontSize, smallestPoints, largestPoints) * pixelsPerInch / pointsPerInch,
        .lfWeight = style & NoteInfo::Bold ? FW_BOLD : FW_NORMAL,
        .lfItalic = (style & NoteInfo::Italic) != 0,
        .lfUnderline = (style & NoteInfo::Underline) != 0,
        .lfFaceName = FACE_INTERFACE,
    });
}

std::vector<CString> LayoutNoteText(cstr text, const CFont& font, int width)
{
    std::vector<CString> lines(1);
    int used = 0;
    for (const char32_t character : ToUtf32(text)) {
        if (character == '\r')
            continue;
        const CString letter = character == '\n' ? CString() : ToUtf8(character);
        const int letterWidth = font.GetTextWidth(letter);
        // Nothing breaks before the first character of a line, so one that is wider than `width`
        // still gets a place.
        if (character == '\n' || (used > 0 && used + letterWidth > width)) {
            lines.emplace_back();
            used = 0;
        }
        lines.back() += letter;
        used += letterWidth;
    }
    return lines;
}

void DrawNote(CDC& dc, CRect box, const NoteInfo& note)
{
    const CFont font = MakeNoteFont(note);
    const ScopedFont noteFont(dc, font);
    const CColorText color(dc, note.TextColor);
    const UINT alignment = note.Align == NoteInfo::Center  ? DT_CENTER
                           : note.Align == NoteInfo::Right ? DT_RIGHT
                                                           : DT_LEFT;
    // Draws the first line even if the box is too low for it: the user could not find and edit an invisible note.
    const int bottom = box.bottom;
    for (cstr line : LayoutNoteText(note.Text, font, box.Width())) {
        box.bottom = box.top + font.GetHeight();
        dc.DrawText(line, box, alignment | DT_SINGLELINE | DT_NOPREFIX);
        box.top = box.bottom;
        // Stops before a line that would be cut off: with a height of 16, a box of 40 shows two
        // lines.
        if (box.top + font.GetHeight() > bottom)
            break;
    }
}
