/*
 * Runs a dialog whose template is computed from its pages, behind tabs or as a wizard. GetTemplate
 * sizes the sheet for the largest page, then OnInitDialog fixes the page rectangle and shows the
 * starting page. Once the sheet is open, changes of page go through ShowPage, which creates a
 * page's window on first use; SetActivePage asks the page being left beforehand. The methods share
 * m_active, the index of the present page. A page without a window was never shown, so OK and
 * Cancel pass over it.
 */
#include "platform/dialogs/PropertySheet.h"

#include "platform/dialogs/DialogKeys.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"

namespace {

constexpr int edge = DialogUnitsFor(Measure::dialogEdge);
constexpr int gap = DialogUnitsFor(Measure::groupGap);
constexpr UINT dividerId = 0x3026;

// Lays out a wizard around a page of the given size. If `hasFinish` is false, the Finish button lies on the Next
// button, and only one of them is shown.
DialogTemplate WizardLayout(CSize page, bool hasFinish)
{
    // The height covers the page, the divider of one unit and a gap. AppendStandardButtons puts
    // its row at this height, so it must be set first.
    DialogTemplate layout{.width = page.cx, .height = page.cy + 1 + gap};
    if (hasFinish) {
        AppendStandardButtons(layout, {ID_WIZBACK, ID_WIZNEXT, ID_WIZFINISH, IDCANCEL}, ID_WIZNEXT);
    } else {
        // A second row is laid out only to find the place of Finish. Both rows start from the same
        // width and have three buttons, so Finish gets the position of Next. It goes in before
        // Cancel, which stays last.
        DialogTemplate lastStep = layout;
        AppendStandardButtons(layout, {ID_WIZBACK, ID_WIZNEXT, IDCANCEL}, ID_WIZNEXT);
        AppendStandardButtons(lastStep, {ID_WIZBACK, ID_WIZFINISH, IDCANCEL}, 0);
        layout.controls.insert(layout.controls.end() - 1, lastStep.controls[1]);
    }
    // OnInitDialog reads the top of this line as the lower edge of the page area.
    layout.controls.push_back(
        {.kind = ControlKind::Line, .id = dividerId, .y = page.cy, .width = layout.width, .height = 1});
    return layout;
}

DialogTemplate TabbedLayout(CSize page, int tabsWidthPixels)
{
    DialogControl tabs{.kind = ControlKind::Tabs, .id = CPropertySheet::tabControlId, .x = edge, .y = edge};
    tabs.height = page.cy + DialogUnitsFor(CTabCtrl::stripHeight + 1);
    DialogTemplate layout{.width = std::max(page.cx + 1, DialogUnitsFor(tabsWidthPixels)) + 2 * edge,
                          .height = edge + tabs.height + gap};
    AppendStandardButtons(layout, {IDOK, IDCANCEL}, IDOK);
    // Set only now because AppendStandardButtons may have widened the layout.
    tabs.width = layout.width - 2 * edge;
    layout.controls.insert(layout.controls.begin(), tabs);
    return layout;
}

}  // namespace

const MessageMap CPropertySheet::s_messages{
    &CDialog::s_messages,
    {
        {PSM_SETWIZBUTTONS, &CPropertySheet::OnSetWizardButtons},
        {Notification{TCN_SELCHANGE, tabControlId}, &CPropertySheet::OnTabChanged},
        {Command{ID_WIZBACK, ID_WIZNEXT}, &CPropertySheet::OnWizardStep},
        {Command{ID_WIZFINISH}, &CPropertySheet::OnWizardFinish},
    }};

CPropertySheet::CPropertySheet(cstr caption, CWnd* parent, int firstPage)
    : CDialog(0, parent)
    , m_caption(caption)
    , m_active(firstPage)
{
}

CPropertySheet::CPropertySheet(UINT captionId, CWnd* parent, int firstPage)
    : CPropertySheet(LoadString(captionId), parent, firstPage)
{
}

void CPropertySheet::SetTitle(cstr caption)
{
    m_caption = caption;
    SetWindowText(caption);
}

// The -1 for an unknown page makes GetPage return null, so SetActivePage answers FALSE for it.
int CPropertySheet::GetPageIndex(const CPropertyPage* page) const
{
    const auto found = std::ranges::find(m_pages, page);
    return found == m_pages.end() ? -1 : static_cast<int>(found - m_pages.begin());
}

BOOL CPropertySheet::SetActivePage(int index)
{
    if (!GetPage(index))
        return FALSE;
    // Before the window exists this only chooses the starting page and asks no page. The
    // comparison below then holds, and the result is TRUE.
    if (!m_hWnd)
        m_active = index;
    return index == m_active || (GetActivePage()->OnKillActive() && ShowPage(index));
}

// Without PSH_WIZARDHASFINISH, either finish flag swaps Next for Finish, but PSWIZB_DISABLEDFINISH
// alone leaves it disabled. For example, flags 9 (1 + 8) give an enabled Back and a visible but
// disabled Finish.
void CPropertySheet::SetWizardButtons(DWORD flags)
{
    const bool finishes = flags & (PSWIZB_FINISH | PSWIZB_DISABLEDFINISH);
    const bool hasFinish = m_psh.dwFlags & PSH_WIZARDHASFINISH;
    // Read before the buttons change, since the one with the focus may be hidden below. The focus
    // then passes to the new default button, if that is enabled.
    const bool focusWasForward = GetFocus() == GetDlgItem(ID_WIZNEXT) || GetFocus() == GetDlgItem(ID_WIZFINISH);
    SetDefID(finishes ? ID_WIZFINISH : ID_WIZNEXT);
    ShowDlgItem(ID_WIZNEXT, hasFinish || !finishes);
    ShowDlgItem(ID_WIZFINISH, hasFinish || finishes);
    EnableDlgItem(ID_WIZNEXT, flags & PSWIZB_NEXT);
    EnableDlgItem(ID_WIZFINISH, hasFinish || (flags & PSWIZB_FINISH));
    EnableDlgItem(ID_WIZBACK, flags & PSWIZB_BACK);
    if (CWnd* forward = GetDlgItem(GetDefID()); focusWasForward && forward && forward->IsWindowEnabled())
        forward->SetFocus();
}

BOOL CPropertySheet::PreTranslateMessage(MSG* message)
{
    if (message->message != WM_KEYDOWN || message->wParam != VK_TAB || !IsKeyDown(VK_CONTROL) || IsWizard())
        return CDialog::PreTranslateMessage(message);
    // Adding the page count less one steps back without a negative index: from page 0 of 4, (0 +
    // 3) % 4 is 3. The key counts as handled even if a page refuses.
    SetActivePage((m_active + (IsKeyDown(VK_SHIFT) ? GetPageCount() - 1 : 1)) % GetPageCount());
    return TRUE;
}

bool CPropertySheet::ApplyPages()
{
    if (!GetActivePage()->OnKillActive())
        return false;
    // Pages ahead of the one that refuses have already run OnApply, so the next OK calls it on
    // them again. ShowPage is used directly because the active page has just agreed to be left.
    for (CPropertyPage* page : m_pages) {
        if (page->m_hWnd && !page->OnApply()) {
            ShowPage(GetPageIndex(page));
            return false;
        }
    }
    return true;
}

std::optional<DialogTemplate> CPropertySheet::GetTemplate()
{
    CSize largest;
    // Counted in pixels, unlike `largest`, which is in dialog units; TabbedLayout converts it.
    int tabsWidth = m_besideTabs;
    for (CPropertyPage* page : m_pages) {
        const std::optional<DialogTemplate> layout = page->GetTemplate();
        if (!layout)
            return std::nullopt;
        largest = {std::max(largest.cx, layout->width), std::max(largest.cy, layout->height)};
        tabsWidth += GetThemeFont().GetTextWidth(page->GetTitle()) + 2 * Measure::dialogEdge;
    }
    if (m_pages.empty())
        return std::nullopt;

    DialogTemplate layout =
        IsWizard() ? WizardLayout(largest, m_psh.dwFlags & PSH_WIZARDHASFINISH) : TabbedLayout(largest, tabsWidth);
    layout.caption = m_caption;
    return layout;
}

BOOL CPropertySheet::OnInitDialog()
{
    // A wizard has no tab control, so its pages fill the area above the divider. Either way
    // m_pageRect must be known before ShowPage, because CreatePage places the window by it.
    if (CTabCtrl* tabs = GetTabControl()) {
        for (CPropertyPage* page : m_pages)
            tabs->InsertItem(tabs->GetItemCount(), page->GetTitle());
        m_pageRect = tabs->GetRectInParent();
        tabs->AdjustRect(FALSE, &m_pageRect);
    } else {
        m_pageRect = {0, 0, GetClientRect().right, GetDlgItemRect(dividerId).top};
    }
    CDialog::OnInitDialog();
    // A starting index outside the list falls back to the first page.
    m_active = GetActivePage() ? m_active : 0;
    if (!ShowPage(m_active))
        EndDialog(IDCANCEL);
    CWnd* first = GetNextTabStop(*GetActivePage(), nullptr);
    GotoDlgCtrl(first);
    // FALSE tells the dialog manager that the focus has been set here; TRUE leaves the choice to
    // it when the page has no tab stop.
    return first == nullptr;
}

// In a wizard IDOK does nothing here; OnWizardFinish closes it.
void CPropertySheet::OnOK()
{
    if (!IsWizard() && ApplyPages())
        EndDialog(IDOK);
}

void CPropertySheet::OnCancel()
{
    for (CPropertyPage* page : m_pages) {
        if (page->m_hWnd)
            page->OnCancel();
    }
    EndDialog(IDCANCEL);
}

LRESULT CPropertySheet::OnSetWizardButtons(WPARAM, LPARAM flags)
{
    SetWizardButtons(static_cast<DWORD>(flags));
    return 0;
}

void CPropertySheet::OnTabChanged()
{
    CTabCtrl* tabs = GetTabControl();
    // SetCurSel returns the tab selected before the call, which is the one just chosen, and puts
    // the selection back on the page still shown. With page 0 shown and tab 2 clicked, it returns
    // 2. If a page refuses, the tabs thus still match the page.
    SetActivePage(tabs->SetCurSel(m_active));
}

void CPropertySheet::OnWizardStep(UINT id)
{
    const bool back = id == ID_WIZBACK;
    const LRESULT wish = back ? GetActivePage()->OnWizardBack() : GetActivePage()->OnWizardNext();
    const auto named =
        std::ranges::find_if(m_pages, [&](const CPropertyPage* page) { return page->GetTemplateId() == wish; });
    // An answer that matches no template, such as -1, gives the page count as index: 3 in a sheet
    // of three pages. GetPage finds nothing there, so SetActivePage leaves the present page in
    // place.
    const int index = wish == 0 ? m_active + (back ? -1 : 1) : static_cast<int>(named - m_pages.begin());
    // On the way back, the entries of the present page are not checked.
    if (back && GetPage(index))
        ShowPage(index);
    else
        SetActivePage(index);
}

void CPropertySheet::OnWizardFinish()
{
    // Only the active page is asked; OnApply isn't called on the way out of a wizard.
    if (GetActivePage()->OnWizardFinish())
        EndDialog(ID_WIZFINISH);
}

bool CPropertySheet::ShowPage(int index)
{
    CPropertyPage& page = *m_pages[index];
    CPropertyPage& old = *GetActivePage();
    if (!page.m_hWnd && !CreatePage(page))
        return false;
    // Set before OnSetActive, so that the page can replace these defaults.
    if (IsWizard())
        SetWizardButtons((index > 0 ? PSWIZB_BACK : 0) | (index + 1 < GetPageCount() ? PSWIZB_NEXT : PSWIZB_FINISH));
    // The new index already holds while OnSetActive runs, so a page that asks the sheet finds
    // itself active. A refusal restores the old one.
    const int oldIndex = std::exchange(m_active, index);
    if (!page.OnSetActive()) {
        m_active = oldIndex;
        return false;
    }
    if (&old != &page)
        old.ShowWindow(SW_HIDE);
    page.ShowWindow(SW_SHOWNA);
    if (CTabCtrl* tabs = GetTabControl())
        tabs->SetCurSel(index);
    // Without this the focus would stay in the hidden page. Focus on the tabs or the buttons is
    // left alone.
    if (&old != &page && old.IsChild(GetFocus()))
        GotoDlgCtrl(GetNextTabStop(*this, GetTabControl()));
    return true;
}

bool CPropertySheet::CreatePage(CPropertyPage& page)
{
    std::optional<DialogTemplate> layout = page.GetTemplate();
    if (layout)
        layout->frame = DialogFrame::Child;
    if (!layout || !page.CreateIndirect(*layout, this))
        return false;
    // In the tab order the page stands behind the tabs and before the buttons.
    const CWnd* after = GetTabControl() ? GetTabControl() : &wndTop;
    return page.SetWindowPos(after, m_pageRect.left, m_pageRect.top, m_pageRect.Width(), m_pageRect.Height(),
                             SWP_NOACTIVATE);
}
