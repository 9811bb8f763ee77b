#pragma once

#include "platform/bars/StatusBar.h"
#include "platform/bars/TabControl.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/core/Calendar.h"
#include "services/SessionHost.h"

// The bottom line of the main frame: work-space tabs, prompts and sometimes a banner, the lights of login, quotes and
// reports, and the clock. Choosing a tab sends the frame the command FrameCommand::FirstWorkspace plus the number of
// the work-space.
class CVELStatusBar : public CXTPStatusBar {
public:
    BOOL Create(CWnd& frame);

    // Adds the tab of a work-space. The tabs are in the order of the work-space numbers.
    void AddTab(int workspace, cstr caption);
    void RemoveTab(int workspace);
    void SelectTabOfWorkspace(int workspace);
    void SetTabText(int workspace, cstr text, bool isModified = false);

    void SetLoginState(int state);  // shows whether the user is logged in; `state`: a ConnState
    void SetLineState(QuoteLine line);
    // Shows which channels for reports are connected; the first call adds the light for reports.
    void UpdateReportConnections(const std::map<CString, bool>& channels);
    void SetClock(CTime now);

protected:
    void DrawPaneEntry(CDC* dc, const Pane& pane) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    enum class Light { Off, Connecting, On };

    struct Tab {
        int workspace;
        CString title;  // the title in full, for the tip
    };

    class CPELMFlatTabCtrl : public CXTPTabControl {
        INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;
    };

    void OnTimer(UINT_PTR id);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnTabChosen();

    int IndexOfWorkspace(int workspace) const;
    void FitTabs();
    void NameLight(UINT paneId, UINT textId);
    void SetLight(UINT paneId, Light& light, Light state, cstr tooltip);
    void StepBanner();

    CPELMFlatTabCtrl m_tabControl;
    CToolTipCtrl m_tabTips;
    std::vector<Tab> m_tabs;
    Light m_login = Light::Off, m_quotes = Light::Off, m_reports = Light::Off;
    int m_pulse = 0;  // how far the blinking of a light has got, from 0 to pulseSteps - 1
    bool m_bannerShown = false;
};
