// The two tool bars whose buttons the user picks.
#pragma once

#include "frame/main/VELToolBar.h"

class CRegConfig;

struct CustomBar {
    static constexpr UINT FIRST_ID = 6997;  // the ID of the first bar, and of its title

    // The commands of the buttons; 0 stands for a separator. A bar without commands is not shown.
    std::vector<UINT> commands;
    CVELToolBar::TextOption text = CVELToolBar::TextOption::None;

    bool operator==(const CustomBar&) const = default;
};

using CustomBars = std::array<CustomBar, 2>;

CustomBars LoadCustomBars(const CRegConfig& frameReg, cstr userSection);
void SaveCustomBars(const CRegConfig& frameReg, cstr userSection, const CustomBars& bars);

// Lets the user pick the buttons of both bars, in a modal dialog. Nothing: he has cancelled.
std::optional<CustomBars> EditCustomBars(CWnd* owner, CustomBars bars);
