/*
 * Runs a modal wizard that edits copies of a pane's settings and hands back one of them. The sheet
 * keeps a set of settings and pages for each window type on offer, and choosing a type swaps the
 * pages that the sheet contains. Finish applies the pages to their settings, after which Run
 * returns a clone of the chosen set. The pane itself is only read; the caller decides what to do
 * with the result.
 */
#include "settings/wizard/WizardPropertySheet.h"

#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/PaneServices.h"
#include "platform/controls/ListBox.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_WIZARD = 6102;  // 設定精靈
constexpr UINT IDD_WINDOW_TYPES = 21700;
constexpr UINT typeListId = 1101;

std::unique_ptr<CModeData> RunWizard(CPaneWnd& pane, int mode, bool isModeFixed)
{
    // The sheet is a temporary that dies with this statement, so the result must not point into
    // it.
    return CWizardPropertySheet(pane, mode, isModeFixed).Run();
}

// The comma expression installs the hook while static objects are initialized; the constant exists
// only to carry that assignment.
const bool isRegistered = (GetPaneServices().wizard = RunWizard, true);

// Returns the settings that the tab would get if it were switched to the window type `mode`.
std::unique_ptr<CModeData> StartValuesOf(CPaneWnd& pane, int mode)
{
    // EnsureModeData may add settings to the tab, so it works on a copy, not on the pane's own
    // data.
    CPaneData tab(*pane.GetPaneData());
    CModeData& settings = *tab.EnsureModeData(mode);
    // Needed only for a change of type: for the pane's current type the copy above already has its
    // values.
    if (const CPaneFrame* frame = pane.GetPaneFrame(); frame && mode != pane.GetMode())
        frame->CarryOver(pane.GetActiveModeData(), settings, CPaneFrame::Carry::Yes);
    return settings.Clone();
}

}  // namespace

// The page on which the user chooses a window type.
class CWizardPage : public CPropertyPage {
public:
    CWizardPage()
        : CPropertyPage(IDD_WINDOW_TYPES)
    {
    }

    std::vector<int> m_modes;
    int m_firstMode = PaneMode::Unassigned;
    std::function<void(int mode)> m_onChosen;

private:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    CListBox& List() const { return *GetDlgItemAs<CListBox>(typeListId); }

    BOOL OnInitDialog() override
    {
        // The mode travels as item data, so reading the choice does not depend on the order of the
        // rows.
        for (const int mode : m_modes)
            List().SetItemData(List().AddString(GetModeName(mode)), mode);
        List().SetCurSel(List().FindItemData(m_firstMode));
        return CPropertyPage::OnInitDialog();
    }

    // Stretches the list over the whole page, which is as large as the largest page of the sheet.
    void OnSize(UINT, int cx, int cy)
    {
        // WM_SIZE can arrive before the dialog has created its controls.
        if (CWnd* list = GetDlgItem(typeListId)) {
            const CPoint corner = list->GetRectInParent().TopLeft();
            // Repeats the left margin at the right and the bottom: with corner.x = 7 and cx = 300
            // the right edge is 293.
            list->MoveWindow({corner.x, corner.y, cx - corner.x, cy - corner.x});
        }
    }

    void OnChosen() { m_onChosen(static_cast<int>(List().GetItemData(List().GetCurSel()))); }
    // Posted, so that the page changes only after the list has finished handling the double-click.
    void OnDoubleClick() { GetParent()->PostMessage(WM_COMMAND, ID_WIZNEXT); }
};

const MessageMap CWizardPage::s_messages{&CDialog::s_messages,
                                         {
                                             {WM_SIZE, &CWizardPage::OnSize},
                                             {ControlEvent{LBN_SELCHANGE, typeListId}, &CWizardPage::OnChosen},
                                             {ControlEvent{LBN_DBLCLK, typeListId}, &CWizardPage::OnDoubleClick},
                                         }};

const MessageMap CWizardPropertySheet::s_messages{&CPropertySheet::s_messages,
                                                  {
                                                      {Command{ID_WIZFINISH}, &CWizardPropertySheet::OnFinish},
                                                  }};

// Creates the sheet with the pages of all window types, so that it is large enough for any of them.
CWizardPropertySheet::CWizardPropertySheet(CPaneWnd& pane, int mode, bool isModeFixed)
    : CPropertySheet(IDS_WIZARD, &pane)
    , m_mode(mode)
{
    // PSH_WIZARDHASFINISH shows Finish on each page, so the user can accept the starting values
    // without visiting the settings pages.
    m_psh.dwFlags |= PSH_WIZARD | PSH_WIZARDHASFINISH;
    if (isModeFixed) {
        AddType(pane, mode);
        return;
    }
    m_typePage = std::make_unique<CWizardPage>();
    AddPage(m_typePage.get());
    for (int offered = PaneMode::Unassigned + 1; offered < PaneMode::Count; ++offered) {
        if (IsModeBuilt(offered) && !IsModeHidden(offered)) {
            AddType(pane, offered);
            m_typePage->m_modes.push_back(offered);
        }
    }
    // The pane's type may not be on offer, for instance when it is Unassigned. The map is sorted,
    // so the lowest number on offer takes its place.
    if (!m_types.contains(m_mode) && !m_types.empty())
        m_mode = m_types.begin()->first;
    m_typePage->m_firstMode = m_mode;
    m_typePage->m_onChosen = [this](int chosen) { ChooseType(chosen); };
}

// Defined here because the unique_ptr needs the complete CWizardPage, which the header only
// declares.
CWizardPropertySheet::~CWizardPropertySheet() = default;

std::unique_ptr<CModeData> CWizardPropertySheet::Run()
{
    // A fixed type without settings pages needs no dialog: its starting values are returned at
    // once. If no type is on offer, the result is null.
    const bool isChosen = m_types.contains(m_mode) && (GetPageCount() == 0 || DoModal() == ID_WIZFINISH);
    return isChosen ? m_types[m_mode].settings->Clone() : nullptr;
}

BOOL CWizardPropertySheet::OnInitDialog()
{
    // The constructor added the pages of all types; this leaves only those of the current one.
    ChooseType(m_mode);
    return CPropertySheet::OnInitDialog();
}

void CWizardPropertySheet::OnFinish()
{
    if (ApplyPages())
        EndDialog(ID_WIZFINISH);
}

void CWizardPropertySheet::AddType(CPaneWnd& pane, int mode)
{
    // References to map elements stay valid while further types are added, so the pages can go on
    // using these settings.
    Type& type = m_types[mode];
    type.settings = StartValuesOf(pane, mode);
    for (SettingsPage& description : GetSettingsPages(mode)) {
        CModePropertyPage& page = *type.pages.emplace_back(MakeSettingsPage(std::move(description)));
        page.SetModeData(*type.settings);
        AddPage(&page);
    }
}

void CWizardPropertySheet::ChooseType(int mode)
{
    if (!m_types.contains(mode))
        return;
    m_mode = mode;
    // The chosen type's pages are removed too and added again, which avoids duplicates and keeps
    // their order. The page with the types is never removed and so stays first.
    for (const auto& [offered, type] : m_types) {
        for (const auto& page : type.pages) {
            RemovePage(page.get());
            if (offered == mode)
                AddPage(page.get());
        }
    }
    SetTitle(LoadString(IDS_WIZARD) + " - " + GetModeName(mode));
    // A type without settings pages leaves only the page with the types, and then there is nothing
    // to go on to.
    SetWizardButtons(GetPageCount() > 1 ? PSWIZB_NEXT : PSWIZB_FINISH);
}
