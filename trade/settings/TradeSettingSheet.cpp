/*
 * Runs a modal property sheet on its own copy of the trade settings. Run fills the copy, and the
 * pages reach it through their sheet, so they all edit the same object and Cancel has nothing to
 * undo. After OK, the copy replaces the settings in DealMgr and is saved. The button for the
 * defaults changes only the copy, too, and then lets the open pages load it again. Pages have to
 * be added before Run opens the dialog.
 */
#include "trade/settings/TradeSettingSheet.h"

#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"

namespace {

constexpr UINT IDS_ARE_YOU_SURE = 36044;      // 確定%s嗎?
constexpr UINT IDS_RESTORE_DEFAULTS = 62892;  // 還原系統預設值
constexpr UINT IDS_NOT_SAVED = 45966;         // 無法儲存設定，變更只在登出前有效。

constexpr UINT IDC_DEFAULTS = 5052;

}  // namespace

CTradePriceSetting& CTradeSettingTabBase::GetSetting() const
{
    return static_cast<CTradeSettingSheet*>(GetSheet())->GetSetting();
}

BOOL CTradeSettingTabBase::OnInitDialog()
{
    CPropertyPage::OnInitDialog();
    LoadFromSetting();
    return TRUE;
}

const MessageMap CTradeSettingSheet::s_messages{&CPropertySheet::s_messages,
                                                {
                                                    {Command{IDC_DEFAULTS}, &CTradeSettingSheet::OnDefaults},
                                                }};

CTradeSettingSheet::CTradeSettingSheet(UINT captionId, UINT defaultsCaptionId, CWnd& owner)
    : CPropertySheet(captionId, &owner)
    , m_defaultsCaption(LoadString(defaultsCaptionId))
{
    ReserveBesideTabs(GetDefaultsWidth());
}

// Opens the dialog and saves the settings, but only if the same user is still logged in.
void CTradeSettingSheet::Run()
{
    CSingleDBChecker guard;
    if (!DealMgr()->GetTradeSetting() || !guard.Check(GetIntendedParent()))
        return;
    m_setting = *DealMgr()->GetTradeSetting();
    // The path of the file identifies the user. If it has changed when the dialog closes, the
    // edits belong to somebody else's settings and are dropped.
    const Path file = DealMgr()->GetTradeSettingFile();
    if (DoModal() == IDOK && DealMgr()->GetTradeSettingFile() == file) {
        *DealMgr()->GetTradeSetting() = m_setting;
        // The new settings are active by now, so if saving fails they still apply until logout.
        if (!DealMgr()->SaveTradeSetting())
            ShowMessageBoxById(GetIntendedParent(), IDS_NOT_SAVED, MB_ICONEXCLAMATION);
    }
}

void CTradeSettingSheet::Add(std::unique_ptr<CTradeSettingTabBase> page)
{
    AddPage(m_tabs.emplace_back(std::move(page)).get());
}

BOOL CTradeSettingSheet::OnInitDialog()
{
    const BOOL needsFocus = CPropertySheet::OnInitDialog();
    const CRect tabs = GetDlgItemRect(tabControlId);
    m_defaults.Create(m_defaultsCaption, WS_CHILD | WS_VISIBLE | WS_TABSTOP,
                      {tabs.right - GetDefaultsWidth(), tabs.top, tabs.right, tabs.top + CTabCtrl::stripHeight - 2},
                      this, IDC_DEFAULTS);
    // The button lies over the right end of the tab control, so it has to be in front of it.
    m_defaults.BringWindowToTop();
    return needsFocus;
}

// Chooses a page by Alt and the letter in its tab.
BOOL CTradeSettingSheet::PreTranslateMessage(MSG* message)
{
    for (int index = 0; message->message == WM_SYSKEYDOWN && index < GetPageCount(); ++index) {
        if (message->wParam == static_cast<WPARAM>(AccessKeyOf(GetTabControl()->GetItemText(index)))) {
            SetActivePage(index);
            return TRUE;
        }
    }
    return CPropertySheet::PreTranslateMessage(message);
}

void CTradeSettingSheet::OnDefaults()
{
    if (velShowMessage(this, IDS_ARE_YOU_SURE, MB_YESNO | MB_ICONQUESTION, LoadString(IDS_RESTORE_DEFAULTS)) != IDYES)
        return;
    RestoreDefaults();
    // A page without a window has no controls to fill yet. It reads the changed copy later, in its
    // OnInitDialog.
    for (const auto& page : m_tabs) {
        if (page->m_hWnd)
            page->LoadFromSetting();
    }
}

// The constructor reserves this width and OnInitDialog gives it to the button, so the two always
// match.
int CTradeSettingSheet::GetDefaultsWidth() const
{
    return GetThemeFont().GetTextWidth(m_defaultsCaption) + 2 * Measure::groupGap;
}
