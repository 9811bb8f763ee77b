#pragma once

#include "charts/indicators/Bars.h"

// The columns that one indicator reads and the lines that it writes, kept in step with the chart's bars.
class CTASeries {
public:
    enum class Input { Prices, Records };

    explicit CTASeries(Input input)
        : m_input(input)
    {
    }

    void Clear();

    // Prepare copies the bars [from, barCount), and clears the indicator's values from bar `from` on. False, with
    // nothing changed: `bars` does not continue the bars that were copied before.
    bool Prepare(const TABars& bars, int from, int barCount);

    TAColumns GetColumns() const;
    TALines& GetLines() { return m_lines; }
    const TALines& GetLines() const { return m_lines; }

    int GetBarCount() const { return static_cast<int>(m_stamps.size()); }
    int GetDate(int bar) const { return bar >= 0 && bar < GetBarCount() ? m_stamps[bar].date : 0; }
    bool HasDataInRange(int first, int last) const;

    // Returns TA_EMPTY for a bar without data. Places after the last bar may have values, as some lines run ahead of
    // the bars.
    double GetValue(int line, int bar) const
    {
        return bar < GetBarCount() && GetDate(bar) <= 0 ? TA_EMPTY : m_lines.Get(line, bar);
    }

private:
    struct Stamp {
        int date = 0;
        int time = 0;
        bool operator==(const Stamp&) const = default;
    };

    bool ContinuesAt(const TABars& bars, int from, int barCount) const;
    void AppendPrices(const TABars& bars, int bar);
    void AppendRecord(const KBar& bar);

    Input m_input;
    std::vector<Stamp> m_stamps;
    // what the formula reads: open, high, low, close and volume, or the record's values
    std::array<std::vector<double>, 5> m_columns;
    TALines m_lines;
};
