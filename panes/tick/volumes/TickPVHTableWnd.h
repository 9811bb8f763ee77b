#pragma once

#include "panes/tick/volumes/TickPVHWnd.h"

// A table of prices and their volumes, highest price first, in as many groups side by side as fit.
class CTickPVHTableWnd : public CTickPVHWnd {
protected:
    void ComposeLevels(CBoard& board, const CStockKey& symbol, std::vector<CSession> levels) override;
    void OnLevelsReplaced() override { m_topRow.reset(); }
    void ScrollTo(int position) override { m_topRow = position; }
    int GetPageStep() const override { return m_pageStep; }

private:
    struct Metrics {
        const CFontRef* font;  // the font of prices and volumes
        int priceWidth;
        int volumeWidth;
        int groups;
        int rowsPerGroup;
    };

    Metrics GetTableMetrics(const CStockKey& symbol, const std::vector<CSession>& levels) const;
    int GetCurrentPriceTopRow(const std::vector<CSession>& levels, int rowsInView) const;
    void AddRow(CBoard& board, const CRect& price, const CRect& volume, const CSession& level, const CFontRef& font);

    std::optional<int> m_topRow;  // the first row in view; nothing: the user has not scrolled yet
    int m_pageStep = 1;
};

// A table of prices and their volumes, largest volume first.
class CTickPVHTableWnd1 : public CTickPVHTableWnd {
protected:
    void ComposeLevels(CBoard& board, const CStockKey& symbol, std::vector<CSession> levels) override;
};
