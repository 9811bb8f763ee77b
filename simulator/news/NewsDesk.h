#pragma once

#include "platform/core/Guarded.h"
#include "simulator/market/Market.h"

// Writes the news of the embedded market. It only ever reports what its quotes show.
// Any thread may read; writing needs the services' lock.
class CNewsDesk : public IMarketReporter {
public:
    explicit CNewsDesk(CMarket& market);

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

    using Day = std::pair<CString, int>;  // provider, date

    void ReportIndex(const char* occasion, int seconds);
    void ReportFutures(int seconds);
    void ReportStock(int seconds);
    void Publish(const char* provider, int seconds, std::vector<CString> codes, CString title, CString text);

    CMarket& m_market;
    CRandom m_random;
    std::vector<const CInstrument*> m_unreported;  // stocks that have had no story today
    Guarded<std::map<Day, std::vector<Story>>> m_stories;
};
