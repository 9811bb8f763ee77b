/*
 * Passes the companion program's orders on to the order entry and asks the user before a
 * reinstallation. Dialogs get their owner from a callback at the moment they open.
 */
#include "frame/manager/CompanionKeeper.h"

#include "app/MainFrameInterface.h"
#include "app/OrderEntryInterface.h"
#include "modules/common/Messages.h"
#include "modules/login/Login.h"

namespace {
constexpr UINT IDS_ASK_TO_REINSTALL = 38896;  // 確認要重新安裝美股策士嗎?
}

CCompanionKeeper::CCompanionKeeper(CWnd& manager, std::function<CWnd*()> dialogOwner)
    : m_dialogOwner(std::move(dialogOwner))
    , m_link(*this)
    , m_download(m_link)
{
    // Called in the body, when all members exist, because the link has this object as its host.
    m_link.Init(manager);
}

void CCompanionKeeper::AskToReinstall()
{
    if (velShowMessage(m_dialogOwner(), IDS_ASK_TO_REINSTALL, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) == IDYES)
        VELSCall("", -1, VelsCall::ReinstallCompanion, "");
}

void CCompanionKeeper::ShowKeloUSInstall()
{
    m_download.Open(m_dialogOwner());
}

void CCompanionKeeper::QuoteToTrade(cstr symbol, char side, double price)
{
    IOrderEntry* const entry = GetOrderEntry();
    if (entry && entry->PlaceSideOrder(symbol, side, price))
        GetMainFrame(nullptr)->GetFrameWindow().SetForegroundWindow();
}
