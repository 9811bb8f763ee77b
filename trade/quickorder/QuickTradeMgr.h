#pragma once

#include "trade/frame/TradeWindows.h"
#include "trade/quickorder/QuickTradeDlg4.h"

// Manages the ten quick order windows and their settings. It also owns the touch orders, which stay active when the
// windows are closed.
class CQuickTradeMgr : public ITradeWindow, private CQuickTradeDlg4::Keeper {
public:
    ~CQuickTradeMgr() override { CloseAll(); }

    bool OpenQuickTrade(CWnd& parent);                               // opens one more window
    bool RouteOrderToQuickTrade(const COrder& order, CWnd& parent);  // switches all open windows to the order's symbol
    CQuickTradeDlg4* GetDialog(int index) const;                     // null while it is closed

    void Open(IMainFrame& frame) override;
    bool TakeOrder(const COrder& order, IMainFrame& frame) override;
    void OnTradeAccounts(cstr tsid, TradeAccounts news) override;

private:
    void OnQuickTradeSettingsChanged(const CQTModeData4& settings) override;
    void OnQuickTradeMoved() override { m_files->Save(m_settings); }
    void OnQuickTradeClosed() override;

    std::vector<CQuickTradeDlg4*> GetOpenDialogs() const;
    void CloseAll();

    CTaskMgr m_touchOrders;
    std::optional<QuickTradeFiles> m_files;  // files of the logged-in user; none until he opens a window
    QuickTradeSettings m_settings;
    bool m_hasAcceptedRisks = false;
    std::array<std::unique_ptr<CQuickTradeDlg4>, std::tuple_size_v<QuickTradeSettings>> m_dialogs;
};
