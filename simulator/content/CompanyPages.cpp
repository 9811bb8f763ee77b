// The pages about a symbol: one topic, all topics, its profile, its industry, and a span of days.
#include "simulator/content/Company.h"
#include "simulator/market/InstrumentTable.h"

namespace Content {
namespace {

constexpr int statusNotFound = 404;
// The modeids of topics that the pages below look up with at(), which throws if no topic has
// registered under the number.
constexpr int basicFacts = 11, performance = 14, statements = 7, institutions = 3;

// The script remembers which period the user has chosen for this page, and shows it again when he next opens the page.
constexpr std::string_view periodScript = R"(
var query = new URLSearchParams(location.search), kept = host && host.GetPaneValue('TickSubMode');
if (host && query.get('period'))
    host.SetPaneValue('TickSubMode', query.get('period'));
else if (kept && kept != 'day' && document.querySelector('a[href*="period="]'))
    location.replace(location.href + '&period=' + encodeURIComponent(kept));
)";

// Relies on `symbol` and `reference`, which WithQuote declares before it. The last price is the
// text between the first and second colon; if that is no number, the old quote stays. The limit of
// 1e-9 keeps rounding errors from colouring an unchanged price.
constexpr std::string_view quoteScript = R"(
function OnQuote(id, fields) {
    var last = parseFloat(fields.split(':')[1]), change = last - reference, quote = document.getElementById('quote');
    if (isNaN(last))
        return;
    quote.className = change > 1e-9 ? 'up' : change < -1e-9 ? 'down' : '';
    quote.textContent = last.toFixed(2) + ' ' + (change > 0 ? '+' : '') + change.toFixed(2);
}
if (host)
    host.SetQuoteList(symbol, '48');
)";

CString TitleOf(const CCompany& company, cstr subject)
{
    return fmt::format("{}({}) {}", company.Attr().name, company.Attr().id, subject);
}

// Adds the symbol's name and price above the page. The price moves with the market.
Reply WithQuote(const CCompany& company, cstr subject, const Html& body, std::string_view script = {})
{
    // The id "quote" is what quoteScript looks for when it replaces the price.
    const Html quote = Html::Fill("{} {} <span id=quote>{} {}</span>", company.Attr().name, company.Attr().id,
                                  Number(company.Price(), 2), Change(company.Price() - company.Reference(), 2));
    // The variables must come first, since quoteScript uses `symbol` as soon as it runs.
    // ScriptText makes the symbol's id a script literal.
    return Document(TitleOf(company, subject), Heading(quote) + body,
                    fmt::format("var symbol = {}, reference = {};{}{}", ScriptText(company.Attr().id),
                                company.Reference(), quoteScript, script));
}

// Returns null for a modeid without a topic. OneTopic and DataItem then refuse, while AllTopics
// falls back to the basic facts.
const Topic* FindTopic(cstr mode)
{
    const auto found = Topic::All().find(ToInt(mode));
    return found == Topic::All().end() ? nullptr : found->second;
}

Reply OneTopic(const CCompany& company)
{
    const Topic* topic = FindTopic(company.Asked().Get("modeid"));
    // "support=0" gets the same answer as an unknown topic.
    if (!topic || company.Asked().Get("support") == "0")
        return NoData();
    return Document(TitleOf(company, topic->name), topic->write(company), periodScript);
}

Reply AllTopics(const CCompany& company)
{
    // The basic facts lead the choices whatever their number, so the loop leaves them out. The
    // others follow by rising modeid, the order of the map.
    std::vector<std::pair<CString, CString>> choices{{std::to_string(basicFacts), Topic::All().at(basicFacts)->name}};
    for (const auto& [mode, topic] : Topic::All()) {
        if (mode != basicFacts)
            choices.emplace_back(std::to_string(mode), topic->name);
    }
    const Topic* chosen = FindTopic(company.Asked().Get("modeid"));
    const Topic& topic = chosen ? *chosen : *Topic::All().at(basicFacts);
    return WithQuote(company, topic.name, Choices(company.Asked(), "modeid", choices) + topic.write(company));
}

// Joins up to four topics on one page. A symbol that is not a company gets only the basic facts
// and the performance.
Reply Overview(const CCompany& company)
{
    Html body;
    for (const int mode : {basicFacts, performance, statements, institutions}) {
        if (const Topic& topic = *Topic::All().at(mode);
            company.IsCompany() || mode == basicFacts || mode == performance)
            body += Heading(topic.name) + topic.write(company);
    }
    return Document(TitleOf(company, "速覽"), body);
}

Reply Industry(const CCompany& company)
{
    const std::vector<DBItem> members = company.Block(DBBlock::SectorMembers);
    std::vector<Cells> rows;
    // The first item of the block holds the ids of all members in one text, separated by commas.
    // Ids without an instrument are skipped.
    for (cstr id : Split(members.empty() ? CString() : members.front().texts.at(0), ',')) {
        const CInstrument* instrument = company.Asked().sources.instruments.Find(id);
        if (!instrument)
            continue;
        // Each member is treated as a company of the same request, so its figures come from the
        // same sources as those of its own pages.
        const CCompany peer(company.Asked(), *instrument);
        const double earnings = peer.Figure(Field::EarningsPerShare);
        // The price and its change follow the last trade, but the price-earnings ratio and the
        // market value use the reference price. The value is in units of 100 million: 5 billion
        // shares at 100 dollars give 5e11 / 1e8 = 5000.
        rows.push_back({SymbolLink(id), peer.Attr().name, Number(peer.Price(), 2),
                        Change(100 * (peer.Price() / peer.Reference() - 1), 2, "%"), Number(earnings, 2),
                        Number(peer.Reference() / earnings, 1),
                        Number(peer.Reference() * peer.GetProfile().shares / 1e8)});
    }
    return WithQuote(company, "相關產業",
                     Paragraph(company.SectorName())
                         + Table({"代碼", "名稱", "成交", "漲幅", "每股盈餘", "本益比", "市值(億)"}, rows)
                         + TimeOfFigures(company.Asked()));
}

// "2020-01-01" becomes 20200101, so dates compare as plain numbers. `text` is a copy, which leaves
// the caller's text as it is.
int DateIn(CString text)
{
    text.Remove('-');
    return ToInt(text);
}

Reply TimeSection(const CCompany& company)
{
    // Dates in the wrong order are swapped. The braces matter: with a list minmax returns values,
    // whereas with two arguments it would return references to temporaries that are gone after
    // this line.
    const auto [first, last] = std::minmax({DateIn(company.Asked().Get("sD")), DateIn(company.Asked().Get("ed"))});
    return WithQuote(company, "控盤券商進出",
                     Paragraph(DateText(first) + " ~ " + DateText(last)) + BranchTrades(company, first, last),
                     "if (host) host.SetPageUrl(location.href, document.title);");
}

// Turns a writer of company pages into a plain function of the request, as the table below needs.
// The company lives until the writer has returned, so a writer may use references to it but must
// not keep them.
template <Reply (*write)(const CCompany&)>
Reply OfSymbol(const Request& request)
{
    const std::optional<CCompany> company = CCompany::Of(request);
    return company ? write(*company) : NoData();
}

// A topic without the page around it, for a script that puts it into its own page. "id" holds the topic's modeid and
// the symbol.
Reply DataItem(const Request& request)
{
    // It takes exactly two parts, such as "11,2330.TW". Each lookup runs only if the one before
    // succeeded, so a wrong count, topic or symbol ends in the same 404.
    const std::vector<CString> parts = Split(request.Get("id"), ',');
    const Topic* topic = parts.size() == 2 ? FindTopic(parts[0]) : nullptr;
    const CInstrument* instrument = topic ? request.sources.instruments.Find(parts[1]) : nullptr;
    // The temporary company lasts to the end of the expression, long enough for Markup() to take
    // the text.
    return instrument ? Reply{topic->write({request, *instrument}).Markup()} : Reply{.status = statusNotFound};
}

// Four rows share the path velv3.aspx. Three of them name a parameter that selects their page, and
// the plain one serves AllTopics.
const Page pages[] = {
    {"/data", Access::Login, DataItem},
    {"/pelmweb/velv3.aspx?@sectionid=ZF10", Access::Login, OfSymbol<OneTopic>},
    {"/pelmweb/velv3.aspx?@sectionid=F10", Access::Login, OfSymbol<Overview>},
    {"/pelmweb/velv3.aspx?c=310", Access::Login, OfSymbol<TimeSection>},
    {"/pelmweb/velv3.aspx", Access::Login, OfSymbol<AllTopics>},
    {"/pelmweb/industry.aspx", Access::Login, OfSymbol<Industry>},
};

}  // namespace
}  // namespace Content
