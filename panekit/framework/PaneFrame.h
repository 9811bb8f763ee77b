#pragma once

#include "panekit/framework/PaneWnd.h"

class CModeToolBar;
class CMultiDocTabCtrl;
class CToolTipCtrl;

// The window around one pane of a page: border, tab strip, zoom button, and a pane window for each tab. The page
// creates and places it, calls InitialUpdate, and passes every command to the active frame.
class CPaneFrame : public CWnd {
public:
    // Whether a tab keeps its symbol and list when its window type changes.
    enum class Carry { No, Yes };

    CPaneFrame();
    ~CPaneFrame() override;

    // Creates the frame's window. If `pane` has no tabs, it gets an unassigned one.
    BOOL Create(CWnd* parent, const CRect& rect, UINT id, std::shared_ptr<CMultiPaneDataSet> pane);
    void InitialUpdate();  // fills the shown tab and starts the rotation
    void PrepareClose();
    void SetActive(BOOL active);

    // Returns the pane that the frame shows; null until Create.
    const std::shared_ptr<CMultiPaneDataSet>& GetPane() const { return m_pane; }
    int GetTabCount() const { return static_cast<int>(m_windows.size()); }
    int GetActiveTabIndex() const { return m_pane->Active; }
    CPaneWnd* GetPaneWnd(int index) const;
    CPaneWnd* GetActivePaneWnd() const { return GetPaneWnd(GetActiveTabIndex()); }
    CPaneData* GetTabData(int index) const { return m_pane->GetTab(index); }
    CPaneData* GetActiveTabData() const { return m_pane->GetActiveTab(); }
    bool IsMultiSync() const { return m_pane->MultiSync; }
    bool IsRotating() const { return m_pane->Rotate && GetTabCount() > 1; }
    bool ShowsTabs() const { return GetTabCount() > 1 || m_pane->ShowTab; }

    IPageView* GetPageViewWnd() const { return FindAncestor<IPageView>(); }
    PageState GetPageState() const;
    bool IsActiveFrame() const;

    // SelectTab and the functions below change the tabs of this pane: their windows, and their data in GetPane().
    void SelectTab(int index, BOOL force = FALSE);
    BOOL SwitchMode(int mode, Carry carry = Carry::Yes);
    // like SwitchMode, but does nothing on a locked page
    void SwitchModeIfAllowed(int mode, Carry carry = Carry::Yes);
    BOOL ResetToUnassigned() { return SwitchMode(PaneMode::Unassigned); }
    BOOL ReplaceTab(int index, std::shared_ptr<CPaneData> tab);
    BOOL InsertTabsAfter(int index, std::vector<std::shared_ptr<CPaneData>> tabs);  // selects the first of the new tabs
    BOOL RebuildTabs(int activeIndex, std::vector<std::shared_ptr<CPaneData>> tabs);
    void StartRotation(BOOL on);

    // Shows the symbol in the active tab, or in all tabs of a MultiSync pane. With a `syncID`, only tabs of that group
    // get it.
    void ApplySymbolToTabs(cstr symbol, const CWnd* sender, std::optional<int> syncID);
    void SyncTabs();      // gives the shown tab's symbol to the others
    void SyncTabLists();  // gives the shown tab's list to the others
    void NotifyActiveList();
    // copies symbol and list from `from`, the settings of a tab's old window type, to `to`, those of the new one
    void CarryOver(CModeData* from, CModeData& to, Carry carry) const;

    // UpdateCaption shows changed titles. UpdateLayout places everything again, for example in another display mode.
    void UpdateCaption();
    void UpdateLayout();

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;
    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnDestroy();
    void OnPaint();
    void OnSetFocus();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnColorSetChanged() { Invalidate(); }
    void OnTimer(UINT_PTR id);
    LRESULT OnTabChosen(WPARAM index, LPARAM);
    LRESULT OnTabMenu(WPARAM screenPoint, LPARAM);

    // Commands: PaneFrameCommands.cpp
    void OnUpdateCommand(CCmdUI* item);
    void OnUpdateMode(CCmdUI* item);
    void OnUpdateListChoice(CCmdUI* item);
    void OnSwitchMode(UINT command);
    void OnWizard(UINT command);
    void OnAddTab();
    void OnDeleteTab();
    void OnRenameTab();
    void OnReorderTabs();
    void OnMultiSync();
    void OnShowTabs();
    void OnShowModeToolBar();
    void OnSetRotation();
    void OnRestoreSystemPage();
    void OnRotateNext();
    void RotateNext();

    bool IsCommandEnabled(UINT command) const;
    std::unique_ptr<CPaneWnd> CreatePaneWnd(const std::shared_ptr<CPaneData>& tab);
    void DestroyPaneWnd(std::unique_ptr<CPaneWnd> window);
    void ShowActiveTab();
    void PlaceModeToolBar(CRect& area, bool isWanted);  // shows or hides the tool bar, and reduces `area` by its height
    void DrawBorder(CDC& dc);
    void ApplyWizardChoice(std::unique_ptr<CModeData> settings);
    void GiveSymbolTo(int index, cstr symbol);
    void SendSettingsToPage();
    CString MakeUniquePaneName(const CPaneData& tab) const;
    std::vector<CString> GetTabTitles() const;
    void SetModified();

    std::shared_ptr<CMultiPaneDataSet> m_pane;
    std::vector<std::unique_ptr<CPaneWnd>> m_windows;  // the window of each tab, in the order of the tabs
    std::unique_ptr<CMultiDocTabCtrl> m_tabStrip;
    std::unique_ptr<CModeToolBar> m_modeToolBar;
    std::unique_ptr<CToolTipCtrl> m_toolTip;
    CRect m_zoomButton;  // rectangle of the zoom button; empty: there is none
};
