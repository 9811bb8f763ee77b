#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/report/ReportRecord.h"
#include "ui/report/VeltPicker.h"

// A row that stands for an order. Its view adds the cells; it tints them and feeds its price and volume cells.
class CStockTradeRec : public CXTPReportRecord, public IPickerDataProvider {
public:
    explicit CStockTradeRec(COrder order = {})
        : m_order(std::move(order))
    {
    }

    COrder& GetOrder() { return m_order; }
    const COrder& GetOrder() const { return m_order; }
    void SetOrder(COrder order) { m_order = std::move(order); }

    void SetSignal(bool isNew) { m_isSignal = isNew; }  // the view switches it off again
    bool IsSignal() const { return m_isSignal; }

    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;
    void FillData(int item, CVeltPicker& picker) const override;
    double GetSteppedValue(int item, double value, bool up) const override;

protected:
    virtual COLORREF BuySellMode() const;  // the row's ground; CLR_NONE: the report's

private:
    bool IsPriceCell(int item) const;
    COrder WithPriceType(int priceType) const;
    void AddPriceTypes(CVeltPicker& picker) const;
    void AddPricesAround(double price, CVeltPicker& picker) const;
    void AddVolumes(CVeltPicker& picker) const;

    COrder m_order;
    bool m_isSignal = false;
};
