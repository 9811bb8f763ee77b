#include "trade/helpers/KeloTradeHelper.h"

#include "app/FrameMgrInterface.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/utility/TextUtil.h"
#include "platform/dialogs/DialogIds.h"
#include "services/Session.h"
#include "services/accounts/AccountMgr.h"
#include "trade/frame/SendOrders.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/helpers/KeloHelper.h"
#include "trade/helpers/KeloOrder.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/DealHelper.h"
#include "ui/trade/bars/OrderDraft.h"

namespace {

constexpr const char* sampleStock = "2330.TW";
constexpr const char* optionIndex = "TXO00.TF";
constexpr int strikeStep = 100;

bool IsDerivative(int dealType)
{
    return DealTypeToServiceKind(dealType) == AccountKind::Futures;
}

// Returns the order at the broker with its new price or quantity. One that was only just accepted is not yet known, and
// then only its `oid` counts.
COrder ChangedOrderOf(const KeloOrderParam& given, OrderAction action)
{
    const COrder wanted = OrderOf(given);
    COrder order = COrderUtil::FindAtBroker(wanted, given.oid).value_or(wanted);
    order.serviceId = given.serviceId;
    order.oid = given.oid;
    if (action == OrderAction::Quantity)
        order.vol = wanted.vol;
    if (action == OrderAction::Price)
        order.price = given.price;
    return order;
}

int AuthOf(OrderAction action)
{
    constexpr int auths[] = {AUTH_OPTION::New, AUTH_OPTION::Cancel, AUTH_OPTION::ChangeQuantity,
                             AUTH_OPTION::ChangePrice};
    return auths[static_cast<int>(action)];
}

CWnd* GetResultWindow()
{
    return GetFrameMgr() ? &GetFrameMgr()->GetManagerWindow() : nullptr;
}

std::optional<CString> OptionNear(const CStrikeMonth* series, double price)
{
    if (!series || series->months.empty())
        return std::nullopt;
    const COptSymbolList nearest = series->GetNearestStrikeList(price);
    return (nearest.empty() ? series->months.front() : nearest).front().id;
}

}  // namespace

bool CKeloTradeHelperImp::IsUserLoggedIn() const
{
    return IsLoggedIn();
}

int CKeloTradeHelperImp::GetSupportTrade() const
{
    return DealMgr()->GetSupportTrade() & (DealMgr()->GetAccountSupportTrade() | ~SupportTrade::SubBrokerage);
}

bool CKeloTradeHelperImp::HasTradeAccount(int dealType) const
{
    return std::ranges::any_of(DealMgr()->GetAccounts(), [&](const AccInfo& account) {
        if (dealType == NyT_DEAL::Securities)
            return account.kind == AccountKind::Securities && account.mayOrderSecurities;
        return IsDerivative(dealType) && account.kind == AccountKind::Futures && account.mayOrderFutures;
    });
}

std::vector<IKeloTradeHelper::Account> CKeloTradeHelperImp::GetAccounts(int flag) const
{
    std::vector<Account> accounts;
    for (const AccInfo& account : DealMgr()->GetAccounts()) {
        if (flag == 0 || IsUserAccount(account.uid, account.accountId, account.kind, flag) == 1)
            accounts.push_back({account.accountId, account.kind, account.uid});
    }
    return accounts;
}

int CKeloTradeHelperImp::IsUserAccount(cstr uid, cstr accountId, int kind, int flag) const
{
    return GetAccountMgr().GetAccountFlag(uid, accountId, kind, static_cast<CAccountMgr::AccountFlag>(flag));
}

KeloOrderParam CKeloTradeHelperImp::NewOrder(cstr symbol) const
{
    const SharedAttr product = COrderDraft::FindSymbol(symbol);
    if (!product)
        return {};
    const int dealType = COrderDraft::DealTypeOf(*product);
    CDealHelper accounts(COrderUtil::AccountKindOf(dealType), [] {});
    accounts.EnableDeal({}, true);
    const std::optional<AccInfo> account = accounts.GetAccount();
    COrderDraft draft(COrderUtil::TradeTypeOf(dealType));
    draft.SetAccount(accounts.GetTSID(), account ? &*account : nullptr);
    draft.SetSymbol(0, product);
    return ParamOf(draft.GetOrder());
}

int CKeloTradeHelperImp::IsOrderValid(const KeloOrderParam& order) const
{
    return OrderOf(order).IsValid();
}

CString CKeloTradeHelperImp::OrderCheckErrorString(int error, cstr product) const
{
    return COrderUtil::OrderCheckErrorString(error, product);
}

bool CKeloTradeHelperImp::CheckVolValid(const KeloOrderParam& order) const
{
    return OrderOf(order).CheckVolValid();
}

int CKeloTradeHelperImp::GetOrderTDate(const KeloOrderParam& order) const
{
    COrder dated = OrderOf(order);
    return DealMgr()->GetOrderTDate(&dated) ? dated.tradeDate : 0;
}

double CKeloTradeHelperImp::GetTableValue(const KeloOrderParam& order, int stepsUp) const
{
    return StepPrice(OrderOf(order), order.price, stepsUp);
}

double CKeloTradeHelperImp::CalcGuaranteeMoneyFutures(cstr product, int contracts) const
{
    return DealMgr()->CalcGuaranteeMoneyFutures(product, contracts);
}

double CKeloTradeHelperImp::CalcGuaranteeMoneyFuturesM(cstr nearMonth, cstr farMonth, int contracts) const
{
    return DealMgr()->CalcGuaranteeMoneyFuturesM(nearMonth, farMonth, contracts);
}

double CKeloTradeHelperImp::CalcGuaranteeMoneyOption(cstr product, char side, double price, int contracts) const
{
    return DealMgr()->CalcGuaranteeMoneyOption(product, side, price, contracts);
}

double CKeloTradeHelperImp::CalcGuaranteeMoneyOptionM(cstr first, char firstSide, cstr second, char secondSide,
                                                      int contracts) const
{
    return DealMgr()->CalcGuaranteeMoneyOptionM(first, firstSide, second, secondSide, contracts);
}

std::vector<NyTP_ORDER_RESULT>
CKeloTradeHelperImp::SendOrder(HWND parent, const std::vector<KeloOrderParam>& descriptions, OrderAction action) const
{
    if (descriptions.empty())
        return {};
    std::vector<COrder> orders;
    for (const KeloOrderParam& given : descriptions)
        orders.push_back(action == OrderAction::New ? OrderOf(given) : ChangedOrderOf(given, action));
    const TradeSend sent = SendTradeOrders(
        COrderTicket::ToBeConfirmed(CTradeUtility::ArrayOf(orders), AuthOf(action), CWnd::FromHandle(parent)),
        GetResultWindow());
    std::vector<NyTP_ORDER_RESULT> results;
    for (const COrder& order : sent.handed ? sent.orders : std::vector<COrder>())
        results.push_back({order.sendState, order.resultCode, order.resultText, order.orderNo, order.oid});
    return results;
}

int CKeloTradeHelperImp::SendSpecialOrder(const std::vector<KeloOrderParam>& descriptions) const
{
    std::vector<COrder> orders;
    for (const KeloOrderParam& given : descriptions) {
        if (given.dealType == NyT_DEAL::Securities || IsDerivative(given.dealType))
            orders.push_back(OrderOf(given));
    }
    SendTradeOrders(COrderTicket::WithoutPress(CTradeUtility::ArrayOf(orders)), GetResultWindow());
    return static_cast<int>(orders.size());
}

bool CKeloTradeHelperImp::SymbolDlgSearchStock(HWND parent, SymbolChoice& stock) const
{
    return CDealMgr::SymbolDlgSearchStock(CWnd::FromHandle(parent), stock) == IDOK;
}

bool CKeloTradeHelperImp::SymbolDlgSearchFuture(HWND parent, SymbolChoice& future) const
{
    return CDealMgr::SymbolDlgSearchFuture(CWnd::FromHandle(parent), future) == IDOK;
}

bool CKeloTradeHelperImp::SymbolDlgSearchFutureM(HWND parent, SymbolChoice& nearMonth, SymbolChoice& farMonth) const
{
    return CDealMgr::SymbolDlgSearchFutureM(CWnd::FromHandle(parent), nearMonth, farMonth) == IDOK;
}

bool CKeloTradeHelperImp::SymbolDlgSearchOption(HWND parent, SymbolChoice& option) const
{
    return CDealMgr::SymbolDlgSearchOption(CWnd::FromHandle(parent), option) == IDOK;
}

bool CKeloTradeHelperImp::SymbolDlgSearchOptionM(HWND parent, SymbolChoice& first, SymbolChoice& second) const
{
    return CDealMgr::SymbolDlgSearchOptionM(CWnd::FromHandle(parent), first, second) == IDOK;
}

TradeBarSetting CKeloTradeHelperImp::GetTradeBarSetting(cstr service, int dealType) const
{
    return DealMgr()->GetTradeBarSetting(service, dealType);
}

TradeDefaultSetting CKeloTradeHelperImp::GetTradeDefaultSetting(cstr service) const
{
    return DealMgr()->GetTradeDefaultSetting(service);
}

std::optional<int> CKeloTradeHelperImp::GetOffsetMode(int dealType) const
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    return settings && IsDerivative(dealType) ? settings->safety.GetDefaultOffset() : std::nullopt;
}

bool CKeloTradeHelperImp::GetPriceSettingFlag(int dealType) const
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    return settings && DealTypeToServiceKind(dealType) != AccountKind::Any && settings->SkipsConfirmation(dealType);
}

std::optional<int> CKeloTradeHelperImp::GetDealType(cstr symbol) const
{
    const CStaticKey key(symbol);
    return key.IsKnown() ? std::optional(SymbolTypeToDealType(key.GetSymbolType(), key.GetSubType())) : std::nullopt;
}

std::optional<CString> CKeloTradeHelperImp::GetSampleSymbol(int dealType) const
{
    if (dealType == NyT_DEAL::Securities)
        return sampleStock;
    if (dealType != NyT_DEAL::Futures && dealType != NyT_DEAL::Options)
        return std::nullopt;
    const CFutOptSymbolArray& products =
        dealType == NyT_DEAL::Futures ? TradeHub()->arrFutures() : TradeHub()->arrOption();
    if (products.empty())
        return std::nullopt;
    return dealType == NyT_DEAL::Futures
               ? products.front().months.front().front().id
               : OptionNear(&products.front(), CStockMgr2::GetPriceNow(products.front().targetId));
}

std::vector<CString> CKeloTradeHelperImp::GetDefaultFuturesSymbols() const
{
    std::vector<CString> symbols;
    for (const char* id : {"FITXN*1.TF", "FITE*1.TF", "FITF*1.TF", "FIMTX00.TF"})
        symbols.push_back(GetKeloSymbleHelper().GetDisplayID(id));
    const double strike = std::floor(CStockMgr2::GetPriceNow(optionIndex) / strikeStep) * strikeStep;
    symbols.push_back(OptionNear(TradeHub()->arrOption().LookupFromTargetID(optionIndex), strike).value_or(""));
    return symbols;
}

COLORREF CKeloTradeHelperImp::GetColor(int index) const
{
    return ::GetColor(index);
}

CString CKeloTradeHelperImp::ConvertNumber(cstr number, int decimals) const
{
    return ::ConvertNumber(number, decimals);
}

CKeloTradeHelperImp& GetKeloTradeHelper()
{
    static CKeloTradeHelperImp helper;
    return helper;
}
