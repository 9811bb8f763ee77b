/*
 * Moves values between the members of a dialog and its controls, in the direction that
 * m_bSaveAndValidate gives. The exchange object remembers the last control prepared, and a check
 * that follows reports its fault there. The first failure stops the pass: PrepareCtrl then returns
 * null, and the exchanges that ask it leave their values alone. Members stored before the failure
 * keep their new values.
 */
#include "platform/dialogs/DataExchange.h"

#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Edit.h"
#include "platform/controls/TypedNumber.h"
#include "platform/dialogs/DialogKeys.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/resources/Resources.h"

#include <climits>
#include <limits>

namespace {

constexpr UINT IDS_ENTER_INTEGER_IN_RANGE = 20022;  // 請輸入 %d 到 %d 之間的整數。

template <class Class>
Class* Prepare(CDataExchange* exchange, int id)
{
    return dynamic_cast<Class*>(exchange->PrepareCtrl(id));
}

template <class Number>
void ExchangeNumber(CDataExchange* exchange, int id, Number& value, const NumberRule& rule)
{
    CWnd* control = exchange->PrepareCtrl(id);
    if (!control)
        return;
    if (!exchange->m_bSaveAndValidate)
        return control->SetWindowText(fmt::format("{}", value));
    // The rule has to keep `most` within the range of Number, as the cast does not check it. A
    // refused entry leaves `value` unchanged.
    if (const auto typed = ReadTypedNumber(control->GetWindowText(), rule))
        value = static_cast<Number>(*typed);
    else
        exchange->Fail(DescribeFault(typed.error(), rule));
}

}  // namespace

CWnd* CDataExchange::PrepareCtrl(int id)
{
    if (m_failed)
        return nullptr;
    m_lastId = id;
    return GetLastControl();
}

CWnd* CDataExchange::GetLastControl() const
{
    return m_failed ? nullptr : m_pDlgWnd->GetDlgItem(m_lastId);
}

void CDataExchange::Fail(cstr message)
{
    // Has to come before m_failed is set, after which GetLastControl returns null. A handle is
    // kept, not a pointer, because the control may be destroyed while the message box is open.
    const HWND control = HandleOf(GetLastControl());
    // Only the first failure of a pass is reported.
    if (std::exchange(m_failed, true))
        return;
    if (auto* edit = CWnd::FromHandleAs<CEdit>(control))
        edit->SetWrongEntry(true);
    if (!message.IsEmpty())
        MessageBox(m_pDlgWnd, message, "", MB_ICONEXCLAMATION);
    FocusControl(CWnd::FromHandle(control));
}

void RefuseEntry(CWnd& dialog, int controlId, cstr message)
{
    // The exchange moves no value; it only tells Fail which control is meant.
    CDataExchange exchange(dialog, TRUE);
    exchange.PrepareCtrl(controlId);
    exchange.Fail(message);
}

void DDX_Control(CDataExchange* exchange, int id, CWnd& control)
{
    // DoDataExchange runs many times, but the control is taken over once. PrepareCtrl is not
    // called, so a check after this line would still concern the control before it.
    if (!control.m_hWnd)
        control.SubclassDlgItem(id, exchange->m_pDlgWnd);
}

void DDX_Text(CDataExchange* exchange, int id, CString& value)
{
    CWnd* control = exchange->PrepareCtrl(id);
    if (control && exchange->m_bSaveAndValidate)
        value = control->GetWindowText();
    else if (control && control->GetWindowText() != value)
        control->SetWindowText(value);
}

void DDX_Text(CDataExchange* exchange, int id, int& value)
{
    ExchangeNumber(exchange, id, value, {.most = INT_MAX, .canZero = true, .canMinus = true});
}

void DDX_Text(CDataExchange* exchange, int id, double& value)
{
    ExchangeNumber(exchange, id, value,
                   {.mostDecimals = std::numeric_limits<double>::digits10,
                    .most = std::numeric_limits<double>::max(),
                    .canZero = true,
                    .canMinus = true});
}

void DDX_Check(CDataExchange* exchange, int id, int& value)
{
    auto* button = Prepare<CButton>(exchange, id);
    if (button && exchange->m_bSaveAndValidate)
        value = button->GetCheck();
    else if (button)
        button->SetCheck(value);
}

void DDX_Check(CDataExchange* exchange, int id, bool& value)
{
    int check = value;
    DDX_Check(exchange, id, check);
    // A third, undetermined state counts as true. If the exchange was skipped, `check` still holds
    // the old value, so nothing changes.
    value = check != BST_UNCHECKED;
}

void DDX_Radio(CDataExchange* exchange, int firstId, int& index)
{
    const CWnd* first = exchange->PrepareCtrl(firstId);
    if (!first)
        return;
    // Stays -1 if no button turns out to be checked. When filling, an index of -1 matches no place
    // and so clears the whole set.
    if (exchange->m_bSaveAndValidate)
        index = -1;
    int place = 0;
    for (CWnd* control : GetControlGroup(*first)) {
        auto* radio = dynamic_cast<CButton*>(control);
        if (!radio || !radio->IsRadioButton())
            continue;
        if (!exchange->m_bSaveAndValidate)
            radio->SetCheck(place == index);
        else if (radio->GetCheck())
            index = place;
        // Only radio buttons count: with a label between the first and second button, the second
        // still has index 1.
        ++place;
    }
}

void DDX_CBIndex(CDataExchange* exchange, int id, int& index)
{
    auto* combo = Prepare<CComboBox>(exchange, id);
    if (combo && exchange->m_bSaveAndValidate)
        index = combo->GetCurSel();
    else if (combo)
        combo->SetCurSel(index);
}

// Both limits are allowed values. Call it right after the DDX_Text of the same control, since Fail
// marks the last one prepared. If that exchange has failed already, Fail does nothing more here.
void DDV_MinMaxInt(CDataExchange* exchange, int value, int lowest, int highest)
{
    if (exchange->m_bSaveAndValidate && (value < lowest || value > highest))
        exchange->Fail(Format(LoadString(IDS_ENTER_INTEGER_IN_RANGE), lowest, highest));
}
