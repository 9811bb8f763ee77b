/*
 * Lets the user change the print settings in a CPrintInfo and asks for a file name when the target
 * is a PDF. The dialog fills its controls from that object and writes back only in OnOK, so
 * cancelling leaves it as it was. CPrinterChoice takes over the dialog's printer list and
 * refreshes the lines below it. Both rely on the same order: first the printers as in m_printers,
 * then the PDF entry. From OnOK on, an empty printer name stands for PDF.
 */
#include "platform/printing/PrintDialog.h"

#include "platform/controls/ComboBox.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/resources/Resources.h"
#include "platform/system/PrinterStatus.h"

namespace {

constexpr UINT IDD_PRINT = 8433;
constexpr UINT IDS_PDF_FILE = 20210;            // PDF 檔案
constexpr UINT IDS_PRINTER_STATE_BASE = 46750;  // 就緒, 列印中, 已停止
constexpr int IDC_STATE = 46760, IDC_MODEL = 46761, IDC_LOCATION = 46762, IDC_DESCRIPTION = 46763;
constexpr int IDC_PRINTER = 1139, IDC_COPIES = 1154, IDC_PORTRAIT = 8431, IDC_LANDSCAPE = 8432;
// ids of the radio buttons for what to print, in the order of PrintRange
constexpr int rangeButtons[] = {1056, 1058, 1057};
constexpr int mostCopies = 999;

// The list of printers. The lines below it describe the chosen one. The object is deleted with its window.
class CPrinterChoice : public CComboBox {
public:
    static void Attach(CWnd& dialog, const std::vector<CString>& printers, cstr chosen);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Because of this the object must come from `new`, as in Attach, and nobody else may delete
    // it.
    void PostNcDestroy() override { delete this; }
    void ShowStatus();
};

const MessageMap CPrinterChoice::s_messages{&CComboBox::s_messages,
                                            {{ReflectedEvent{CBN_SELCHANGE}, &CPrinterChoice::ShowStatus}}};

void CPrinterChoice::Attach(CWnd& dialog, const std::vector<CString>& printers, cstr chosen)
{
    auto* choice = new CPrinterChoice;
    choice->SubclassDlgItem(IDC_PRINTER, &dialog);
    for (cstr name : printers)
        choice->AddString(name);
    choice->AddString(LoadString(IDS_PDF_FILE));
    // A name that is not found, such as the empty one left by a PDF, selects entry 0: the first
    // printer, or the PDF entry if there are no printers.
    const auto last = std::ranges::find(printers, chosen);
    choice->SetCurSel(last == printers.end() ? 0 : static_cast<int>(last - printers.begin()));
    // Windows sends no CBN_SELCHANGE for a selection made by the program, so the lines are filled
    // by hand.
    choice->ShowStatus();
}

void CPrinterChoice::ShowStatus()
{
    const bool isPdfFile = GetCurSel() == GetCount() - 1;
    const PrinterStatus status = isPdfFile
                                     ? PrinterStatus{PrinterStatus::State::Ready, LoadString(IDS_PDF_FILE), "", ""}
                                     : GetPrinterStatus(GetLBText(GetCurSel()));
    CWnd& dialog = *GetParent();
    // The state's number is added to the first id, so the strings must stand in the order of
    // PrinterStatus::State.
    dialog.SetDlgItemText(IDC_STATE, LoadString(IDS_PRINTER_STATE_BASE + static_cast<UINT>(status.state)));
    dialog.SetDlgItemText(IDC_MODEL, status.model);
    dialog.SetDlgItemText(IDC_LOCATION, status.location);
    dialog.SetDlgItemText(IDC_DESCRIPTION, status.description);
}

}  // namespace

CPrintDialog::CPrintDialog(CPrintInfo& info, CWnd* parent)
    : CDialog(IDD_PRINT, parent)
    , m_info(info)
{
}

BOOL CPrintDialog::OnInitDialog()
{
    CDialog::OnInitDialog();
    CPrinterChoice::Attach(*this, m_printers, m_info.settings.printer);

    for (const PrintRange range : {PrintRange::All, PrintRange::CurrentPage, PrintRange::Selection}) {
        EnableDlgItem(rangeButtons[static_cast<int>(range)], std::ranges::count(m_info.offeredRanges, range) > 0);
        CheckDlgButton(rangeButtons[static_cast<int>(range)], range == m_info.range);
    }
    // CheckRadioButton clears every button between the two ids, so these must stay next to each
    // other.
    CheckRadioButton(IDC_PORTRAIT, IDC_LANDSCAPE, m_info.settings.landscape ? IDC_LANDSCAPE : IDC_PORTRAIT);
    SetDlgItemInt(IDC_COPIES, m_info.settings.copies);
    return TRUE;
}

void CPrintDialog::OnOK()
{
    const size_t printer = GetDlgItemAs<CComboBox>(IDC_PRINTER)->GetCurSel();
    // With three printers, positions 0 to 2 name one. Position 3 is the PDF entry and gives an
    // empty name, as would -1, which is huge as a size_t.
    m_info.settings.printer = printer < m_printers.size() ? m_printers[printer] : CString();
    m_info.settings.landscape = IsDlgButtonChecked(IDC_LANDSCAPE);
    // An entry of 0 becomes 1, and 5000 becomes 999.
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
    CFileDialog dialog(FALSE, "pdf", ProposeFileName(info.title, "pdf"), OFN_OVERWRITEPROMPT,
                       LoadString(IDS_PDF_FILE) + " (*.pdf)|*.pdf|", owner);
    if (dialog.DoModal() != IDOK)
        return false;
    // Set only here, so after cancelling the earlier value remains.
    info.settings.pdfFile = dialog.GetPathName();
    return true;
}
