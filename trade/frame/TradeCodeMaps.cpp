/*
 * Translates between symbol types, deal types, account kinds, groups of views and the market bits
 * of a service, and decides what a window must query after a notice. The conversions build on each
 * other: a symbol type leads to a deal type, that to an account kind and that to a group, whose
 * mask can be compared with the markets offered. Values without a counterpart give NotTradable,
 * Any, None or 0.
 */
#include "trade/frame/TradeCodeMaps.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "protocol/feed/Kinds.h"
#include "trade/frame/ActReportConfig.h"

namespace {

// Code of a link notice that calls for a query whatever its flag says.
constexpr int linkWasReset = 300;
// Bits in a service's type for two markets that have no name in SupportTrade.
constexpr int furtherMarket = 0x40, oddSharesMarket = 0x80;

}  // namespace

int SymbolTypeToDealType(int symbolType, int subType)
{
    switch (symbolType) {
    case SymbolType::Stock: return NyT_DEAL::Securities;
    case SymbolType::Futures: return subType == SubType::Spread ? NyT_DEAL::FuturesCombination : NyT_DEAL::Futures;
    case SymbolType::Option: return NyT_DEAL::Options;
    case SymbolType::EmergingStock: return NyT_DEAL::Emerging;
    case SymbolType::ForeignStock: return NyT_DEAL::SubBrokerage;
    default: return NyT_DEAL::NotTradable;
    }
}

int DealTypeToServiceKind(int dealType)
{
    // The range test relies on the tradable deal types lying between these two constants. A new
    // one outside them would get the kind Any.
    const bool isKnown = dealType >= NyT_DEAL::Securities && dealType <= NyT_DEAL::FuturesCombination;
    return isKnown ? COrderUtil::AccountKindOf(dealType) : AccountKind::Any;
}

int DealTypeToGroupKind(int dealType)
{
    switch (DealTypeToServiceKind(dealType)) {
    // Emerging stocks are traded through a securities account, so only the deal type can tell the
    // two groups apart.
    case AccountKind::Securities: return dealType == NyT_DEAL::Emerging ? GroupKind::Emerging : GroupKind::Securities;
    case AccountKind::Futures: return GroupKind::Derivatives;
    case AccountKind::SubBrokerage: return GroupKind::SubBrokerage;
    default: return GroupKind::None;
    }
}

int GroupKindToServiceTypeMask(int groupKind)
{
    using namespace GroupKind;
    switch (groupKind) {
    case Securities:
    case AfterHours:
    case SecuritiesAccounts: return SupportTrade::Securities;
    case Derivatives:
    case Strategies:
    case DerivativesAccounts: return SupportTrade::Futures | SupportTrade::Options | SupportTrade::OptionCombination;
    case OddShares: return oddSharesMarket;
    case SubBrokerage:
    case SubBrokerageAccounts: return SupportTrade::SubBrokerage;
    case Emerging: return SupportTrade::Emerging;
    case Last: return furtherMarket;
    default: return 0;
    }
}

int GetOfferedMarkets(cstr tsid)
{
    // The complement lets all other bits pass, so the accounts can remove only sub-brokerage. A
    // service type of Securities | SubBrokerage becomes Securities for a user without such an
    // account.
    return NyTGetTSServiceType(tsid) & (DealMgr()->GetAccountSupportTrade(tsid) | ~SupportTrade::SubBrokerage);
}

int IsTradeNotifyForAccount(int kind, const TradeNotice* notice, int reportFlags, cstr tsid, cstr accountId,
                            int accountKind)
{
    using namespace NoticeAction;
    // Without a notice nothing is known about what changed, so everything is queried.
    if (!notice)
        return QueryAll;
    if (accountId.empty() || accountKind == AccountKind::Any || notice->tsid != tsid)
        return Nothing;
    const bool isOurs = notice->accountId == accountId && notice->accountKind == accountKind;
    const auto when = [](bool concerned, int action) { return concerned ? action : Nothing; };
    switch (kind) {
    case TradeNotice::Link:
        return when((notice->code == TradeNotice::linkIsUp && notice->flag) || notice->code == linkWasReset, QueryAll);
    case TradeNotice::Report: {
        const CActReportConfig* config = GetActReportConfig(tsid);
        const int flags = config ? config->GetReportCodeFlags(notice->accountKind, notice->code) : 0;
        // A report without an account id concerns every account of the service. Without a
        // configuration the flags are 0, so no other report passes.
        return when(notice->accountId.empty() || (isOurs && (flags & reportFlags)), QueryAll);
    }
    case TradeNotice::QueryAll:
    case TradeNotice::OtherAccount: return when(isOurs, QueryAll);
    case TradeNotice::Several: return when(isOurs, QuerySeveral);
    case TradeNotice::One: return when(isOurs, QueryOne);
    default: return Nothing;
    }
}
