// A market's orders and trades through the day, period by period, and the lines that the charts make of them.
#pragma once

#include "platform/core/String.h"

#include <array>
#include <optional>

class CBidAskModeData;
class CStockKey;

// Values for bid, offered and traded. One is missing while the market has not sent it.
using BidAskTriple = std::array<std::optional<double>, 3>;

// Totals since the open.
struct BidAskRow {
    int time = 0;  // seconds of the day
    BidAskTriple volumes = {};
    BidAskTriple counts = {};

    BidAskRow Since(const BidAskRow& earlier) const;
    // the average size of the orders to buy, the orders to sell and the trades; 0 if there were none
    BidAskTriple GetAverages() const;
};

class CBidAskRows {
public:
    void Reset(const CBidAskModeData& settings);
    std::vector<int> GetSeriesToFollow() const;
    void Update(const CStockKey& market);  // reads only the records that are new since the last call
    void AddRow(const BidAskRow& row);     // `row` replaces the last row while both belong to the same period

    const std::vector<BidAskRow>& Get() const { return m_rows; }
    int GetCount() const { return static_cast<int>(m_rows.size()); }
    BidAskRow GetPeriod(int row) const { return row > 0 ? m_rows[row].Since(m_rows[row - 1]) : m_rows[row]; }

    // Volumes and counts are shown in ten thousands, hundreds or ones.
    enum Unit { TenThousands, Hundreds, Ones };
    Unit GetUnit() const { return m_unit; }
    double GetDivisor() const { return m_unit == TenThousands ? 10000 : m_unit == Hundreds ? 100 : 1; }
    int GetDecimals() const { return m_unit == Ones ? 0 : 2; }

private:
    std::optional<double> SumTickField(const CStockKey& market, int tick, int field, int limitField) const;

    std::vector<int> m_segmentSeries;
    // the series to read: m_segmentSeries, or if that is empty, the series of all orders
    std::vector<int> m_readSeries;
    int m_periodSecs = 0;  // the seconds that a row stands for; 0: each record has a row of its own
    bool m_countsLimits = true;
    Unit m_unit = TenThousands;
    int m_readCount = 0;
    std::vector<BidAskRow> m_rows;
};

// What one of the charts shows: a measure, as totals since the open or by period.
struct BidAskChartKind {
    enum Measure { Averages, Volumes, Counts, Outstanding, Gap };

    Measure measure;
    bool isTotal;  // true: totals since the open; false: one period

    static BidAskChartKind OfType(int type);
    bool Shows(int line) const { return measure == Outstanding ? line != 2 : measure != Gap || line == 2; }
};

struct BidAskAxis {
    double low = 0;
    double high = 1;
    bool operator==(const BidAskAxis&) const = default;
};

BidAskAxis RoundAxis(BidAskAxis axis);  // rounds to whole numbers, with three equal steps between the ends

struct BidAskLines {
    std::vector<BidAskTriple> values;  // the values of each row, in the unit shown
    BidAskAxis axis;
    std::optional<BidAskAxis> band;  // a second axis for the opening row, if its values would dwarf all others
};

BidAskLines ComputeSeries(const CBidAskRows& rows, BidAskChartKind kind);
