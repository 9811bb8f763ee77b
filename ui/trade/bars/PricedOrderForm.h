#pragma once

#include "ui/trade/QuoteStrip.h"
#include "ui/trade/bars/OrderForm.h"
#include "ui/trade/bars/TradeBarRows.h"

struct ButtonColors;

// Adds side, price, amount and quotes to COrderForm. It handles only the price. Clicks on a side or a quote are handled
// by the derived class.
class CPricedOrderForm : public COrderForm {
public:
    void AddDepthLine();  // adds a line with the best five bids and asks, below the other controls
    void EnableHandOver();
    int GetLeastHeight() const { return m_rows.GetLeastHeight(); }

protected:
    explicit CPricedOrderForm(int tradeType);

    // Colours for the button of this side, and for the Send button.
    static std::optional<ButtonColors> FaceOf(char side);

    void ShowDraft() override;
    void DropNumbers() override;
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnPriceTypeChosen();
    void OnPriceTyped();
    void OnPriceStep(NMUPDOWN* step, LRESULT* isHandled);

    void ShowSides();
    void ShowPrice();
    void ShowAmount();
    std::optional<double> ReadTypedPrice() const;

    CTradeBarRows m_rows{*this};
    CFocusEdit m_price;
    CQuoteStrip m_quote, m_depth;
};
