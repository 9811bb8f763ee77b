#pragma once

#include "platform/bars/StatusBar.h"
#include "platform/frames/DockingPane.h"
#include "platform/frames/FrameWnd.h"
#include "tests/gallery/ControlsPage.h"
#include "tests/gallery/TradesReport.h"

// CGalleryFrame shows the controls of the platform: a table of trades in the middle; menus, tool bars, controls and
// holdings around it. Deletes itself.
class CGalleryFrame : public CFrameWnd {
public:
    void Open();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnUpdateAnyCommand(CCmdUI* state) { state->Enable(); }

    void AddBars();
    void AddPanes();
    void FillHoldings();

    CXTPStatusBar m_statusBar;
    CXTPDockingPaneManager m_panes;
    CTradesReport m_trades;
    CXTPReportControl m_holdings;
    CControlsPage m_controls;
};
