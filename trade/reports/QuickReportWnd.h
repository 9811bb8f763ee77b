#pragma once

#include "trade/reports/QuickReportModeData.h"
#include "trade/reports/QuickReportPane.h"

// A table of orders or fills outside a page, for the tabs of the mini trade window. Its settings are not stored.
class CQuickReportWnd : public CWnd {
public:
    void SetLayout(int layout);  // works before the window is made, too
    void OnServiceChanged();
    CQuickReportPane& GetPane() { return m_pane; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize(UINT type, int cx, int cy);

    CQuickReportModeData m_settings;
    CQuickReportPane m_pane{m_settings};
};
