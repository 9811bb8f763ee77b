#pragma once

#include "tests/client/Tour.h"

class CFileDialog;

CString WithoutDigits(CString text);

// CDialogWalk tries each dialog that opens, as a user would. It fills in the fields, presses every button and link on
// each page, confirms the dialog the first time and cancels it later. Dialogs that open meanwhile are tried in the same
// way.
class CDialogWalk : public CTour {
public:
    // Opens the dialog again and again until nothing in it is left to do. It may also be modeless.
    void Walk(cstr name, const std::function<void()>& open);

    // Presses every button of a part of the client, and chooses every entry of the menus that its lists have. `show`
    // brings this part back when a command has closed it.
    void WalkView(cstr name, const std::function<CWnd*()>& show);

    // tries only the tool bars of the window that `show` returns
    void PressBars(cstr name, const std::function<CWnd*()>& show);

    ~CDialogWalk() override;  // reports the buttons that were never enabled

protected:
    void OnModal(CWnd& window) override;
    void OnWindow(CWnd& window) override;

private:
    struct Progress {
        std::set<CString> pressed;
        std::vector<HWND> switched;       // check boxes that the walk has ticked, and must clear again
        std::map<CString, int> turns;     // how often each button was pressed that needs several visits
        std::map<CString, CString> grey;  // buttons that were disabled so far
    };

    void ChooseFromMenus(cstr name, const std::function<CWnd*()>& show);
    void Answer(CWnd& message);
    void Work(CWnd& dialog);
    static void ChooseFile(CFileDialog& dialog);
    static void Fill(CWnd& dialog);
    static std::vector<CWnd*> FindLeft(const CWnd& dialog, const Progress& progress, bool isConfirmed);
    static CWnd* FindNext(CWnd& dialog, const Progress& progress, bool isConfirmed);
    static bool TurnPage(CWnd& dialog, std::set<CString>& seen);
    void Press(CWnd& dialog, CWnd& control, Progress& progress);
    void Leave(CWnd& dialog, cstr answer, Progress& progress);
    void ExpectEnd(HWND dialog, std::chrono::steady_clock::time_point limit, std::function<void(CWnd& still)> refuse);

    std::map<CString, Progress> m_progress;  // what was already tried in each kind of dialog
    std::set<CString> m_kinds;               // kinds of lists and tool bar buttons that were tried
    std::set<CString> m_confirmed;           // dialogs that were confirmed, with the command that opened them
    // dialogs that did not close with OK; the second time this counts as a fault
    std::set<CString> m_refused;
    std::set<CString> m_declined;  // questions that were answered with No, and get a Yes the next time
    bool m_isUnfinished = false;   // true: a dialog has closed before everything in it was tried
    // the command or button that was tried last, and so has opened the next dialog
    CString m_opener;
    CString m_lastMessage;
};
