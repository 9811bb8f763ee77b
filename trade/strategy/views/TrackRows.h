// The rows of the two tables in the tracking view.
#pragma once

#include "platform/report/ReportRecord.h"
#include "trade/strategy/StrategyLegs.h"
#include "trade/strategy/StrategyMgr.h"
#include "ui/report/ReportHeaders.h"

// How near a strategy's profit is to the levels set by the user. "Near" means at least four fifths of a level.
enum class ProfitAlert { NotSet, None, NearTarget, AtTarget, NearStop, AtStop };
ProfitAlert JudgeProfit(double profit, double target, double stop);

// A row in a strategy table: black text on a white background in every colour style.
class CSheetRec : public CXTPReportRecord {
public:
    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;
};

// PositionTotal: the number of contracts on one side that belong to tracked strategies, and the number that the account
// holds.
struct PositionTotal {
    CString prodId;
    char side = NyT_BS::None;
    int tracked = 0, held = 0;

    bool operator==(const PositionTotal&) const = default;
};

// CUnclaimedPositions: what one account holds that no strategy has claimed yet.
class CUnclaimedPositions {
public:
    CUnclaimedPositions(std::vector<COrder> positions, const std::vector<NyTP_QUERYORDER_RECORD>& ordersOfToday);

    // assigns held contracts to this leg of a strategy, and returns how many there were
    int Claim(const CStrategyUnit& unit);

private:
    std::vector<COrder> m_positions;
    std::map<CString, int> m_unfilled;  // contracts in today's orders that are not filled yet; key: CID of the order
};

// The row of a tracked strategy. It shows the first leg; the other legs are its child rows. All contracts must still be
// tradable.
class CTrackDetailRec : public CSheetRec {
public:
    enum Column { Tick, Date, Product, LastPrice, Volume, Profit, Edit, Delete, Same, Reverse, Status };
    static constexpr UINT ID_DELETE = 6905, ID_REVERSE = 6907, ID_SAME = 6908, ID_EDIT = 6917;

    static std::span<const PelmFieldReport> GetColumns();

    CTrackDetailRec(CStrategyHistoryRec record, bool isTicked);

    CString GetKey() const override { return m_record.key; }
    const CStrategyHistoryRec& GetStrategy() const { return m_record; }
    // The legs at their cost, with the quantity that the account still holds.
    const std::vector<COrder>& GetLegs() const { return m_legs; }
    std::optional<double> GetProfit() const;  // returns the profit at current prices; nullopt if a quote is missing
    bool RefreshQuote(cstr symbol);           // updates the prices of the legs with this symbol; false: there are none

    // Claims the legs' contracts from the accounts' positions. Legs of which the account holds fewer are marked: they
    // were never filled, or are closed. `positionsOf` returns null while positions are unknown; then all legs count in
    // full. Returns true if the counted contracts have changed.
    bool ClaimPositions(const std::function<CUnclaimedPositions*(const CStrategyUnit&)>& positionsOf);
    int CountHeld(int leg) const { return m_isHeldKnown ? m_legs[leg].vol : 0; }

private:
    void ShowPrices();

    const CStrategyHistoryRec m_record;
    std::vector<COrder> m_legs;
    std::vector<CHeldQuote> m_quotes;
    bool m_isHeldKnown = false, m_isMissing = false;
};

std::vector<PositionTotal> SumPositions(const std::vector<CStrategyHistoryRec>& records,
                                        const std::vector<COrder>& held);

class CTrackTotalRec : public CSheetRec {
public:
    static std::span<const PelmFieldReport> GetColumns();

    CTrackTotalRec(const PositionTotal& total, bool isHeldKnown);

    bool RefreshQuote(cstr symbol);

private:
    enum Column { Product, Tracked, Held, LastPrice };

    const CString m_prodId;
    const CHeldQuote m_quote;
};
