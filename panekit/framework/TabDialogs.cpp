#include "panekit/framework/TabDialogs.h"

#include "platform/controls/Button.h"
#include "platform/controls/ListBox.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_TAB_ORDER = 217;
constexpr UINT IDD_TAB_NAME = 221;
constexpr UINT IDD_TAB_ROTATION = 25183;
constexpr UINT IDS_NAME_TAKEN = 59325;  // 頁籤重覆命名
constexpr UINT IDS_NAME_EMPTY = 59326;  // 名稱不可為空白
constexpr UINT IDI_UP = 7165;
constexpr UINT IDI_DOWN = 7166;

class CTabReNameDlg : public CDialog {
public:
    CTabReNameDlg(CWnd* owner, cstr name, const std::vector<CString>& taken)
        : CDialog(IDD_TAB_NAME, owner)
        , m_name(name)
        , m_oldName(name)
        , m_taken(taken)
    {
    }

    CString m_name;

private:
    static constexpr int IDC_NAME = 1121;

    void DoDataExchange(CDataExchange* exchange) override
    {
        DDX_Text(exchange, IDC_NAME, m_name);
        if (!exchange->m_bSaveAndValidate || m_name == m_oldName)
            return;
        m_name = Trimmed(m_name);
        if (m_name.empty())
            exchange->Fail(LoadString(IDS_NAME_EMPTY));
        else if (std::ranges::count(m_taken, m_name) > 0)
            exchange->Fail(LoadString(IDS_NAME_TAKEN));
    }

    const CString m_oldName;
    const std::vector<CString>& m_taken;
};

class CChangeColOrderDlg : public CDialog {
public:
    CChangeColOrderDlg(CWnd* owner, const std::vector<CString>& titles, TabRenaming renaming)
        : CDialog(IDD_TAB_ORDER, owner)
        , m_renaming(renaming)
    {
        for (cstr title : titles)
            m_tabs.push_back({static_cast<int>(m_tabs.size()), title});
    }

    std::vector<OrderedTab> m_tabs;

private:
    static constexpr int IDC_TABS = 26089, IDC_UP = 1101, IDC_DOWN = 1102, IDC_RENAME = 1103;

    BOOL OnInitDialog() override
    {
        GetDlgItemAs<CButton>(IDC_UP)->SetIconId(IDI_UP);
        GetDlgItemAs<CButton>(IDC_DOWN)->SetIconId(IDI_DOWN);
        if (m_renaming == TabRenaming::NotOffered)
            GetDlgItem(IDC_RENAME)->ShowWindow(SW_HIDE);
        Fill(0);
        return CDialog::OnInitDialog();
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnMove(UINT button)
    {
        const int from = List().GetCurSel();
        const int to = from + (button == IDC_UP ? -1 : 1);
        if (from < 0 || to < 0 || to >= std::ssize(m_tabs))
            return;
        std::swap(m_tabs[from], m_tabs[to]);
        List().SetFocus();
        Fill(to);
    }

    void OnRename()
    {
        const int index = List().GetCurSel();
        if (index < 0)
            return;
        std::vector<CString> taken;
        for (const OrderedTab& tab : m_tabs)
            taken.push_back(tab.title);
        if (const auto name = AskTabName(this, m_tabs[index].title, taken)) {
            m_tabs[index].title = *name;
            Fill(index);
        }
    }

    CListBox& List() const { return *GetDlgItemAs<CListBox>(IDC_TABS); }

    void Fill(int selected)
    {
        List().ResetContent();
        for (const OrderedTab& tab : m_tabs)
            List().AddString(tab.title);
        List().SetCurSel(selected);
        UpdateButtons();
    }

    void UpdateButtons()
    {
        EnableDlgItem(IDC_UP, List().GetCurSel() > 0);
        EnableDlgItem(IDC_DOWN, List().GetCurSel() < std::ssize(m_tabs) - 1);
    }

    const TabRenaming m_renaming;
};

const MessageMap CChangeColOrderDlg::s_messages{
    &CDialog::s_messages,
    {
        {Command{IDC_UP, IDC_DOWN}, &CChangeColOrderDlg::OnMove},
        {Command{IDC_RENAME}, &CChangeColOrderDlg::OnRename},
        {ControlEvent{LBN_SELCHANGE, IDC_TABS}, &CChangeColOrderDlg::UpdateButtons},
    }};

class CSetMultiPageRotateDlg : public CDialog {
public:
    CSetMultiPageRotateDlg(CWnd* owner, TabRotation rotation)
        : CDialog(IDD_TAB_ROTATION, owner)
        , m_rotation{rotation.isOn, std::clamp(rotation.secs, MIN_SECS, MAX_SECS)}
    {
    }

    TabRotation m_rotation;

private:
    static constexpr int IDC_OFF = 1196, IDC_SECS = 1121, IDC_SPIN = 26109;
    static constexpr int MIN_SECS = 3, MAX_SECS = 180;

    void DoDataExchange(CDataExchange* exchange) override
    {
        if (!exchange->m_bSaveAndValidate)
            GetDlgItemAs<CSpinButtonCtrl>(IDC_SPIN)->SetRange(MIN_SECS, MAX_SECS);
        int choice = m_rotation.isOn;
        DDX_Radio(exchange, IDC_OFF, choice);
        m_rotation.isOn = choice == 1;
        DDX_Text(exchange, IDC_SECS, m_rotation.secs);
        DDV_MinMaxInt(exchange, m_rotation.secs, MIN_SECS, MAX_SECS);
    }
};

}  // namespace

std::optional<CString> AskTabName(CWnd* owner, cstr name, const std::vector<CString>& taken)
{
    CTabReNameDlg dialog(owner, name, taken);
    return dialog.DoModal() == IDOK ? std::optional(dialog.m_name) : std::nullopt;
}

std::optional<std::vector<OrderedTab>> AskTabOrder(CWnd* owner, const std::vector<CString>& titles,
                                                   TabRenaming renaming)
{
    CChangeColOrderDlg dialog(owner, titles, renaming);
    return dialog.DoModal() == IDOK ? std::optional(dialog.m_tabs) : std::nullopt;
}

std::optional<TabRotation> AskTabRotation(CWnd* owner, TabRotation rotation)
{
    CSetMultiPageRotateDlg dialog(owner, rotation);
    return dialog.DoModal() == IDOK ? std::optional(dialog.m_rotation) : std::nullopt;
}
