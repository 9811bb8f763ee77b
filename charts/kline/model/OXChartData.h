#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

class CKBarSeries;

using OXPrice = std::int64_t;  // in units of 0.0001, whatever the symbol's decimals
constexpr int OX_DECIMALS = 4;
constexpr int OX_ONE = 10000;

struct OXColumn {
    bool isRising = false;  // true: a column of X's, false: of O's
    int date = 0;           // date of the bar that started the column
    int sequence = 0;       // number of the column among those that start on that date
    int startBar = 0;
    OXPrice bottom = 0, top = 0;  // lower and upper edge of the column's boxes
    OXPrice open = 0, high = 0, low = 0, close = 0;

    bool operator==(const OXColumn&) const = default;
};

// The columns of a point-and-figure chart. A column grows by whole boxes until the price turns by a number of them.
class COXChartData {
public:
    struct Rule {
        OXPrice boxSize = 1;
        int reversal = 1;  // number of boxes that the price must turn back to start a column
        int decimals = 0;  // decimals of the bars' prices
    };

    static OXPrice NormalizePrice(int price, int decimals);
    // Returns the rule for `params`, which come from CKChartMainSetting::OX. A box size in percent refers to the price
    // `reference`.
    static Rule CalcRule(const std::array<int, 3>& params, int reference, int decimals);

    void Load(const CKBarSeries& bars, Rule rule);
    // Updates the columns when the bars from `firstChanged` on are new or different. Returns the first column that was
    // changed, added or removed.
    std::optional<int> RefreshLive(const CKBarSeries& bars, int firstChanged);

    const std::vector<OXColumn>& GetColumns() const { return m_columns; }
    OXPrice GetBoxSize() const { return m_rule.boxSize; }
    // The boxes of the first bar, to be shown while prices have not moved enough for a column.
    std::optional<OXColumn> GetReferencePoint(const CKBarSeries& bars) const;

private:
    std::optional<OXColumn> ReadBar(const CKBarSeries& bars, int bar) const;  // the bar as a column of its own
    void AddBars(const CKBarSeries& bars, int first);
    void StartWithBar(OXColumn& gathered, const OXColumn& bar);
    void StartWithTick(OXColumn& gathered, const OXColumn& tick);
    void AddBar(const OXColumn& bar);

    std::vector<OXColumn> m_columns;
    Rule m_rule;
};
