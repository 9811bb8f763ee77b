// The contracts of one option product, lined up by month and strike. No quotes, no windows.
#pragma once

#include "platform/core/String.h"

enum class OptionSide { Call, Put };

// OptionListKind: chosen from the list; the rows are then the other kind. The numbers stand in page files.
enum class OptionListKind { Months = 1, Strikes };

struct OptionContractInfo {
    static constexpr const char* REGULAR = "W6";

    int year = 0;
    CString month;             // "03"
    CString strike;            // as the market writes it
    CString suffix = REGULAR;  // REGULAR, or the week: "W2"
    bool isCall = false;

    bool IsWeekly() const { return !EqualsNoCase(suffix, REGULAR); }
    CString FormatMonthLabel() const;  // "2025/03", "2025/03W2"
    double GetStrike() const { return ToDouble(strike); }
};

// Reads the text of ExtAttr::OptionContract. nullopt unless it has year, month, strike and side.
std::optional<OptionContractInfo> ParseContractAttributes(cstr text);

struct OptionRowInfo {
    CString symbol;
    OptionContractInfo contract;
};

// The call and the put of one month and strike. A side that is not listed has no symbol.
struct OptionPair {
    CString label;  // the strike in the table of a month, the month in that of a strike
    OptionContractInfo terms;
    CString call = {};
    CString put = {};

    cstr GetSymbol(OptionSide side) const { return side == OptionSide::Call ? call : put; }
};

class COptionChain {
public:
    // Contracts that the market lists for a product, and for the further series that the product names.
    static COptionChain Load(cstr product);
    static COptionChain BuildSeries(std::vector<OptionRowInfo> contracts);

    const std::vector<OptionPair>& GetPairs() const { return m_pairs; }

    // Ascending; the weeks of a month stand before it.
    std::vector<CString> GetItems(OptionListKind kind) const;
    CString GetDefaultItem(OptionListKind kind) const;  // the first regular month, or the lowest strike

    // The strikes of a month or the months of a strike, ascending. None for an item that is not listed.
    std::vector<OptionPair> GetRows(OptionListKind kind, cstr item) const;

private:
    std::vector<OptionPair> m_pairs;  // sorted by month, then by strike; without labels
};

bool HasContract(const std::vector<OptionPair>& rows, cstr symbol);

// The row whose strike is nearest to `price`, the first of two; -1 without rows.
int FindNearestStrike(const std::vector<OptionPair>& rows, double price);
