#pragma once

#include "services/MgrMsg.h"
#include "trade/frame/TradeWindows.h"
#include "trade/messages/ActPopups.h"
#include "trade/messages/FillLight.h"
#include "trade/messages/ReportOptions.h"
#include "trade/messages/WinActReportDlg.h"

// CActReportWnd: receives the pushed reports and shows them in popups or in the message centre. The window itself is
// hidden.
class CActReportWnd : public CWnd, public ITradeWindow, public ITradeDataUpdateEvent {
public:
    static CActReportWnd* Get();  // null in a program without trade windows

    CActReportWnd();
    ~CActReportWnd() override;

    // tells the user that an order has failed, even if he has switched reports off
    void ShowTradeFailWarning(const COrder& order, bool isNewOrder);
    void OnOptionsChanged();

    CActPopups& GetPopups() { return m_popups; }
    CWinActReportDlg& GetCentre();  // made at first use
    bool IsLightFlashing() const { return m_light && m_light->IsFlashing(); }

    // Implements ITradeWindow
    void Open(IMainFrame& frame) override;
    // IsOffered returns true if the user has chosen the message centre instead of popups.
    bool IsOffered() const override { return ReportOptions::Get().usesCentre; }
    void OnTradeAccounts(cstr tsid, TradeAccounts news) override;

    // Implements ITradeDataUpdateEvent
    void OnTradeDataUpdate(int kind, const CMsgSymbol& symbol) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnTradeMessage(WPARAM kind, const CMsgSymbol* symbol);
    void OnPendingReports();

    void Queue(std::optional<COrder> report);
    void CompleteFromOrder(COrder& report);
    bool IsLastFill(const COrder& report, const NyTP_QUERYORDER_RECORD& order);
    void Show(std::span<const COrder> reports);
    void PlayReportSound();

    CActPopups m_popups;
    std::unique_ptr<CWinActReportDlg> m_centre;
    std::optional<CFillLight> m_light;  // created at the first login to a broker

    std::vector<COrder> m_pending;
    // For each order: the second of its latest fills, and the volume reported in that second.
    std::map<CString, std::pair<CTime, int>> m_latestFills;
    std::optional<DWORD> m_lastSoundTick;
};
