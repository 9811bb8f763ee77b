#pragma once

#include "platform/frames/DockingPane.h"

class CFuncTreeDlg;
class CRegConfig;
class CvelDoc;
struct MenuEntry;

// The help pane of a main frame. The user opens it for web pages or for all other pages, and it is visible only while
// the frame shows a page of that sort. The frame offers every command to this class.
class CKeloPaneManager : public CXTPDockingPaneManager {
public:
    CKeloPaneManager();
    ~CKeloPaneManager() override;

    BOOL Install(CWnd* frame, std::function<std::vector<MenuEntry>()> getMenus);
    void LoadState(const CRegConfig& reg, cstr section);
    void SaveState(const CRegConfig& reg, cstr section);

    // Shows or hides the help pane, as the user wants it for the page in `document`. Null: the frame shows no page.
    void OnPageUrl(const CvelDoc* document);
    void Rebuild();  // fills the help pane again after the menus have changed

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    enum class Mode { Closed, Pages, Web };  // the settings store these numbers

    void OnToggle(UINT command);
    void OnUpdateToggle(CCmdUI* item);

    void NoteUsersClosing();
    void Show(bool isShown);

    const std::unique_ptr<CFuncTreeDlg> m_directory;
    std::function<std::vector<MenuEntry>()> m_getMenus;
    CXTPDockingPane* m_pane = nullptr;
    Mode m_wanted = Mode::Closed, m_current = Mode::Closed;
    CString m_url;
    bool m_isShown = false;  // true: the program has opened the pane; if it is closed now, the user has closed it
    bool m_wasClosedByUser = false;
};
