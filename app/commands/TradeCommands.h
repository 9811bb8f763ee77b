// The commands of a main frame's trade side.
#pragma once

#include "platform/core/Types.h"

namespace TradeCommand {
enum : UINT {
    // Commands for the order bar and the report bar
    ToggleOrderBar = 5069,
    ChooseService = 5070,
    ToggleReportBar = 5074,
    OrderBarTop = 5085,
    OrderBarBottom = 5086,
    ReportBarLeft = 5087,  // the commands for right, top and bottom follow
    ReportBarFloats = 5091,
    OrderBarPlacesPopup = 45962,
    ReportBarPlacesPopup = 45963,

    // Commands that open windows
    OpenBook = 5077,
    OpenOrderFolder = 5079,
    OpenMessageCentre = 5092,
    OpenQuickTrade = 6264,
    OpenMiniTrade = 6265,
    TradeSettings = 6423,
    SafetySettings = 6424,
    ShowTradeWorkspace = 6469,
};
}
