/*
 * Decides from a trade notice whether a report must query again or look up an order, and whether
 * another account has news. ClassifyNotice leaves notices of the shown account to ActionOf and
 * judges the others itself. Nothing is stored between calls.
 */
#include "trade/reports/ReportNotices.h"

#include "modules/trade/logic/BrokerConfig.h"

namespace {

using Action = NoticeMeaning::Action;
using OtherAccount = NoticeMeaning::OtherAccount;

constexpr int linkWasReset = 300;

Action QueryAllIf(bool isNeeded)
{
    return isNeeded ? Action::QueryAll : Action::None;
}

bool IsLineBack(const TradeNotice& notice)
{
    return notice.code == TradeNotice::linkIsUp && notice.flag != 0;
}

Action ActionOf(const TradeNotice& notice, int reportFlags)
{
    constexpr int ordersAndFills = 0x07;
    constexpr int changes = ReportFlag::Cancel | ReportFlag::QuantityChange | ReportFlag::Failed;
    const bool isOverseas = notice.accountKind == AccountKind::SubBrokerage;
    switch (notice.kind) {
    case TradeNotice::Link: return QueryAllIf(IsLineBack(notice) || notice.code == linkWasReset);
    // Overseas reports also query after cancellations, quantity changes and failures; the other
    // markets do so only for bits within ordersAndFills.
    case TradeNotice::Report: return QueryAllIf(reportFlags & (ordersAndFills | (isOverseas ? changes : 0)));
    case TradeNotice::QueryAll: return QueryAllIf(notice.orders != 0 || notice.fills != 0);
    case TradeNotice::Several:
    case TradeNotice::One: return isOverseas ? Action::QueryAll : Action::LookUp;
    default: return Action::None;
    }
}

}  // namespace

bool IsNoticeOf(const TradeNotice& notice, const NyTP_ACCOUNT_INFO& account)
{
    // The same id under another account kind is a different account.
    return notice.accountKind == account.kind && EqualsNoCase(notice.accountId, account.accountId);
}

NoticeMeaning ClassifyNotice(const TradeNotice& notice, bool isOfShownAccount, int reportFlags)
{
    // `other` keeps its default, Nothing.
    if (isOfShownAccount)
        return {ActionOf(notice, reportFlags)};
    const auto doubtIf = [](bool holds) { return holds ? OtherAccount::MayHaveChanged : OtherAccount::Nothing; };
    switch (notice.kind) {
    case TradeNotice::Invalid: return {};
    case TradeNotice::Link:
        // A reset alone, code 300, only raises doubt here, whereas ActionOf answers it with a
        // query.
        return {QueryAllIf(IsLineBack(notice)), doubtIf(IsLineBack(notice) || notice.code == linkWasReset)};
    case TradeNotice::QueryAll: return {Action::None, doubtIf(notice.ignore != 1)};
    // Covers Report, Several and One; reportFlags has no influence here.
    default: return {Action::None, OtherAccount::HasNews};
    }
}
