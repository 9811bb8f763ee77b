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

    void PressBars(cstr name, const std::function<CWnd*()>& show);  // presses only the tool bars of the view

    ~CDialogWalk() override;  // reports the buttons that were never enabled

protected:
    void OnModal(CWnd& window) override;
    void OnWindow(CWnd& window) override;

private:
    struct Progress {
        std::set<CString> pressed;
        std::vector<HWND> switched;       // check boxes of this page that the walk has switched on
        std::map<CString, int> turns;     // how often a button was pressed that needs more than one visit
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

    std::map<CString, Progress> m_progress;  // the walk's progress in each kind of dialog
    std::set<CString> m_kinds;               // kinds of lists and tool bar buttons that were tried
    std::set<CString> m_confirmed;           // dialogs that were confirmed, with the command that opened them
    std::set<CString> m_refused;             // dialogs that could not be confirmed the first time
    std::set<CString> m_declined;            // questions that were answered with No once
    bool m_isUnfinished = false;             // true: a dialog that has closed needs another visit
    CString m_opener;                        // the command or button that was used last, which opens the next dialog
    CString m_lastMessage;
};
