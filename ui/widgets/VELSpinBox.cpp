#include "ui/widgets/VELSpinBox.h"

#include "platform/controls/Edit.h"
#include "platform/controls/TypedNumber.h"
#include "platform/dialogs/DataExchange.h"
#include "platform/resources/Resources.h"

#include <climits>
#include <cmath>

namespace {

constexpr UINT IDS_ENTER_INTEGER_IN_RANGE = 20022;  // 請輸入 %d 到 %d 之間的整數。
constexpr UINT IDS_ENTER_NUMBER_IN_RANGE = 20023;   // 請輸入 %g 到 %g 之間的數字。

}  // namespace

void CVELSpinBox::SetDP(int decimals)
{
    const int value = GetValue();
    m_decimals = decimals;
    if (CWnd* field = GetBuddy(); field && decimals > 0)
        field->ModifyStyle(ES_NUMBER, 0);  // a field with ES_NUMBER would refuse the decimal point
    SetValue(value);
}

void DDX_SpinBox(CDataExchange* exchange, CVELSpinBox& spin, int& value)
{
    const CWnd* field = spin.GetBuddy() ? exchange->PrepareCtrl(spin.GetBuddy()->GetDlgCtrlID()) : nullptr;
    if (!field)
        return;
    if (!exchange->m_bSaveAndValidate)
        spin.SetValue(value);
    else if (spin.PosOfText(field->GetWindowText()) == spin.GetValue())
        value = spin.GetValue();
    else
        exchange->Fail(spin.DescribeRange());
}

CString CVELSpinBox::TextOfPos(int position) const
{
    return fmt::format("{:.{}f}", position / GetScale(), m_decimals);
}

std::optional<int> CVELSpinBox::PosOfText(cstr text) const
{
    const auto typed = ReadTypedNumber(
        text, {.mostDecimals = m_decimals, .most = INT_MAX / GetScale(), .canZero = true, .canMinus = true});
    return typed ? std::optional(static_cast<int>(std::lround(*typed * GetScale()))) : std::nullopt;
}

double CVELSpinBox::GetScale() const
{
    return std::pow(10, m_decimals);
}

CString CVELSpinBox::DescribeRange() const
{
    int lowest = 0, highest = 0;
    GetRange(lowest, highest);
    return m_decimals == 0 ? Format(LoadString(IDS_ENTER_INTEGER_IN_RANGE), lowest, highest)
                           : Format(LoadString(IDS_ENTER_NUMBER_IN_RANGE), lowest / GetScale(), highest / GetScale());
}
