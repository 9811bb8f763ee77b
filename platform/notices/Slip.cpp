#include "platform/notices/Slip.h"

#include "platform/notices/BalloonHelp.h"
#include "platform/resources/Resources.h"
#include "platform/windows/SeenPicture.h"

namespace {

constexpr UINT IDS_PRESS_MISSED = 20046;  // 畫面剛變動，這次點選未生效

constexpr int slipMs = 5000;

[[maybe_unused]] const auto tellsOfMissedPresses =
    s_tellOfMissedPress = [](CWnd& window) { ShowSlip(window, LoadString(IDS_PRESS_MISSED)); };

}  // namespace

void ShowSlip(CWnd& window, cstr text)
{
    static CBalloonHelp slip;
    slip.SetTimeout(slipMs);
    CPoint place = GetCursorPos();
    window.ScreenToClient(&place);
    // after a pressed key the pointer may be elsewhere, so the text appears in the middle of the window
    if (!window.GetClientRect().PtInRect(place))
        place = window.GetClientRect().CenterPoint();
    slip.Create({}, text, place, CBalloonHelp::unCLOSE_ON_LBUTTON_DOWN | CBalloonHelp::unCLOSE_ON_KEYPRESS, &window);
}
