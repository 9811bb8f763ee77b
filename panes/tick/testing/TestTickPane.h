#pragma once

#include "panekit/framework/testing/TestPage.h"
#include "panes/tick/TickPaneWnd.h"

// For tests: a live tick pane that fills a window of its own. Make a CTestMarket first.
//
//     CTestTickPane pane("2330.TW", OnlyKind(TickKind::Trades));
class CTestTickPane : public CTickPaneWnd {
public:
    using Setup = std::function<void(CTickModeData&)>;

    explicit CTestTickPane(cstr symbol, const Setup& setup = {}, CSize size = {800, 780});
    ~CTestTickPane() override;

    void Change(const Setup& change);  // changes the settings as the settings sheet does

    CTestPage m_page;
};

// Shows only one view, without title and tabs.
CTestTickPane::Setup OnlyKind(int kind);
