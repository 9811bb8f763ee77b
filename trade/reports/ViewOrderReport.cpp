// A tab of the trade work-space with the orders or the fills of one market. Its "ViewData" contains the QuickLayout.
#include "trade/reports/QuickReportModeData.h"
#include "trade/reports/QuickReportPane.h"
#include "ui/trade/ViewBase.h"

namespace {

constexpr UINT IDD_REPORT_VIEW = 45690;

class CViewOrderReport : public CViewBase {
public:
    CViewOrderReport()
        : CViewBase(IDD_REPORT_VIEW)
    {
    }

    bool SetQueryData(cstr accountId, bool /*queriesAtOnce*/) override { return m_pane.ShowAccount(accountId); }

    bool TakeKeys() override
    {
        m_pane.FocusRows();
        return true;
    }

private:
    void SetViewData(DWORD layout) override
    {
        m_settings.SetLayout(static_cast<int>(layout));
        if (!m_pane.Create(this))
            return;
        m_pane.MoveWindow(GetClientRect());
        m_pane.ShowWindow(SW_SHOWNA);
        SetResize(&m_pane, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    }

    CQuickReportModeData m_settings;
    CQuickReportPane m_pane{m_settings, CQuickReportPane::Accounts::OfItsMarket};
};

const MadeByName<CViewOrderReport> byName{"CViewOrderReport"};

}  // namespace
