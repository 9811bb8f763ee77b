#include "platform/printing/PrintDialog.h"

#include "platform/controls/ComboBox.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_PRINT = 8433;
constexpr UINT IDS_PDF_FILE = 20210;  // PDF 檔案
constexpr int IDC_PRINTER = 1139, IDC_COPIES = 1154, IDC_PORTRAIT = 8431, IDC_LANDSCAPE = 8432;
constexpr int rangeButtons[] = {1056, 1058, 1057};  // by PrintRange
constexpr int mostCopies = 999;

}  // namespace

CPrintDialog::CPrintDialog(CPrintInfo& info, CWnd* parent)
    : CDialog(IDD_PRINT, parent)
    , m_info(info)
{
}

BOOL CPrintDialog::OnInitDialog()
{
    CDialog::OnInitDialog();
    auto* printers = GetDlgItemAs<CComboBox>(IDC_PRINTER);
    for (cstr name : m_printers)
        printers->AddString(name);
    printers->AddString(LoadString(IDS_PDF_FILE));
    const auto last = std::ranges::find(m_printers, m_info.settings.printer);
    printers->SetCurSel(last == m_printers.end() ? 0 : static_cast<int>(last - m_printers.begin()));

    for (const PrintRange range : {PrintRange::All, PrintRange::CurrentPage, PrintRange::Selection}) {
        EnableDlgItem(rangeButtons[static_cast<int>(range)], std::ranges::count(m_info.offeredRanges, range) > 0);
        CheckDlgButton(rangeButtons[static_cast<int>(range)], range == m_info.range);
    }
    CheckRadioButton(IDC_PORTRAIT, IDC_LANDSCAPE, m_info.settings.landscape ? IDC_LANDSCAPE : IDC_PORTRAIT);
    SetDlgItemInt(IDC_COPIES, m_info.settings.copies);
    return TRUE;
}

void CPrintDialog::OnOK()
{
    const size_t printer = GetDlgItemAs<CComboBox>(IDC_PRINTER)->GetCurSel();
    m_info.settings.printer = printer < m_printers.size() ? m_printers[printer] : CString();
    m_info.settings.landscape = IsDlgButtonChecked(IDC_LANDSCAPE);
    m_info.settings.copies = std::clamp(GetDlgItemInt(IDC_COPIES), 1, mostCopies);
    for (const PrintRange range : m_info.offeredRanges) {
        if (IsDlgButtonChecked(rangeButtons[static_cast<int>(range)]))
            m_info.range = range;
    }
    CDialog::OnOK();
}

bool AskForPdfFile(CPrintInfo& info, CWnd* owner)
{
    if (!info.settings.printer.empty())
        return true;
    CFileDialog dialog(FALSE, "pdf", info.title, OFN_OVERWRITEPROMPT, LoadString(IDS_PDF_FILE) + " (*.pdf)|*.pdf|",
                       owner);
    if (dialog.DoModal() != IDOK)
        return false;
    info.settings.pdfFile = dialog.GetPathName();
    return true;
}
