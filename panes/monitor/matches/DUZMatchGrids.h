#pragma once

#include "panes/monitor/matches/MatchGrid.h"

class DUZModeData;

// The trades of the monitored symbols as they come, in one to five grids side by side.
class DUZMatchGrids : public CWnd {
public:
    BOOL Create(CWnd* parent, UINT id);  // creates a hidden window

    void ShowSettings(const DUZModeData& settings);
    void Clear();
    void AddMatches(std::vector<MatchRecord> matches);  // shows new trades; `matches` begins with the oldest

    CString GetSymbolAt(CPoint screenPoint) const;
    std::vector<CString> GetSymbolList() const;  // the symbols of the latest trades

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT ID_FIRST_GRID = 9032, ID_LAST_GRID = 9036;

    // Messages
    void OnPaint();
    void LayOut();
    void FitColumns();

    void ReloadGrids();
    void MarkChanged(int slot);

    CMatchGridShowBuffer m_matches;
    std::vector<std::unique_ptr<CMatchGrid>> m_grids;
    std::vector<int> m_widths;  // widths of the grids' columns; 0: no room for the column
};
