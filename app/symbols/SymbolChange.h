#pragma once

#include "platform/core/String.h"

// SymbolChange: a page or an order form shows another symbol. `by` says why, and must reach the order form: if that
// followed a page which turns by itself, the user would trade what he has not chosen.
struct SymbolChange {
    enum class By {
        User,     // the user has chosen the symbol, or opened the page
        Program,  // the program has changed the symbol, as after a list was edited: only an empty order form follows
        Itself,   // a timer has changed the symbol, as when pages turn: no order form follows
    };

    CString symbol;
    By by = By::User;
};
