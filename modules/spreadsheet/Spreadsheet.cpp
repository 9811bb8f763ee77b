/*
 * Turns quotes and other text tables into CSV files and opens them in a spreadsheet. QuoteRows
 * collects the values, ToCsv formats them, WriteExport picks a free file name, and DDETA opens the
 * result. ddeQuoteSeltitle takes this path only while no link maker is set; otherwise it hands the
 * symbols and field numbers to s_linkMaker.
 */
#include "modules/spreadsheet/Spreadsheet.h"

#include "modules/lists/TitleMgr.h"
#include "modules/records/StockKey.h"
#include "platform/core/Calendar.h"
#include "platform/system/Launch.h"

namespace {

constexpr UINT IDS_EXPORT_NOT_WRITTEN = 21301;  // 無法寫入匯出檔案。
constexpr UINT IDS_EXPORT_NOT_OPENED = 21302;  // 已匯出至資料目錄下的 export 資料夾，但無法開啟試算表。

QuoteLinkMaker s_linkMaker;

// Takes off a leading "+" and a trailing "%" first, so "+1.5%" counts as a number and ToCell adds
// no apostrophe.
bool IsNumber(std::string_view text)
{
    if (text.starts_with('+'))
        text.remove_prefix(1);
    if (text.ends_with('%'))
        text.remove_suffix(1);
    return ParseNumber<double>(text).has_value();
}

// Makes sure that no spreadsheet program takes the text for a formula: names and texts come from servers and page
// files.
CString ToCell(CString text)
{
    const bool isBlankValue = text.find_first_not_of('-') == CString::npos;  // only "-", as in "--" for a missing value
    // Looks behind leading blanks, but puts the apostrophe before the whole text: "=A1" becomes
    // "'=A1", while "--" stays.
    if (Trimmed(text).FindOneOf("=+-@") == 0 && !isBlankValue && !IsNumber(text))
        text.insert(0, "'");
    if (text.FindOneOf(",;\t\"\r\n") < 0)
        return text;
    // Quotes inside a quoted cell are doubled: 5" becomes "5""".
    text.Replace("\"", "\"\"");
    return '"' + text + '"';
}

}  // namespace

Result<Path> DDETA(cstr title, const TextTable& rows)
{
    const Result<Path> file = WriteExport(title, rows);
    if (!file)
        return file.error();
    // The exported file stays even if it cannot be opened; the error then carries its path.
    if (!OpenDocument(*file))
        return Error{IDS_EXPORT_NOT_OPENED, file->string()};
    return file;
}

Result<> ddeQuoteSeltitle(cstr title, cstr symbols, cstr fields)
{
    if (!s_linkMaker) {
        const Result<Path> file = DDETA(title, QuoteRows(symbols, fields));
        return file ? Result<>() : file.error();
    }
    std::vector<int> numbers;
    for (cstr field : Split(fields, ',', EmptyParts::Skip))
        numbers.push_back(ToInt(field));
    return s_linkMaker(title, Split(symbols, ',', EmptyParts::Skip), numbers);
}

void SetQuoteLinkMaker(QuoteLinkMaker maker)
{
    s_linkMaker = std::move(maker);
}

TextTable QuoteRows(cstr symbols, cstr fields)
{
    const std::vector<CString> columns = Split(fields, ',', EmptyParts::Skip);
    TextTable rows(1);
    for (cstr field : columns)
        rows[0].push_back(CVELTitleMgr::GetFieldName(ToInt(field)));

    for (cstr id : Split(symbols, ',', EmptyParts::Skip)) {
        CStockKey symbol;
        // Symbols that cannot be set up are left out, so there may be fewer rows than IDs. The row
        // of titles is there in any case.
        if (!symbol.Setup(id))
            continue;
        symbol.UpdateQuote();
        TextRow& row = rows.emplace_back();
        for (cstr field : columns)
            symbol.GetFieldString(ToInt(field), row.emplace_back());
    }
    return rows;
}

std::string ToCsv(const TextTable& rows)
{
    std::string csv = "\xEF\xBB\xBF";  // tells the spreadsheet that this is UTF-8
    // Each row is copied, because the cells are rewritten in place.
    for (TextRow row : rows) {
        std::ranges::transform(row, row.begin(), ToCell);
        csv += Join(row, ",") + "\r\n";
    }
    return csv;
}

Result<Path> WriteExport(cstr title, const TextTable& rows)
{
    const CString name = (IsPlainFileName(title) ? title : "export") + CTime::GetCurrentTime().Format("-%Y%m%d-%H%M%S");
    Path file = DataFolder() / "export" / (name + ".csv");
    // A second export within the same second gets "-2" after its name, the next one "-3".
    for (int copy = 2; FileExists(file); ++copy)
        file.replace_filename(fmt::format("{}-{}.csv", name, copy));
    if (const Result<> written = WriteFileAtomically(file, ToCsv(rows)); !written)
        return Error{IDS_EXPORT_NOT_WRITTEN, written.error().detail};
    return file;
}
