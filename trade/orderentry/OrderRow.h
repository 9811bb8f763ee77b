#pragma once

#include "trade/orderentry/OrderGridKinds.h"
#include "ui/trade/StockTradeRec.h"

namespace RowCommand {
enum : UINT { Delete = 6905, Send = 6907, ChangeProduct = 6952 };  // numbers of the commands and of their words
}

// A row of a multi-order view: a copy of a bucket's order, with a cell for each column of its kind of view.
// It keeps its products subscribed.
class COrderRow : public CStockTradeRec {
public:
    COrderRow(const OrderGridKind& kind, const COrder& order);
    ~COrderRow() override;

    CString GetKey() const override { return GetOrder().bucketKey; }
    void Show(const COrder& order);
    bool ShowQuoteOf(cstr symbol);  // false: `symbol` is none of this row's. Empty: shows whatever the row has

    bool IsLocked() const { return GetOrder().sendState == SendState::Unknown; }
    bool IsTicked() const;  // the state of the row's check box

    // Applies to `order` what the user has made of that cell. A typed text that can't be read leaves the order without
    // a number, and so unfit to be sent.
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
