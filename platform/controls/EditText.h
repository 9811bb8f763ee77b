#pragma once

#include "platform/core/String.h"

#include <vector>

class CFont;

// Bytes `begin` up to `end` of a text.
struct TextRange {
    int begin = 0;
    int end = 0;

    int GetLength() const { return end - begin; }
    bool operator==(const TextRange&) const = default;
};

// The text of an edit control with its selection and what can be undone. Positions count bytes and always lie
// between characters; "\r\n" is one character.
class CEditText {
public:
    cstr Get() const { return m_now.text; }
    CString Get(TextRange range) const { return m_now.text.Mid(range.begin, range.GetLength()); }
    void Set(cstr text);  // replaces the whole text; Undo cannot bring back the old one

    int GetCaret() const { return m_now.caret; }
    int GetAnchor() const { return m_now.anchor; }
    TextRange GetSelection() const { return {std::min(GetAnchor(), GetCaret()), std::max(GetAnchor(), GetCaret())}; }
    void Select(int anchor, int caret);

    int Previous(int position) const;
    int Next(int position) const;
    int PreviousWord(int position) const;
    int NextWord(int position) const;
    TextRange WordAt(int position) const;

    // Replaces the selection by `text`, cut so that the whole has at most `big5Limit` Big5 bytes (0: any length). False
    // when nothing changed.
    bool ReplaceSelection(cstr text, int big5Limit = 0);
    bool CanUndo() const { return !m_undo.empty(); }
    bool CanRedo() const { return !m_redo.empty(); }
    // Undoes the last change. What is typed up to a blank or mark counts as one, unless the caret moves in between.
    bool Undo() { return Restore(m_undo, m_redo); }
    bool Redo() { return Restore(m_redo, m_undo); }  // brings back what was undone last
    void ForgetUndo();

    // BreakIntoLines returns the lines of the text without their line ends, always at least one. Unless `width` is 0,
    // lines that are wider than `width` pixels are broken.
    std::vector<TextRange> BreakIntoLines(const CFont& font, int width) const;

private:
    struct State {
        CString text;
        int anchor = 0;
        int caret = 0;
    };

    bool Restore(std::vector<State>& from, std::vector<State>& to);
    bool IsBoundary(int position) const;
    int Snap(int position) const;
    bool IsInWord(int position) const;
    int FindBreak(TextRange rest, const CFont& font, int width) const;

    State m_now;
    std::vector<State> m_undo, m_redo;
    // m_typing is true while the user is typing a word. Undo then removes its further characters together with the
    // first ones.
    bool m_typing = false;
};
