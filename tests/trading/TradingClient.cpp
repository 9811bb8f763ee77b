/*
 * Starts the embedded services and the login, quote and trade modules on one window, then logs in,
 * so that a test can send orders and see what comes back. Orders and queries go out through
 * DealMgr(); events come back as window messages, which are kept in public lists and partly passed
 * on to TradeHub(). Pushed reports take another way: they wait in a guarded list until TakeReports
 * empties it. The modules are reached through global functions, so the constructor and destructor
 * start and stop them for the whole process.
 */
#include "tests/trading/TradingClient.h"

#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/login/TradeBoard.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/router/Router.h"
#include "modules/trade/TradeObject.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/support/Testing.h"

using namespace std::chrono_literals;

LRESULT CResultWindow::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_ORDER_RESULTS) {
        // Each order is copied, so a test sees it as it stood when the message came, even if the
        // sender changes or frees its own afterwards.
        for (const COrder* order : *reinterpret_cast<const OrderArray*>(lParam))
            orders.push_back(*order);
    }
    return CWnd::WindowProc(message, wParam, lParam);
}

CTradingClient::CTradingClient(const Path& folder, cstr user, cstr settings)
    : services(CEmbeddedServices::Start({folder, "Speed = 0\nClock = 20250303-100000\n" + settings}))
{
    REQUIRE(CreateMessageWindow());
    const HWND window = GetSafeHwnd();
    REQUIRE((VELSInitData2() && VELSPInit(window) && VELSRegister("APP", VELSGetNewID("APP"))));
    REQUIRE((NyDInitData() && NyDSInit(window)));
    REQUIRE((NyTInit("Trading") && NyTInitData("APP")));
    REQUIRE((NyTPInit(window) && NyTMInit(window, &m_reports) && TORProxyInit(window)));
    REQUIRE((DealMgr()->Init(&failures) && DealMgr()->SetActService(0) && TradeHub()->Create(this)));
    DealMgr()->SetPrompts(prompts);
    // Pauses of a millisecond let the look-up of an unanswered order end within a test.
    DealMgr()->SetLookUpPauses({1ms, 1ms, 1ms});
    DealMgr()->LoadSetting(folder);
    service = DealMgr()->GetTSObject();
    VELSAddTS({service->GetConfig().tsid});

    REQUIRE(VELSLogin(window, user, "demo1234"));
    // The login's outcome arrives as WM_LOGIN_EVENT, and WindowProc stores it, so messages must be
    // pumped before loginResult can be read. The data key is taken after that.
    REQUIRE(PumpUntil([&] { return loginResult.has_value(); }));
    REQUIRE(loginResult == VelsResult::Accepted);
    NyDSetAuth({VELSGetLoginInfo(LoginItem::DataKey)});
    REQUIRE((NyDDBConnect({}) && NyDRTConnect({})));
    REQUIRE(PumpUntil([&] { return quoteEvents > 0; }));
    REQUIRE(TradeLogin(user).loginCode == VelsResult::Accepted);
}

CTradingClient::~CTradingClient()
{
    // Mostly the reverse of the constructor's order: what uses the trade and quote modules is
    // ended before them, and the login data goes last.
    TradeHub()->Fini();
    DealMgr()->Term();
    TORProxyFini();
    NyTMFini();
    NyTPFini();
    NyTFini();
    NyDSFini();
    NyDFiniData();
    VELSFiniData();
}

ITSResultLogin CTradingClient::TradeLogin(cstr user, cstr password)
{
    const ITSResultLogin login =
        NyTPResult_Login(*DealMgr()->HandleRequest(NyTPRequest_Login(service, {user, password}))).value();
    // A refused login returns here, before m_user, the accounts or the connection state are
    // touched.
    if (login.loginCode != VelsResult::Accepted)
        return login;
    m_user = user;
    for (const AccInfo& account : login.accounts) {
        service->AddAccount(account);
        if (NyTAddMsg(account.messageId, account.messageKey))
            NyTMsgConnect(account.messageId);
    }
    for (const NyTP_TDATE_RECORD& date : login.dates)
        NyTSetTDate(service->GetConfig().tsid, date.kind, {.date = CTime(date.date, 0), .timeNext = date.timeNext});
    service->SetState(ConnState::In);
    DealMgr()->GetTradeCenter().SetQueryData(TRUE);
    PumpMessages();
    // Drops what the login itself caused, so that tests find in `messages` what came later.
    // `notices` and the reports are not cleared here.
    messages.clear();
    return login;
}

void CTradingClient::TradeLogout()
{
    service->SetState(ConnState::Out);
    DealMgr()->HandleRequest(NyTPRequest_Logout(service, {m_user, m_user}));
    service->ClearAccounts();
    NyTClearAllCache(service->GetConfig().tsid);
    DealMgr()->UpdateAccount();
}

std::string CTradingClient::Do(cstr command)
{
    const std::string answer = services->Do(command);
    REQUIRE_MESSAGE(answer.starts_with("ok"), command, ": ", answer);
    // Handles the messages that the command has caused before returning, so a test can check their
    // effects on the next line.
    PumpMessages();
    return answer.substr(2);
}

COrder CTradingClient::NewOrder(cstr id, char side, double price, int quantity)
{
    const SharedAttr attr = NyDGetBaseAttr(id);
    COrder order{.bs = side, .price = price, .vol = quantity, .prodId = id, .accountId = stocks};
    // A symbol without attributes keeps the defaults of a stock order, as a stock does; other
    // types get their deal type, a matching trade type and the futures account.
    if (attr && attr->type != SymbolType::Stock) {
        order.dealType = attr->type == SymbolType::Option ? NyT_DEAL::Options : NyT_DEAL::Futures;
        order.tradeType = COrderUtil::TradeTypeOf(order.dealType);
        order.accountId = futures;
    }
    return order;
}

double CTradingClient::PriceOf(cstr id, int priceType)
{
    return COrderUtil::GetExpectedPrice({.priceType = priceType, .prodId = id});
}

int CTradingClient::Send(const OrderArray& orders, int auth)
{
    int anyAccepted = 0;
    // Problems found by the broker reach `failures`, set in the constructor, while outcomes that
    // are settled after this call go to `lateResults`.
    DealMgr()->SendOrder(orders, auth, &anyAccepted, nullptr, &lateResults, FALSE);
    return anyAccepted;
}

int CTradingClient::SendFrom(CWnd& owner, const OrderArray& orders, bool isConfirmed)
{
    return DealMgr()->SendOrder(orders, AUTH_OPTION::New, nullptr, &owner, nullptr, isConfirmed);
}

TSResultPtr CTradingClient::Ask(const TSRequestPtr& request, cstr accountId)
{
    AccInfo account;
    REQUIRE(CDealMgr::BuildRequestAccInfo(service, account, accountId));
    REQUIRE(request->SetAccountInfo(account) >= 0);
    const TSResultPtr result = DealMgr()->HandleRequest(request);
    REQUIRE(result);
    return result;
}

std::vector<COrder> CTradingClient::Orders(cstr accountId)
{
    const ITSResultQueryOrder records = NyTPResult_QueryAll(*Ask(NyTPRequest_QueryAll(service), accountId)).value();
    std::vector<COrder> orders;
    for (const NyTP_QUERYORDER_RECORD& record : records)
        orders.emplace_back().ImportQueryResData(record);
    return orders;
}

HoldingSlots CTradingClient::Held(cstr tradeCode)
{
    return NyTPResult_QueryHolding(*Ask(NyTPRequest_QueryHolding(service)), {tradeCode})
        .value()
        .at(0)
        .groups[HoldingGroup::Custody];
}

std::vector<CTradingClient::Fields> CTradingClient::TakeReports()
{
    std::vector<Fields> reports;
    // Exchange takes all texts and leaves an empty list, so a second call returns just newer
    // reports. In a record, the part after the first \x05 holds fields separated by \x07, each a
    // tag, \x06 and a value: 22, \x06, 2 becomes fields[22] = "2".
    for (cstr record : m_reports.texts.Exchange({})) {
        Fields& fields = reports.emplace_back();
        for (cstr field : Split(Split(record, '\x05').at(1), '\x07'))
            fields[ToInt(field)] = Split(field, '\x06').at(1);
    }
    return reports;
}

LRESULT CTradingClient::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_LOGIN_EVENT && wParam == VelsNotify::Connection) {
        loginResult = static_cast<int>(lParam);
    } else if (message == WM_QUOTE_EVENT) {
        const NyDNotify notice = NyDGetNotify(lParam);
        ++quoteEvents;
        // The notice is a local variable and its address is passed on, so this has to be
        // SendMessage, which returns after the hub has handled it; a posted message would find the
        // pointer dangling.
        TradeHub()->SendMessage(message, wParam, reinterpret_cast<LPARAM>(&notice));
    } else if (message == WM_TRADE_NOTICE) {
        const TradeNotice notice = NyTGetNotify(lParam);
        notices.push_back(notice);
        TradeHub()->SendMessage(message, wParam, reinterpret_cast<LPARAM>(&notice));
    } else if (message == WM_TRADE_MESSAGE) {
        messages.push_back(NyTMGetNotify(lParam));
    }
    return CWnd::WindowProc(message, wParam, lParam);
}

BOOL CTradingClient::CReports::TradeMsgNotify(int, LPARAM handle)
{
    // The text is added under the guard because TakeReports empties the same list from the test's
    // thread.
    texts.With([&](auto& reports) { reports.push_back(NyTMGetNotify(handle).text); });
    return TRUE;
}
