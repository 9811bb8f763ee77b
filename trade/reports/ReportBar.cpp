// The content of a main frame's report bar: a pane for the docked bar, and a dialog with a pane of its own for the
// floating one.
#include "modules/trade/logic/TradeFrameMessages.h"
#include "platform/settings/RegConfig.h"
#include "trade/frame/OrderEntry.h"
#include "trade/frame/PinnedDlg.h"
#include "trade/frame/ReportBarContent.h"
#include "trade/reports/TradeReportDlg.h"

namespace {

// Both panes refer to the same settings, and either may lack a window, because each is created on
// demand. Calls that concern both therefore skip a pane without a handle.
class CReportBar : public CObject, public IReportBarContent {
public:
    // Must run before the floating dialog is shown or closed, because both use m_frame.
    void Install(CWnd& frame, const CRegConfig& config, UINT placesMenuId) override
    {
        m_frame = frame.GetSafeHwnd();
        m_floating.LoadSize(config);
        m_floating.m_captionMenu = CMenu::LoadPopup(placesMenuId);
        // Closing the dialog asks the frame to hide the pane, so the frame takes part in the
        // change and can call ShowFloating(false) in turn.
        m_floating.m_onClose = [this] {
            SendMessage(m_frame, WM_TRADE_FRAME, static_cast<WPARAM>(TradeFrame::HidePane), ID);
        };
    }

    void LoadStyle(const CRegConfig& config, cstr section) override
    {
        // The settings are loaded before the loop, because the panes are arranged by the layout
        // just read.
        m_settings.Load(config, section);
        for (CTradeReportPane* pane : {&m_docked, &m_floating.GetPane()}) {
            if (pane->GetSafeHwnd())
                pane->AdjustLayoutToDock(m_settings.layout == ReportLayout::Vertical);
        }
    }

    void SaveSettings(const CRegConfig& config) override
    {
        m_settings.Save(config);
        m_floating.SaveSize(config);
    }

    CWnd* CreateIn(CWnd& parent, UINT controlId) override
    {
        if (!m_docked.Create(&parent))
            return nullptr;
        m_docked.SetDlgCtrlID(static_cast<int>(controlId));
        // The pane is a member of this object, so the caller gets a pointer to use but not to
        // delete.
        return &m_docked;
    }

    void AdjustLayoutToDock(bool isUpright) override { m_docked.AdjustLayoutToDock(isUpright); }

    void ShowFloating(bool isShown) override
    {
        // The dialog is created when first shown and merely hidden later, so its pane keeps its
        // state. If creation fails, nothing is shown.
        if (!isShown)
            m_floating.Hide();
        else if (m_floating.GetSafeHwnd() || m_floating.Create(CWnd::FromHandle(m_frame)))
            Float();
    }

    void SwitchService(cstr tsid, bool isOn) override
    {
        for (CTradeReportPane* pane : {&m_docked, &m_floating.GetPane()}) {
            if (pane->GetSafeHwnd())
                pane->SwitchService(tsid, isOn);
        }
    }

    void ShowAccount(cstr accountId) override
    {
        for (CTradeReportPane* pane : {&m_docked, &m_floating.GetPane()}) {
            if (pane->GetSafeHwnd())
                pane->ShowAccount(accountId);
        }
    }

private:
    void Float()
    {
        m_floating.Show();
        // The call of MoveClearOf is posted, because the order bar first moves into the space that the docked report
        // bar has left.
        PostCall(m_floating.GetSafeHwnd(), [this] {
            // The order entry is looked up when the posted call runs, so its rectangle is the one
            // after the move. Without an entry of this type the dialog stays where it is.
            if (const auto* entry = dynamic_cast<const COrderEntry*>(GetOrderEntry(CWnd::FromHandle(m_frame))))
                MoveClearOf(m_floating, entry->GetBarRect());
        });
    }

    HWND m_frame;
    // Declared before the two windows that refer to it, so it is constructed before them and
    // destroyed after them.
    CTradeReportModeData m_settings;
    CTradeReportPane m_docked{m_settings};
    CTradeReportDlg m_floating{m_settings};
};

const MadeByName<CReportBar> byName{"CTradeReportPane"};

}  // namespace
