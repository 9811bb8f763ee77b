/*
 * Draws the entry cells of a report and turns clicks and typed texts into values. Radio and number
 * cells divide their rectangle with the same helper for drawing and for hit-testing (GetPart or
 * NumberParts), so a change to one side has to reach the other. A click handler stores the new
 * value first and then calls Announce, so that a receiver reading the cell finds the new state.
 * The number cell shows the text of a kind, a number or a refused text, in this order of
 * precedence, and SetValue and SetKind keep m_kind, m_value and m_refused consistent.
 */
#include "ui/report/EntryCells.h"

#include "modules/utility/TextUtil.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/report/VeltReportCtrl.h"

namespace {

constexpr int arrowWidth = 16;
constexpr int radioMarkWidth = checkMarkSize + Measure::cellPadding;
constexpr UINT IDS_REFUSED_ENTRY = 20029;  // 「%s」：%s

// The parts of a number cell: the text, the two arrows and, at the right, the button of the list.
struct NumberParts {
    explicit NumberParts(const CRect& cell)
        : text(cell)
    {
        // The order matters, as each TakeRight shortens `text`. In a cell from x = 0 to 100, the
        // list gets 84 to 100, the arrows share 68 to 84, and the text keeps 0 to 68.
        list = TakeRight(text, arrowWidth);
        up = down = TakeRight(text, arrowWidth);
        // The arrows lie one above the other. PtInRect leaves out the bottom edge, so the middle
        // line itself belongs to `down`.
        up.bottom = down.top = cell.CenterPoint().y;
    }

    CRect text, up, down, list;
};

void DrawTextIn(const CRect& rect, CDC& dc, const XTP_REPORTRECORDITEM_METRICS& metrics)
{
    dc.DrawText(metrics.strText, rect.Deflated(Measure::cellPadding, 0), DT_CELL | metrics.nColumnAlignment);
}

// Asks whether the record of the row also implements the interface `Provider`. The result is null
// if it doesn't, so callers have to test it.
template <class Provider>
const Provider* ProviderOf(const XTP_REPORTRECORDITEM_ARGS& cell)
{
    return dynamic_cast<const Provider*>(cell.pRow->GetRecord());
}

}  // namespace

CVeltRecItemCheck::CVeltRecItemCheck(bool checked, cstr label)
{
    HasCheckbox(true);
    SetChecked(checked);
    SetCaption(label);
}

void CVeltRecItemCheck::DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics)
{
    CRect mark = cell.rcItem;
    // Without a label the mark has the whole cell; with one it must end where the text begins.
    if (!metrics.strText.IsEmpty())
        mark.right = GetTextRect(mark).left;
    DrawCheckMark(*cell.pDC, mark, IsChecked(), {.enabled = IsEnabled()});
    OnDrawCaption(&cell, &metrics);
}

// There is no hit test: a click anywhere in the cell toggles it, on the label too.
void CVeltRecItemCheck::OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell)
{
    SetChecked(!IsChecked());
    Announce(VELT_NM_CHOICE, cell);
}

CVeltRecItemCombo::CVeltRecItemCombo(int value, std::vector<CellChoice> choices)
    : m_value(value)
    , m_choices(std::move(choices))
{
}

CString CVeltRecItemCombo::GetCaption(const CXTPReportColumn*) const
{
    // If two choices have the same value, the text of the first one shows.
    const auto chosen = std::ranges::find(m_choices, m_value, &CellChoice::value);
    return chosen != m_choices.end() ? chosen->text : CString();
}

int CVeltRecItemCombo::GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const
{
    return CVeltBaseRecItem::GetIdealWidth(metrics) + arrowWidth;
}

void CVeltRecItemCombo::DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics)
{
    CRect text = cell.rcItem;
    const CRect arrow = TakeRight(text, arrowWidth);
    DrawTextIn(text, *cell.pDC, metrics);
    // A disabled cell shows no arrow, but its space stays reserved, so the text doesn't move when
    // the cell is enabled or disabled.
    if (IsEnabled())
        DrawChevron(*cell.pDC, arrow, Direction::Down, GetTheme().label);
}

void CVeltRecItemCombo::OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell)
{
    CVeltPicker picker;
    for (const CellChoice& choice : m_choices)
        picker.Add({.text = choice.text, .kind = choice.value});
    const auto picked = picker.Pick(cell, GetCaption());
    // std::exchange returns the former value, so picking the current choice again sends nothing:
    // from 0 to 5 it compares 0 with 5 and announces, from 5 to 5 it does not. Without a pick no
    // member may be touched, because the row can be removed while the list is open.
    if (picked && std::exchange(m_value, picked->kind) != picked->kind)
        Announce(XTP_NM_REPORT_VALUECHANGED, cell);
}

// The parts are equally wide, so each needs room for the widest text. Adding up the single widths
// would cut off the longest choice.
int CVeltRecItemRadio::GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const
{
    int widest = 0;
    for (const CellChoice& choice : GetChoices())
        widest = std::max(widest, metrics.font.GetTextWidth(choice.text));
    return GetCount() * (Measure::cellPadding + radioMarkWidth + widest);
}

void CVeltRecItemRadio::DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics)
{
    CDC& dc = *cell.pDC;
    for (int index = 0; const CellChoice& choice : GetChoices()) {
        CRect part = GetPart(cell.rcItem, index++, GetCount());
        part.left += Measure::cellPadding;
        const bool chosen = choice.value == GetValue();
        DrawRadioMark(dc, TakeLeft(part, radioMarkWidth), chosen, {.enabled = IsEnabled()});
        dc.SetTextColor(chosen ? metrics.clrForeground : IsEnabled() ? GetTheme().label : GetTheme().faint);
        dc.DrawText(choice.text, part, DT_CELL);
    }
}

void CVeltRecItemRadio::OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell)
{
    for (int index = 0; const CellChoice& choice : GetChoices()) {
        // Uses the whole part, including the padding before the mark. A click on the choice that
        // is already set changes and sends nothing.
        if (GetPart(cell.rcItem, index++, GetCount()).PtInRect(cell.ptClient) && choice.value != GetValue()) {
            SetValue(choice.value);
            return Announce(VELT_NM_CHOICE, cell);
        }
    }
}

CVeltRecItemComboSpin::CVeltRecItemComboSpin(double value, int mostDecimals)
    : m_value(value)
    , m_rule{.mostDecimals = mostDecimals}
{
}

// Judges the refused text by the present rule, not by the one that was in force when it was typed.
// A call of SetMost can therefore make the problem disappear.
CString CVeltRecItemComboSpin::GetProblem() const
{
    const CString reason = FindEntryProblem(m_refused, m_rule);
    return reason.empty() ? CString() : Format(LoadString(IDS_REFUSED_ENTRY), m_refused, reason);
}

// Shows `value`. If the cell then has no number, a text that the user has typed stays visible while it is invalid,
// together with the reason.
void CVeltRecItemComboSpin::SetValue(double value)
{
    m_value = value;
    m_kind = 0;
    // HasNumber is false for `none`, and also for 0 while zero is not allowed. Only then does the
    // refused text get a chance to stay.
    if (HasNumber() || GetProblem().empty())
        m_refused.clear();
}

// `kind` must not be 0, since 0 marks a number and GetCaption would then ignore `text`. GetValue
// returns 0 while a kind is set, not `none`, so callers have to look at GetKind first.
void CVeltRecItemComboSpin::SetKind(int kind, cstr text)
{
    m_refused.clear();
    m_value = 0;
    m_kind = kind;
    SetCaption(text);
}

CString CVeltRecItemComboSpin::GetCaption(const CXTPReportColumn* column) const
{
    if (m_kind != 0)
        return CVeltBaseRecItem::GetCaption(column);
    // The inner braces take the precision from mostDecimals: with 2, the value 2.5 becomes "2.50"
    // before it is trimmed.
    return HasNumber() ? TrimNumberString(fmt::format("{:.{}f}", m_value, m_rule.mostDecimals)) : m_refused;
}

int CVeltRecItemComboSpin::Compare(const CXTPReportColumn* column, const CXTPReportRecordItem* other) const
{
    const auto* number = dynamic_cast<const CVeltRecItemComboSpin*>(other);
    // Gives 1, 0 or -1: for 5 against 3 it is 1 - 0. A cell with a kind is sorted as the number 0.
    return number ? (m_value > number->m_value) - (m_value < number->m_value)
                  : CVeltBaseRecItem::Compare(column, other);
}

void CVeltRecItemComboSpin::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    // These values are set before the base class runs, so whatever it sets itself prevails. The
    // text of a kind keeps the usual font.
    if (m_kind == 0)
        metrics->font = args->pControl->GetPaintManager()->m_figuresFont;
    if (!m_refused.empty())
        metrics->clrForeground = GetTheme().state;
    CVeltBaseRecItem::GetItemMetrics(args, metrics);
}

int CVeltRecItemComboSpin::GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const
{
    // Two strips, not three, because up and down share one. Both are reserved even if there is no
    // list, just as NumberParts does.
    return CVeltBaseRecItem::GetIdealWidth(metrics) + 2 * arrowWidth;
}

// Returns true if the cell has changed, which includes the change to a refused text.
bool CVeltRecItemComboSpin::OnEditChanged(const XTP_REPORTRECORDITEM_ARGS&, cstr text)
{
    const auto typed = ReadTypedNumber(text, m_rule);
    if (typed)
        return TakeValue(*typed);
    // SetValue has to come first: it judges the old m_refused and may clear it, so the new text is
    // stored afterwards.
    SetValue(none);
    m_refused = text;
    return true;
}

void CVeltRecItemComboSpin::DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics)
{
    CDC& dc = *cell.pDC;
    const NumberParts parts(cell.rcItem);
    DrawTextIn(parts.text, dc, metrics);
    if (!IsEnabled())
        return;
    DrawButtonFace(dc, (parts.up | parts.down).Deflated(0, 1), {});
    DrawChevron(dc, parts.up + CSize(0, 1), Direction::Up, GetTheme().label);
    DrawChevron(dc, parts.down - CSize(0, 1), Direction::Down, GetTheme().label);
    if (m_hasList && ProviderOf<CPickerDataProvider>(cell))
        DrawChevron(dc, parts.list, Direction::Down, GetTheme().label);
}

void CVeltRecItemComboSpin::OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell)
{
    const NumberParts parts(cell.rcItem);
    // With the list switched off, a click on its strip falls through to editing, like one on the
    // text.
    if (m_hasList && parts.list.PtInRect(cell.ptClient))
        return Pick(cell);
    if ((parts.up | parts.down).PtInRect(cell.ptClient))
        return Step(cell, parts.up.PtInRect(cell.ptClient));
    if (cell.pColumn->IsEditable())
        cell.pControl->EditItem(cell);
}

bool CVeltRecItemComboSpin::TakeValue(double value)
{
    // NaN fails the first comparison and is refused. With a `most` of 499, 600 is refused; 0 and
    // negative numbers each need their own permission.
    const bool isAllowed =
        std::abs(value) <= m_rule.most && (value > 0 || (value == 0 ? m_rule.canZero : m_rule.canMinus));
    // The test of m_kind lets a 0 replace the text of a kind, as SetKind has already stored 0 in
    // m_value.
    if (!isAllowed || (value == m_value && m_kind == 0))
        return false;
    SetValue(value);
    return true;
}

void CVeltRecItemComboSpin::Step(const XTP_REPORTRECORDITEM_CLICKARGS& cell, bool up)
{
    const auto* table = ProviderOf<CSpinTableProvider>(cell);
    const int steps = up ? 1 : -1;
    // Without a number, stepping starts at 0, so the first click on the upper arrow gives 1 if
    // there is no table.
    const double from = HasNumber() ? m_value : 0;
    const bool isNew =
        TakeValue(table ? table->GetTableValue(cell.pColumn->GetItemIndex(), from, steps) : from + steps);
    // Starts editing, so that a number typed next goes into the cell whose arrows were clicked.
    if (cell.pColumn->IsEditable()) {
        // The copy's rcItem is narrowed to the text, so that the arrows lie outside the area given
        // to EditItem and can be clicked again.
        XTP_REPORTRECORDITEM_ARGS number = cell;
        number.rcItem = NumberParts(cell.rcItem).text;
        cell.pControl->EditItem(number);
    }
    if (isNew)
        Announce(XTP_NM_REPORT_VALUECHANGED, cell);
}

void CVeltRecItemComboSpin::Pick(const XTP_REPORTRECORDITEM_CLICKARGS& cell)
{
    CVeltPicker picker;
    if (const auto* provider = ProviderOf<CPickerDataProvider>(cell))
        provider->FillData(cell.pColumn->GetItemIndex(), picker);
    const auto picked = picker.Pick(cell, GetCaption());
    // An entry with a kind is announced even if it was already chosen; a number is announced only
    // if TakeValue accepts it as new.
    if (picked && picked->kind != 0) {
        SetKind(picked->kind, picked->text);
        Announce(VELT_NM_CHOICE, cell);
    } else if (picked && TakeValue(picked->value)) {
        Announce(XTP_NM_REPORT_VALUECHANGED, cell);
    }
}
