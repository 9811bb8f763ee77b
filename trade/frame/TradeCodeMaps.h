// Converts between the different codes for kinds of trades, and tells which notices concern an account.
#pragma once

#include "modules/trade/TradeNotice.h"

// Groups of trade views, one for each market. The id of a group, which is also the command that shows it, is FirstId
// plus its kind.
namespace GroupKind {
enum : int {
    Securities = 0,
    Derivatives = 1,
    Strategies = 2,
    Subscriptions = 3,
    AfterHours = 4,
    OddShares = 5,
    SecuritiesAccounts = 6,
    DerivativesAccounts = 7,
    BrokersHome = 8,
    SubBrokerage = 9,
    SubBrokerageAccounts = 10,
    Emerging = 11,
    Last = 12,
    None = 13,

    FirstId = 500,
};
}

// returns the NyT_DEAL of a type of symbols; NotTradable: can't be ordered
int SymbolTypeToDealType(int symbolType, int subType);
int DealTypeToServiceKind(int dealType);  // returns an AccountKind; Any if no kind fits
int DealTypeToGroupKind(int dealType);
int GroupKindToServiceTypeMask(int groupKind);  // returns the SupportTrade bits of a group; 0: it belongs to no market

// Returns the SupportTrade bits of the markets that a service offers. Sub-brokerage is included only if the user has an
// account for it.
int GetOfferedMarkets(cstr tsid);

// NoticeAction: what a window that shows one account must do after a notice.
namespace NoticeAction {
enum : int { Nothing = 0, QueryAll = 1, QuerySeveral = 2, QueryOne = 3 };
}

// Returns the NoticeAction for a window that shows this account. `reportFlags`: the ReportFlag bits of the pushed
// reports that matter to the window.
int IsTradeNotifyForAccount(int kind, const TradeNotice* notice, int reportFlags, cstr tsid, cstr accountId,
                            int accountKind);
