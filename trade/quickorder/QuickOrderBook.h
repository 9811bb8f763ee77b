#pragma once

#include "modules/trade/logic/AskAgain.h"
#include "modules/trade/logic/Order.h"
#include "platform/windows/Wnd.h"
#include "trade/reports/AccountDay.h"

struct TradeMsgNotice;
struct TradeNotice;

// One account's orders of the day and open positions in one symbol, updated with each notice. Odd lots and fixed-price
// orders are left out, because a ladder can't show them. A hidden window.
class CQuickOrderBook : public CWnd {
public:
    explicit CQuickOrderBook(std::function<void()> whenChanged);
    ~CQuickOrderBook() override;

    void Follow(const std::optional<AccInfo>& account, cstr symbol);
    void Requery();
    void LookUp(std::span<const COrder> sent);  // reads the orders just sent at once, without waiting for their notices

    std::span<const COrder> GetOrders() const { return m_orders; }
    std::span<const COrder> GetPositions() const { return m_positions; }
    bool AreOrdersKnown() const { return m_day.IsKnown(); }
    bool IsStale() const { return m_arePositionsStale || !m_day.GetFailure().empty(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_POSITIONS_DONE = WM_USER + 400;

    // Messages
    void OnTradeNotice(int kind, const TradeNotice* notice);
    void OnTradeMessage(int kind, const TradeMsgNotice* notice);
    void OnQueryAsked(WPARAM, LPARAM accountKind);
    void OnOrdersDone(WPARAM, LPARAM cookie);
    void OnPositionsDone(WPARAM, LPARAM cookie);
    void OnTimer(UINT_PTR id);

    void QueryPositions();
    bool TakePositions(const ITSResult& result);
    void LookUpOrder(cstr key);
    void TakeOrder(const CAccountDay::Record& record);
    void Rebuild();

    const std::function<void()> m_whenChanged;
    CString m_tsid, m_symbol, m_tradeCode;
    AccInfo m_account;  // the account whose orders are shown; only its kind, id and text are set

    CAccountDay m_day;
    std::vector<COrder> m_allPositions;
    CWindowQuery m_positionsQuery;
    CAskAgain m_askAgain;
    // A fill arrived while the positions were being queried, so they must be queried again.
    bool m_wantsPositionsAgain = false;
    // True when m_positions may be outdated: their query has failed or takes long, or a connection was interrupted.
    bool m_arePositionsStale = false;

    std::vector<COrder> m_orders, m_positions;
};
