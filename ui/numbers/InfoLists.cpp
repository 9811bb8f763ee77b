#include "ui/numbers/InfoLists.h"

#include "modules/records/StockKey.h"

namespace {

enum Column { REGION = 0, CODE = 2, NAME = 3 };

}  // namespace

CString GetDefaultInfoName(int table)
{
    for (const TextRow& row : CStockKey::GetInfoArray(table))
        if (row.size() > CODE)
            return row[CODE];
    return {};
}

CString GetInfoItemName(cstr code, int table)
{
    for (const TextRow& row : CStockKey::GetInfoArray(table))
        if (row.size() > NAME && row[CODE] == code)
            return table == InfoTable::EconomicFigures ? CString(row[REGION] + row[NAME]) : row[NAME];
    return {};
}
