/*
 * Finds the symbol that a request asks about and gathers its figures, bars and series from the
 * request's sources. A CCompany takes its snapshot and profile once, when it is made, but only
 * refers to the request and the instrument, so both must outlive it. The topics of the company
 * pages are collected here too: each constructor enters its object into one shared map, which the
 * pages read through Topic::All.
 */
#include "simulator/content/Company.h"

#include "simulator/catalog/Companies.h"
#include "simulator/history/DataSeries.h"
#include "simulator/history/SymbolTables.h"

namespace Content {
namespace {

// Made at the first call, so that static topics in other source files can register in whatever
// order they are initialised.
std::map<int, const Topic*>& Topics()
{
    static std::map<int, const Topic*> topics;
    return topics;
}

// Copies the end of the records, or all of them if there are fewer than `count`.
template <class Records>
auto LastOf(const Records& records, int count)
{
    return std::vector(records.end() - std::min<std::ptrdiff_t>(count, records.size()), records.end());
}

}  // namespace

std::optional<CCompany> CCompany::Of(const Request& request)
{
    // "@symbolid" goes before "b". Anything from the first "|" or ";" on is dropped, so
    // "2330.tw|x" finds 2330.TW.
    const CString given = request.Get("@symbolid").empty() ? request.Get("b") : request.Get("@symbolid");
    const CInstrument* instrument =
        request.sources.instruments.Find(ToUpper(given.substr(0, given.find_first_of("|;"))));
    return instrument ? std::optional(CCompany(request, *instrument)) : std::nullopt;
}

CCompany::CCompany(const Request& request, const CInstrument& instrument)
    : m_request(request)
    , m_instrument(instrument)
    , m_today(instrument.Snapshot())
    , m_profile(instrument.ShareProfile())
{
}

// Earnings of zero or less, or no shares, make this false.
bool CCompany::IsCompany() const
{
    return Figure(Field::EarningsPerShare) > 0 && m_profile->shares > 0;
}

double CCompany::Figure(int field) const
{
    const double value = m_today.FurtherField(field);
    return value == NO_DOUBLE ? 0 : value;
}

double CCompany::DividendPerShare() const
{
    return ::DividendPerShare(m_request.sources.past, m_instrument);
}

CString CCompany::SectorName() const
{
    // NO_SECTOR is not an index into Sectors(), so it must be caught first.
    return m_profile->sector == Profile::NO_SECTOR ? "--" : Sectors()[m_profile->sector].name;
}

std::vector<VELHistData> CCompany::Bars(BarLength length, int count) const
{
    return LastOf(m_request.sources.past.Bars(m_instrument, length), count);
}

std::vector<TAData> CCompany::Series(int dataType, BarLength length, int count, cstr key) const
{
    // Kind 0 ends the call before any records are asked for.
    const CDataSeries& series = m_request.sources.series;
    if (series.KindOf(m_instrument, dataType) == 0)
        return {};
    return LastOf(series.Records(m_instrument, dataType, length, key), count);
}

std::vector<DBItem> CCompany::Block(int block) const
{
    return SymbolTable(m_request.sources.instruments, m_request.sources.past, m_instrument, block);
}

// The map keeps the address of this object, so a topic needs static lifetime. A second topic with
// the same mode would replace the first.
Topic::Topic(int mode, const char* name, Writer write)
    : name(name)
    , write(write)
{
    Topics()[mode] = this;
}

const std::map<int, const Topic*>& Topic::All()
{
    return Topics();
}

}  // namespace Content
