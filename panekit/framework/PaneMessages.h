// What passes between main frame, page view, pane frames and pane windows. All of it is sent, never posted.
#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

class CListID;
class CWnd;

constexpr UINT WM_SHOW_SYMBOL = WM_USER + 513;    // wParam: const char*, "2330.TW" or "2330.TW|list"
constexpr UINT WM_SHOW_LIST = WM_USER + 514;      // wParam: const CListID*; lParam: const char* or null
constexpr UINT WM_TOOL_SWITCHED = WM_USER + 515;  // wParam: the drawing tool; lParam: 1 on, 0 off
constexpr UINT WM_REFRESH_PANE = WM_USER + 517;
constexpr UINT WM_ACTIVE_CHILD_CHANGED = WM_USER + 518;  // lParam: the pane
constexpr UINT WM_DRAWINGS_CHANGED = WM_USER + 519;      // wParam: const char*, the symbol; lParam: the sender
constexpr UINT WM_FORCE_SYMBOL = WM_USER + 520;          // like WM_SHOW_SYMBOL, even for a locked one
constexpr UINT WM_LAY_OUT_PANE = WM_USER + 524;
constexpr UINT WM_SYMBOL_TO_ALL_PANES = WM_USER + 525;  // wParam: const char*

// These answer whether the window took it.
bool SendSymbol(const CWnd& window, cstr symbol, UINT message = WM_SHOW_SYMBOL);
bool SendList(const CWnd& window, const CListID& list, cstr extra = {});

// Commands of panes; those of fonts are CFontSize's.
namespace PaneCommand {
enum : UINT {
    ListChoiceFirst = 5002,  // the list boxes of the tool bar
    ListChoiceLast = 5005,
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
constexpr UINT SwitchModeBase = 6150;  // + mode, as the next
constexpr UINT WizardForModeBase = 8475;
}  // namespace PaneCommand
