#pragma once

#include "platform/core/String.h"

// SymbolChange: a page, or an order form, turns to another symbol. Made where that begins and handed on whole: an order
// form that followed a page which turns by itself would trade what nobody has chosen.
struct SymbolChange {
    enum class By {
        User,     // has chosen the symbol, or opened the page
        Program,  // something else brought it, such as an edited list: only an empty form follows
        Itself,   // nobody has asked for it, as when pages turn: no form follows
    };

    CString symbol;
    By by = By::User;
};
