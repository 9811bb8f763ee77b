#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/report/ReportRecord.h"
#include "ui/report/VeltPicker.h"

// A report row for an order. The view adds the cells. This class colours them, and fills the lists of the price and
// volume cells.
class CStockTradeRec : public CXTPReportRecord, public CPickerDataProvider, public CSpinTableProvider {
public:
    explicit CStockTradeRec(COrder order = {})
        : m_order(std::move(order))
    {
    }

    COrder& GetOrder() { return m_order; }
    const COrder& GetOrder() const { return m_order; }
    void SetOrder(COrder order) { m_order = std::move(order); }

    CString GetEntryProblem() const;  // why a number typed into the row is invalid; empty: there is no problem

    // Says so below each row whose contract has ended. For a view whose orders were refused: at the close itself the
    // rows must not move.
    static void ShowEndedOrders(CXTPReportControl& report);

    void SetSignal(bool isNew) { m_isSignal = isNew; }  // marks the row as new, until the view calls this with false
    bool IsNew() const override { return m_isSignal; }

    static CString GetFormat(int decimals);              // a printf format for one double
    static CString GetPriceString(const COrder& order);  // the name of the price type, for an order without a price

    // The text of a cell. In virtual mode one record stands for all rows, so overrides must use `row`.
    virtual CString GetItemString(const CXTPReportRow& row, int item) const;

    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;
    void FillData(int item, CVeltPicker& picker) const override;
    double GetTableValue(int item, double value, int stepsUp) const override;

protected:
    // The row's background: the colour of its side. If this is CLR_NONE, that of EvenOddMode is used, or else the
    // report's own.
    virtual COLORREF BuySellMode() const;
    static COLORREF TintOf(char side);
    virtual COLORREF EvenOddMode(int /*row*/) const { return CLR_NONE; }

    virtual std::vector<int> GetPriceTypes() const;  // the price types that the price cell offers in its list

private:
    bool IsPriceCell(int item) const;
    COrder WithPriceType(int priceType) const;
    void AddPriceTypes(CVeltPicker& picker) const;
    void AddPricesAround(double price, CVeltPicker& picker) const;
    void AddVolumes(CVeltPicker& picker) const;

    COrder m_order;
    bool m_isSignal = false;
};
