// The window types ("modes") that a pane can show. A type joins the program with one line in its window's source:
//
//     static const WindowType<CTickModeData, CTickPaneWnd> windowType;
//
// A type that the program lacks keeps its stored settings untouched and shows only its name.
#pragma once

#include "platform/core/String.h"

#include <memory>

class CModeData;
class CPaneWnd;

// The numbers stand in page files.
namespace PaneMode {
enum : int {
    Unassigned,
    Tick,
    Bar,
    Adv,
    Quote,
    Monitor,
    Option,
    BidAsk,
    Signal,
    Sector,
    KChart,
    News,
    MultiChart,
    User,
    MatchReport,
    QuickReport,
    Effect,
    KeloTrade,
    Count
};
}

CString GetModeName(int mode);  // "商品盤勢"; empty for a number that is no mode
bool IsModeHidden(int mode);    // from menus, and when a page is read
bool IsModeBuilt(int mode);

// Null for Unassigned and for a number that is no mode.
std::unique_ptr<CModeData> MakeModeData(int mode);
// Never null; the window is not created yet.
std::unique_ptr<CPaneWnd> MakePaneWnd(int mode);

void RegisterWindowType(int mode, std::unique_ptr<CModeData> (*makeData)(), std::unique_ptr<CPaneWnd> (*makeWindow)());

template <class Data, class Window>
struct WindowType {
    WindowType()
    {
        RegisterWindowType(
            Data::MODE, []() -> std::unique_ptr<CModeData> { return std::make_unique<Data>(); },
            []() -> std::unique_ptr<CPaneWnd> { return std::make_unique<Window>(); });
    }
};
