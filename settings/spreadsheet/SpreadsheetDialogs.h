#pragma once

#include "platform/dialogs/Dialog.h"
#include "settings/spreadsheet/MgrDde.h"

// SpreadsheetCommand: entries of the menu for the user's spreadsheet program.
namespace SpreadsheetCommand {
enum : UINT { Quotes = 6427, Bars = 6428, History = 6429, Series = 26047 };
}

// A dialog whose OK makes a link or writes a file. It stays open when that fails, and while it waits for data.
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
    virtual bool IsOnItsWay() const { return false; }  // true: data that Send has asked for are still to come
    void OnOK() final;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    std::optional<CString> AskSymbol();  // the symbol in the field; nullopt: the user gave up
    void FillFrequencies(int chosen) const;
    int GetFrequency() const;
    void SetDates() const;  // proposes the last year
    std::pair<int, int> GetDates() const;

    CMgrDde& m_links;

private:
    void StartWaiting();
    void OnTimer(UINT_PTR id);
    void EnableAllBut(int id, bool enable) const;

    CString m_okText;  // the OK button's text, which changes during the wait
};
