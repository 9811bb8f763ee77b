#include "modules/quotes/History.h"

#include "modules/quotes/QuoteModule.h"
#include "modules/utility/Frequency.h"

namespace {

// Returns the usual frequency code for a special one, such as FREQ_DAY for adjusted day bars. Charts use more special
// codes with the setting ShowTSEKData, for which the feed has no separate bars.
int PlainFrequency(int code)
{
    constexpr FrequencyType OF_OWN_EXCHANGE[] = {FREQ_DAY,     FREQ_WEEK,      FREQ_MONTH,
                                                 FREQ_QUARTER, FREQ_HALF_YEAR, FREQ_YEAR};
    const bool isOfOwnExchange = code > FREQ_NONE && code <= FREQ_NONE + std::ssize(OF_OWN_EXCHANGE);
    return isOfOwnExchange ? OF_OWN_EXCHANGE[code - FREQ_NONE - 1] : CFrequencyUtility::Unadjusted(code);
}

bool HasDataSeries(int frequency)
{
    return CFrequencyUtility::IsDayOrLonger(PlainFrequency(frequency));
}

}  // namespace

std::optional<BarLength> BarLengthOf(int frequency)
{
    const bool isAdjusted = CFrequencyUtility::Unadjusted(frequency) != frequency;
    switch (PlainFrequency(frequency)) {
    case FREQ_TICK: return BarLength{BarLength::Tick};
    case FREQ_DAY: return BarLength{BarLength::Day, 1, isAdjusted};
    case FREQ_WEEK: return BarLength{BarLength::Week, 1, isAdjusted};
    case FREQ_MONTH: return BarLength{BarLength::Months, 1, isAdjusted};
    case FREQ_QUARTER: return BarLength{BarLength::Months, 3};
    case FREQ_HALF_YEAR: return BarLength{BarLength::Months, 6};
    case FREQ_YEAR: return BarLength{BarLength::Months, 12};
    }
    if (CFrequencyUtility::IsMin(frequency))
        return BarLength{BarLength::Minutes, CFrequencyUtility::GetMinutes(frequency)};
    return std::nullopt;
}

SharedSeries<VELHistData> NyDGetHistData(SymbolHandle symbol, int frequency)
{
    const std::optional<BarLength> length = BarLengthOf(frequency);
    return length ? AskFeed(&IQuoteFeed::Bars, symbol, *length) : SharedSeries<VELHistData>();
}

int NyDGetHistAckDate(SymbolHandle symbol)
{
    const SharedSeries<VELHistData> days = NyDGetHistData(symbol, FREQ_DAY);
    return days.empty() ? 0 : days.back().date;
}

QuoteSnapshot NyDGetHistDailyData(SymbolHandle symbol, int date)
{
    return AskFeed(&IQuoteFeed::PastDay, symbol, date);
}

int NyDGetTADataKind(SymbolHandle symbol, int dataType, int frequency)
{
    return HasDataSeries(frequency) ? AskFeed(&IQuoteFeed::DataKind, symbol, dataType) : 0;
}

std::vector<TAData> NyDGetTAData(SymbolHandle symbol, int dataType, int frequency, const CString& key)
{
    if (!HasDataSeries(frequency))
        return {};
    return AskFeed(&IQuoteFeed::DataSeries, symbol, dataType, *BarLengthOf(frequency), key);
}

bool NyDLacksHistory(SymbolHandle symbol, int frequency, int dataType, const CString& key)
{
    const std::optional<BarLength> length = BarLengthOf(frequency);
    return length && AskFeed(&IQuoteFeed::LacksHistory, symbol, dataType, *length, key);
}

std::vector<DBItem> NyDGetDBData(SymbolHandle symbol, int block)
{
    return AskFeed(&IQuoteFeed::Table, symbol, block);
}

bool NyDLacksDBData(SymbolHandle symbol, int block)
{
    return AskFeed(&IQuoteFeed::LacksTable, symbol, block);
}

void NyDClearBuffer(SymbolHandle symbol)
{
    TellFeed(&IQuoteFeed::Forget, symbol);
}
