#pragma once

#include "panes/tick/board/TickScrollWnd.h"
#include "panes/tick/volumes/SessionArray.h"

// The base of the views of traded volumes at each price, for one or ten days.
class CTickPVHWnd : public CTickScrollWnd {
public:
    static constexpr UINT ID_CONVERGE = 7601;
    static constexpr UINT ID_DIVERGE = 7602;
    static constexpr UINT ID_RESTORE = 7603;
    static constexpr UINT ID_ONE_DAY = 7604;
    static constexpr UINT ID_TEN_DAYS = 7605;

    static bool IsSymbolSupported(const CStockAttr& symbol);

    void OnSymbolChanged() override;
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;
    bool IsWaiting() const override;

protected:
    // Draws the levels. They are sorted by price, highest first.
    virtual void ComposeLevels(CBoard& board, const CStockKey& symbol, std::vector<CSession> levels) = 0;
    virtual void OnLevelsReplaced() {}  // called after a change of symbol, period or zoom
    void AddTip(const CRect& place, const CSession& level) { m_tipPlaces.emplace_back(place, level); }
    bool ShowsTenDays() const;

    void Compose(CBoard& board, const CStockKey& symbol) final;
    CString GetUnsupportedNotice() const override;
    void CreateButtons() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnConverge() { StepZoom(-1); }
    void OnDiverge() { StepZoom(1); }
    void OnRestore() { SetZoom(0); }
    void OnOneDay();
    void OnTenDays();

    void Reload();
    void LoadPastDays(CStockKey& symbol);
    void TakeNewTrades(const CStockKey& symbol);
    void StepZoom(int step);
    void SetZoom(int zoom);
    void SetPeriod(int period);

    CString m_symbolID;
    CSessionArray m_volumes;  // volumes of past days, and of today's trades read so far
    bool m_pastHoldsToday = false;
    int m_tradesRead = 0;
    std::vector<std::pair<CRect, CSession>> m_tipPlaces;
};
