/*
 * Converts between whole numbers and the decimal text in which the user types them, scaling by a
 * power of ten.
 */
#include "panekit/framework/sheet/NumberEntry.h"

#include "modules/xml/AttrText.h"
#include "platform/dialogs/Dialog.h"
#include "platform/resources/Resources.h"
#include "ui/widgets/VELSpinBox.h"

#include <cmath>

namespace {

constexpr UINT IDS_NUMBER_RANGE = 21605;  // 請輸入 %s 至 %s 之間的數字。

}  // namespace

CString NumberEntry::TextOf(int number) const
{
    return fmt::format("{:.{}f}", number / std::pow(10, decimals), decimals);
}

void NumberEntry::Show(CVELSpinBox& spin, int number) const
{
    spin.SetRange(lowest, highest);
    spin.SetDP(decimals);
    spin.GetBuddy()->SetWindowText(TextOf(number));
}

std::optional<int> NumberEntry::Read(cstr text) const
{
    const std::optional<double> typed = AttrText<double>::Read(text);
    // Rounding makes up for binary fractions: 1.15 * 100 gives slightly less than 115, which
    // truncation would turn into 114. The range is tested before the conversion to int, so huge
    // input becomes nullopt instead of overflowing.
    const double number = std::round(typed.value_or(0) * std::pow(10, decimals));
    return typed && number >= lowest && number <= highest ? std::optional<int>(number) : std::nullopt;
}

void NumberEntry::Refuse(CDialog& dialog, int editId) const
{
    CDataExchange exchange(dialog, TRUE);
    exchange.PrepareCtrl(editId);
    exchange.Fail(Format(LoadString(IDS_NUMBER_RANGE), TextOf(lowest), TextOf(highest)));
}
