/*
 * Holds the text of an edit as UTF-8 bytes with an anchor and a caret, and finds characters, words
 * and lines in it. ReplaceSelection saves the whole state before a change, unless the change
 * continues a word being typed, and Restore moves such states between the undo and redo lists.
 * m_typing links the two sides: Select, Set and Restore clear it, so that the next character
 * starts a new step. BreakIntoLines splits at line feeds and lets FindBreak divide what is too
 * wide.
 */
#include "platform/controls/EditText.h"

#include "platform/core/Encoding.h"
#include "platform/drawing/Font.h"
#include "platform/drawing/LineBreaks.h"

#include <algorithm>
#include <cctype>

namespace {

// Each step holds a full copy of the text, so this also bounds the memory used.
constexpr std::size_t mostUndoSteps = 32;

// EndsStep is true if a typed character ends a word or sentence, so that Undo stops after it.
bool EndsStep(cstr character)
{
    const bool isAscii = static_cast<unsigned char>(character[0]) < 0x80;
    return isAscii ? !std::isalnum(character[0]) : StartsWithClosingMark(character);
}

}  // namespace

void CEditText::Set(cstr text)
{
    m_now = {text};
    ForgetUndo();
    m_typing = false;
}

void CEditText::Select(int anchor, int caret)
{
    // Snapping moves a position that is out of range or inside a character to a valid one.
    m_now.anchor = Snap(anchor);
    m_now.caret = Snap(caret);
    m_typing = false;
}

int CEditText::Previous(int position) const
{
    return Snap(position - 1);
}

int CEditText::Next(int position) const
{
    // Beyond the end every position is a boundary, so the loop stops there and Snap brings the
    // result back to the length.
    do
        ++position;
    while (!IsBoundary(position));
    return Snap(position);
}

int CEditText::PreviousWord(int position) const
{
    // Blanks before the caret are passed first: in "buy 900 ", position 8 goes to 7 and then to 4,
    // where the number begins.
    while (position > 0 && Get()[position - 1] == ' ')
        --position;
    return WordAt(Previous(position)).begin;
}

int CEditText::NextWord(int position) const
{
    position = WordAt(position).end;
    while (position < Get().GetLength() && Get()[position] == ' ')
        ++position;
    return position;
}

TextRange CEditText::WordAt(int position) const
{
    // At the end of the text the last character decides, so a click behind a word still finds it.
    if (position == Get().GetLength())
        position = Previous(position);
    TextRange word{position, Next(position)};
    if (!IsInWord(position))
        return word;
    // Single bytes are enough here, since IsInWord accepts only ASCII and is false outside the
    // text.
    while (IsInWord(word.begin - 1))
        --word.begin;
    while (IsInWord(word.end))
        ++word.end;
    return word;
}

bool CEditText::ReplaceSelection(cstr text, int big5Limit)
{
    const TextRange old = GetSelection();
    // The selected bytes become free. With limit 5 and "台積" holding 4, selecting 台 leaves room for
    // 5 - 4 + 2 = 3. A text that was set may exceed the limit, hence the 0 below.
    const int room = big5Limit - Big5Length(Get()) + Big5Length(Get(old));
    const CString fitting = big5Limit > 0 ? CutToBig5Length(text, std::max(room, 0)) : text;
    // If nothing of `text` fits, the selection stays. Only an empty `text` deletes it.
    if (fitting.IsEmpty() && (old.GetLength() == 0 || !text.IsEmpty()))
        return false;

    const bool isTyped = ToUtf32(fitting).size() == 1;
    // The test for an empty list matters after ForgetUndo, which leaves m_typing as it is: the
    // next character could not be undone otherwise.
    if (!m_typing || !isTyped || m_undo.empty())
        m_undo.push_back(m_now);
    if (m_undo.size() > mostUndoSteps)
        m_undo.erase(m_undo.begin());
    m_now.text.replace(old.begin, old.GetLength(), fitting);
    m_now.anchor = m_now.caret = old.begin + fitting.GetLength();
    m_redo.clear();
    m_typing = isTyped && !EndsStep(fitting);
    return true;
}

void CEditText::ForgetUndo()
{
    m_undo.clear();
    m_redo.clear();
}

std::vector<TextRange> CEditText::BreakIntoLines(const CFont& font, int width) const
{
    std::vector<TextRange> lines;
    // The `<=` gives an empty text its one line and a final line end an empty line after it:
    // "a\r\n" yields 0 to 1 and 3 to 3.
    for (int begin = 0; begin <= Get().GetLength();) {
        const int lineFeed = Get().Find('\n', begin);
        TextRange rest{begin, lineFeed < 0 ? Get().GetLength() : Snap(lineFeed)};
        do {
            lines.push_back({rest.begin, width > 0 ? FindBreak(rest, font, width) : rest.end});
            rest.begin = lines.back().end;
        } while (rest.GetLength() > 0);
        begin = lineFeed < 0 ? rest.end + 1 : lineFeed + 1;
    }
    return lines;
}

bool CEditText::Restore(std::vector<State>& from, std::vector<State>& to)
{
    if (from.empty())
        return false;
    to.push_back(std::exchange(m_now, std::move(from.back())));
    from.pop_back();
    m_typing = false;
    return true;
}

bool CEditText::IsBoundary(int position) const
{
    if (position <= 0 || position >= Get().GetLength())
        return true;
    // In UTF-8, bytes of the form 10xxxxxx continue a character.
    const bool continuesCharacter = (Get()[position] & 0xC0) == 0x80;
    return !continuesCharacter && !(Get()[position] == '\n' && Get()[position - 1] == '\r');
}

int CEditText::Snap(int position) const
{
    position = std::clamp(position, 0, Get().GetLength());
    while (!IsBoundary(position))
        --position;
    return position;
}

// True if the character at `position` is part of a word, number or code. False for Chinese characters, each of which is
// a word of its own, since Chinese has no blanks between words. A number includes its sign, commas and points, and a
// code its market: half a price would be another price.
bool CEditText::IsInWord(int position) const
{
    const auto at = [&](int place) {
        // The cast matters because std::isalnum is undefined for negative values. Places outside
        // the text read as 0, which is in no word.
        return place >= 0 && place < Get().GetLength() ? static_cast<unsigned char>(Get()[place]) : 0;
    };
    const int byte = at(position), before = at(position - 1), after = at(position + 1);
    // A minus is a sign only at the very start of the text, so "5-3" is not one number.
    if (byte == '-')
        return position == 0 && std::isdigit(after);
    if (byte == ',')
        return std::isdigit(before) && std::isdigit(after);
    if (byte == '.')
        return std::isalnum(before) && std::isalnum(after);
    return byte < 0x80 && (std::isalnum(byte) || byte == '_');
}

int CEditText::FindBreak(TextRange rest, const CFont& font, int width) const
{
    int end = rest.begin;
    for (int used = 0; end < rest.end; end = Next(end)) {
        used += font.GetTextWidth(std::string_view(Get()).substr(end, Next(end) - end));
        // At least one character is taken even if it is too wide, or BreakIntoLines would never
        // end. A blank beyond the width stays on its line.
        if (used > width && end > rest.begin && Get()[end] != ' ')
            break;
    }
    if (end >= rest.end)
        return rest.end;
    // No line should start with a closing mark, so the character before it moves down too. Then a
    // word that would be split moves down whole.
    int lineEnd = end;
    while (lineEnd > rest.begin && StartsWithClosingMark(std::string_view(Get()).substr(lineEnd)))
        lineEnd = Previous(lineEnd);
    while (lineEnd > rest.begin && IsInWord(lineEnd) && IsInWord(lineEnd - 1))
        --lineEnd;
    // A word that fills the whole line has no better place and is split at the width.
    return lineEnd > rest.begin ? lineEnd : end;
}
