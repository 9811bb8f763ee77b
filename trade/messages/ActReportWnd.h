#pragma once

#include "services/MgrMsg.h"
#include "trade/frame/TradeWindows.h"
#include "trade/messages/ActPopups.h"
#include "trade/messages/FillLight.h"
#include "trade/messages/ReportOptions.h"
#include "trade/messages/WinActReportDlg.h"

// CActReportWnd: receives the pushed reports, and keeps the message centre. It has no face of its own.
class CActReportWnd : public CWnd, public ITradeWindow, public ITradeDataUpdateEvent {
public:
    static CActReportWnd* Get();  // null while there are no trade windows

    CActReportWnd();
    ~CActReportWnd() override;

    void ShowTradeFailWarning(const COrder& order, bool isNewOrder);  // shown whatever the options say
    void OnOptionsChanged();

    CActPopups& GetPopups() { return m_popups; }
    CWinActReportDlg& GetCentre();  // made at first use
    bool IsLightFlashing() const { return m_light && m_light->IsFlashing(); }

    // ITradeWindow
    void Open(IMainFrame& frame) override;
    // the centre is empty unless it is used
    bool IsOffered() const override { return ReportOptions::Get().usesCentre; }
    void OnTradeAccounts(cstr tsid, TradeAccounts news) override;

    // ITradeDataUpdateEvent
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
    std::optional<CFillLight> m_light;  // exists from the first login to a broker on

    std::vector<COrder> m_pending;
    std::map<CString, std::pair<CTime, int>> m_latestFills;  // by order: latest second, and volume told for it
    std::optional<DWORD> m_lastSoundTick;
};
