/*
 * Hosts pane frames for tests and drives them through commands. AddPane creates a frame, lays all
 * frames out side by side and activates the newest; Run and IsEnabled then reach the active frame
 * through OnCmdMsg. The sync methods pass a symbol or a list from one pane on to the frames of its
 * group.
 */
#include "panekit/framework/testing/TestPage.h"

#include "app/MainFrameInterface.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WinApp.h"

CTestPage::CTestPage(CSize size)
    : CTestWindow(size)
{
    LoadColorSets();
}

CTestPage::~CTestPage()
{
    // The frames go first, while m_active and m_colors still exist for calls back into the page.
    m_frames.clear();
    SetTheme(Theme::ForStyle(ThemeStyle::Black));
}

CPaneFrame& CTestPage::AddPane(std::initializer_list<int> modes, int syncID)
{
    auto pane = std::make_shared<CMultiPaneDataSet>();
    for (const int mode : modes) {
        CPaneData& tab = *pane->tabs.emplace_back(std::make_shared<CPaneData>());
        tab.SetMode(mode);
        tab.SetSyncID(syncID);
    }
    return AddPane(pane);
}

CPaneFrame& CTestPage::AddPane(std::shared_ptr<CMultiPaneDataSet> pane)
{
    CPaneFrame& frame = *m_frames.emplace_back(std::make_unique<CPaneFrame>());
    m_state.paneCount = static_cast<int>(m_frames.size());
    frame.Create(this, {}, m_state.paneCount, std::move(pane));

    const CSize size = GetClientRect().Size();
    // With three frames in a width of 900, each gets 300, at x = 0, 300 and 600.
    const int width = size.cx / m_state.paneCount;
    for (int index = 0; const auto& each : m_frames)
        each->MoveWindow(width * index++, 0, width, size.cy);
    frame.InitialUpdate();
    ActivateWindowFrame(&frame);
    return frame;
}

void CTestPage::Run(UINT command)
{
    OnCmdMsg(command, CN_COMMAND, nullptr, nullptr);
    PumpMessages();
}

bool CTestPage::IsEnabled(UINT command)
{
    CCmdUI item(command);
    item.DoUpdate(this, TRUE);
    return item.IsEnabled();
}

void CTestPage::SetStyle(int style)
{
    m_colors.ApplyStyle(style);
    ApplyTheme(Theme::ForStyle(static_cast<ThemeStyle>(style)));
    // Sent last, so that windows which read the colors or the theme on this message get the new
    // ones.
    SendMessageToDescendants(WM_COLOR_SET_CHANGED);
}

BOOL CTestPage::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    return m_active && m_active->OnCmdMsg(id, code, extra, handlerInfo);
}

BOOL CTestPage::ActivateWindowFrame(CWnd* window)
{
    for (const auto& frame : m_frames) {
        if (frame.get() == m_active || (frame.get() != window && !frame->IsChild(window)))
            continue;
        // m_active already names the new frame when the old one is told, so a nested call for the
        // same window finds nothing to do.
        if (CPaneFrame* old = std::exchange(m_active, frame.get()))
            old->SetActive(FALSE);
        frame->SetFocus();
        frame->SetActive(TRUE);
    }
    return TRUE;
}

void CTestPage::OnPaneFrameDestroyed(CPaneFrame* frame)
{
    if (frame == m_active)
        m_active = nullptr;
}

void CTestPage::SyncSymbolToGroup(CWnd* source, int syncId, cstr id)
{
    for (const auto& frame : m_frames) {
        if (syncId != CPaneData::NO_SYNC)
            frame->ApplySymbolToTabs(id, source, syncId);
    }
}

void CTestPage::SyncListToGroup(CWnd* source, int syncId, const CListID& list)
{
    for (const auto& frame : m_frames) {
        // Only the tab in front counts: a frame whose hidden tab belongs to the group gets no
        // list.
        const bool isInGroup = syncId != CPaneData::NO_SYNC && frame->GetActiveTabData()->GetSyncID() == syncId;
        if (isInGroup && frame->GetActivePaneWnd() != source)
            SendList(*frame->GetActivePaneWnd(), list);
    }
}
