// From one kind of trade code to another, and which notices concern an account.
#pragma once

#include "modules/trade/TradeNotice.h"

// The groups of trade views. A group's id, and the command that shows it, is FirstId plus its kind.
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

int SymbolTypeToDealType(int symbolType, int subType);  // NyT_DEAL::NotTradable for others
int DealTypeToServiceKind(int dealType);                // an AccountKind; Any for others
int DealTypeToGroupKind(int dealType);
int GroupKindToServiceTypeMask(int groupKind);  // 0: the group is of no market

// The SupportTrade bits of a service; sub-brokerage only while the user has such an account.
int GetOfferedMarkets(cstr tsid);

// NoticeAction: the answer of a window that shows an account to a notice.
namespace NoticeAction {
enum : int { Nothing = 0, QueryAll = 1, QuerySeveral = 2, QueryOne = 3 };
}

// `reportFlags` are the ReportFlag bits of the pushed reports that matter to the window.
int IsTradeNotifyForAccount(int kind, const TradeNotice* notice, int reportFlags, cstr tsid, cstr accountId,
                            int accountKind);
