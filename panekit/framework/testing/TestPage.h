#pragma once

#include "panekit/framework/PaneFrame.h"
#include "platform/testing/WindowTesting.h"
#include "ui/style/ColorSet.h"

// A page for tests of panes. It has frames side by side, passes commands to the active one, and symbols to their group.
//
//     CTestPage page;
//     CPaneFrame& frame = page.AddPane({PaneMode::Quote, PaneMode::Tick});
//     page.Run(PaneCommand::Settings);
class CTestPage : public CTestWindow, public IPageView, public IColorSetHost {
public:
    explicit CTestPage(CSize size = {900, 500});
    ~CTestPage() override;

    // Adds a frame with a tab for each mode, and makes it the active one.
    CPaneFrame& AddPane(std::initializer_list<int> modes, int syncID = CPaneData::NO_SYNC);
    CPaneFrame& AddPane(std::shared_ptr<CMultiPaneDataSet> pane);
    void Run(UINT command);
    bool IsEnabled(UINT command);
    void SetStyle(int style);

    CColorSet* GetColorSet() override { return &m_colors; }
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

    CWnd& GetViewWindow() override { return *this; }
    PageState GetPageState() const override { return m_state; }
    void SetPageModified(int level, BOOL, BOOL) override { m_modifiedLevel = std::max(m_modifiedLevel, level); }
    CPaneFrame* GetActivePaneFrame() const override { return m_active; }
    BOOL ActivateWindowFrame(CWnd* window) override;
    bool CheckRoomForTabs(int) override { return true; }
    void OnPaneFrameDestroyed(CPaneFrame* frame) override;
    UINT GetSyncPickCursor() const override { return 0; }
    CString GetSyncedSymbol() const override { return {}; }
    void SetSymbolFromPane(cstr id, CWnd*, BOOL, BOOL, cstr, int) override { m_pickedSymbol = id; }
    BOOL OpenSymbolPage(cstr, cstr) override { return FALSE; }
    void TakeChoice() override {}
    void TellBarsSoon() override {}
    void SyncSymbolToGroup(CWnd* source, int syncId, cstr id) override;
    void SyncListToGroup(CWnd* source, int syncId, const CListID& list) override;
    void NotifyFrameOfList(int, const CListID*) override {}

    PageState m_state;
    int m_modifiedLevel = 0;
    CString m_pickedSymbol;

private:
    CColorSet m_colors;
    std::vector<std::unique_ptr<CPaneFrame>> m_frames;
    CPaneFrame* m_active = nullptr;
};
