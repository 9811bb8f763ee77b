#pragma once

#include "frame/main/VELStatusBar.h"
#include "frame/main/VELToolBar.h"
#include "frame/main/WarningMsgStatic.h"

class CListID;
class CMainFrame;
struct NMXTPCONTROL;

// The settings store these numbers.
enum class DisplayMode { Normal, FullScreen, PlainFullScreen };

// WorkspaceBars: which bars a work-space shows: the user's own, only the menu bar, only the bar of the reports, or only
// that of the web pages.
enum class WorkspaceBars { Own, Menus, Reports, Web };

// The menu bar, tool bars and status bar of one main frame: which of them are shown, and how that is saved. Full screen
// hides them.
class CFrameBars : public CCmdTarget {
public:
    explicit CFrameBars(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    bool Create();
    void LoadState();
    void SaveState() const;

    CVELStatusBar& GetStatusBar() { return m_statusBar; }
    std::vector<CVELToolBar*> GetToolBars() const;

    // Returns the symbol box that is visible. If there is none, `summon` opens the command window, which has one.
    CVELSymbolEditComboBox* GetSymbolBox(bool summon);
    void ShowSymbol(cstr text);  // writes the text into the boxes of all bars, but not where the user is typing
    cstr GetShownSymbol() const { return m_shownSymbol; }

    // Functions for the warning light at the right end of the topmost bar. `kind` is a type of WarningDetail.
    void SetWarning(int kind, bool on);
    void PlaceWarningLights();  // puts the lights back after a change of the menus

    // Shows `list` in the boxes in which the user chooses a list for the page. `windowType`, that of the active pane,
    // decides which lists are offered.
    void ShowPaneList(int windowType, const CListID* list);
    void ReloadLists();

    DisplayMode GetDisplayMode() const { return m_displayMode; }
    void SetDisplayMode(DisplayMode mode);
    // Shows or hides the bar; call this also when a connection is lost or restored.
    void PlaceStatusBar();
    // Shows the bars that belong to a kind of work-space, and ends full screen.
    void ShowBarsOf(WorkspaceBars kind);
    // True while the user's own bars are hidden, by full screen or a work-space with others.
    bool AreBarsPutAside() const
    {
        return m_displayMode != DisplayMode::Normal || m_workspaceBars != WorkspaceBars::Own;
    }
    CVELToolBar& GetReportBar() const;
    CVELToolBar& GetWebBar() const;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnToggleBar(UINT command);
    void OnUpdateToggleBar(CCmdUI* item);
    void OnMenuKind(UINT command);
    void OnUpdateMenuKind(CCmdUI* item);
    void OnCustomize();
    void OnToggleStatusBar();
    void OnUpdateToggleStatusBar(CCmdUI* item);
    void OnHongKong();
    void OnFullScreen(UINT command);
    void OnUpdateFullScreen(CCmdUI* item);
    void OnFullScreenButton(UINT command);
    void OnListChosen(UINT id, NMXTPCONTROL* notice, LRESULT* result);
    void OnUpdateListGroup(CCmdUI* item);
    void OnContentChosen(NMXTPCONTROL* notice, LRESULT* result);
    void OnUpdateContentBox(CCmdUI* item);

    CVELToolBar* GetBar(UINT barId) const;
    CVELToolBar* BarOfToggle(UINT command) const;
    bool IsLastWithFunctions(const CVELToolBar& bar) const;
    void ApplyCustomBars();
    void AddFullScreenButtons();

    CMainFrame& m_frame;
    CVELStatusBar m_statusBar;
    std::array<CWarningMsgStatic, 3> m_warningLights;
    bool m_isWarning = false;
    bool m_showsStatusBar = true;
    DisplayMode m_displayMode = DisplayMode::Normal;
    WorkspaceBars m_workspaceBars = WorkspaceBars::Own;
    // which bars were shown, and where, before full screen or another work-space has hidden them
    CString m_normalBarState;
    int m_paneType = 0;
    CString m_shownSymbol;  // the page's symbol; replaces a text that was typed into the box but not entered
};
