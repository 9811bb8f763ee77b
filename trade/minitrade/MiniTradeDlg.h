#pragma once

#include "app/QuoteTaker.h"
#include "trade/frame/TradeSymbolHelper.h"
#include "trade/frame/TradeWindows.h"
#include "trade/minitrade/MiniFloatingDlg.h"
#include "trade/minitrade/MiniTradeMainTab.h"
#include "trade/minitrade/MiniTradeQuoteTab.h"

// The mini trade window: order tabs on the left, quote pages on the right. Either side can be hidden, but not both.
// Closing the window hides it and drops the order typed there.
class CMiniTradeDlg : public CMiniFloatingDlg, public ITradeWindow, public CTradePaneBase, public IQuoteTaker {
public:
    static constexpr UINT ID_ORDER_PART = 25536, ID_QUOTE_PART = 25537;

    ~CMiniTradeDlg() override { DestroyWindow(); }  // destroyed before the members that the window uses

    CMiniTradeMainTab& GetOrderTab() { return m_orders; }
    CMiniTradeQuoteTab& GetQuoteTab() { return m_quotes; }

    // Implements ITradeWindow
    void Open(IMainFrame& frame) override;  // opens the window, or hides it when it is shown
    bool TakeOrder(const COrder& order, IMainFrame& frame) override;
    CTradeBar* GetBar() override { return m_hWnd ? &m_orders : nullptr; }
    void OnTradeAccounts(cstr tsid, TradeAccounts news) override;
    CWnd* GetWindow() override { return m_hWnd ? this : nullptr; }

    // Implements CTradePaneBase
    char GetDefaultSide() const override { return m_orders.GetEnteredOrder().bs; }
    void FillOrder(const COrder& order, OrderClick click) override;

    bool TakeQuote(CStockKey* symbol, int field, OrderClick click) override;

protected:
    void OnCancel() override;
    void OnLookChanged() override { m_quotes.ApplyLook(); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    LRESULT OnTradeFrame(WPARAM code, LPARAM value);
    void OnTogglePart(UINT command);
    void OnToggleQuotes() { OnTogglePart(ID_QUOTE_PART); }
    void OnUpdatePart(CCmdUI* item);
    void OnShowWindow(BOOL isShown);
    void OnSysCommand(UINT command, LPARAM value);
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnSize();

    bool Prepare(IMainFrame& frame);
    void Present();
    bool ShowOrder(const COrder& order);
    void FollowQuotes(const CStockAttr& symbol);
    CSize GetWindowSize(int quoteWidth) const;
    void RecalcLayout();

    CMiniTradeMainTab m_orders;
    CMiniTradeQuoteTab m_quotes;
    CTradeSymbolHelper m_quoteClicks{*this};
    int m_quoteWidth = 0;
    bool m_showsOrders = true, m_showsQuotes = false;
    // True while a symbol from the quote pages is passed to the order forms. The quote pages are then not told of it
    // again.
    bool m_isFromQuotes = false;
};
