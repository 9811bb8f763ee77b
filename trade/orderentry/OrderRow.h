#pragma once

#include "trade/orderentry/OrderGridKinds.h"
#include "ui/trade/StockTradeRec.h"

namespace RowCommand {
// Command ids of the row's buttons; each is also the id of the button's text.
enum : UINT { Delete = 6905, Send = 6907, ChangeProduct = 6952 };
}  // namespace RowCommand

// A row of a multi-order view. It contains a copy of an order in a bucket, with a cell for each column of the view, and
// subscribes to the quotes of the order's products.
class COrderRow : public CStockTradeRec {
public:
    COrderRow(const OrderGridKind& kind, const COrder& order);
    ~COrderRow() override;

    CString GetKey() const override { return GetOrder().bucketKey; }
    void Show(const COrder& order);
    // Updates the row after a quote of `symbol`, or in any case if that is empty. Returns false if the row doesn't
    // contain the symbol.
    bool ShowQuoteOf(cstr symbol);

    bool IsLocked() const { return GetOrder().sendState == SendState::Unknown; }
    bool IsTicked() const;  // the state of the row's check box

    // Copies the value that the user entered in a cell to `order`. If a typed number can't be read, the order gets no
    // number and can't be sent.
    void ReadCell(int item, COrder& order) const;

    void FillData(int item, CVeltPicker& picker) const override;
    double GetTableValue(int item, double value, int stepsUp) const override;

protected:
    COLORREF BuySellMode() const override { return TintOf(GetOrder().GetNetSide()); }
    std::vector<int> GetPriceTypes() const override;

private:
    void ShowCell(OrderField field, CXTPReportRecordItem& cell);
    std::vector<CString> GetProductTexts() const;
    void Subscribe(std::vector<CString> symbols);
    int GetVolumeStep() const;

    const OrderGridKind& m_kind;
    std::vector<CString> m_symbols;
};
