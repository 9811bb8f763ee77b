#pragma once

// CompositionMarks: places in GetCompositionText(), in bytes.
struct CompositionMarks {
    int caret = 0;
    int clauseBegin = 0, clauseEnd = 0;  // the clause that the candidates are for; empty: none in particular

    bool operator==(const CompositionMarks&) const = default;
};

CompositionMarks GetCompositionMarks();
