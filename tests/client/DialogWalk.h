#pragma once

#include "tests/client/Tour.h"

class CFileDialog;

CString WithoutDigits(CString text);

// Works each dialog that comes up as its user would: fills it, presses every button and link on each of its pages,
// confirms it and gives it up. What opens from a dialog is worked in the same way.
class CDialogWalk : public CTour {
public:
    // Opens the dialog again and again until nothing in it is left to do. A modeless dialog is worked too.
    void Walk(cstr name, const std::function<void()>& open);

    // Presses every button of a part of the client, and chooses every entry of the menus that its lists have. `show`
    // brings it back after what took it away.
    void WalkView(cstr name, const std::function<CWnd*()>& show);

    void PressBars(cstr name, const std::function<CWnd*()>& show);  // presses only the tool bars of the view

    ~CDialogWalk() override;  // reports the buttons that were never enabled

protected:
    void OnModal(CWnd& window) override;
    void OnWindow(CWnd& window) override;

private:
    struct Progress {
        std::set<CString> pressed;
        std::vector<HWND> switched;       // check boxes of this page that were switched on
        std::map<CString, int> turns;     // how often a button was pressed that leads to more than one visit can do
        std::map<CString, CString> grey;  // buttons that could not be pressed yet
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

    std::map<CString, Progress> m_progress;  // progress by kind of dialog
    std::set<CString> m_kinds;               // kinds of lists and tool bar buttons that were tried
    std::set<CString> m_confirmed;           // confirmed dialogs, with what has opened them
    std::set<CString> m_refused;             // dialogs that could not be confirmed the first time
    std::set<CString> m_declined;            // questions that were answered with No once
    bool m_isUnfinished = false;             // true: what was opened since has more to do, and must be opened again
    CString m_opener;                        // the command or button that was used last
    CString m_lastMessage;
};
