#include "trade/helpers/KeloTradeHelper.h"

#include "app/FrameMgrInterface.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "services/accounts/AccountMgr.h"
#include "trade/frame/SendOrders.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/helpers/KeloHelper.h"

namespace {

constexpr const char* sampleStock = "2330.TW";
constexpr const char* optionIndex = "TXO00.TF";
constexpr int strikeStep = 100;

bool IsDerivative(int dealType)
{
    return DealTypeToServiceKind(dealType) == AccountKind::Futures;
}

COrder OrderOf(const KeloOrderParam& given)
{
    COrder order{.dealType = given.dealType,
                 .tradeType = given.tradeType,
                 .bs = given.side,
                 .priceType = given.priceType,
                 .price = given.price,
                 .prodId = given.product,
                 .prodName = given.productName,
                 .serviceId = given.serviceId,
                 .accountId = given.accountId,
                 .sourceCode = OrderSource::OtherModule};
    // Limits the quantity to 100,000 units. That is more than any market accepts, so the checks refuse such an order,
    // and the multiplication can't overflow.
    order.vol = std::clamp(given.units, 0, 100'000) * order.GetVolUnit();
    if (IsDerivative(order.dealType)) {
        order.offset = given.offset;
        order.cond = given.condition;
    } else {
        order.orderType = given.orderType;
    }
    if (order.HasTwoLegs()) {
        order.prodId2 = given.secondProduct;
        order.bs2 = given.secondSide;
        order.offset2 = given.secondOffset;
    }
    return order;
}

std::optional<CString> OptionNear(const CStrikeMonth* series, double price)
{
    if (!series || series->months.empty())
        return std::nullopt;
    const COptSymbolList nearest = series->GetNearestStrikeList(price);
    return (nearest.empty() ? series->months.front() : nearest).front().id;
}

}  // namespace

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

std::vector<IKeloTradeHelper::Account> CKeloTradeHelperImp::GetAccounts() const
{
    std::vector<Account> accounts;
    for (const AccInfo& account : DealMgr()->GetAccounts())
        accounts.push_back({account.accountId, account.kind});
    return accounts;
}

int CKeloTradeHelperImp::IsUserAccount(cstr uid, cstr accountId, int kind, int flag) const
{
    return GetAccountMgr().GetAccountFlag(uid, accountId, kind, static_cast<CAccountMgr::AccountFlag>(flag));
}

int CKeloTradeHelperImp::SendSpecialOrder(const std::vector<KeloOrderParam>& descriptions) const
{
    std::vector<COrder> orders;
    for (const KeloOrderParam& given : descriptions) {
        if (given.dealType == NyT_DEAL::Securities || IsDerivative(given.dealType))
            orders.push_back(OrderOf(given));
    }
    SendTradeOrders(COrderTicket::WithoutPress(CTradeUtility::ArrayOf(orders)),
                    GetFrameMgr() ? &GetFrameMgr()->GetManagerWindow() : nullptr);
    return static_cast<int>(orders.size());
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

CKeloTradeHelperImp& GetKeloTradeHelper()
{
    static CKeloTradeHelperImp helper;
    return helper;
}
