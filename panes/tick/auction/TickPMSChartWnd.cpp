/*
 * Feeds the tick chart with a symbol's simulated matches in place of its trades. The source reads
 * records from where it stopped the last time, passes on those with a valid time and price, and
 * takes its time axis from the symbol's auction hours.
 */
#include "panes/tick/auction/TickPMSChartWnd.h"

#include "app/symbols/QuoteValues.h"
#include "panes/tick/auction/TrialRows.h"
#include "panes/tick/chart/ChartSource.h"
#include "platform/resources/Resources.h"

namespace {

constexpr int SERIES = TickSeries::SimulatedMatches;
constexpr int MINUTE = 60;

class CTrialMatchSource : public CCollectedChartSource {
public:
    explicit CTrialMatchSource(CStockKey& symbol)
        : CCollectedChartSource(symbol)
    {
        symbol.UpdateTick(SERIES);
    }

    void Update() override
    {
        const int count = GetSymbol().GetTickCurrentIndex(SERIES);
        // Fewer records than were read means that the series has started again, so all is
        // collected anew from record 0.
        if (count < m_recordsRead) {
            ClearTrades();
            m_recordsRead = 0;
        }
        for (; m_recordsRead < count; ++m_recordsRead)
            AddMatch(m_recordsRead);
    }

    CTimeAxis MakeTimeAxis(int /*allowanceSecs*/) const override
    {
        TradeSessions auctions;
        for (const char* key : {"V1", "V2"}) {
            // A key without hours adds no session to the axis.
            if (const std::optional<int> hours = GetSymbol().GetExtAttrIntField(ExtAttr::SimulationWindows, key))
                auctions.push_back(SessionOfTradeTime(*hours));
        }
        CTimeAxis axis(auctions, 2 * MINUTE);
        axis.SetLabelStep(5 * MINUTE);
        return axis;
    }

    CString GetEmptyText() const override { return LoadString(IDS_NO_TRIAL_MATCHES_YET); }

private:
    // Adds a trial match, which replaces the one before. A minute's bar shows its largest volume, so only the increase
    // is added.
    void AddMatch(int record)
    {
        const auto value = [&](int field) { return GetSymbol().GetTickField(SERIES, record, field); };
        const int time = value(Field::Time);
        if (!IsValidSecondOfDay(time) || !IsPrice(value(Field::Last)))
            return;
        // The minute's volume so far counts only if the match falls into the same minute: 31530 -
        // 31530 % 60 = 31500.
        const std::optional<Minute>& minute = GetMinutes().current;
        const int largest = minute && minute->time == time - time % MINUTE ? minute->volume : 0;
        // Volumes of 30, 50 and 40 within a minute add 30, 20 and 0, so its bar ends at 50.
        AddTrade(time, value(Field::Last), std::max(value(Field::Volume), largest) - largest);
    }

    int m_recordsRead = 0;
};

}  // namespace

std::unique_ptr<CChartSource> CTickPMSChartWnd::MakeSource(CStockKey& symbol)
{
    return std::make_unique<CTrialMatchSource>(symbol);
}

void CTickPMSChartWnd::AdaptSettings(CTickModeData& copy) const
{
    // The reset comes first so that it cannot undo the two choices below.
    copy.ResetChartToPlain();
    copy.m_chart = TickChartStyle::Microscope;
    copy.m_volume = VolumeDisplay::Overlaid;
}
