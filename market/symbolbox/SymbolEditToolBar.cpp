/*
 * Wraps one symbol box in a toolbar and keeps the box as large as the bar. CreateSymbolCombo has
 * to come before text is set or read; without a combo those calls do nothing or return an empty
 * text. Fonts and colors go through the bar's paint manager, and a timer together with m_showAsked
 * handles delayed showing.
 */
#include "market/symbolbox/SymbolEditToolBar.h"

#include "market/symbolbox/SymbolEditComboBox.h"
#include "platform/bars/PaintManager.h"

namespace {

constexpr UINT_PTR showTimer = 1;
constexpr UINT showDelayMs = 2000;
constexpr int textMargins = 16, heightMargins = 4;

}  // namespace

const MessageMap CVELSymbolEditToolBar::s_messages{&CXTPToolBar::s_messages,
                                                   {
                                                       {WM_SIZE, &CVELSymbolEditToolBar::OnSize},
                                                       {WM_TIMER, &CVELSymbolEditToolBar::OnTimer},
                                                   }};

void CVELSymbolEditToolBar::CreateSymbolCombo(int width)
{
    // Comes first because GetComboHeight below reads this manager's font. With a manager of its
    // own, the bar can change font and colors by itself.
    SetPaintManager(std::make_unique<CXTPPaintManager>());
    // The controls own the combo and m_combo only points to it, so it must be set anew after the
    // old controls are removed.
    GetControls()->RemoveAll();
    m_combo = GetControls()->Add(std::make_unique<CVELSymbolEditComboBox>(), ID_SYMBOL_COMBO);
    m_combo->SetFlags(xtpFlagManualUpdate);
    m_combo->SetExecuteOnKillFocus(true);
    m_combo->SetWidth(width);
    MoveWindow({GetRectInParent().TopLeft(), CSize(width, GetComboHeight())});
}

CString CVELSymbolEditToolBar::GetSymbolText() const
{
    return m_combo ? m_combo->GetEditText() : CString();
}

void CVELSymbolEditToolBar::SetSymbolText(cstr text)
{
    if (m_combo)
        m_combo->SetEditText(text);
}

bool CVELSymbolEditToolBar::IsSymbolWindow(const CWnd* window) const
{
    return m_combo && (window == m_combo->GetEditCtrl() || window == m_combo->GetListBoxCtrl());
}

void CVELSymbolEditToolBar::FocusSymbolEdit()
{
    if (m_combo)
        m_combo->FocusAndSelectAll();
}

void CVELSymbolEditToolBar::SetBarFont(const CFont& font)
{
    GetPaintManager()->SetRegularFont(font);
    RecalcBarLayout();
}

void CVELSymbolEditToolBar::SetBackColor(COLORREF color)
{
    GetPaintManager()->SetBackColor(color);
    RedrawAll();
}

void CVELSymbolEditToolBar::SetTextColor(COLORREF color)
{
    GetPaintManager()->SetTextColor(color);
    RedrawAll();
}

int CVELSymbolEditToolBar::CalcComboWidth(cstr text) const
{
    return GetPaintManager()->GetRegularFont().GetTextWidth(text) + textMargins + CXTPControlComboBox::thumbWidth;
}

int CVELSymbolEditToolBar::GetComboHeight() const
{
    return GetPaintManager()->GetRegularFont().GetHeight() + heightMargins;
}

void CVELSymbolEditToolBar::ShowBar(BOOL delayed, BOOL focus)
{
    if (delayed) {
        // The first delayed call alone starts the timer. Calling SetTimer again with the same id
        // would restart the two seconds.
        if (!std::exchange(m_showAsked, true))
            SetTimer(showTimer, showDelayMs);
        return;
    }
    SetVisible(TRUE);
    if (focus)
        FocusSymbolEdit();
}

void CVELSymbolEditToolBar::HideBar(BOOL cancel)
{
    // Without `cancel` a running timer goes on, and the owner still gets WM_SHOW_DELAY_OVER.
    if (cancel && std::exchange(m_showAsked, false))
        KillTimer(showTimer);
    if (m_combo)
        m_combo->ShowDropDown(FALSE);
    SetVisible(FALSE);
}

void CVELSymbolEditToolBar::OnSize(UINT, int cx, int cy)
{
    // WM_SIZE can arrive while the bar is being created, before there is a combo.
    if (!m_combo)
        return;
    m_combo->SetWidth(cx);
    GetPaintManager()->SetMeasures(Measure::smallIcon, cy);
    RecalcBarLayout();
}

void CVELSymbolEditToolBar::OnTimer(UINT_PTR id)
{
    // Windows timers repeat, so this one is stopped at its first tick. m_showAsked stays set until
    // HideBar(TRUE).
    KillTimer(id);
    ::SendMessage(HandleOf(GetOwner()), WM_SHOW_DELAY_OVER);
}

void CVELSymbolEditToolBar::RedrawAll()
{
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN);
}
