#pragma once

#include "platform/dialogs/Dialog.h"
#include "settings/spreadsheet/MgrDde.h"

// What the menu offers for the user's spreadsheet program.
namespace SpreadsheetCommand {
enum : UINT { Quotes = 6427, Bars = 6428, History = 6429, Series = 26047 };
}

// A dialog whose OK makes a link or writes a file. It stays open when that fails.
class CSpreadsheetDlg : public CDialog {
public:
    // Null for another command.
    static std::unique_ptr<CSpreadsheetDlg> Make(UINT command, CMgrDde& links, CWnd* owner);

protected:
    CSpreadsheetDlg(UINT templateId, CMgrDde& links, CWnd* owner)
        : CDialog(templateId, owner)
        , m_links(links)
    {
    }

    virtual Result<> Send() = 0;
    void OnOK() final;

    std::optional<CString> AskSymbol();  // that of the field; nothing: the user gave up
    void FillFrequencies(int chosen) const;
    int GetFrequency() const;
    void SetDates() const;  // the last year
    std::pair<int, int> GetDates() const;

    CMgrDde& m_links;
};
