#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/report/ReportRecord.h"
#include "ui/report/VeltPicker.h"

// A row that stands for an order. Its view adds the cells; it tints them and feeds its price and volume cells.
class CStockTradeRec : public CXTPReportRecord, public CPickerDataProvider, public CSpinTableProvider {
public:
    explicit CStockTradeRec(COrder order = {})
        : m_order(std::move(order))
    {
    }

    COrder& GetOrder() { return m_order; }
    const COrder& GetOrder() const { return m_order; }
    void SetOrder(COrder order) { m_order = std::move(order); }

    CString GetEntryProblem() const;  // why a number typed into a cell can't be read; empty: all can

    // True: another trade date has begun since the order was prepared. At yesterday's prices it must not stand ready
    // any more.
    bool BeginsDay();

    void SetSignal(bool isNew) { m_isSignal = isNew; }  // the view switches the signal off again
    bool IsNew() const override { return m_isSignal; }

    // For the cells that a view adds
    static CString GetFormat(int decimals);              // printf's, for one double
    static CString GetPriceString(const COrder& order);  // words for an order without a price

    // The text of a cell; a row that stands for all in virtual mode works it out from `row`.
    virtual CString GetItemString(const CXTPReportRow& row, int item) const;

    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;
    void FillData(int item, CVeltPicker& picker) const override;
    double GetTableValue(int item, double value, int stepsUp) const override;

protected:
    // The row's ground: the first that is not CLR_NONE, else the report's
    virtual COLORREF BuySellMode() const;
    static COLORREF TintOf(char side);
    virtual COLORREF EvenOddMode(int /*row*/) const { return CLR_NONE; }

    virtual std::vector<int> GetPriceTypes() const;  // choices of the price cell besides numbers

private:
    bool IsPriceCell(int item) const;
    COrder WithPriceType(int priceType) const;
    void AddPriceTypes(CVeltPicker& picker) const;
    void AddPricesAround(double price, CVeltPicker& picker) const;
    void AddVolumes(CVeltPicker& picker) const;

    COrder m_order;
    bool m_isSignal = false;
};
