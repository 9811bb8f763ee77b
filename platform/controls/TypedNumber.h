// Numbers as people type and paste them. Every field whose number ends in an order, a limit or an alert is read here.
#pragma once

#include "platform/core/Result.h"

// NumberRule: the numbers that a field takes.
struct NumberRule {
    int mostDecimals = 0;
    double most = 999'999'999;  // the largest number that the field takes
    bool canZero = false;
    bool canMinus = false;
};

enum class EntryFault { Empty, Unreadable, TooManyDecimals, TooSmall, TooLarge };

// Reads a number that a user has typed. Understands blanks around the number, commas between thousands and the
// full-width characters of Chinese input. Anything else is refused, not guessed at: neither exponents nor words nor
// codes (0050), and nothing is rounded.
Result<double, EntryFault> ReadTypedNumber(cstr text, const NumberRule& rule = {});

// Says why an entry was refused, to stand beside its field.
CString DescribeFault(EntryFault fault, const NumberRule& rule = {});
// FindEntryProblem returns the reason why the text can't be used as a number. Empty if it can, and while nothing is
// typed.
CString FindEntryProblem(cstr text, const NumberRule& rule = {});
