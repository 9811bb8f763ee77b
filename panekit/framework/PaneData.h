#pragma once

#include "modules/xml/UnknownParts.h"
#include "panekit/framework/ModeData.h"

#include <array>

class CPaneFrame;

// Part numbers: every page, pane and tab has one, and its copies keep it. By the number they find each other, wherever
// they have moved. It lasts as long as the program runs.
int NewPartId();

// CPaneData: a tab of a pane. It keeps the settings of every window type it has shown, so that switching back finds
// them.
class CPaneData {
public:
    static constexpr int NO_SYNC = -1;
    static constexpr int SYNC_GROUP_COUNT = 9;

    CPaneData() = default;
    CPaneData(const CPaneData& other);  // with copies of all settings
    CPaneData& operator=(const CPaneData&) = delete;

    int partId = NewPartId();

    int GetMode() const { return m_mode; }
    void SetMode(int mode) { m_mode = mode; }
    const CRect& GetRect() const { return m_rect; }  // a rectangle in the page's area
    void SetRect(const CRect& rect) { m_rect = rect; }
    int GetSyncID() const { return m_syncID; }  // tabs with the same ID follow each other's symbol and list
    void SetSyncID(int syncID) { m_syncID = syncID; }
    cstr GetPaneName() const { return m_paneName; }  // the user's name for the tab; may be empty
    void SetPaneName(cstr name) { m_paneName = name; }

    // Settings; null when the tab has none for that mode.
    CModeData* GetModeData(int mode) const;
    CModeData* GetActiveModeData() const { return GetModeData(m_mode); }
    CModeData* EnsureModeData(int mode);  // new ones start from the user's defaults; null for Unassigned
    void AddModeData(std::unique_ptr<CModeData> settings);
    void ApplyInitParam(cstr text, BOOL respectLock);
    void ResetUnpinned();

    // The drawings of all symbols as one text, which the drawing tools read and write.
    cstr GetToolDataCommand() const { return m_toolDataCommand; }
    void SetToolDataCommand(cstr text) { m_toolDataCommand = text; }
    cstr GetToolSymbol() const { return m_toolSymbol; }  // the symbol whose drawings are shown
    void SetToolSymbol(cstr id) { m_toolSymbol = id; }

    // Pages store the settings of the shown type, the user's defaults those of all. FALSE: `set` describes no tab.
    BOOL LoadActive(IAttrSet* set, int version);
    BOOL SaveActive(IAttrSet* set, int version) const;
    BOOL LoadAll(IAttrSet* set, int version);
    BOOL SaveAll(IAttrSet* set, int version) const;

private:
    bool LoadParam(IAttrSet& set);
    bool SaveParam(IAttrSet& set) const;
    void LoadSettings(IAttrSet& set, int mode, int version);
    void SaveSettings(IAttrSet& set, int mode, int version) const;

    CRect m_rect;
    int m_mode = PaneMode::Unassigned;
    int m_syncID = NO_SYNC;
    CString m_paneName;
    std::array<std::unique_ptr<CModeData>, PaneMode::Count> m_settings;
    CString m_toolDataCommand;
    CString m_toolSymbol;

    // The mode of a newer version. A tab of such a window type is shown as unassigned, and saved as it was while it
    // stays so.
    int m_unknownMode = PaneMode::Unassigned;
    CUnknownParts m_unknown, m_unknownOfParam;
};

// CMultiPaneDataSet: a pane of a page. Members with a capital carry the names they have in the file. The page and the
// windows that show a pane or a tab own it together, so either may go first.
struct CMultiPaneDataSet {
    static constexpr int MAX_TABS = 16;
    static constexpr Range ROTATE_SECS{1, 3600};

    // A copy with copies of all tabs, and without a frame.
    std::shared_ptr<CMultiPaneDataSet> Clone() const;

    int GetTabCount() const { return static_cast<int>(tabs.size()); }
    CPaneData* GetTab(int index) const { return index >= 0 && index < GetTabCount() ? tabs[index].get() : nullptr; }
    CPaneData* GetActiveTab() const { return GetTab(Active); }

    // `set` is the element "Pane". Tabs that cannot be read are left out; FALSE when none is left.
    BOOL Load(IAttrSet* set, int version);
    BOOL Save(IAttrSet* set, int version) const;

    std::vector<std::shared_ptr<CPaneData>> tabs;
    int Active = 0;
    bool MultiSync = false;  // all tabs follow the symbol, not only the shown one
    bool AssignTab = false;  // the page's address may choose its tab
    bool ShowTab = false;    // shows the strip even for one tab
    bool Rotate = false;
    int RotateTime = 3;  // seconds
    bool ShowModeTB = false;

    CUnknownParts unknown;
    int partId = NewPartId();
    CString syncSymbol;           // the symbol that the tabs of a MultiSync pane followed last
    CPaneFrame* frame = nullptr;  // set by the frame for as long as it shows the pane
};
