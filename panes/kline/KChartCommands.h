#pragma once

#include "platform/core/Types.h"

// The commands of a K-line pane. Menus, buttons, keys and typed codes all end in one of them, or in a ChartCommand.
namespace KChartCommand {
enum : UINT {
    MainChartSettings = 7105,
    IndicatorSettings = 7106,
    ShowTitle = 7502,
    IndicatorSheet = 8555,
    FrequencyMenu = 8558,
    Export = 8559,
    ChooseSet = 8560,
    SaveSet = 8561,
    ManageSets = 8562,
    ToolMenu = 8563,
    FirstMainChart = 8605,  // the first of a range: add a position in OFFERED_MAIN_CHARTS
    LastMainChart = 8611,
    FirstOverlay = 8620,  // the first of a range: a command for each overlay, in the order of their indicator IDs
    LastOverlay = 8640,   // leaves room for new indicators
    FirstIndicator = 8651,
    LastIndicator = 8888,
    ShowHighLowPrice = 8989,
    Inspector = 8990,
    ChooseIndicator = 8991,
    EditParameters = 8992,
    AddSubChart = 8993,
    RemoveArea = 8994,
    SearchSymbol = 8995,
    OneArea = 9242,
    NineAreas = 9250,
    LogScale = 9251,
    AdjustedPrices = 9252,
    FirstListedSet = 25600,
    LastListedSet = 25699,

    // Commands without a menu item: only keys run them.
    ChooseFrequency = 21920,
    ChooseMainChart,
    MagnifyArea,
    ShowGrid,
    ShowIndicatorTitles,
    ShowAverageTitles,
    ShowBackMarks,
    ShowValueAxis,
};
}
