/*
 * Finds the text of a number cell: a caption that was set comes first, then the sign for a missing
 * value, then the formatted number.
 */
#include "ui/report/ValueCells.h"

#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_NO_VALUE = 39128;  // --

}  // namespace

// With 2 decimals, the format string becomes "%.2f".
CReportRecordItemNumber::CReportRecordItemNumber(double value, int decimals)
    : CXTPReportRecordItemNumber(value, fmt::format("%.{}f", decimals))
{
}

CString CReportRecordItemNumber::GetCaption(const CXTPReportColumn* column) const
{
    if (const CString set = CXTPReportRecordItem::GetCaption(column); !set.IsEmpty())
        return set;
    if (GetValue() == INVALID)
        return m_blanksInvalid ? CString() : LoadString(IDS_NO_VALUE);
    const CString number = Format(GetFormatString(), GetValue());
    return ConvertNumber(m_trims ? TrimNumberString(number) : number);
}
