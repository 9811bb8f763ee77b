#pragma once

#include "platform/dialogs/Dialog.h"
#include "settings/spreadsheet/MgrDde.h"

// SpreadsheetCommand: commands in the menu for the user's spreadsheet program.
namespace SpreadsheetCommand {
enum : UINT { Quotes = 6427, Bars = 6428, History = 6429, Series = 26047 };
}

// A dialog whose OK button makes a live link or writes a file. It stays open if that fails, and while it waits for
// data.
class CSpreadsheetDlg : public CDialog {
public:
    // Makes the dialog for `command`, a SpreadsheetCommand. Returns null for any other.
    static std::unique_ptr<CSpreadsheetDlg> Make(UINT command, CMgrDde& links, CWnd* owner);

protected:
    CSpreadsheetDlg(UINT templateId, CMgrDde& links, CWnd* owner)
        : CDialog(templateId, owner)
        , m_links(links)
    {
    }

    virtual Result<> Send() = 0;
    virtual bool IsOnItsWay() const { return false; }  // true while Send waits for data from the server
    void OnOK() final;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    std::optional<CString> AskSymbol();  // returns the symbol in the text field, or nothing if the user gives up
    void FillFrequencies(int chosen) const;
    int GetFrequency() const;
    void SetDates() const;  // proposes the last 365 days
    std::pair<int, int> GetDates() const;

    CMgrDde& m_links;

private:
    void StartWaiting();
    void OnTimer(UINT_PTR id);
    void EnableAllBut(int id, bool enable) const;

    CString m_okText;  // the OK button's text, which changes during the wait
};
