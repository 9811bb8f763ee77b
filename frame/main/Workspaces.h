#pragma once

#include "platform/menus/Menu.h"
#include "platform/windows/CmdTarget.h"

class CListID;
class CMainFrame;
class CToolMgr;

// The numbered work-spaces of one main frame, one of them shown, and the page that each holds.
class CWorkspaces : public CCmdTarget {
public:
    static constexpr int OPEN_QUIETLY = 2;  // a failure shows no message

    explicit CWorkspaces(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    // Life
    void OpenAll();
    void OnLoggedIn() {}
    bool SaveModified() { return true; }
    void SaveLastPages() {}
    void CloseAll() {}

    int GetCurrent() const { return m_current; }
    bool Switch(int workspace);  // false: there is no such work-space

    // Pages
    bool CanOpen(cstr) const { return false; }
    bool OpenPageUrl(cstr, int) { return false; }
    bool ShowsPage() const { return false; }
    CMenu MakeHistoryMenu(UINT) const { return {}; }
    void FillRecentPages(CMenu&) const {}

    // The active pane
    CToolMgr* GetToolMgr() { return nullptr; }
    CString GetCurrentSymbol() const { return {}; }
    CString WithPageSymbol(cstr url) const { return url; }
    CString WithActiveList(cstr symbol) const { return symbol; }
    bool IsQuoteTableActive() const { return false; }
    bool ShowSymbol(cstr) { return false; }
    void ShowList(const CListID&) {}
    bool RunTypedCommand(cstr) { return false; }
    void OnEscape() {}

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSwitch(UINT command);

    CMainFrame& m_frame;
    int m_current = -1;
};
