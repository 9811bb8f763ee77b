// The contracts of one option product, lined up by month and strike. No quotes, no windows.
#pragma once

#include "platform/core/String.h"

enum class OptionSide { Call, Put };

// OptionListKind: what the user chooses from the list above the table: a month, whose strikes are then the rows, or a
// strike, whose months are the rows. The numbers are stored in page files.
enum class OptionListKind { Months = 1, Strikes };

struct OptionContractInfo {
    static constexpr const char* REGULAR = "W6";

    int year = 0;
    CString month;             // "03" for March
    CString strike;            // the strike as the exchange writes it
    CString suffix = REGULAR;  // REGULAR, or "W2" for a contract of the second week
    bool isCall = false;

    bool IsWeekly() const { return !EqualsNoCase(suffix, REGULAR); }
    CString FormatMonthLabel() const;  // for example "2025/03" or "2025/03W2"
    double GetStrike() const { return ToDouble(strike); }
};

// Reads the text of ExtAttr::OptionContract. nullopt unless it has year, month, strike and side.
std::optional<OptionContractInfo> ParseContractAttributes(cstr text);

struct OptionRowInfo {
    CString symbol;
    OptionContractInfo contract;
};

// The call and the put with the same month and strike. If one of them isn't listed, its symbol is empty.
struct OptionPair {
    CString label;  // the strike in a table of one month, the month in a table of one strike
    OptionContractInfo terms;
    CString call = {};
    CString put = {};

    cstr GetSymbol(OptionSide side) const { return side == OptionSide::Call ? call : put; }
};

class COptionChain {
public:
    // Loads the listed contracts of a product, and of the further series that belong to it.
    static COptionChain Load(cstr product);
    static COptionChain BuildSeries(std::vector<OptionRowInfo> contracts);

    const std::vector<OptionPair>& GetPairs() const { return m_pairs; }

    // The months or strikes that can be chosen, ascending. Weekly contracts come before the regular one of their month.
    std::vector<CString> GetItems(OptionListKind kind) const;
    CString GetDefaultItem(OptionListKind kind) const;  // the first regular month, or the lowest strike

    // The strikes of a month or the months of a strike, ascending. None for an item that is not listed.
    std::vector<OptionPair> GetRows(OptionListKind kind, cstr item) const;

private:
    std::vector<OptionPair> m_pairs;  // all listed contracts, sorted by month, then by strike; their `label` is empty
};

bool HasContract(const std::vector<OptionPair>& rows, cstr symbol);

// Returns the row whose strike is nearest to `price` (of two equally near ones the first); -1 without rows.
int FindNearestStrike(const std::vector<OptionPair>& rows, double price);
