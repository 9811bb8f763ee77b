// The conditions that the user's alerts can have, and their words.
#pragma once

#include "modules/alerts/AlertDefinition.h"
#include "modules/alerts/AlertItem.h"
#include "platform/core/Types.h"

#include <span>

class CStockKey;

struct AlertKind {
    AlertTest test;
    int field;                    // field and comparison name the test in the file
    std::string_view comparison;  // "ge", "le" or "eq"
    AlertDirection direction;
    UINT textId;

    bool HasValue() const { return comparison != "eq"; }
    bool IsPrice() const { return field == Field::Last; }
};

std::span<const AlertKind> GetAlertKinds();  // indexed by AlertTest
const AlertKind& KindOf(AlertTest test);

// "成交價 ≥ 950"
CString GetConditionText(const AlertDefinition& alert);

// The trade is one of the symbol's today.
bool IsConditionMet(const AlertDefinition& alert, const CStockKey& symbol, const Trade& trade);
KeloSymbolAlertCenterDataItem MakeAlertRecord(const AlertDefinition& alert, const CStockKey& symbol,
                                              const Trade& trade);
