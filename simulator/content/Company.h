#pragma once

#include "protocol/feed/History.h"
#include "protocol/feed/Quote.h"
#include "simulator/catalog/Listing.h"
#include "simulator/content/Html.h"
#include "simulator/market/Random.h"

class CInstrument;

namespace Content {

// The symbol that a page is about, with its figures in dollars.
class CCompany {
public:
    // The company that the request names by "@symbolid" or "b"; nothing for an unknown one.
    static std::optional<CCompany> Of(const Request& request);
    CCompany(const Request& request, const CInstrument& instrument);

    const Request& Asked() const { return m_request; }
    const BaseAttr& Attr() const { return *m_today.attr; }
    const Profile& GetProfile() const { return *m_profile; }
    const QuoteSnapshot& Today() const { return m_today; }
    int Date() const { return m_today.quote.tradingDate; }
    bool IsCompany() const;

    double Dollars(int price) const { return price / PriceScale(Attr()); }
    double Price() const { return Dollars(m_today.quote.LastOrReference()); }
    double Reference() const { return Dollars(m_today.quote.reference); }
    double Figure(int field) const;  // returns the value of a quote field; 0 when the symbol lacks it
    double DividendPerShare() const;
    CString SectorName() const;

    // The last `count` bars, oldest first.
    std::vector<VELHistData> Bars(BarLength length, int count) const;
    std::vector<TAData> Series(int dataType, BarLength length, int count, cstr key = {}) const;
    std::vector<DBItem> Block(int block) const;

    // Random numbers for made-up figures: always the same for one market, symbol and keys.
    template <class... Keys>
    CRandom Dice(const Keys&... keys) const
    {
        return CRandom(m_request.sources.seed, Attr().id, keys...);
    }

private:
    const Request& m_request;
    const CInstrument& m_instrument;
    QuoteSnapshot m_today;
    std::shared_ptr<const Profile> m_profile;
};

// Topic: a subject of the company pages, chosen by its "modeid". A page adds its topic with one line in its source.
struct Topic {
    using Writer = Html (*)(const CCompany&);
    Topic(int mode, const char* name, Writer write);

    static const std::map<int, const Topic*>& All();

    const char* name;
    Writer write;
};

// The brokers' branches that bought and sold most in the days from `first` to `last`.
Html BranchTrades(const CCompany& company, int firstDate, int lastDate);

}  // namespace Content
