/*
 * Lets the user tick symbol lists and sends them to a file or a mail. Both ways run through
 * Export, which passes a description of the export to the chosen target and closes the dialog if
 * the target succeeds. The rows are filled once, but each use of the ticks looks the lists up
 * again, because a list can vanish while the dialog is open.
 */
#include "modules/common/Exporting.h"
#include "modules/lists/ListExchange.h"
#include "modules/lists/editors/ListEditors.h"
#include "platform/controls/CheckListBox.h"
#include "platform/dialogs/Dialog.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_EXPORT_LISTS = 224;
constexpr UINT IDS_EXPORT_LISTS = 47406;  // 匯出自選股
constexpr UINT IDS_LIST_FILES = 62984;    // 自選股檔
constexpr int IDC_ALL = 1101, IDC_NONE = 1102, IDC_MAIL = 1103, IDC_LISTS = 26089;

class CSymbolExportDlg : public CDialog {
public:
    CSymbolExportDlg(const CVELSymbolListMgr& lists, CWnd* owner)
        : CDialog(IDD_EXPORT_LISTS, owner)
        , m_lists(lists)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override { DDX_Control(exchange, IDC_LISTS, m_box); }
    // Replaces the usual closing on OK: the dialog stays open unless the export succeeds.
    void OnOK() override { Export(ExportToFile); }

    void OnMail() { Export(ExportToMail); }
    void OnTickAll(UINT button);
    void UpdateButtons();

    template <class Target>
    void Export(Target target)
    {
        // Ticked lists may have disappeared since the buttons were last updated. Refreshing the
        // buttons then disables them, and DescribeExport isn't called without a list.
        if (GetTickedIDs().empty())
            UpdateButtons();
        else if (target(this, DescribeExport()))
            EndDialog(IDOK);
    }
    std::vector<CString> GetTickedIDs() const;
    ExportFile DescribeExport() const;

    const CVELSymbolListMgr& m_lists;
    // Position i belongs to row i of m_box, so both must be filled in step.
    std::vector<CString> m_ids;  // list IDs of the rows
    CCheckListBox m_box;
};

const MessageMap CSymbolExportDlg::s_messages{
    &CDialog::s_messages,
    {
        {Command{IDC_MAIL}, &CSymbolExportDlg::OnMail},
        {Command{IDC_ALL, IDC_NONE}, &CSymbolExportDlg::OnTickAll},
        {ControlEvent{CLBN_CHKCHANGE, IDC_LISTS}, &CSymbolExportDlg::UpdateButtons},
    }};

BOOL CSymbolExportDlg::OnInitDialog()
{
    // Attaches m_box through DoDataExchange, so it has to precede AddString.
    CDialog::OnInitDialog();
    for (const CSymbolList& list : m_lists.GetLists()) {
        m_box.AddString(list.GetDispName());
        m_ids.push_back(list.id);
    }
    UpdateButtons();
    return TRUE;
}

void CSymbolExportDlg::OnTickAll(UINT button)
{
    for (int index = 0; index < m_box.GetCount(); ++index)
        m_box.SetCheck(index, button == IDC_ALL);
    // Ticking by code sends no CLBN_CHKCHANGE, so the buttons are updated by hand.
    UpdateButtons();
}

void CSymbolExportDlg::UpdateButtons()
{
    // The cast gives both elements the type int, as the braced list needs a single type.
    for (const int button : {IDC_MAIL, int{IDOK}})
        EnableDlgItem(button, !GetTickedIDs().empty());
}

std::vector<CString> CSymbolExportDlg::GetTickedIDs() const
{
    std::vector<CString> ids;
    for (int index = 0; index < m_box.GetCount(); ++index) {
        // The list may have been deleted meanwhile by an update from the cloud
        if (m_box.GetCheck(index) && m_lists.FindList(m_ids[index]))
            ids.push_back(m_ids[index]);
    }
    return ids;
}

ExportFile CSymbolExportDlg::DescribeExport() const
{
    // At least one list must be ticked, as the first one gives the proposed file name. FindList
    // can't return null for it, since GetTickedIDs has just found it.
    const std::vector<CString> ids = GetTickedIDs();
    // The lambda holds its own copy of the IDs, so the target can call it after this method has
    // returned. It refers to the list manager, which must still exist then.
    return {IDS_EXPORT_LISTS, ProposeFileName(m_lists.FindList(ids.front())->name, "velsl"),
            LoadString(IDS_LIST_FILES) + "(*.velsl)|*.velsl||",
            [&lists = m_lists, ids](const Path& file) { return ExportSymbolLists(lists, ids, file); }};
}

}  // namespace

void DoSymbolExportUI(const CVELSymbolListMgr& lists, CWnd* owner)
{
    CSymbolExportDlg(lists, owner).DoModal();
}
