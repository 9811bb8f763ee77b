#pragma once

#include "platform/core/String.h"

// SymbolChange: a page or an order form shows another symbol. `by` tells the order form why: if the form followed a
// page that turns by itself, the user could order a symbol that he has not chosen.
struct SymbolChange {
    enum class By {
        User,     // the user has chosen the symbol, or opened the page
        Program,  // the program has changed the symbol, as after a list was edited: only an empty order form follows
        Itself,   // a timer has changed the symbol, as when pages turn: no order form follows
    };

    CString symbol;
    By by = By::User;
};
