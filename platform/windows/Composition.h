#pragma once

class CWnd;

// CompositionMarks: where the caret and the clause being edited are in GetCompositionText(), counted in bytes.
struct CompositionMarks {
    int caret = 0;
    // the part of the text for which the input method offers candidates; empty: not known
    int clauseBegin = 0, clauseEnd = 0;

    bool operator==(const CompositionMarks&) const = default;
};

CompositionMarks GetCompositionMarks();

// Keeps the input method off while `window` has the focus, even if a window around it uses SetInputCaret. Until
// `window` itself does so.
void KeepInputMethodOff(const CWnd& window);
