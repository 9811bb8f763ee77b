// The commands that a page's document and view handle.
#pragma once

#include "platform/core/Types.h"

namespace PageCommand {
enum : UINT {
    // Indicators in the status bar
    SyncIndicator = 5062,
    ZoomIndicator = 5063,
    LockIndicator = 5064,

    // Commands for files and for the history
    Save = 6003,
    SaveAs = 6004,
    SaveLayout = 6005,
    PrintPreview = 6007,
    Print = 6008,
    PrintToPicture = 6009,
    Back = 6201,
    Forward = 6202,
    BackBase = 6300,     // add the number of steps to go back
    ForwardBase = 6350,  // add the number of steps to go forward
    LastForward = 6399,
    Home = 6484,

    // Commands for panes
    UndoDrag = 6101,
    SetSync = 6103,
    LeaveSync = 6104,
    DeletePane = 6108,
    SplitTwoRows = 6109,
    SplitThreeRows = 6110,
    SplitTwoColumns = 6111,
    SplitThreeColumns = 6112,
    Copy = 6113,
    Paste = 6114,
    PasteSpecial = 6132,
    ShowSyncState = 6209,

    // Commands for the page that is shown
    Lock = 6116,
    ResetSystemPage = 6122,
    CrossLine = 6200,
    Refresh = 6203,
    SubmitSymbol = 6483,

    // Commands for the tabs of a page set
    InsertBlankTab = 6140,
    InsertPageTab = 6141,
    ReorderTabs = 6142,
    DeleteTab = 6143,
    RenameTab = 6144,
    ShowTabs = 6145,
    SyncPages = 6146,
    NextPage = 6147,
    SetRotation = 6148,
};
}
