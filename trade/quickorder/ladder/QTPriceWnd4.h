#pragma once

#include "platform/controls/XTButton.h"
#include "trade/quickorder/ladder/QTVeltReportCtrl4.h"
#include "ui/trade/OrderGate.h"
#include "ui/widgets/FocusEdit.h"

class CQuickTradeInterface4;
struct KeyStroke;

// The price ladder with two rows of buttons. It passes clicks and keys to its owner as requests, and makes no orders
// itself.
class CQTPriceWnd4 : public CWnd, private CQTVeltReportCtrl4::Listener {
public:
    enum Control : UINT {
        Grid = 6950,
        CancelAllBuys = 25100,
        BuyAtMarket = 25101,
        SellAtMarket = 25104,
        CancelAllSells = 25105,
        BuyAtTyped = 25106,
        SellAtTyped = 25107,
        TypedPrice = 25108,
        Centring = 25109,
        BuyAtBid = 25110,
        BuyAtAsk = 25111,
        SellAtBid = 25112,
        SellAtAsk = 25113,
        CancelAllTouchBuys = 25115,
        CancelAllTouchSells = 25116,
    };

    CQTPriceWnd4(CQuickTradeInterface4& owner, CQTModeData4& settings);

    // shows the ladder of another symbol; if that is unknown, the ladder is empty
    void SetSymbol(const CStockAttr& symbol, int dealType);
    void RefreshLadder(const Quote& quote);
    void LoadWorkingOrders(std::span<const COrder> orders, std::span<const COrder> touchOrders);
    void ApplySettings();
    void ToggleCentring();

    CQTVeltReportCtrl4& GetGrid() { return m_grid; }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void OnSize(UINT, int, int) { Layout(); }
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screen);
    void OnButton(UINT id);
    void OnPriceTyped();

    // Implements CQTVeltReportCtrl4::Listener
    void OnCellClicked(CQTVeltReportCtrl4::Gesture gesture, int column, int price) override;
    void OnPricePressed(int price) override;
    void OnScrolling() override;
    bool OnWheel(int notches) override;

    void OnKey(const KeyStroke& stroke);
    void DoTrade(char side, int price, COrderGate::Same same);
    void TradeAtMarket(char side, bool usesLimit);
    void TradeAtKeyPrice(char side);
    void TradeAtTypedPrice(char side);
    void TradeAtBest(char side, int price, UINT missingTextId);
    COrder GetPlainOrder() const;
    bool RequirePrices();
    bool UsesLimitsForMarket() const;

    void ShowUse(UINT id, bool isOfUse);
    void Layout();
    void ShowCaptions();

    CQuickTradeInterface4& m_owner;
    CQTModeData4& m_settings;
    int m_dealType = 0;
    CLadder m_ladder{m_settings};
    CQTVeltReportCtrl4 m_grid{m_ladder, m_settings, *this};
    std::map<UINT, CXTButton> m_buttons;
    CFocusEdit m_typedPrice;
    int m_typedDay = 0;  // the trading day for which the price in m_typedPrice was typed
};
