// Contracts used in strategies, as orders and as input for the option calculation.
#pragma once

#include "modules/trade/logic/Order.h"
#include "modules/trade/logic/options/OptionCalcEng.h"
#include "modules/trade/logic/options/OptionSeries.h"

class CStockKey;

constexpr const char* INDEX_OPTIONS_ID = "TXO00.TF";  // id of the index options; its quote is that of the index

// Keeps a subscription to a symbol's quotes for as long as it exists.
class CHeldQuote {
public:
    explicit CHeldQuote(cstr id);
    CHeldQuote(CHeldQuote&& other) noexcept;
    CHeldQuote& operator=(CHeldQuote&& other) noexcept;
    ~CHeldQuote();

    const CStockKey* GetKey() const;                 // null: the symbol is unknown
    double GetPrice(CString* text = nullptr) const;  // 0 if there is no price

private:
    CString m_id;
};

// Returns the symbol if the event may have changed its price, else an empty text.
CString GetQuotedSymbol(WPARAM event, LPARAM notice);

// Returns a future or option on the index; null for other ids and for expired contracts.
const CSymbolInfoFutOpt* FindStrategyContract(cstr id);
inline bool IsStrategyTradable(cstr id)
{
    return FindStrategyContract(id) != nullptr;
}

// Makes a limit order at the current price; without a quote the price is 0.
COrder MakeLegOrder(const CSymbolInfoFutOpt& contract, char side, int volume);
int GetSignedVolume(const COrder& leg);
double GetLegPrice(const COrder& leg);  // the leg's limit, else the market's price
// HasPrice: 0 counts as a price if the market has one. Then it is what a tracked leg has cost, because a leg that is
// still to be ordered takes the market's price as soon as there is one.
bool HasPrice(const COrder& leg);
// Joins limit orders of the same contract and side to one, at their average price.
std::vector<COrder> MergeLegs(const std::vector<COrder>& legs);
int GetRemainingDays(const COrder& leg);
// returns the profit since the leg was opened at `price`; `realPrice` is the current price
double GetUnrealizedProfit(const COrder& leg);

int GetSmallestRemainingDays(std::span<const COrder> legs);  // 0 when there are no legs
// Returns the sum of the legs' margins, because each leg is sent as an order of its own.
double EstimateMargin(std::span<const COrder> legs);

// Calculates profit and risk. nullopt if there are no legs, or if a leg or the index has no price.
std::optional<OptionCalcEng::Analysis> AnalyseLegs(std::span<const COrder> legs, double ranges, int days);

// These functions format a strategy's figures. For an unlimited loss, FormatRisk says so, and there is no
// reward-to-risk ratio.
CString FormatRisk(const OptionCalcEng::StatData& stat, int decimals);
CString FormatRewardToRisk(const OptionCalcEng::StatData& stat, int decimals);
CString FormatBreakEvens(std::span<const double> prices);
CString FormatFigure(double value, int decimals);  // formats a number with these decimals; never "-0"
