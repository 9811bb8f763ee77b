#pragma once

#include "trade/frame/TradeWindows.h"
#include "trade/quickorder/QuickTradeDlg4.h"

// Keeps the ten quick order windows with their settings, and the touch orders, which outlast the windows.
class CQuickTradeMgr : public ITradeWindow, private CQuickTradeDlg4::Keeper {
public:
    ~CQuickTradeMgr() override { CloseAll(); }

    bool OpenQuickTrade(CWnd& parent);                               // opens one more window
    bool RouteOrderToQuickTrade(const COrder& order, CWnd& parent);  // gives the order's symbol to all open windows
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
