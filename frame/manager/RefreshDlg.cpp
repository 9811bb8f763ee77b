#include "frame/manager/RefreshDlg.h"

#include "modules/common/Messages.h"
#include "modules/quotes/Refresh.h"
#include "platform/controls/CheckListBox.h"
#include "platform/core/Guarded.h"
#include "services/Refresher.h"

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

// Fetches the items on a worker thread, and lists those that have arrived.
class CRefreshingDlg : public CDialog {
public:
    CRefreshingDlg(std::vector<SystemDataItem> items, CWnd* owner)
        : CDialog(IDD_REFRESHING, owner)
        , m_items(std::move(items))
        , m_refresher([this](const std::stop_token& stop) { return Fetch(stop); }, NyDRefreshAbort)
    {
    }

protected:
    BOOL OnInitDialog() override
    {
        EnableDlgItem(IDC_LEAVE, false);
        m_refresher.Start(m_hWnd);
        return CDialog::OnInitDialog();
    }
    void OnOK() override {}
    void OnCancel() override { OnButton(IDC_ABANDON); }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    bool Fetch(const std::stop_token& stop)
    {
        return FetchSystemData(m_items, stop, [this](std::size_t place) {
            m_fetched.With([place](auto& places) { places.push_back(place); });
            PostMessage(CRefresher::WM_REFRESHED, CRefresher::Progress);
        });
    }

    LRESULT OnRefreshed(WPARAM event, LPARAM)
    {
        TakeFetched();
        if (event == CRefresher::Progress)
            return 0;
        SetDlgItemText(IDC_RESULT, m_done.empty() ? LoadString(IDS_NOTHING_REFRESHED) : Join(m_done, "\n"));
        SetDlgItemText(IDC_STATE, LoadString(IDS_REFRESHED));
        EnableDlgItem(IDC_LEAVE, true);
        GotoDlgCtrl(GetDlgItem(IDC_LEAVE));
        EnableDlgItem(IDC_ABANDON, false);
        return 0;
    }

    void TakeFetched()
    {
        for (const std::size_t place : m_fetched.Exchange({})) {
            m_items[place].announce();
            m_done.push_back(m_items[place].name);
        }
        SetDlgItemText(IDC_RESULT, Join(m_done, "\n"));
    }

    // Ends the dialog. Data that have already arrived are kept and used.
    void OnButton(UINT id)
    {
        m_refresher.Stop();
        TakeFetched();
        EndDialog(id == IDC_LEAVE ? IDOK : IDCANCEL);
    }

    const std::vector<SystemDataItem> m_items;
    std::vector<CString> m_done;
    // indexes in m_items of the data that have arrived, but are not yet in the dialog's list
    Guarded<std::vector<std::size_t>> m_fetched;
    // The last member, so that its thread ends before the others are destroyed.
    CRefresher m_refresher;
};

const MessageMap CRefreshingDlg::s_messages{&CDialog::s_messages,
                                            {
                                                {CRefresher::WM_REFRESHED, &CRefreshingDlg::OnRefreshed},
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
