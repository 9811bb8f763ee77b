/*
 * Measures the text of each visible control and lays the controls out in one row. The right-hand
 * group is placed first, so that the left-hand group knows how much width remains and can take
 * what is lacking from its lists. CNumberButton takes part by giving its text with the highest
 * expected number, so a changing number leaves the widths alone. Nothing is kept between calls: a
 * changed text or visibility takes effect at the next arrangement.
 */
#include "trade/reports/ToolRow.h"

#include "modules/utility/TextUtil.h"
#include "platform/controls/ComboBox.h"
#include "platform/drawing/Theme.h"
#include "ui/widgets/Buttons.h"

namespace {

constexpr int gap = 4, controlHeight = Measure::control;
constexpr int textPadding = 16, arrowWidth = 14;
constexpr int narrowestList = 10, widestList = 212;

std::vector<CWnd*> ShownControls(CWnd& dialog, std::initializer_list<int> ids)
{
    std::vector<CWnd*> controls;
    for (const int id : ids) {
        // Reads the control's own style, because IsWindowVisible is also false while the parent is
        // hidden, and the row would then come out empty.
        if (CWnd* control = dialog.GetDlgItem(id); control && (control->GetStyle() & WS_VISIBLE))
            controls.push_back(control);
    }
    return controls;
}

bool IsList(const CWnd* control)
{
    return dynamic_cast<const CComboBox*>(control) != nullptr;
}

int WishedWidth(const CWnd& control)
{
    const CFont& font = *control.GetFont();
    if (const auto* list = dynamic_cast<const CComboBox*>(&control)) {
        // A list without entries gets room for half of widestList: 106 + 16 + 28 = 150 pixels.
        int widest = list->GetCount() > 0 ? 0 : widestList / 2;
        for (int index = 0; index < list->GetCount(); ++index)
            widest = std::max(widest, font.GetTextWidth(list->GetLBText(index)));
        return std::min(widest + textPadding + 2 * arrowWidth, widestList);
    }
    if (const auto* box = dynamic_cast<const CButton*>(&control); box && box->GetButtonStyle() == BS_AUTOCHECKBOX)
        return box->GetIdealSize().cx + textPadding;
    const auto* button = dynamic_cast<const CNumberButton*>(&control);
    const CString text = button ? button->GetWidestText() : control.GetWindowText();
    const int arrow = dynamic_cast<const CCoolBtn*>(&control) ? arrowWidth : 0;
    // A control without text, such as an icon, becomes a square of the row's height.
    return text.empty() ? controlHeight : font.GetTextWidth(text) + textPadding + arrow;
}

}  // namespace

// Keeps the pointer and not the characters, so the format must outlive the button, as a literal
// does.
CNumberButton::CNumberButton(const char* format, int mostNumber)
    : m_format(format)
    , m_mostNumber(mostNumber)
{
}

void CNumberButton::ShowNumber(std::optional<int> number)
{
    const CString text = GetCaption() + (number ? Format(m_format, *number) : CString());
    if (text != GetWindowText())
        SetWindowText(text);
}

CString CNumberButton::GetWidestText() const
{
    return GetCaption() + Format(m_format, m_mostNumber);
}

CString CNumberButton::GetCaption() const
{
    // With the default format the text is cut at " ●", so "Stock ●3" gives "Stock". The caption
    // itself must not contain that part of the format.
    return GetSubstringBefore(GetWindowText(), GetSubstringBefore(m_format, "%"));
}

void ArrangeToolRow(CWnd& dialog, CRect& room, std::initializer_list<int> fromLeft,
                    std::initializer_list<int> fromRight)
{
    CRect row(room.left + gap, room.top + gap, room.right - gap, room.top + gap + controlHeight);
    // In a room lower than the row, the top stops at the bottom, so the caller gets an empty
    // rectangle and not an inverted one.
    room.top = std::min(row.bottom + gap, room.bottom);

    // The first id ends up rightmost, and each further one to the left of it.
    for (CWnd* control : ShownControls(dialog, fromRight)) {
        row.right -= WishedWidth(*control);
        control->MoveWindow(row.right, row.top, WishedWidth(*control), controlHeight);
        row.right -= gap;
    }

    const std::vector<CWnd*> controls = ShownControls(dialog, fromLeft);
    int wished = 0, wishedByLists = 0;
    for (const CWnd* control : controls) {
        wished += WishedWidth(*control) + gap;
        wishedByLists += IsList(control) ? WishedWidth(*control) : 0;
    }
    // The lists share the lack in proportion to their widths: if 60 pixels are lacking, lists of
    // 200 and 100 become 160 and 80. wishedByLists can't be 0 where it divides, because a list
    // wishes for at least its padding and arrows.
    const int lacking = std::max(wished - row.Width(), 0);
    for (CWnd* control : controls) {
        int width = WishedWidth(*control);
        if (IsList(control))
            width = std::max(width - lacking * width / wishedByLists, narrowestList);
        control->MoveWindow(row.left, row.top, width, controlHeight);
        row.left += width + gap;
    }
}
