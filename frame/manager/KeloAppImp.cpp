#include "frame/manager/KeloAppImp.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "app/UserValues.h"
#include "frame/manager/KeloHelpers.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/editors/ListEditors.h"
#include "modules/login/LoginTypes.h"
#include "platform/windows/Wnd.h"
#include "services/Session.h"

namespace {

bool CheckOnFirstFrame(CSingleDBChecker& guard)
{
    return GetMainFrame() && guard.Check(&GetMainFrame()->GetFrameWindow());
}

}  // namespace

void CKeloAppImp::OnConnStateChanged(int state)
{
    if (state != ConnState::UnderWay)
        TellIfChanged(m_isLoggedIn, state == ConnState::In, &IKeloAppEvent::OnLoginState);
}

void CKeloAppImp::OnLineStateChanged(QuoteLine line)
{
    TellIfChanged(m_isDataFlowing, line == QuoteLine::DataFlowing, &IKeloAppEvent::OnQuoteState);
}

int CKeloAppImp::GetAppLoginState() const
{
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
    if (!sink || std::ranges::count(m_sinks, sink) > 0)
        return false;
    m_sinks.push_back(sink);
    return true;
}

bool CKeloAppImp::RemoveEventSink(IKeloAppEvent* sink)
{
    std::erase(m_sinks, sink);
    return sink != nullptr;
}

IKeloHelper& CKeloAppImp::GetHelper()
{
    return GetKeloHelper();
}

IKeloTradeHelper& CKeloAppImp::GetTradeHelper()
{
    return GetKeloTradeHelper();
}

bool CKeloAppImp::CanShowDialog() const
{
    CSingleDBChecker guard;
    return CheckOnFirstFrame(guard);
}

bool CKeloAppImp::ExecuteSymbolFunction(cstr symbol, int kind)
{
    if (!CanShowDialog() || (kind != TrendPage && kind != TechnicalPage))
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
    if (found)
        std::tie(symbolId, symbolName) = std::tie(found->id, found->name);
    return found != nullptr;
}

void CKeloAppImp::EditSymbolLists(HWND parent)
{
    if (CSingleDBChecker guard; IsWindow(parent) && CheckOnFirstFrame(guard))
        DoSymbolListUI(GetStockMgr()->GetSymbolListMgr(), CWnd::FromHandle(parent));
}

void CKeloAppImp::AddSymbolsToList(HWND parent, cstr symbols)
{
    if (CSingleDBChecker guard; IsWindow(parent) && !symbols.empty() && CheckOnFirstFrame(guard))
        DoSymbolAddUI(GetStockMgr()->GetSymbolListMgr(), CWnd::FromHandle(parent), symbols);
}

void CKeloAppImp::TellIfChanged(bool& wasConnected, bool isConnected, void (IKeloAppEvent::*event)(int))
{
    if (std::exchange(wasConnected, isConnected) == isConnected)
        return;
    for (IKeloAppEvent* sink : std::vector(m_sinks)) {
        if (std::ranges::count(m_sinks, sink) > 0)
            (sink->*event)(isConnected ? IKeloAppEvent::Connected : IKeloAppEvent::Lost);
    }
}
