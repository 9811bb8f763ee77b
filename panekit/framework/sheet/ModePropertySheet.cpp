/*
 * Shows a pane's settings in a dialog of tabbed pages that edit a clone, so the caller's object
 * stays as it was. All pages point at that one clone: a page reads it when it becomes active and
 * writes it back when it is left. The clone must therefore change in place and not be replaced
 * while the sheet lives.
 */
#include "panekit/framework/sheet/ModePropertySheet.h"

#include "modules/common/Messages.h"
#include "panekit/framework/ModeDefaults.h"
#include "platform/drawing/Theme.h"

namespace {

constexpr UINT IDS_SET_AS_DEFAULT = 5051;  // 設為預設值
constexpr UINT IDS_USE_DEFAULT = 5052;     // 使用預設值
constexpr UINT IDS_FINISH = 36041;         // 完成(&K)
constexpr UINT IDS_CANCEL = 36042;         // 取消(&C)
constexpr UINT IDS_SHEET_TITLE = 36043;    // %s設定
constexpr UINT IDS_CONFIRM = 36044;        // 確定%s嗎?

constexpr int BUTTON_WIDTH = 104;
constexpr int BUTTON_GAP = 6;

}  // namespace

BOOL CModePropertyPage::ApplyPage()
{
    // Invalid input stops here, before WriteModeData, so the settings keep their previous values.
    if (!UpdateData())
        return FALSE;
    WriteModeData(GetModeData());
    return TRUE;
}

void CModePropertyPage::RefreshControls()
{
    ReadModeData(GetModeData());
    UpdateData(FALSE);
}

// Reads the settings again: another page, or the button for the defaults, may have changed them since this page was
// last shown.
BOOL CModePropertyPage::OnSetActive()
{
    RefreshControls();
    return TRUE;
}

const MessageMap CModePropertySheet::s_messages{&CPropertySheet::s_messages,
                                                {
                                                    {Command{ID_USE_DEFAULT}, &CModePropertySheet::OnUseDefault},
                                                    {Command{ID_SET_AS_DEFAULT}, &CModePropertySheet::OnSetAsDefault},
                                                }};

CModePropertySheet::CModePropertySheet(const CModeData& settings, CWnd* parent, int firstPage)
    : CModePropertySheet(settings, GetSettingsPages(settings.GetMode()), parent, firstPage)
{
}

CModePropertySheet::CModePropertySheet(const CModeData& settings, std::vector<SettingsPage> pages, CWnd* parent,
                                       int firstPage)
    : CPropertySheet(Format(LoadString(IDS_SHEET_TITLE), GetModeName(settings.GetMode())), parent, firstPage)
    , m_settings(settings.Clone())
{
    // Room for both buttons, 2 * (104 + 6) = 220, is reserved even if they are switched off later,
    // as SetShowDefaultButtons can only be called after construction.
    ReserveBesideTabs(2 * (BUTTON_WIDTH + BUTTON_GAP));
    for (SettingsPage& description : pages) {
        m_ownPages.push_back(MakeSettingsPage(std::move(description)));
        m_ownPages.back()->SetModeData(*m_settings);
        AddPage(m_ownPages.back().get());
    }
}

bool CModePropertySheet::ApplyPages()
{
    if (!CPropertySheet::ApplyPages())
        return false;
    m_settings->Validate();
    return true;
}

BOOL CModePropertySheet::OnInitDialog()
{
    SetDlgItemText(IDOK, LoadString(IDS_FINISH));
    SetDlgItemText(IDCANCEL, LoadString(IDS_CANCEL));
    if (m_showsDefaultButtons)
        CreateDefaultButtons();
    return CPropertySheet::OnInitDialog();
}

void CModePropertySheet::OnUseDefault()
{
    if (!Confirm(IDS_USE_DEFAULT))
        return;
    // The clone is taken first because KeepIdentity needs the state that CopyFrom overwrites.
    // Copying in place keeps the pages' pointers to the settings valid.
    const std::unique_ptr<CModeData> before = m_settings->Clone();
    m_settings->CopyFrom(&GetDefaultModeData(m_settings->GetMode()));
    m_settings->KeepIdentity(*before);
    m_settings->Validate();
    // Only the page in front is refreshed here; the others read the settings in OnSetActive. The
    // index fits because m_ownPages and the tabs are filled in the same order.
    m_ownPages[GetActiveIndex()]->RefreshControls();
}

void CModePropertySheet::OnSetAsDefault()
{
    // Applying first stores the current entries, and an invalid one ends the command before the
    // question. The default is saved at once, so a later Cancel doesn't undo it.
    if (ApplyPages() && Confirm(IDS_SET_AS_DEFAULT))
        SaveModeDefault(*m_settings);
}

// Places the buttons at the right end of the row of tabs.
void CModePropertySheet::CreateDefaultButtons()
{
    const CRect tabs = GetTabControl()->GetRectInParent();
    // With tabs.right at 500, this button spans 396 to 500 and the other one 286 to 390.
    CRect rect(tabs.right - BUTTON_WIDTH, tabs.top, tabs.right, tabs.top + CTabCtrl::stripHeight - 2);
    const DWORD style = WS_CHILD | WS_VISIBLE | WS_TABSTOP;
    m_setAsDefault.Create(LoadString(IDS_SET_AS_DEFAULT), style, rect, this, ID_SET_AS_DEFAULT);
    rect.OffsetRect(-BUTTON_WIDTH - BUTTON_GAP, 0);
    m_useDefault.Create(LoadString(IDS_USE_DEFAULT), style, rect, this, ID_USE_DEFAULT);
    m_setAsDefault.BringWindowToTop();
    m_useDefault.BringWindowToTop();
}

bool CModePropertySheet::Confirm(UINT actionTextId)
{
    return AskUser(this, Format(LoadString(IDS_CONFIRM), LoadString(actionTextId)));
}
