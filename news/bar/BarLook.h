#pragma once

#include "ui/style/FontSize.h"

class CDialog;
class CRegConfig;

// The height and the fonts of a bar with rows. They are stored for each main frame, and edited in a dialog.
struct BarLook {
    static constexpr int FEWEST_ROWS = 3;
    static constexpr int MOST_ROWS = 10;

    // Reads the stored height and fonts. `prefix` stands before each of the stored names.
    void Load(const CRegConfig& reg, cstr section, cstr prefix);
    void Save(const CRegConfig& reg, cstr section, cstr prefix) const;

    void Show(CDialog& dialog) const;
    void Read(const CDialog& dialog);

    int rows = FEWEST_ROWS;
    CFontSize font;
};
