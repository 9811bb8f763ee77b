// Tests the conditions that the user's alerts can have, and puts them into words.
#pragma once

#include "modules/alerts/AlertDefinition.h"
#include "modules/alerts/AlertItem.h"
#include "platform/core/Types.h"

#include <span>

class CStockKey;

struct AlertKind {
    AlertTest test;
    int field;                    // in the alert file, `field` and `comparison` stand for the condition
    std::string_view comparison;  // "ge": at least the user's value; "le": at most; "eq": the day's price limit
    AlertDirection direction;
    UINT textId;

    bool HasValue() const { return comparison != "eq"; }
    bool IsPrice() const { return field == Field::Last; }
};

std::span<const AlertKind> GetAlertKinds();  // all conditions that an alert can have, indexed by AlertTest
const AlertKind& KindOf(AlertTest test);

// The condition in words, such as "成交價 ≥ 950".
CString GetConditionText(const AlertDefinition& alert);

// True when the trade meets the alert's condition. `trade` must be one of the symbol's trades of today.
bool IsConditionMet(const AlertDefinition& alert, const CStockKey& symbol, const Trade& trade);
KeloSymbolAlertCenterDataItem MakeAlertRecord(const AlertDefinition& alert, const CStockKey& symbol,
                                              const Trade& trade);
