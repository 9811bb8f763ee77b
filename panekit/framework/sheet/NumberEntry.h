#pragma once

#include "platform/core/String.h"

class CDialog;
class CVELSpinBox;

// How a whole number is typed and shown: with two decimals, 150 is "1.50".
struct NumberEntry {
    CString TextOf(int number) const;
    void Show(CVELSpinBox& spin, int number) const;  // shows `number`, which may be outside the range
    // returns the typed number; nullopt: `text` is no number, or outside the range
    std::optional<int> Read(cstr text) const;
    // Tells the user the valid range and moves the focus to the field.
    void Refuse(CDialog& dialog, int editId) const;

    int lowest = 0;
    int highest = 0;
    int decimals = 0;
};
