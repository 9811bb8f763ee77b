#pragma once

// Where the user works in GetCompositionText(), in bytes.
struct CompositionMarks {
    int caret = 0;
    int clauseBegin = 0, clauseEnd = 0;  // what the candidates are for; empty: nothing in particular

    bool operator==(const CompositionMarks&) const = default;
};

CompositionMarks GetCompositionMarks();
