/*
 * Shows a balloon about the quantity unit of odd lots and keeps it in m_oddShareHint, which makes
 * later calls return at once.
 */
#include "modules/trade/logic/DealMgr.h"
#include "platform/notices/BalloonHelp.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_ODD_HINT_TITLE = 45607;  // 零股下單
constexpr UINT IDS_ODD_HINT = 45608;        // 零股的數量單位是「股」，不是「張」。 ...

}  // namespace

void CDealMgr::ShowTT11Hint(CWnd* panel)
{
    // A hidden panel leaves m_oddShareHint empty, so a later call can still show the hint.
    if (m_oddShareHint || !panel || !panel->IsWindowVisible())
        return;
    m_oddShareHint = std::make_shared<CBalloonHelp>();
    m_oddShareHint->Create(LoadString(IDS_ODD_HINT_TITLE), LoadString(IDS_ODD_HINT),
                           panel->GetClientRect().CenterPoint(),
                           CBalloonHelp::unCLOSE_ON_LBUTTON_DOWN | CBalloonHelp::unCLOSE_ON_KEYPRESS, panel);
}
