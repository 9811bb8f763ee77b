/*
 * Answers requests made through the application interface: data, helper objects, symbol dialogs
 * and menus, and events for registered sinks. CFrameMgr passes in the states of the login and the
 * quote line, and TellIfChanged turns them into events only when they differ from the last known
 * state. Before a symbol dialog or page opens, the code checks that there is a main frame and that
 * CSingleDBChecker agrees.
 */
#include "frame/manager/KeloAppImp.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "app/UserValues.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PaneCommands.h"
#include "modules/alerts/AlertData.h"
#include "modules/alerts/AlertMgrInterface.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/editors/ListEditors.h"
#include "modules/login/Login.h"
#include "modules/login/LoginTypes.h"
#include "modules/records/StockKey.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Wnd.h"
#include "services/Session.h"
#include "trade/helpers/KeloHelper.h"
#include "trade/helpers/KeloQTHelper.h"
#include "trade/helpers/KeloTradeHelper.h"
#include "trade/mit/TaskMgr.h"
#include "ui/alerts/AlertMarks.h"

namespace {

constexpr UINT IDS_ADD_TO_LIST = 40031;  // 加入自選商品組合...

// The guard comes from the caller, so that it lives as long as the caller's dialog and not just
// for this check.
bool CheckOnFirstFrame(CSingleDBChecker& guard)
{
    return GetMainFrame() && guard.Check(&GetMainFrame()->GetFrameWindow());
}

void LeavePlainFullScreen()
{
    // Needs a main frame, which callers have checked through CanShowDialog. SendMessage returns
    // only after the command has been handled, so full screen is over before the next step.
    if (GetMainFrame()->IsPlainFullScreen())
        GetMainFrame()->GetFrameWindow().SendMessage(WM_COMMAND, FrameCommand::LeaveFullScreen);
}

}  // namespace

void CKeloAppImp::Init()
{
    m_quotes.Create();
    m_commands.CreateMessageWindow();
}

void CKeloAppImp::OnConnStateChanged(int state)
{
    // A login under way is no result yet. Going from In through UnderWay back to In causes no
    // event, and ending in Out causes a single one.
    if (state != ConnState::UnderWay)
        TellIfChanged(m_isLoggedIn, state == ConnState::In, &IKeloAppEvent::OnLoginState);
}

void CKeloAppImp::OnLineStateChanged(QuoteLine line)
{
    // States of the line other than DataFlowing count as lost, so moving between two of them tells
    // the sinks nothing.
    TellIfChanged(m_isDataFlowing, line == QuoteLine::DataFlowing, &IKeloAppEvent::OnQuoteState);
}

int CKeloAppImp::GetAppLoginState() const
{
    // The missing frame is tested first and hides the login state, so NoMainFrame does not mean
    // that the user is logged out.
    return !GetMainFrame() ? NoMainFrame : IsLoggedIn() ? LoggedIn : LoggedOut;
}

CString CKeloAppImp::GetAppInfo(cstr key) const
{
    return ::GetAppInfo(key);
}

CString CKeloAppImp::GetUserValue(cstr key) const
{
    return GetMainFrame() ? ::GetUserValue(key) : CString();
}

bool CKeloAppImp::AddEventSink(IKeloAppEvent* sink)
{
    return m_sinks.Add(sink);
}

bool CKeloAppImp::RemoveEventSink(IKeloAppEvent* sink)
{
    return m_sinks.Remove(sink);
}

void* CKeloAppImp::GetObject(int kind)
{
    switch (kind) {
    case AlertMgr: return GetAlertMgr();
    case SymbolAlertMgr: return GetIKeloSymbolAlertMgr();
    case SymbolAlertData: return GetIKeloSymbolAlertData();
    case Util: return &m_util;
    default: return nullptr;
    }
}

IKeloHelper& CKeloAppImp::GetHelper()
{
    return GetKeloHelper();
}

IKeloTradeHelper& CKeloAppImp::GetTradeHelper()
{
    return GetKeloTradeHelper();
}

IKeloQTHelper& CKeloAppImp::GetQTHelper()
{
    return GetKeloQTHelper();
}

IMITHost* CKeloAppImp::GetMITHost()
{
    return ::GetMITHost();
}

bool CKeloAppImp::CanShowDialog() const
{
    // The guard ends with this function, so the answer holds only for this moment and reserves
    // nothing for the caller.
    CSingleDBChecker guard;
    return CheckOnFirstFrame(guard);
}

bool CKeloAppImp::ExecuteSymbolFunction(cstr symbol, int kind)
{
    if (!CanShowDialog())
        return false;
    LeavePlainFullScreen();
    if (kind != TrendPage && kind != TechnicalPage)
        return false;
    GetMainFrame()->ExecuteFunction(kind, symbol);
    return true;
}

bool CKeloAppImp::ShowSymbolSearch(HWND parent, CString& symbolId, CString& symbolName)
{
    CSingleDBChecker guard;
    if (!IsWindow(parent) || !CheckOnFirstFrame(guard))
        return false;
    const SharedAttr found = DoSearchUI(GetStockMgr()->GetSymbolListMgr(), CWnd::FromHandle(parent), symbolId);
    // Both strings change only if a symbol was found; otherwise the caller keeps its old values.
    if (found)
        std::tie(symbolId, symbolName) = std::tie(found->id, found->name);
    return found != nullptr;
}

void CKeloAppImp::EditSymbolLists(HWND parent)
{
    // Declared inside the condition, the guard lives until the end of the if statement and so
    // covers the dialog.
    if (CSingleDBChecker guard; IsWindow(parent) && CheckOnFirstFrame(guard))
        DoSymbolListUI(GetStockMgr()->GetSymbolListMgr(), CWnd::FromHandle(parent));
}

void CKeloAppImp::AddSymbolsToList(HWND parent, cstr symbols)
{
    if (CSingleDBChecker guard; IsWindow(parent) && !symbols.empty() && CheckOnFirstFrame(guard))
        DoSymbolAddUI(GetStockMgr()->GetSymbolListMgr(), CWnd::FromHandle(parent), symbols);
}

void CKeloAppImp::OnSymbolListChanged(bool changed, cstr listText)
{
    if (changed && !listText.empty() && CanShowDialog())
        VELSCall("", -1, VelsCall::SymbolListsChanged, "");
}

CMenu* CKeloAppImp::GetSymbolMenu(cstr id)
{
    CStockKey symbol;
    if (!GetMainFrame() || !symbol.Setup(id))
        return nullptr;
    m_symbolMenu.CreatePopupMenu();
    GetMainFrame()->AppendSymbolMenu(m_symbolMenu, &symbol);
    m_symbolMenu.AppendMenu(MF_STRING, PaneCommand::AddToList, LoadString(IDS_ADD_TO_LIST));
    // The menu is a member of this object, so the caller must not delete it, and the next call
    // uses the same one.
    return &m_symbolMenu;
}

void CKeloAppImp::TrackPopupMenu(const CMenu* menu, int x, int y, CWnd* owner)
{
    if (!menu || !owner)
        return;
    using namespace FrameCommand;
    constexpr UINT further[] = {MyTrendPage,    MyTechnicalPage, RelatedWarrants,
                                RelatedFutures, CompanionTrend,  CompanionTechnical};
    // Messages are handled while the menu is open, so the owner may be destroyed meanwhile. The
    // handle is kept to look the window up afterwards, instead of using the old pointer.
    const HWND window = owner->m_hWnd;
    const UINT command = menu->TrackPopupMenu(TPM_RETURNCMD, x, y, owner);
    // Commands in the range of the symbol menu, and the six listed above, go to the main frame.
    // Others go back to the window that opened the menu.
    const bool isOfFrame =
        (command >= FirstOfSymbolMenu && command <= LastOfSymbolMenu) || std::ranges::count(further, command) > 0;
    if (!isOfFrame) {
        if (CWnd* const stillThere = CWnd::FromHandle(window))
            stillThere->SendMessage(WM_COMMAND, command);
    } else if (CanShowDialog()) {
        // The check for a free main frame is made after the choice, since things may have changed
        // while the menu was open.
        LeavePlainFullScreen();
        GetMainFrame()->GetFrameWindow().SendMessage(WM_COMMAND, command);
    }
}

void CKeloAppImp::TellIfChanged(bool& wasConnected, bool isConnected, void (IKeloAppEvent::*event)(int))
{
    // The new state is stored before the sinks are called, so a sink that causes another call here
    // meets the current value. The states false, true, true give one Connected event.
    if (std::exchange(wasConnected, isConnected) != isConnected)
        m_sinks.Call(event, isConnected ? IKeloAppEvent::Connected : IKeloAppEvent::Lost);
}
