// The window types ("modes") that a pane can show. A type joins the program with one line in its window's source:
//
//     static const WindowType<CTickModeData, CTickPaneWnd> windowType(IDS_WINDOW_TYPE);
//
// The text is its name in menus, lists and the wizard.
// A type that the program lacks keeps its stored settings untouched and shows only its name.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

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

// ModeTraits: how a window type differs from the rest.
struct ModeTraits {
    bool hasFont = true;               // the font commands change its font
    bool takesFocusItself = false;     // the frame leaves the focus alone when it becomes the active one
    bool namesSymbolInCaption = true;  // the caption of a frame whose tabs all follow one symbol names that symbol
    bool isChartOfSymbol = false;      // may follow the order bar; keeps its symbol when handed a special list
    bool (*isHidden)() = nullptr;      // hides the type from some users
};

const ModeTraits& GetModeTraits(int mode);
CString GetModeName(int mode);  // "商品盤勢"; empty for a type that the program lacks
bool IsModeHidden(int mode);    // a hidden type is left out of menus, and when a page is read
bool IsModeBuilt(int mode);

// Null for Unassigned and for a number that is no mode.
std::unique_ptr<CModeData> MakeModeData(int mode);
// Never null; the window is not created yet.
std::unique_ptr<CPaneWnd> MakePaneWnd(int mode);

void RegisterWindowType(int mode, UINT name, std::unique_ptr<CModeData> (*makeData)(),
                        std::unique_ptr<CPaneWnd> (*makeWindow)(), const ModeTraits& traits);

template <class Data, class Window>
struct WindowType {
    explicit WindowType(UINT name, const ModeTraits& traits = {})
    {
        RegisterWindowType(
            Data::MODE, name, []() -> std::unique_ptr<CModeData> { return std::make_unique<Data>(); },
            []() -> std::unique_ptr<CPaneWnd> { return std::make_unique<Window>(); }, traits);
    }
};
