#pragma once

#include "modules/trade/TradeNotice.h"
#include "protocol/broker/LoginRecords.h"

// NoticeMeaning: what a report must do after a notice from its trade service.
struct NoticeMeaning {
    enum class Action { None, QueryAll, LookUp };
    enum class OtherAccount {
        Nothing,
        MayHaveChanged,  // the other account may have changed while the connection was interrupted
        HasNews,
    };

    Action action = Action::None;
    OtherAccount other = OtherAccount::Nothing;

    bool operator==(const NoticeMeaning&) const = default;
};

bool IsNoticeOf(const TradeNotice& notice, const NyTP_ACCOUNT_INFO& account);

// Returns what a report must do after the notice. `reportFlags`: the ReportFlag bits of the notice's code, if it is a
// pushed report.
NoticeMeaning ClassifyNotice(const TradeNotice& notice, bool isOfShownAccount, int reportFlags);
