#include "ui/trade/bars/TradeBarRows.h"

#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Edit.h"
#include "platform/controls/Static.h"
#include "platform/drawing/Theme.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;

namespace {

int LeastWidth(const CWnd& control, int designed)
{
    constexpr int besideText = 8, besideListText = 34, percentOfNumber = 70;
    const CFont& font = *control.GetFont();
    if (const auto* list = dynamic_cast<const CComboBox*>(&control)) {
        int widest = 0;
        for (int index = 0; index < list->GetCount(); ++index)
            widest = std::max(widest, font.GetTextWidth(list->GetLBText(index)));
        return widest + besideListText;
    }
    return dynamic_cast<const CButton*>(&control) ? font.GetTextWidth(control.GetWindowText()) + besideText
           : dynamic_cast<const CEdit*>(&control) ? designed * percentOfNumber / 100
                                                  : designed;
}

}  // namespace

CTradeBarRows::CTradeBarRows(const CWnd& form)
    : m_form(form)
{
}

void CTradeBarRows::TakeTemplate()
{
    for (const HWND control : m_form.GetChildren())
        m_designed[control] = CWnd::FromHandle(control)->GetRectInParent();
    m_designedHeight = m_form.GetClientRect().Height();
}

void CTradeBarRows::AddLine(const CWnd& line)
{
    m_designed[line.m_hWnd] = line.GetRectInParent();
}

int CTradeBarRows::GetLeastHeight() const
{
    constexpr int usualGap = 8, leastGap = 2;
    return m_designedHeight * (Measure::control + leastGap) / (Measure::control + usualGap);
}

void CTradeBarRows::Fit()
{
    FitHeight();
    FitButtons();
}

void CTradeBarRows::FitHeight()
{
    const CRect client = m_form.GetClientRect();
    const int height = std::clamp(client.Height(), GetLeastHeight(), m_designedHeight);
    m_places = m_designed;
    for (auto& [control, place] : m_places) {
        place.OffsetRect(0, -place.CenterPoint().y * (m_designedHeight - height) / m_designedHeight);
        const int lacking = std::clamp<int>(place.right - client.right, 0, place.Width());
        const bool isButton = dynamic_cast<const CButton*>(CWnd::FromHandle(control));
        CWnd::FromHandle(control)->MoveWindow(
            {place.left - (isButton ? lacking : 0), place.top, place.right - lacking, place.bottom});
    }
}

// Moves the buttons into view if the window is too narrow for them. They then take the place of the amount, or of the
// end of the quotes.
void CTradeBarRows::FitButtons()
{
    std::vector<HWND> buttons;
    CRect all;
    for (const int id : {Send, ClearAll, HandOver}) {
        const CWnd* button = m_form.GetDlgItem(id);
        if (button && m_places.contains(button->m_hWnd) && (id != HandOver || (button->GetStyle() & WS_VISIBLE)))
            all.UnionRect(all, m_places[buttons.emplace_back(button->m_hWnd)]);
    }
    if (buttons.empty())
        return;
    const CRect amount = m_places[HandleOf(m_form.GetDlgItem(Amount))],
                quotes = m_places[HandleOf(m_form.GetDlgItem(QuoteLine))];
    const int unitEnd = m_places[HandleOf(m_form.GetDlgItem(Unit))].right
                        - Measure::cellPadding;  // the unit's field is a bit wider than its text
    const int shift = std::max(static_cast<int>(all.right) - m_form.GetClientRect().Width(), 0);
    const bool hasOwnRow = all.top >= amount.bottom || all.bottom <= amount.top;
    const bool isAboveAmount = hasOwnRow || all.left - shift >= unitEnd;
    const int lift = isAboveAmount ? 0 : all.top - quotes.top;

    for (const HWND button : buttons)
        CWnd::FromHandle(button)->MoveWindow(m_places[button] - CSize(shift, lift));
    constexpr int leastAmount = 90;  // enough for an amount in millions
    const int amountEnd =
        isAboveAmount && !hasOwnRow ? all.left - shift - Measure::cellPadding : m_form.GetClientRect().right;
    std::vector<CWnd*> amountAndWord;
    for (const auto& [control, place] : m_places) {
        if (place.top >= amount.bottom || place.bottom <= amount.top || place.left < unitEnd || place.right > all.left)
            continue;
        amountAndWord.push_back(CWnd::FromHandle(control));
        CRect shown = place;  // ends before the buttons, so that a long amount is visibly cut off
        shown.right = std::clamp<int>(amountEnd, place.left, place.right);
        CWnd::FromHandle(control)->MoveWindow(shown);
    }
    // The quotes, and in a very narrow window also the symbol's name, are cut off to make room for the buttons.
    const LONG end = all.left - shift - Measure::cellPadding;
    for (const auto& [control, place] : m_places) {
        if (place.top >= quotes.bottom || place.bottom <= quotes.top || std::ranges::count(buttons, control) > 0)
            continue;
        CRect shown = place;
        shown.right = std::clamp(lift > 0 ? end : m_form.GetClientRect().right, place.left, place.right);
        CWnd::FromHandle(control)->MoveWindow(shown);
    }
    if (const CWnd* secondLeg = m_form.GetDlgItem(OfLeg(Symbol, 1)))
        PackLegs(m_places[secondLeg->m_hWnd], lift > 0 ? end : m_form.GetClientRect().right);
    const bool hasRoom =
        isAboveAmount ? amount.left + leastAmount <= amountEnd : SqueezeRow(amount, amount.left + leastAmount);
    for (CWnd* window : amountAndWord)
        window->ShowWindow(hasRoom ? SW_SHOWNA : SW_HIDE);
    if (isAboveAmount || !hasRoom)
        SqueezeRow(amount, unitEnd + Measure::cellPadding);
    if (hasOwnRow)
        SqueezeEntryRows(amount.top);
}

// Makes each row above the amount fit into the window's width. Names of symbols may be cut off.
void CTradeBarRows::SqueezeEntryRows(int amountTop)
{
    // Fields that end beyond the window's right edge, sorted by their right ends. The last one of each row decides how
    // much room is missing.
    std::multimap<int, CRect> beyond;
    for (const auto& [control, place] : m_places) {
        const CWnd& window = *CWnd::FromHandle(control);
        const int id = window.GetDlgCtrlID();
        if (place.right > m_form.GetClientRect().Width() && place.bottom <= amountTop
            && (window.GetStyle() & WS_VISIBLE) && id != QuoteLine && id != Name && id != OfLeg(Name, 1))
            beyond.emplace(place.right, place);
    }
    for (const auto& [end, place] : beyond)
        SqueezeRow(place, end);
}

// Keeps both legs visible. To make room, hides the name of the first leg, then shortens the account, then all fields.
void CTradeBarRows::PackLegs(const CRect& secondLeg, int end)
{
    constexpr double leastAccount = 0.4;
    if (secondLeg.right <= end)
        return;
    const HWND account = HandleOf(m_form.GetDlgItem(Account));
    std::map<int, CWnd*> packed;  // keyed by x, so that they are sorted from left to right
    int entries = 0, words = 0;
    for (const auto& [control, place] : m_places) {
        CWnd* window = CWnd::FromHandle(control);
        const int id = window->GetDlgCtrlID();
        if (place.top >= secondLeg.bottom || place.bottom <= secondLeg.top || place.left > secondLeg.left)
            continue;
        if (id == Name) {
            window->MoveWindow({place.TopLeft(), CSize(0, place.Height())});
            continue;
        }
        packed[place.left] = window;
        if (control != account)
            (dynamic_cast<CStatic*>(window) ? words : entries) += place.Width();
    }
    const int room = end - packed.begin()->first - words - static_cast<int>(packed.size() - 1) * Measure::cellPadding;
    const int accountWidth = m_places[account].Width();
    const int shownAccount = std::clamp(room - entries, static_cast<int>(accountWidth * leastAccount), accountWidth);
    const double scale = std::min(1.0 * (room - shownAccount) / entries, 1.0);
    int left = packed.begin()->first;
    for (const auto& [at, window] : packed) {
        CRect shown = m_places[window->m_hWnd];
        const int width = window->m_hWnd == account        ? shownAccount
                          : dynamic_cast<CStatic*>(window) ? shown.Width()
                                                           : static_cast<int>(shown.Width() * scale);
        window->MoveWindow({left, shown.top, left + width, shown.bottom});
        left += width + Measure::cellPadding;
    }
}

// Makes the row fit by narrowing gaps and fields, but none below what its text needs.
bool CTradeBarRows::SqueezeRow(const CRect& row, int end)
{
    constexpr int leastGap = 2;
    std::vector<std::pair<CRect, CWnd*>> parts;
    for (const auto& [control, place] : m_places) {
        if (place.top < row.bottom && place.bottom > row.top && place.left < end)
            parts.emplace_back(place, CWnd::FromHandle(control));
    }
    std::ranges::sort(parts, {}, [](const auto& part) { return part.first.left; });

    std::vector<int> spare;  // how many pixels each gap and each field can give up
    int before = parts.front().first.left, all = 0;
    for (const auto& [place, control] : parts) {
        for (const int each :
             {static_cast<int>(place.left) - before - leastGap, place.Width() - LeastWidth(*control, place.Width())})
            all += spare.emplace_back(std::max(each, 0));
        before = place.right;
    }
    const double share = std::clamp((end - m_form.GetClientRect().Width()) / std::max<double>(all, 1), 0.0, 1.0);
    double given = 0;
    for (std::size_t index = 0; const auto& [place, control] : parts) {
        const auto give = [&] { return static_cast<int>(std::lround(given += spare[index++] * share)); };
        const int left = place.left - give(), right = place.right - give();
        control->MoveWindow({left, place.top, std::min<int>(right, m_form.GetClientRect().right), place.bottom});
    }
    return end - m_form.GetClientRect().Width() <= all;
}
