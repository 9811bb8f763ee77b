#pragma once

#include "ui/trade/QuoteStrip.h"
#include "ui/trade/bars/OrderForm.h"
#include "ui/trade/bars/TradeBarRows.h"

struct ButtonColors;

// Side, price and amount of a draft as controls, with the quotes of its product. Only the price is entered here: what a
// press on a side or a quote does depends on the whole form.
class CPricedOrderForm : public COrderForm {
public:
    void AddDepthLine();  // stands below the template's controls
    void EnableHandOver();
    int GetLeastHeight() const { return m_rows.GetLeastHeight(); }

protected:
    explicit CPricedOrderForm(int tradeType);

    static std::optional<ButtonColors> FaceOf(char side);  // colours of the side's button, and of the one that sends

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
