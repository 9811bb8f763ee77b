/*
 * Runs a spin control that counts in tenths beside a text field with one decimal. Attach has to
 * come first, as it connects the two; OnTyped then corrects the text during typing, and TakeRanges
 * checks it and stores the accepted number.
 */
#include "trade/strategy/analysis/RangesSpin.h"

#include "modules/common/Messages.h"
#include "platform/controls/Edit.h"
#include "platform/resources/Resources.h"

#include <cmath>

namespace {

constexpr UINT IDS_RANGES_OUTSIDE = 39000;  // 歷史波動範圍\n請輸入%d至%d間的數值

constexpr int mostRanges = 20;
constexpr int tenths = 10, tenthsPerStep = 5;

// Turns "25" into "20" and "0" into "0.5"; other text stays as typed.
CString KeptInRange(cstr typed)
{
    if (ToDouble(typed) > mostRanges)
        return std::to_string(mostRanges);
    return ToDouble(typed) > 0 ? typed : "0.5";
}

}  // namespace

const MessageMap CRangesSpin::s_messages{&CVELSpinBox::s_messages,
                                         {
                                             {ReflectedNotification{UDN_DELTAPOS}, &CRangesSpin::OnStep},
                                         }};

void CRangesSpin::Attach(CWnd& dialog, Typing typing)
{
    SubclassDlgItem(ID_SPIN, &dialog);
    SetBuddy(dialog.GetDlgItem(ID_FIELD));
    SetRange(tenthsPerStep, mostRanges * tenths);
    SetDP(1);
    // A value of 2 is passed as 20 tenths. The field's text is read only afterwards, as the first
    // good one.
    SetValue(static_cast<int>(m_lastRanges * tenths));
    m_lastGoodText = GetBuddy()->GetWindowText();
    m_typing = typing;
}

void CRangesSpin::OnTyped()
{
    auto* field = dynamic_cast<CEdit*>(GetBuddy());
    if (!field)
        return;
    const CString typed = field->GetWindowText();
    const int point = typed.Find('.');
    // "1.25" has a second decimal and brings back the last good text, while "1.2" is accepted.
    if (const bool hasSecondDecimal = point >= 0 && typed.GetLength() > point + 2; !hasSecondDecimal)
        m_lastGoodText = m_typing == Typing::KeptInRange ? KeptInRange(typed) : typed;
    // Setting the text raises EN_CHANGE again; the comparison ends that recursion. The caret is
    // put back at the end.
    if (m_lastGoodText != typed) {
        field->SetWindowText(m_lastGoodText);
        field->SetSel(m_lastGoodText.GetLength(), m_lastGoodText.GetLength());
    }
}

std::optional<double> CRangesSpin::TakeRanges(bool tellsUser)
{
    auto* field = dynamic_cast<CEdit*>(GetBuddy());
    if (const double ranges = ToDouble(field->GetWindowText()); ranges > 0 && ranges <= mostRanges)
        return m_lastRanges = ranges;
    SetValue(static_cast<int>(std::lround(m_lastRanges * tenths)));
    field->SetSel(0, -1);
    if (tellsUser)
        ShowMessageBox(GetParent(), Format(LoadString(IDS_RANGES_OUTSIDE), 0, mostRanges));
    return std::nullopt;
}

void CRangesSpin::OnStep(NMUPDOWN* step)
{
    // One click arrives as one tenth and becomes five, a step of 0.5.
    step->iDelta *= tenthsPerStep;
}
