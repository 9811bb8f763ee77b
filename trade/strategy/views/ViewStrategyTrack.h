#pragma once

#include "trade/strategy/views/TrackRows.h"
#include "trade/strategy/views/ViewStrategyTitleReport.h"

// The tracked strategies with their current profit. Beside them, the total of their contracts is compared with the
// account's positions.
class CViewStrategyTrack : public CViewStrategyTitleReport {
public:
    enum : UINT {
        ID_SEND_SAME = 200,
        ID_SEND_REVERSED,
        ID_DELETE_TICKED,
        ID_TICK_ALL,
        ID_UPDATE = 1101,
        ID_TOTALS = 6948
    };

    CViewStrategyTrack();

    std::optional<double> GetTotalProfit();  // nullopt without rows, or while a leg has no quote

protected:
    BOOL OnInitDialog() override;
    void DoActive(const DocViewSpecs&) override;
    void OnAccountChanged() override;
    void OnQuerying(bool isUnderWay) override;
    std::vector<AccInfo> GetQueriedAccounts() const override;
    void OnPositionQueryResult(cstr accountId, const std::vector<COrder>& positions) override;
    std::vector<COrder> GetTickedLegs() override;
    void OnQuote(cstr symbol) override;
    void LayOutRows(CRect room) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    using Strategies = std::vector<CStrategyHistoryRec>;

    // Messages
    void OnDestroy();
    void OnStrategiesChanged();
    LRESULT OnTradeNotice(WPARAM kind, LPARAM notice);
    void OnUpdate() { OnQuery(); }
    void OnSendTicked(UINT command);
    void OnDeleteTicked();
    void UpdateButtons();
    void OnRowButton(ReportButtonNotice* button);

    void ReloadRecords();
    Strategies GetTickedStrategies();
    void PurgeUntradableRecords();
    void ShowTotalProfit();
    void ShowTotals();
    void SendToDealView(const std::vector<CTrackDetailRec*>& strategies, bool reverses);
    void Delete(const Strategies& strategies);
    void Edit(const CStrategyHistoryRec& strategy);

    const std::shared_ptr<CStrategyMgr> m_store = GetStrategyMgr();
    // Positions that the broker has reported; key: account. Accounts that he has not answered for are missing.
    std::map<CString, std::vector<COrder>> m_held;
    bool m_willReload = false;
    CVeltReportCtrl m_totals;
};
