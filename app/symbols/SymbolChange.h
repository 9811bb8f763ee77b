#pragma once

#include "platform/core/String.h"

// SymbolChange: a page or an order form has changed to another symbol. `by` tells who has changed it: if an order form
// followed a page that a timer turns, the user could order a symbol that he has not chosen.
struct SymbolChange {
    enum class By {
        User,     // the user has chosen the symbol, or opened the page
        Program,  // the program has changed the symbol, as after a list was edited: only an empty order form follows
        Itself,   // a timer has changed the symbol, as when pages turn: no order form follows
    };

    CString symbol;
    By by = By::User;
};
