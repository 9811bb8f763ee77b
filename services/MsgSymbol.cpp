/*
 * Keeps a table of text records, notes which rows an update touched, and splits pushed records
 * into texts keyed by number.
 */
#include "services/MsgSymbol.h"

#include "modules/trade/TradeMessages.h"

#include <numeric>

namespace {

using namespace KeyedRecord;

std::map<int, CString> ReadFields(cstr text)
{
    std::map<int, CString> fields;
    for (cstr field : Split(text, endOfField)) {
        // A field without exactly one separator is dropped, and of two fields with the same number
        // the first is kept.
        if (const auto parts = Split(field, endOfNumber); parts.size() == 2)
            fields.emplace(ToInt(parts[0]), Trimmed(parts[1]));
    }
    return fields;
}

}  // namespace

bool CMsgSymbol::UpdateData(int first, int count)
{
    std::vector<CString> records = NyTGetMsgSymbolData(messageId, messageKey, first, count);
    if (records.empty())
        return false;
    // `first` counts from 1 and rows from 0: five records from 11 on fill rows 10 to 14. The table
    // grows to at least 15 rows and never shrinks here.
    firstUpdatedRow = first - 1;
    updatedCount = static_cast<int>(records.size());
    rows.resize(std::max<std::size_t>(rows.size(), firstUpdatedRow + updatedCount));
    changedRows.clear();

    bool isAnyStored = false;
    for (int row = firstUpdatedRow; CString & record : records) {
        if (rows[row] != record) {
            // A row filled for the first time is not listed as changed, but still makes the result
            // true.
            if (!rows[row].empty())
                changedRows.push_back(row);
            rows[row] = std::move(record);
            isAnyStored = true;
        }
        ++row;
    }
    return isAnyStored;
}

void CMsgSymbol::MarkAllChanged()
{
    firstUpdatedRow = 0;
    updatedCount = static_cast<int>(rows.size());
    changedRows.resize(rows.size());
    std::iota(changedRows.begin(), changedRows.end(), 0);
}

void CMsgSymbol::ClearData()
{
    rows.clear();
    MarkAllChanged();
}

PushRecord PushRecord::Read(cstr text)
{
    const auto parts = Split(text, endOfHead);
    if (parts.size() < 2 || parts[0].empty())
        return {};
    // With more than two parts, only the head is read.
    return {ReadFields(parts[0]), parts.size() == 2 ? ReadFields(parts[1]) : std::map<int, CString>()};
}
