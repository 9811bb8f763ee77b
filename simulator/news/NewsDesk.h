#pragma once

#include "platform/core/Guarded.h"
#include "simulator/market/Market.h"
#include "simulator/news/Wording.h"

class CPastDays;

// Writes the news of the embedded market, which tell only what its quotes show. Days of the last month on which the
// market did not run get closing reports from their bars, when somebody first reads them. Any thread may read; writing
// needs the services' lock.
class CNewsDesk : public IMarketReporter {
public:
    CNewsDesk(CMarket& market, const CPastDays& past);

    static std::vector<NewsProviderInfo> Providers();
    static std::vector<NewsCategoryInfo> Categories();

    std::vector<NewsDayInfo> Days(const CString& provider) const;
    std::vector<NewsHeadline> Headlines(const CString& provider, int date) const;
    CString Text(const CString& provider, int date, int sequence) const;

    void Flash(const CString& text, CTime now);

    void OnDayOpened(int date) override;
    void OnSecond(CTime now) override;

private:
    struct Story {
        NewsHeadline headline;
        CString text;
    };

    struct Archive {
        int Add(Story story);  // adds the story, and returns its sequence number

        std::map<std::pair<CString, int>, std::vector<Story>> days;  // the stories of each day, by provider and date
        int today = 0;
        std::vector<const CInstrument*> awaitingPast;  // symbols whose reports about past days are still to be written
    };

    static Story WriteStory(const CInstrument& instrument, const ReportedDay& day, int date, int seconds);
    void WritePast(Archive& archive) const;
    void Report(const CInstrument* instrument, int seconds);
    void ReportMover(std::vector<const CInstrument*>& unreported, int seconds);
    void Publish(Story story);

    CMarket& m_market;
    const CPastDays& m_past;
    CRandom m_random;
    std::vector<const CInstrument*> m_busiest;     // the stocks that are reported in the first minutes of the day
    std::vector<const CInstrument*> m_unreported;  // stocks that have had no story today
    std::vector<const CInstrument*> m_unreportedInHongKong;
    mutable Guarded<Archive> m_archive;
};
