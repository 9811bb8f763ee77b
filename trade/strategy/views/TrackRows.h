// The rows of the tracking view's two reports.
#pragma once

#include "platform/report/ReportRecord.h"
#include "trade/strategy/StrategyLegs.h"
#include "trade/strategy/StrategyMgr.h"
#include "ui/report/ReportHeaders.h"

// How a strategy's profit stands to the user's levels. "Near" begins at four fifths.
enum class ProfitAlert { NotSet, None, NearTarget, AtTarget, NearStop, AtStop };
ProfitAlert JudgeProfit(double profit, double target, double stop);

// A row of a strategy sheet: black on paper in every style.
class CSheetRec : public CXTPReportRecord {
public:
    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;
};

// How much of a contract all strategies hold on one side, and how much the account does.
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

    int Claim(const CStrategyUnit& unit);  // how many of the leg's contracts are held

private:
    std::vector<COrder> m_positions;
    std::map<CString, int> m_unfilled;  // contracts that an order of today has not bought or sold, by CID
};

// A tracked strategy with its first leg; the other legs are its child rows. All its contracts must be tradable.
class CTrackDetailRec : public CSheetRec {
public:
    enum Column { Tick, Date, Product, LastPrice, Volume, Profit, Edit, Delete, Same, Reverse, Status };
    static constexpr UINT ID_DELETE = 6905, ID_REVERSE = 6907, ID_SAME = 6908, ID_EDIT = 6917;

    static std::span<const PelmFieldReport> GetColumns();

    CTrackDetailRec(CStrategyHistoryRec record, bool isTicked);

    CString GetKey() const override { return m_record.key; }
    const CStrategyHistoryRec& GetStrategy() const { return m_record; }
    const std::vector<COrder>& GetLegs() const { return m_legs; }  // the held part of each leg, at its cost
    std::optional<double> GetProfit() const;                       // nullopt without a quote
    bool RefreshQuote(cstr symbol);                                // false: no leg has that symbol

    // Marks the legs of which their account holds less than is tracked: they were never filled, or are closed. All legs
    // count in full while what one of the accounts holds isn't known (null). True: other contracts count now.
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
