/*
 * Lays out fixed-width text for an instrument. TextPagesOf picks by type: a text page becomes one
 * table of its members' quotes, a Hong Kong stock two narrow notes, and anything else an empty
 * list. The table takes one snapshot per member first, so sorting and printing a row use the same
 * quote.
 */
#include "simulator/history/TextPages.h"

#include <algorithm>

namespace {

constexpr int PAGE_COLUMNS = 80;
constexpr std::size_t PAGE_ROWS = 23;
constexpr int NOTE_COLUMNS = 19;

double ChangePercentOf(const Quote& quote)
{
    return 100.0 * quote.LastOrReference() / quote.reference - 100;
}

CString QuoteLine(const QuoteSnapshot& symbol)
{
    const Quote& quote = symbol.quote;
    // Volume counts trading units: 25 units of 1000 print as 25000, and a unit of 0 counts as 1.
    // The leading 1.0 makes the product a double, so it cannot overflow an integer.
    const double shares = 1.0 * quote.totalVolume * std::max(symbol.attr->tradingUnit, 1);
    return fmt::format("{:<10}{:<20}{:>12}{:>+10.2f}{:>16.0f}", symbol.attr->id, symbol.attr->name,
                       PriceText(*symbol.attr, quote.LastOrReference()), ChangePercentOf(quote), shares);
}

// A text page with the quotes of its members, the largest rise first.
FixPage QuotePage(const CInstrumentTable& table, const CInstrument& page)
{
    const SharedAttr attr = page.ShareAttr();
    const auto profile = page.ShareProfile();
    std::vector<QuoteSnapshot> symbols;
    for (const CString& id : profile->memberIds)
        symbols.push_back(table.Find(id)->Snapshot());
    // Stable, so members with an equal change keep their order in memberIds.
    std::ranges::stable_sort(symbols, std::greater(), [](const auto& symbol) { return ChangePercentOf(symbol.quote); });

    FixPage text{PAGE_COLUMNS,
                 {fmt::format("{}  {}", attr->id, attr->name), CString(PAGE_COLUMNS, '-'),
                  fmt::format("{:<10}{:<20}{:>12}{:>10}{:>16}", "代碼", "名稱", "成交", "漲幅%", "總量")}};
    std::ranges::transform(symbols, std::back_inserter(text.lines), QuoteLine);
    // Pads a short page with empty lines and cuts a long one. Three rows are headings, so 20
    // members fit and those with the smallest change drop out.
    text.lines.resize(PAGE_ROWS);
    return text;
}

std::vector<FixPage> NotesOn(const BaseAttr& stock)
{
    const auto figure = [&](const char* label, int field) {
        return fmt::format("{} {:.2f}", label, stock.numbers.contains(field) ? stock.numbers.at(field) : 0);
    };
    return {{NOTE_COLUMNS, {stock.name, fmt::format("每手 {} 股 {}", stock.tradingUnit, stock.currency)}},
            {NOTE_COLUMNS, {figure("每股盈利", Field::EarningsPerShare), figure("每股派息", Field::DividendPerShare)}}};
}

}  // namespace

std::vector<FixPage> TextPagesOf(const CInstrumentTable& table, const CInstrument& instrument)
{
    const SharedAttr attr = instrument.ShareAttr();
    if (attr->type == SymbolType::TextPage)
        return {QuotePage(table, instrument)};
    if (IsHongKongStock(*attr))
        return NotesOn(*attr);
    return {};
}
