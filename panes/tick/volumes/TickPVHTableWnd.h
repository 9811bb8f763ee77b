#pragma once

#include "panes/tick/volumes/TickPVHWnd.h"

// Prices and their volumes, highest price first, in as many groups side by side as fit.
class CTickPVHTableWnd : public CTickPVHWnd {
protected:
    void ComposeLevels(CBoard& board, const CStockKey& symbol, std::vector<CSession> levels) override;
    void OnLevelsReplaced() override { m_topRow.reset(); }
    void ScrollTo(int position) override { m_topRow = position; }
    int GetPageStep() const override { return m_pageStep; }

private:
    struct Metrics {
        const CFontRef* font;  // font of the figures
        int priceWidth;
        int volumeWidth;
        int groups;
        int rowsPerGroup;
    };

    Metrics GetTableMetrics(const CStockKey& symbol, const std::vector<CSession>& levels) const;
    int GetCurrentPriceTopRow(const std::vector<CSession>& levels, int rowsInView) const;
    void AddRow(CBoard& board, const CRect& price, const CRect& volume, const CSession& level, const CFontRef& font);

    std::optional<int> m_topRow;  // none: not placed yet
    int m_pageStep = 1;
};

// CTickPVHTableWnd1 lists the largest volume first.
class CTickPVHTableWnd1 : public CTickPVHTableWnd {
protected:
    void ComposeLevels(CBoard& board, const CStockKey& symbol, std::vector<CSession> levels) override;
};
