// The contracts that strategies are made of, as orders and as input of the calculation.
#pragma once

#include "modules/trade/logic/Order.h"
#include "modules/trade/logic/options/OptionCalcEng.h"
#include "modules/trade/logic/options/OptionSeries.h"

class CStockKey;

constexpr const char* INDEX_OPTIONS_ID = "TXO00.TF";  // quoted like the index

// Keeps a symbol subscribed.
class CHeldQuote {
public:
    explicit CHeldQuote(cstr id);
    CHeldQuote(CHeldQuote&& other) noexcept;
    CHeldQuote& operator=(CHeldQuote&& other) noexcept;
    ~CHeldQuote();

    const CStockKey* GetKey() const;                 // null: the symbol is unknown
    double GetPrice(CString* text = nullptr) const;  // 0: none

private:
    CString m_id;
};

// The symbol of a WM_QUOTE_EVENT that may have moved its price; else empty.
CString GetQuotedSymbol(WPARAM event, LPARAM notice);

// A listed future or option on the index; null for all else, also for what has expired.
const CSymbolInfoFutOpt* FindStrategyContract(cstr id);
inline bool IsStrategyTradable(cstr id)
{
    return FindStrategyContract(id) != nullptr;
}

// A limit order at the present price; at 0 without a quote.
COrder MakeLegOrder(const CSymbolInfoFutOpt& contract, char side, int volume);
int GetSignedVolume(const COrder& leg);
double GetLegPrice(const COrder& leg);  // the leg's limit, else the market's price
// Limit orders of the same contract and side become one, at their average price.
std::vector<COrder> MergeLegs(const std::vector<COrder>& legs);
int GetRemainingDays(const COrder& leg);
double GetUnrealizedProfit(const COrder& leg);  // profit from `price` to `realPrice`

int GetSmallestRemainingDays(std::span<const COrder> legs);  // 0 when there are no legs
double EstimateMargin(std::span<const COrder> legs);         // legs go as orders of their own, so each counts in full

// nullopt without legs, or when a leg or the index has no price.
std::optional<OptionCalcEng::Analysis> AnalyseLegs(std::span<const COrder> legs, double ranges, int days);

// Figures in words. A loss without limit is called so, and has no ratio.
CString FormatRisk(const OptionCalcEng::StatData& stat, int decimals);
CString FormatRewardToRisk(const OptionCalcEng::StatData& stat, int decimals);
CString FormatBreakEvens(std::span<const double> prices);
CString FormatFigure(double value, int decimals);  // never "-0"
