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

// Page files store these numbers: never change them.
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
    bool hasFont = true;               // the commands for the font size work in this type
    bool namesSymbolInCaption = true;  // true: if all tabs of a pane follow one symbol, the pane's title names it
    // true for charts of one symbol: they can follow the order bar, and keep their symbol when they get a list of type
    // Special
    bool isChartOfSymbol = false;
    bool (*isHidden)() = nullptr;  // returns true for users who may not see this type
};

const ModeTraits& GetModeTraits(int mode);
CString GetModeName(int mode);  // for example "商品盤勢"; empty for a type that the program lacks
bool IsModeHidden(int mode);    // hidden types are missing in menus and are dropped when a page is read
bool IsModeBuilt(int mode);

// Makes a settings object for window type `mode`. Null for Unassigned and for a number that is no mode.
std::unique_ptr<CModeData> MakeModeData(int mode);
// Makes the object for a window of type `mode`; never null. The window itself still has to be created.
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
