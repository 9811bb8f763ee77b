#pragma once

// CompositionMarks: places in GetCompositionText(), counted in bytes.
struct CompositionMarks {
    int caret = 0;
    int clauseBegin = 0, clauseEnd = 0;  // the part of the text that the candidates are for; empty: no certain part

    bool operator==(const CompositionMarks&) const = default;
};

CompositionMarks GetCompositionMarks();
