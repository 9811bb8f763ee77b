#include "modules/trade/logic/DealMgr.h"

#include "modules/login/TradeBoard.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/trade/RequestTracker.h"
#include "modules/trade/logic/OrderConfirmDlg.h"
#include "modules/trade/logic/OrderSender.h"
#include "modules/trade/logic/OrderUtil.h"

namespace {

constexpr int longestRequestSecs = 120;
constexpr int fullFutureMultiplier = 200;

// Of one contract; `price` is the premium of an option.
double MarginOf(const ITSConfig& config, cstr product, char side, double price)
{
    const SharedAttr attr = NyDGetBaseAttr(product);
    if (!attr)
        return 0;
    if (attr->type == SymbolType::Futures)
        return attr->multiplier < fullFutureMultiplier ? config.marginMini : config.marginFuture;
    const double premium = price * attr->multiplier;
    if (side == NyT_BS::Buy)
        return premium;
    const double spot = COrderUtil::GetFitPrice(attr->spotId, NyT_BS::None);
    const double outOfTheMoney =
        std::max(attr->isCall ? attr->strike - spot : spot - attr->strike, 0.0) * attr->multiplier;
    return premium + std::max<double>(config.marginOptionA - outOfTheMoney, config.marginOptionB);
}

}  // namespace

CDealMgr* DealMgr()
{
    static CDealMgr manager;
    return &manager;
}

BOOL CDealMgr::Init(CWnd* manager)
{
    m_prompts = std::make_shared<COrderDialogs>();
    m_sender = std::make_shared<COrderSender>(*this, manager->GetSafeHwnd());
    return m_sender->CreateMessageWindow();
}

void CDealMgr::Term()
{
    UpdateAccount();
    CancelRequest();
    *this = {};
}

BOOL CDealMgr::SetActService(int index)
{
    const CString tsid = Index2TSID(index);
    if (!tsid.empty())
        m_activeTsid = tsid;
    return !tsid.empty();
}

CString CDealMgr::Index2TSID(int index)
{
    NyTP_TSINFO info;
    NyTPGetTSInfo(index, info);
    return info.tsid;
}

ITSObject* CDealMgr::GetTSObject(cstr tsid) const
{
    return NyTPGetTSObject(tsid.empty() ? m_activeTsid : tsid);
}

int CDealMgr::TradeConnState(cstr tsid) const
{
    const ITSObject* service = GetTSObject(tsid);
    return service ? service->GetState() : ConnState::Out;
}

int CDealMgr::TradeConnState(int index) const
{
    const CString tsid = Index2TSID(index);
    return tsid.empty() ? ConnState::Out : TradeConnState(tsid);
}

std::vector<AccInfo> CDealMgr::GetAccounts(cstr tsid) const
{
    const ITSObject* service = GetTSObject(tsid);
    return service ? service->GetAccounts() : std::vector<AccInfo>();
}

void CDealMgr::UpdateAccount()
{
    if (m_sender)
        m_sender->WithdrawConfirmations();
}

BOOL CDealMgr::BuildRequestAccInfo(ITSObject* service, NyTP_ACCOUNT_INFO& account, cstr accountId, cstr source,
                                   int kind)
{
    if (!service)
        return FALSE;
    for (const AccInfo& known : service->GetAccounts()) {
        if (EqualsNoCase(known.accountId, accountId) && (kind == AccountKind::Any || kind == known.kind)) {
            account = known;
            account.source = source.empty() ? "5" : source;
            return TRUE;
        }
    }
    return FALSE;
}

TSResultPtr CDealMgr::HandleRequest(const TSRequestPtr& request)
{
    CRequestTracker tracker;
    if (!request || !tracker.Init() || request->Call(tracker.GetNotifyParam()) < 0)
        return nullptr;
    m_handledRequests.push_back(request);
    int status = 0;
    tracker.Wait(*request, longestRequestSecs, &status);
    std::erase(m_handledRequests, request);
    return request->GetResult();
}

void CDealMgr::CancelRequest()
{
    for (const TSRequestPtr& request : m_handledRequests)
        request->Cancel();
}

BOOL CDealMgr::GetOrderTDate(COrder* order) const
{
    const auto dates = VELSGetTDate(GetConfigObject(order->serviceId).tsid, ConvertTT2TDateType(order->GetTradeType()));
    const Quote quote = NyDGetQuote(NyDGetSymbol(order->prodId)).quote;
    if (!dates || quote.state == TradingState::Halted) {
        order->status |= OrderStatus::TradingPause;
        return FALSE;
    }
    order->status &= ~OrderStatus::TradingPause;
    // The dates are asked for only now and then; the market may have begun a new day since.
    order->tradeDate = std::max(dates->date.GetDate(), quote.tradingDate);

    const bool matchesAtClose = order->tradeType == NyT_TT::FixedPrice || order->tradeType == NyT_TT::OddAfterHours;
    const bool isOver = quote.state == TradingState::Closed && !matchesAtClose;
    order->isPreOrder = isOver || order->tradeDate > quote.tradingDate || quote.state == TradingState::BeforeOpen;
    return TRUE;
}

int CDealMgr::SendOrder(const OrderArray& orders, int auth, int* result, CWnd* owner, CWnd* resultWnd, BOOL noConfirm)
{
    const auto handleOf = [](const CWnd* window) { return window ? window->GetSafeHwnd() : HWND(); };
    const auto sender = m_sender;
    const auto prompts = m_prompts;
    const bool wasHandedOver =
        sender && !orders.empty()
        && sender->Send(orders, auth, handleOf(owner), handleOf(resultWnd), *prompts, !noConfirm);
    if (result)
        *result = wasHandedOver && std::ranges::count(orders, SendState::Accepted, &COrder::sendState) > 0;
    return wasHandedOver;
}

double CDealMgr::EstimateAmount(const COrder& order) const
{
    if (COrderUtil::AccountKindOf(order.dealType) != AccountKind::Futures)
        return COrderUtil::GetExpectedPrice(order) * order.vol;

    const ITSConfig& config = GetConfigObject(order.serviceId);
    if (!order.HasTwoLegs())
        return MarginOf(config, order.prodId, order.bs, COrderUtil::GetExpectedPrice(order)) * order.vol;
    const auto marginOfLeg = [&](cstr id, char side) {
        return MarginOf(config, id, side, COrderUtil::GetFitPrice(id, side));
    };
    const auto [side, side2] = order.GetLegSides();
    return (marginOfLeg(order.prodId, side) + marginOfLeg(order.prodId2, side2)) * order.vol;
}

CDealMgr::Hedge CDealMgr::CanHedge(cstr product, const AccInfo& account)
{
    const SharedAttr attr = NyDGetTradeSymbolInfo2(product);
    if (!attr || attr->type != SymbolType::Stock || attr->subType > SubType::Fund || !account.mayOrderSecurities)
        return NoDayTrade;
    return account.hasCredit ? AlsoSellFirst : BuyFirstOnly;
}

int CDealMgr::ConvertTT2TDateType(int tradeType)
{
    if (tradeType >= NyT_TT::SubBrokerageQuery)
        return TDateKind::SubBrokerage;
    const bool isDerivative = COrderUtil::AccountKindOf(COrderUtil::Convert(tradeType)) == AccountKind::Futures;
    return isDerivative ? TDateKind::Derivatives : TDateKind::Securities;
}

void CDealMgr::SetPrompts(std::shared_ptr<IOrderPrompts> prompts)
{
    m_prompts = std::move(prompts);
}

void CDealMgr::SetLookUpPauses(const LookUpPauses& pauses)
{
    m_sender->SetLookUpPauses(pauses);
}

void CDealMgr::LoadSetting(const Path& userDataFolder)
{
    m_settingsFile = userDataFolder / "TradeSetting.xml";
    m_settings = CTradePriceSetting::Load(m_settingsFile);
}

BOOL CDealMgr::SaveTradeSetting() const
{
    return m_settings && m_settings->Save(m_settingsFile);
}
