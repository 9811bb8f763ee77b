/*
 * Stores the definitions of links between CSV files and workbooks, and builds the tables for these
 * files. The definitions are kept in an XML file in the user's folder, checked on loading and
 * capped in number on saving. A table is a heading followed by rows of texts, one for each symbol
 * or bar. WithoutValues blanks such a table without changing its shape, so that linked cells stay
 * where they are.
 */
#include "settings/spreadsheet/LiveLink.h"

#include "charts/kline/bars/KBarSeries.h"
#include "modules/lists/TitleMgr.h"
#include "modules/utility/Frequency.h"
#include "modules/xml/XmlDoc.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/numbers/VolumeTexts.h"

namespace {

constexpr const char* FILE_NAME = "SpreadsheetLinks.xml";
constexpr std::size_t MOST_LINKS = 20;
constexpr UINT IDS_DATE = 21320, IDS_VOLUME = 21326;  // 日期 時間 開盤 最高 最低 收盤 成交量

TextTable HeadingOfBars(const CStockKey& symbol)
{
    TextRow heading;
    // The seven ids are consecutive and in the order of the cells in RowOf: date, time, four
    // prices, volume. A new column needs a change in both places.
    for (UINT id = IDS_DATE; id <= IDS_VOLUME; ++id)
        heading.push_back(LoadString(id));
    heading.back() = WithUnit(heading.back(), GetVolumeNumberUnit(symbol));
    return {heading};
}

// Splits the time into pairs of digits: 93005 gives 9, 30 and 5, and so 09:30:05.
TextRow RowOf(const CStockKey& symbol, const VELHistData& bar)
{
    const int date = bar.displayDate ? bar.displayDate : bar.date;
    TextRow row{FormatDateCell(date),
                fmt::format("{:02}:{:02}:{:02}", bar.time / 10000, bar.time / 100 % 100, bar.time % 100)};
    for (const int price : {bar.open, bar.high, bar.low, bar.close})
        row.push_back(symbol.GetPriceString(price));
    row.push_back(FormatVolumeNumber(symbol, bar.volume, GetSharesPerCountedUnit(symbol)));
    return row;
}

}  // namespace

CString FormatDateCell(int date)
{
    return fmt::format("{}/{:02}/{:02}", date / 10000, date / 100 % 100, date % 100);
}

std::vector<LiveLink> LoadLiveLinks(const Path& userDataFolder)
{
    std::vector<LiveLink> links;
    CXmlDoc document;
    if (!document.LoadSettingsFile(userDataFolder / FILE_NAME))
        return links;
    for (const pugi::xml_node element : document.GetRoot().children("Link")) {
        LiveLink link{element.attribute("File").value(),
                      Split(element.attribute("Symbols").value(), ',', EmptyParts::Skip),
                      {},
                      element.attribute("Frequency").as_int(),
                      element.attribute("Bars").as_int()};
        for (cstr field : Split(element.attribute("Fields").value(), ',', EmptyParts::Skip))
            link.fields.push_back(ToInt(field));
        // Leaves out entries that cannot be used: the name becomes part of a path, and without
        // symbols there is nothing to show. A missing Frequency reads as 0, which makes the entry
        // a link to quotes.
        if (IsPlainFileName(link.file) && !link.symbols.empty()
            && (!link.IsOfBars() || CFrequencyUtility::IsValid(link.frequency)))
            links.push_back(std::move(link));
    }
    return links;
}

void SaveLiveLinks(const Path& userDataFolder, const std::vector<LiveLink>& links)
{
    CXmlDoc document("SpreadsheetLinks");
    // Skips the oldest links beyond MOST_LINKS: 23 links start at index 3, and 5 links at 0, as
    // the minimum keeps the unsigned difference from wrapping.
    for (std::size_t i = links.size() - std::min(links.size(), MOST_LINKS); i < links.size(); ++i) {
        const LiveLink& link = links[i];
        std::vector<CString> fields;
        for (const int field : link.fields)
            fields.push_back(std::to_string(field));
        pugi::xml_node element = document.GetRoot().append_child("Link");
        element.append_attribute("File") = link.file.c_str();
        element.append_attribute("Symbols") = Join(link.symbols, ",").c_str();
        element.append_attribute("Fields") = Join(fields, ",").c_str();
        element.append_attribute("Frequency") = link.frequency;
        element.append_attribute("Bars") = link.barCount;
    }
    document.SaveSettingsFile(userDataFolder / FILE_NAME);
}

// `symbols` must have the order of link.symbols, since the row of a null symbol takes its id from
// the link at the same index.
TextTable QuoteTable(const LiveLink& link, const std::vector<const CStockKey*>& symbols)
{
    TextTable table(1);
    for (const int field : link.fields)
        table[0].push_back(CVELTitleMgr::GetFieldName(field));
    for (std::size_t index = 0; index < symbols.size(); ++index) {
        TextRow& row = table.emplace_back();
        for (const int field : link.fields) {
            row.push_back(symbols[index]       ? FormatFieldNumber(*symbols[index], field)
                          : field == Field::ID ? link.symbols[index]
                                               : CString(NO_VALUE_TEXT));
        }
    }
    return table;
}

TextTable BarTable(const CStockKey& symbol, int frequency, int count)
{
    CKBarSeries bars(frequency, GetTradeSessions(&symbol));
    bars.SetHistory(symbol.GetHistData(frequency));
    bars.Update(BarSources::Of(symbol));
    TextTable table = HeadingOfBars(symbol);
    // With 300 bars and a count of 100 this starts at bar 200. With 30 bars it starts at 0, and 70
    // empty rows follow.
    for (int bar = std::max(bars.GetCount() - count, 0); bar < bars.GetCount(); ++bar)
        table.push_back(RowOf(symbol, bars[bar]));
    // Fills the table up with empty rows, because the workbook is linked to a fixed number of rows.
    table.resize(1 + count, TextRow(table[0].size()));
    return table;
}

TextTable BarTable(const CStockKey& symbol, int frequency, int firstDate, int lastDate)
{
    TextTable table = HeadingOfBars(symbol);
    for (const VELHistData& bar : symbol.GetHistData(frequency)) {
        // Both dates belong to the range.
        if (bar.date >= firstDate && bar.date <= lastDate)
            table.push_back(RowOf(symbol, bar));
    }
    return table;
}

TextTable WithoutValues(TextTable table, bool keepsFirstColumns)
{
    // These are the id and the name, which the dialog for quote links puts first. Row 0 is the
    // heading and stays; an empty table comes back unchanged.
    constexpr std::size_t namesOfSymbol = 2;
    for (std::size_t row = 1; row < table.size(); ++row) {
        for (std::size_t column = keepsFirstColumns ? namesOfSymbol : 0; column < table[row].size(); ++column)
            table[row][column] = NO_VALUE_TEXT;
    }
    return table;
}
