#pragma once

#include "modules/trade/TradeNotice.h"
#include "protocol/broker/LoginRecords.h"

// NoticeMeaning: consequences of a notice of the same service for a report that shows one account.
struct NoticeMeaning {
    enum class Action { None, QueryAll, LookUp };
    enum class OtherAccount {
        Nothing,
        MayHaveChanged,  // every account says so when the line comes back
        HasNews,
    };

    Action action = Action::None;
    OtherAccount other = OtherAccount::Nothing;

    bool operator==(const NoticeMeaning&) const = default;
};

bool IsNoticeOf(const TradeNotice& notice, const NyTP_ACCOUNT_INFO& account);

// `reportFlags` are the ReportFlag bits of the notice's code, where it is a report.
NoticeMeaning ClassifyNotice(const TradeNotice& notice, bool isOfShownAccount, int reportFlags);
