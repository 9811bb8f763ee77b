#pragma once

#include <optional>
#include <vector>

class CKBarSeries;

struct TLBLine {
    int top = 0;
    int bottom = 0;
    bool isRising = false;
    int startBar = 0;  // the bar at which the line begins: endBar of an earlier line
    int endBar = 0;    // bar whose close made the line

    bool operator==(const TLBLine&) const = default;
};

// The lines of a line-break chart. A close beyond the last line adds a line; to turn, it has to pass the last few
// lines.
class CTATLBObj {
public:
    void BuildLines(const CKBarSeries& bars, int breakCount);
    // Updates the lines when the bars from `firstChanged` on are new or different. Returns the first line that was
    // changed, added or removed.
    std::optional<int> UpdateLines(const CKBarSeries& bars, int firstChanged);

    const std::vector<TLBLine>& GetLines() const { return m_lines; }
    int GetLineCount() const { return static_cast<int>(m_lines.size()); }
    bool Turns(int line) const { return line == 0 || m_lines[line].isRising != m_lines[line - 1].isRising; }

private:
    void AddBars(const CKBarSeries& bars, int first);
    void AddClose(int close, int bar);

    std::vector<TLBLine> m_lines;
    int m_breakCount = 0;
};
