#include "frame/manager/RefreshDlg.h"

#include "modules/common/Messages.h"
#include "platform/controls/CheckListBox.h"

namespace {

constexpr UINT IDD_REFRESH_ITEMS = 382;
constexpr UINT IDD_REFRESH = 383;
constexpr UINT IDD_REFRESHING = 384;
constexpr int IDC_CHECK_ALL = 6674, IDC_ITEMS = 6675;
constexpr int IDC_TABS = 6639, IDC_UPDATE = 6677;
constexpr int IDC_LEAVE = 6678, IDC_ABANDON = 6679, IDC_STATE = 6680, IDC_RESULT = 6681;

constexpr UINT IDS_FIRST_TAB = 37122;          // 系統設定, 商品資料, 商品分類
constexpr UINT IDS_REFRESHED = 37125;          // 已更新資料
constexpr UINT IDS_NOTHING_CHOSEN = 37126;     // 請選擇更新項目
constexpr UINT IDS_NOTHING_REFRESHED = 37130;  // 無更新項目

// Refreshes one item at each tick of a timer, so that it paints and can be abandoned between them.
class CRefreshingDlg : public CDialog {
public:
    CRefreshingDlg(std::vector<SystemDataItem> items, CWnd* owner)
        : CDialog(IDD_REFRESHING, owner)
        , m_items(std::move(items))
    {
    }

protected:
    BOOL OnInitDialog() override
    {
        EnableDlgItem(IDC_LEAVE, false);
        SetTimer(STEP_TIMER, STEP_MS);
        return CDialog::OnInitDialog();
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT STEP_TIMER = 1, STEP_MS = 10;

    void OnTimer()
    {
        const SystemDataItem& item = m_items.at(m_next++);
        if (item.Refresh())
            m_done.push_back(item.name);
        SetDlgItemText(IDC_RESULT, Join(m_done, "\n"));
        if (m_next < m_items.size())
            return;
        if (m_done.empty())
            SetDlgItemText(IDC_RESULT, LoadString(IDS_NOTHING_REFRESHED));
        KillTimer(STEP_TIMER);
        SetDlgItemText(IDC_STATE, LoadString(IDS_REFRESHED));
        EnableDlgItem(IDC_LEAVE, true);
        GotoDlgCtrl(GetDlgItem(IDC_LEAVE));
        EnableDlgItem(IDC_ABANDON, false);
    }

    void OnButton(UINT id) { EndDialog(id == IDC_LEAVE ? IDOK : IDCANCEL); }

    const std::vector<SystemDataItem> m_items;  // never empty
    std::size_t m_next = 0;
    std::vector<CString> m_done;
};

const MessageMap CRefreshingDlg::s_messages{&CDialog::s_messages,
                                            {
                                                {WM_TIMER, &CRefreshingDlg::OnTimer},
                                                {Command{IDC_LEAVE, IDC_ABANDON}, &CRefreshingDlg::OnButton},
                                            }};

}  // namespace

const MessageMap CRefreshSymbolDlg::s_messages{&CDialog::s_messages,
                                               {{Command{IDC_CHECK_ALL}, &CRefreshSymbolDlg::OnCheckAll}}};

void CRefreshSymbolDlg::Fill(SystemDataKind kind)
{
    m_items = GetSystemDataItems(kind);
    for (const SystemDataItem& item : m_items)
        GetDlgItemAs<CCheckListBox>(IDC_ITEMS)->AddString(item.name);
    OnCheckAll();
}

std::vector<SystemDataItem> CRefreshSymbolDlg::CollectChecked() const
{
    std::vector<SystemDataItem> checked;
    for (int index = 0; index < std::ssize(m_items); ++index) {
        if (GetDlgItemAs<CCheckListBox>(IDC_ITEMS)->GetCheck(index))
            checked.push_back(m_items[index]);
    }
    return checked;
}

void CRefreshSymbolDlg::OnCheckAll()
{
    for (int index = 0; index < std::ssize(m_items); ++index)
        GetDlgItemAs<CCheckListBox>(IDC_ITEMS)->SetCheck(index, BST_CHECKED);
}

const MessageMap CRefreshDlg::s_messages{&CDialog::s_messages,
                                         {
                                             {Notification{TCN_SELCHANGE, IDC_TABS}, &CRefreshDlg::ShowChosenPage},
                                             {Command{IDC_UPDATE}, &CRefreshDlg::OnUpdate},
                                         }};

CRefreshDlg::CRefreshDlg(CWnd* owner)
    : CDialog(IDD_REFRESH, owner)
{
}

BOOL CRefreshDlg::OnInitDialog()
{
    CRect place = GetDlgItemRect(IDC_TABS);
    Tabs().AdjustRect(FALSE, &place);
    for (int index = 0; CRefreshSymbolDlg & page : m_pages) {
        Tabs().InsertItem(index, LoadString(IDS_FIRST_TAB + index));
        page.Create(IDD_REFRESH_ITEMS, this);
        page.MoveWindow(place);
        page.Fill(static_cast<SystemDataKind>(index++));
    }
    Tabs().SetCurSel(0);
    ShowChosenPage();
    return CDialog::OnInitDialog();
}

void CRefreshDlg::ShowChosenPage()
{
    for (int index = 0; CRefreshSymbolDlg & page : m_pages)
        page.ShowWindow(index++ == Tabs().GetCurSel() ? SW_SHOW : SW_HIDE);
}

void CRefreshDlg::OnUpdate()
{
    if (auto items = m_pages.at(Tabs().GetCurSel()).CollectChecked(); items.empty())
        ShowMessageBoxById(this, IDS_NOTHING_CHOSEN);
    else
        CRefreshingDlg(std::move(items), this).DoModal();
}

CTabCtrl& CRefreshDlg::Tabs() const
{
    return *GetDlgItemAs<CTabCtrl>(IDC_TABS);
}
