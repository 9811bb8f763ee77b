#pragma once

#include "ui/style/FontSize.h"

class CDialog;
class CRegConfig;

// BarLook: how many rows the news bar or the match-report bar has, and in which fonts. Each main frame stores its own.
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
