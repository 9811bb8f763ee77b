// The commands that panes and their frames handle. The commands for fonts are in CFontSize.
#pragma once

#include "platform/core/Types.h"

namespace PaneCommand {
enum : UINT {
    Wizard = 6102,
    Settings = 6115,
    AddToList = 6118,
    RestoreSystemPage = 6121,
    AddToListByKey = 6123,
    AddTab = 6124,
    MultiSync = 6125,
    ReorderTabs = 6127,
    DeleteTab = 6128,
    RenameTab = 6130,
    SystemPageSettings = 6131,
    ShowTabs = 6133,
    SetRotation = 6135,
    ShowModeToolBar = 6137,
    DefaultFontsFromPane = 6198,
    DefaultFonts = 6199,
    PreviousSymbol = 6204,
    NextSymbol = 6205,
    Zoom = 6206,
    RotateNext = 6261,
    SetAlert = 6426,
    OpenTrendPage = 6481,
    OpenTechnicalPage = 6482,
    RestoreSystemPageFromBar = 7109,
};
// SwitchModeBase + a window type's number changes the pane to that type; WizardForModeBase + the number opens the
// wizard for it
constexpr UINT SwitchModeBase = 6150;
constexpr UINT WizardForModeBase = 8475;
}  // namespace PaneCommand
