// CStockMgr: start, end and events. Its look-ups are in StockMgrLookups.cpp.
#include "market/StockMgr.h"

#include "app/CompanionInterface.h"
#include "app/UserValues.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "app/settings/VersionInfo.h"
#include "modules/lists/RcFile.h"
#include "modules/log/Log.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/records/ExchAuthUtil.h"
#include "modules/records/StockData.h"
#include "modules/records/StockKey.h"
#include "modules/router/Router.h"
#include "modules/trade/TradeMessages.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"
#include "protocol/broker/TradeCodes.h"

namespace {

constexpr UINT IDS_FIRST_DEFAULT_SYMBOL = 47271;  // 2330.TW,台積電
constexpr UINT IDS_LAST_DEFAULT_SYMBOL = 47279;
constexpr DWORD SLOW_PASS_MS = 200;
constexpr int OWN_DEFAULT_EXCHANGES = 1;

// Takes the part before the comma of each of the nine strings 47271 to 47279, such as "2330.TW".
// Without an edition name the loop does not start and the result is empty.
std::vector<CString> FirstSymbolsOfEdition()
{
    std::vector<CString> symbols;
    for (UINT id = IDS_FIRST_DEFAULT_SYMBOL; !GetVersionInfo().edition.empty() && id <= IDS_LAST_DEFAULT_SYMBOL; ++id)
        symbols.push_back(GetSubstringBefore(LoadString(id), ","));
    return symbols;
}

void MakeUserFolders()
{
    const CConfig& config = GetConfig();
    for (const Path& folder : {config.GetUserPageFolder(), config.GetUserLayoutFolder(), config.GetFavoriteFolder(),
                               config.GetRecentFolder(), config.GetUserDataFolder()}) {
        // A folder that cannot be made is only logged; the loop goes on with the others.
        if (const Result<> made = MakeFolders(folder); !made)
            MainLog().Error("CStockMgr: {}", made.error().detail);
    }
}

// Sends the user's foreign holdings to the companion program, which shows them.
void ShowHoldingsToCompanion(const CVELSymbolListMgr& lists, const VELS_NOTIFY& account)
{
    const CString id = CVELSymbolListMgr::HoldingsListID(account.accountKind, account.accountId);
    const CSymbolList* const list = lists.FindList(id, ListType::Holdings);
    // Nothing is sent if there is no companion or if the account's holdings are not in the lists.
    // The caller loads them first.
    if (ICompanion* const companion = GetCompanion(); companion && list)
        companion->SyncSymbolList(static_cast<int>(ListType::Holdings), id, list->name, Join(list->GetSymbols(), ","));
}

}  // namespace

// clang-format off
const MessageMap CStockMgr::s_messages{&CWnd::s_messages, {
    {WM_QUOTE_EVENT,           &CStockMgr::OnQuoteEvent},
    {WM_LOGIN_EVENT,           &CStockMgr::OnLoginEvent},
    {WM_LISTS_REPLACED,        &CStockMgr::OnListsReplaced},
    {WM_TRADE_MESSAGE,         &CStockMgr::OnOtherEvent},
    {WM_TRADE_ACCOUNTS,        &CStockMgr::OnOtherEvent},
    {WM_ROUTER_EVENT,          &CStockMgr::OnOtherEvent},
    {WM_MESSAGE_SERVICE_EVENT, &CStockMgr::OnOtherEvent},
}};
// clang-format on

CStockMgr::CStockMgr()
{
    s_instance = this;
}

CStockMgr::~CStockMgr()
{
    Term();
    // Clears the pointer only if it still refers to this object, so a manager created later stays
    // reachable.
    if (s_instance == this)
        s_instance = nullptr;
}

// Files are loaded before the window exists, so no event can reach the handlers while the lists
// are still empty.
bool CStockMgr::Init(CWnd* parent, IStockMgrOwner* owner)
{
    m_owner = owner;
    LoadUserFiles();
    return CreateMessageWindow(parent);
}

// Runs at an explicit end and again from the destructor. The owner and the windows are dropped
// before the hidden window is destroyed, so a message that arrives during the destruction is no
// longer passed to them.
void CStockMgr::Term()
{
    m_owner = nullptr;
    m_windows.RemoveAll();
    m_rights = {};
    CStockKey::FreeInfoData();
    DestroyWindow();
}

// Runs at the start and again after each accepted login, when the owner may have chosen other
// folders. ApplyUserSettings comes last because it sets options on the lists that Init has just
// loaded.
void CStockMgr::LoadUserFiles()
{
    const Path folder = GetConfig().GetUserDataFolder();
    velRCSetPath(folder, GetConfig().GetRegion());
    SetStockDataFolder(folder);
    m_lists.Init(GetConfig().GetPersonFolder(), FirstSymbolsOfEdition());
    m_titles.Init(folder);
    ApplyUserSettings();
}

// Carries the user's parameters over to the lists and the symbol table. It has to be called after
// each change of the parameters, as these objects are given the values here and are not told of
// later changes.
void CStockMgr::ApplyUserSettings()
{
    CSysParam& parameters = GetSysParam();
    parameters.SetRealTimeSortEnabled(VELSGetExtraValue("UIFunc").Contains("RTSORT"));
    // The first argument is true only if DefExchMode is 1, that is, if the user's own default
    // exchanges apply.
    m_lists.SetUseUserDefExch(parameters.DefExchMode == OWN_DEFAULT_EXCHANGES, parameters.UserDefExch);
    GetSymbolTableMgr().LoadDefExchOrder(parameters.UserDefExchOrder);
}

void CStockMgr::SendNotifyWndMsg(UINT message, WPARAM wParam, LPARAM lParam)
{
    const DWORD start = GetTickCount();
    m_windows.Send(message, wParam, lParam);
    // The unsigned difference stays right when the tick count wraps to 0: from 0xFFFFFFF0 to 0x10
    // it is 32 ms. A pass of exactly 200 ms is not logged.
    if (const DWORD elapsedMs = GetTickCount() - start; elapsedMs > SLOW_PASS_MS) {
        MainLog().Info("CStockMgr::SendNotifyWndMsg over elapse error ! elapse = [{}]millisecs message=[{}:{}]",
                       elapsedMs, message, wParam);
    }
}

// Handles a quote event and passes it to the windows. A null notice is replaced by an empty one, so that no window has
// to check for null.
LRESULT CStockMgr::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!notice) {
        const NyDNotify empty{event};
        // Calls itself just once more, as the notice is no longer null. The empty notice lives on
        // the stack, so receivers may use it only during the call.
        return OnQuoteEvent(event, &empty);
    }
    // The manager's own state is brought up to date first, so that owner and windows already find
    // the rebuilt symbol table and group lists when they react.
    TakeQuoteEvent(event, *notice);
    if (m_owner && !m_owner->OnQuoteEvent(event, *notice))
        return 0;
    SendNotifyWndMsg(WM_QUOTE_EVENT, event, ToParam(notice));
    return 1;
}

// Events without a case change nothing here and are only passed on.
void CStockMgr::TakeQuoteEvent(int event, const NyDNotify& notice)
{
    switch (event) {
    case NyDEvent::SystemStatus: return TakeLineStatus(notice.As<StatusDetail>().status);
    case NyDEvent::ExchChange:
    case NyDEvent::ExchSymbolChange:
    case NyDEvent::DirectoryChange: return GetSymbolTableMgr().RebuildSymbolTable();
    case NyDEvent::InfoDataChange: return CStockKey::SetInfoData(notice.As<NumberDetail>().number);
    case NyDEvent::GroupTypeChange:
    case NyDEvent::GroupChange: return m_lists.UpdateGroupType(notice.As<GroupDetail>().groupClass);
    case NyDEvent::TradeInfoChange:
        return MainLog().Info("$NyDS_TradeInfoChange: ExchID = {}", notice.As<ExchangeDetail>().exchange);
    }
}

// A status that is neither up nor a standstill, as NyDStandsStill reports it, leaves the flag as
// it was. This is the only place that sets the flag to true.
void CStockMgr::TakeLineStatus(int status)
{
    if (LineStatus::IsUp(status) || NyDStandsStill(status))
        m_isRealTime = LineStatus::IsUp(status);
}

LRESULT CStockMgr::OnLoginEvent(int /*kind*/, const VELS_NOTIFY* notice)
{
    // Unlike a quote event, a login event without a notice is dropped.
    if (!notice)
        return 0;
    TakeLoginEvent(*notice);
    Announce(*notice);
    return 1;
}

// With an owner, the windows get the event only when the owner calls `tellWindows`. The function
// refers to `notice` by reference, so the owner must call it before OnLoginEvent returns and must
// not store it.
void CStockMgr::Announce(const VELS_NOTIFY& notice)
{
    const auto tellWindows = [&] { SendNotifyWndMsg(WM_LOGIN_EVENT, notice.kind, ToParam(&notice)); };
    m_owner ? m_owner->OnLoginEvent(notice, tellWindows) : tellWindows();
}

void CStockMgr::TakeLoginEvent(const VELS_NOTIFY& notice)
{
    switch (notice.kind) {
    case VelsNotify::Connection:
        if (notice.code == VelsResult::Accepted) {
            TakeLogin();
        } else if (notice.code == VelsResult::LoggedOut) {
            // Only a logout resets the rights and sales IDs. Other codes, such as a failed
            // attempt, leave them unchanged.
            m_rights = {};
            m_salesAuth = {};
        }
        break;
    case VelsNotify::Call: TakeServerCall(notice.code, notice.text); break;
    case VelsNotify::TradeStatus: m_lists.UpdateTSLogin(notice.tsid, notice.isLoggedIn); break;
    case VelsNotify::Holdings:
        // The lists must be loaded first, since ShowHoldingsToCompanion looks up the account's
        // list in them.
        m_lists.LoadTSList();
        if (notice.accountKind == AccountKind::SubBrokerage)
            ShowHoldingsToCompanion(m_lists, notice);
        break;
    }
}

// The order matters: the owner chooses the user's folders, then they are created, and only then
// are the files read from them. Rights and sales IDs are loaded before the owner and the windows
// hear of the login.
void CStockMgr::TakeLogin()
{
    GetSymbolTableMgr().InitAuthorizedExch();
    m_rights.Load();
    m_salesAuth.LoadFromLogin();
    if (m_owner)
        m_owner->ChooseFolders(VELSGetUserInfo(LoginItem::FullUserId));
    MakeUserFolders();
    LoadUserFiles();
}

void CStockMgr::TakeServerCall(int code, cstr text)
{
    switch (code) {
    case VelsCall::SymbolListsChanged:
    case VelsCall::SymbolListsImported: m_lists.UpdateVELSymbolList(); break;
    case VelsCall::ColumnSetsChanged: m_titles.Update(); break;
    case VelsCall::SystemParametersChanged:
        // The parameters must be read again before they are applied, or the old values would be
        // set once more.
        GetSysParam().Reload();
        ApplyUserSettings();
        break;
    case VelsCall::DefaultExchangesChanged:
    case VelsCall::AppInitState: ApplyUserSettings(); break;
    case VelsCall::ConnectionState:
        // The text holds the connection state as a number. States other than Out and In change
        // nothing.
        if (ToInt(text) == ConnState::Out) {
            m_isRealTime = false;
        } else if (ToInt(text) == ConnState::In) {
            LoadExchAuthSet();
            // The IDs granted by the login stay in force unless the login names an order router,
            // that is, a kind other than 0.
            if (VELSGetTORInfo().kind != 0)
                m_salesAuth.LoadFromRouter();
            CExchAuthUtil::SetRealTimeExchanges(ParseExchangeList(GetUserValue("REALTIMEEXCHAUTH")));
        }
        break;
    }
}

// Reloads the lists if a call says that they changed, and then tells owner and windows. A change
// of alert parameters and kinds other than Call are announced without a reload; any other call
// code returns 0 and is not announced.
LRESULT CStockMgr::OnListsReplaced(int kind, int code)
{
    if (kind == VelsNotify::Call && code != VelsCall::AlertParametersChanged) {
        if (code != VelsCall::SymbolListsChanged && code != VelsCall::SymbolListsImported)
            return 0;
        m_lists.UpdateVELSymbolList();
    }
    // Goes straight to Announce and not through OnLoginEvent, which would load the lists a second
    // time. The notice is a temporary that lives until Announce returns.
    Announce({kind, code, CVELSymbolListMgr::LIST_COUNT_CHANGED});
    return 1;
}

LRESULT CStockMgr::OnOtherEvent(WPARAM wParam, LPARAM lParam)
{
    // One handler serves four messages, so the number to pass on is taken from the message being
    // handled.
    SendNotifyWndMsg(GetCurrentMessage()->message, wParam, lParam);
    return 1;
}
