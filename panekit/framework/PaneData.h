#pragma once

#include "modules/xml/UnknownParts.h"
#include "panekit/framework/ModeData.h"

#include <array>

class CPaneFrame;

// Returns a new number by which a page, pane or tab is recognised, also in copies and after it was moved. Numbers are
// valid until the program ends.
int NewPartId();

// CPaneData: a tab of a pane. It keeps the settings of every window type it has shown, in case the user switches back.
class CPaneData {
public:
    static constexpr int NO_SYNC = -1;
    static constexpr int SYNC_GROUP_COUNT = 9;

    CPaneData() = default;
    CPaneData(const CPaneData& other);  // copies the settings objects, too
    CPaneData& operator=(const CPaneData&) = delete;

    int partId = NewPartId();

    int GetMode() const { return m_mode; }
    void SetMode(int mode) { m_mode = mode; }
    const CRect& GetRect() const { return m_rect; }  // relative to the page
    void SetRect(const CRect& rect) { m_rect = rect; }
    int GetSyncID() const { return m_syncID; }  // tabs with the same ID follow each other's symbol and list
    void SetSyncID(int syncID) { m_syncID = syncID; }
    cstr GetPaneName() const { return m_paneName; }  // the user's name for the tab; may be empty
    void SetPaneName(cstr name) { m_paneName = name; }

    // Returns the tab's settings for window type `mode`, or null if it has none.
    CModeData* GetModeData(int mode) const;
    CModeData* GetActiveModeData() const { return GetModeData(m_mode); }
    // Returns the settings for `mode`. Missing ones are made from the user's defaults. Null for Unassigned.
    CModeData* EnsureModeData(int mode);
    void AddModeData(std::unique_ptr<CModeData> settings);
    void ApplyInitParam(cstr text, BOOL respectLock);
    void ResetUnpinned();

    // Returns the drawings of all symbols as one text, which the drawing tools read and write.
    cstr GetToolDataCommand() const { return m_toolDataCommand; }
    void SetToolDataCommand(cstr text) { m_toolDataCommand = text; }
    cstr GetToolSymbol() const { return m_toolSymbol; }  // the symbol whose drawings are shown
    void SetToolSymbol(cstr id) { m_toolSymbol = id; }

    // LoadActive and SaveActive, for page files, handle only the settings of the shown window type. LoadAll and
    // SaveAll, for the user's defaults, handle those of all types.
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

    // The window type in the file, if only a newer version of the program has it. The tab is saved with this type
    // again, unless the user chooses another one.
    int m_unknownMode = PaneMode::Unassigned;
    CUnknownParts m_unknown, m_unknownOfParam;
};

// CMultiPaneDataSet: a pane of a page. Members with a capital letter have the names of their attributes in the page
// file. Shared by the page and the windows that show it, because either may be destroyed first.
struct CMultiPaneDataSet {
    static constexpr int MAX_TABS = 16;
    static constexpr Range ROTATE_SECS{1, 3600};

    // Returns a copy of the pane and its tabs. The copy has no frame.
    std::shared_ptr<CMultiPaneDataSet> Clone() const;

    int GetTabCount() const { return static_cast<int>(tabs.size()); }
    CPaneData* GetTab(int index) const { return index >= 0 && index < GetTabCount() ? tabs[index].get() : nullptr; }
    CPaneData* GetActiveTab() const { return GetTab(Active); }

    // Reads the pane from `set`, the element "Pane". Tabs that cannot be read are left out; FALSE when none is left.
    BOOL Load(IAttrSet* set, int version);
    BOOL Save(IAttrSet* set, int version) const;

    std::vector<std::shared_ptr<CPaneData>> tabs;
    int Active = 0;
    bool MultiSync = false;  // true: a symbol chosen on the page is shown in all tabs, not only in the active one
    bool AssignTab = false;  // true: the address of a page can choose which tab of this pane is in front
    bool ShowTab = false;    // shows the tab strip even for a single tab
    bool Rotate = false;
    int RotateTime = 3;  // seconds
    bool ShowModeTB = false;

    CUnknownParts unknown;
    int partId = NewPartId();
    CString syncSymbol;           // the symbol that all tabs of a MultiSync pane were last told to show
    CPaneFrame* frame = nullptr;  // the window that shows this pane; null: none
};
