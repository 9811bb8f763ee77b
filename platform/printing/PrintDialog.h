#pragma once

#include "platform/dialogs/Dialog.h"
#include "platform/printing/Printing.h"

// Lets the user choose printer, range, orientation and copies. The last printer of the list is a PDF file: then
// `printer` is empty.
class CPrintDialog : public CDialog {
public:
    CPrintDialog(CPrintInfo& info, CWnd* parent);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;

private:
    CPrintInfo& m_info;
    std::vector<CString> m_printers = GetPrinterNames();
};

// Asks for the name of the PDF file unless a printer is chosen. False: the user has cancelled.
bool AskForPdfFile(CPrintInfo& info, CWnd* owner);
