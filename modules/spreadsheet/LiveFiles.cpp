/*
 * Keeps a CSV table on disk up to date and makes a workbook that links to it. OpenLiveWorkbook
 * writes the first table, adds the workbook if needed and opens it; from then on CLiveWriter can
 * replace the table under the same name. Write only puts a table into m_waiting, and Run takes it
 * from there on the writer's thread. m_mutex guards that map.
 */
#include "modules/spreadsheet/LiveFiles.h"

#include "modules/log/Log.h"
#include "modules/spreadsheet/Spreadsheet.h"
#include "platform/system/Launch.h"

#include <pugixml.hpp>
#include <sstream>

namespace {

constexpr UINT IDS_EXPORT_NOT_WRITTEN = 21301;   // 無法寫入匯出檔案。
constexpr UINT IDS_WORKBOOK_NOT_OPENED = 21310;  // 已建立即時連結活頁簿，但無法開啟試算表：...

Path TableFile(cstr file)
{
    return LiveFolder() / (file + ".csv").c_str();
}

// Escapes byte by byte, so a blank becomes %20 and a UTF-8 character of three bytes becomes three
// escapes. The bytes are read as unsigned because std::isalnum must not get negative values.
CString AsAddress(const Path& file)
{
    CString address = "file://";
    for (const unsigned char letter : file.string())
        address += std::isalnum(letter) || std::strchr("/-_.~", letter) ? CString(1, static_cast<char>(letter))
                                                                        : CString(fmt::format("%{:02X}", letter));
    return address;
}

// Makes a workbook whose first cell links to the whole table. Spreadsheet programs refresh a linked range
// automatically, but not a linked sheet.
std::string WorkbookOf(const Path& table, const TextTable& rows)
{
    constexpr const char* names = "urn:oasis:names:tc:opendocument:xmlns:";
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("office:document");
    for (const char* name : {"office", "table", "text"})
        root.append_attribute(fmt::format("xmlns:{}", name).c_str()) = fmt::format("{}{}:1.0", names, name).c_str();
    root.append_attribute("xmlns:xlink") = "http://www.w3.org/1999/xlink";
    root.append_attribute("office:version") = "1.3";
    root.append_attribute("office:mimetype") = "application/vnd.oasis.opendocument.spreadsheet";
    pugi::xml_node sheet =
        root.append_child("office:body").append_child("office:spreadsheet").append_child("table:table");
    sheet.append_attribute("table:name") = table.stem().c_str();
    // The current values are written into the cells as well, so the workbook has content besides
    // the link.
    for (std::size_t row = 0; row < rows.size(); ++row) {
        pugi::xml_node line = sheet.append_child("table:table-row");
        for (std::size_t column = 0; column < rows[row].size(); ++column) {
            pugi::xml_node cell = line.append_child("table:table-cell");
            cell.append_attribute("office:value-type") = "string";
            if (row == 0 && column == 0) {
                pugi::xml_node source = cell.append_child("table:cell-range-source");
                // The spans give the linked range the size of the table, with the width of its
                // first row. PT1S asks for a refresh every second.
                const std::pair<const char*, CString> attributes[] = {
                    {"table:name", "CSV_all"},
                    {"table:filter-name", "Text - txt - csv (StarCalc)"},
                    // How to read the table. 44: "," between values; 34: quotes around texts; 76: UTF-8; 1: from the
                    // first line
                    {"table:filter-options", "44,34,76,1"},
                    {"table:last-column-spanned", std::to_string(rows[0].size())},
                    {"table:last-row-spanned", std::to_string(rows.size())},
                    {"table:refresh-delay", "PT1S"},
                    {"xlink:type", "simple"},
                    {"xlink:href", AsAddress(table)},
                    {"xlink:actuate", "onRequest"},
                };
                for (const auto& [name, value] : attributes)
                    source.append_attribute(name) = value.c_str();
            }
            cell.append_child("text:p").text() = rows[row][column].c_str();
        }
    }
    std::ostringstream text;
    document.save(text, "", pugi::format_raw);
    return text.str();
}

}  // namespace

Path LiveFolder()
{
    return DataFolder() / "export/live";
}

Result<> OpenLiveWorkbook(cstr file, const TextTable& rows)
{
    const Path table = TableFile(file), workbook = LiveFolder() / (file + ".fods").c_str();
    // The table comes first because the workbook links to it; if it cannot be written, no workbook
    // is made.
    Result<> written = WriteFileAtomically(table, ToCsv(rows));
    if (written && !FileExists(workbook))
        written = WriteFileAtomically(workbook, WorkbookOf(table, rows));
    if (!written)
        return Error{IDS_EXPORT_NOT_WRITTEN, written.error().detail};
    return OpenDocument(workbook) ? Result<>() : Error{IDS_WORKBOOK_NOT_OPENED, workbook.string()};
}

// The thread is the last member, so the mutex, the condition and the map exist before Run uses
// them.
CLiveWriter::CLiveWriter()
    : m_thread([this](const std::stop_token& stop) { Run(stop); })
{
}

CLiveWriter::~CLiveWriter()
{
    // Assigning an empty thread asks the old one to stop and joins it, so this waits until Run has
    // written the remaining tables.
    m_thread = {};
}

void CLiveWriter::Write(cstr file, TextTable rows)
{
    const std::scoped_lock lock(m_mutex);
    m_waiting[file] = std::move(rows);
    m_hasWork.notify_one();
}

void CLiveWriter::Run(const std::stop_token& stop)
{
    // The condition is checked with the lock held, which `lock.lock()` takes again after each
    // round. A stop request ends the loop only once no table is waiting.
    for (std::unique_lock lock(m_mutex); !stop.stop_requested() || !m_waiting.empty(); lock.lock()) {
        m_hasWork.wait(lock, stop, [this] { return !m_waiting.empty(); });
        // Takes all waiting tables at once, so that Write need not wait for the disk. A table that
        // arrives meanwhile is written in the next round.
        const auto tables = std::exchange(m_waiting, {});
        lock.unlock();
        for (const auto& [file, rows] : tables) {
            // A failed table is logged and not tried again; the file changes with the next Write.
            if (const Result<> written = WriteFileAtomically(TableFile(file), ToCsv(rows)); !written)
                MainLog().Error("{}.csv was not written: {}", file, written.error().detail);
        }
    }
}
