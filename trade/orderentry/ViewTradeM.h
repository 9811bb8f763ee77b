#pragma once

#include "platform/controls/ComboBox.h"
#include "platform/core/Files.h"
#include "trade/bucket/BucketTabItem.h"
#include "trade/orderentry/OrderGridKinds.h"
#include "trade/orderentry/ViewTrade.h"
#include "trade/reports/ToolRow.h"
#include "ui/report/VeltReportCtrl.h"

class CBucketOrderMgr;
class COrderRow;
struct CBucketEvent;
struct NyDNotify;

// A multi-order view: shows the orders of a bucket tab in a grid, to be edited, ticked and sent. It never changes its
// rows directly: it changes the store and shows what the store then announces. A bucket window sets the view's tab;
// elsewhere all views of one market show the same tab.
class CViewTradeM : public CViewTrade {
public:
    enum Control : int {
        AccountList = 670,
        KeepOrders = 730,
        TickAll = 750,
        TickNone = 751,
        AllAtMarket = 752,
        SendTicked = 753,
        DeleteTicked = 754,
        Import = 758,
        Export = 759,
        Grid = 6947,
    };

    explicit CViewTradeM(const OrderGridKind& kind);
    ~CViewTradeM() override;

    // Adds copies of the orders as ticked rows. If one of them can't be used, none is added, and the user is told why.
    bool AddOrderRows(const OrderArray& orders);
    bool SendCheckedOrders();             // the view may have been destroyed when this returns
    bool ImportOrders(const Path& file);  // replaces all rows; asks first if that would delete an order
    bool ExportOrders(const Path& file);

    std::vector<COrderRow*> GetRows();  // all rows from the top

    void DoPropExchange(IAttrSet& section) override;
    void EnableDeal(cstr tsid, bool isOn) override;
    bool HasMoreToSend() override;

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void SetViewData(DWORD data) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize(UINT type, int cx, int cy);
    LRESULT OnTradeNotify(WPARAM code, LPARAM value);
    LRESULT OnBucketEvent(WPARAM record, LPARAM);
    void OnQuoteEvent(WPARAM, const NyDNotify* notice);
    void UpdateButtons();

    // Commands
    void OnTickAll(UINT command);
    void SetAllMarketPrice();
    void OnSendTicked();
    void DeleteTickedRows();
    void OnKeepOrders();
    void OnImport();
    void OnExport();

    // Called when the user does something in the grid.
    void OnCellChanged(XTP_NM_REPORTRECORDITEM* cell, LRESULT*);
    void OnRowButton(ReportButtonNotice* click, LRESULT*);
    void OnGridKey(XTP_NM_REPORTRECORDITEM* key, LRESULT* isTaken);

    // Functions for the grid and its rows.
    void LayOut();
    void BuildColumns();
    void ShowColumn(OrderField field, bool isShown);
    void FillAccountCombo(cstr tsid);
    void ReloadRowsFromBucket();
    void ShowAllAccounts();
    void ShowChange(const CBucketEvent& change);
    void RefreshSoon();
    void Refresh();
    bool IsShown(const COrder& order) const;
    COrderRow* FindRow(cstr orderKey);

    const CBucketTabItem* FindTab() const;
    void TakeSharedTab();
    int CountUsableOrders() const;
    const COrder* FindOrder(cstr orderKey) const;
    void Tick(cstr orderKey, bool isTicked);
    void Change(cstr orderKey, const std::function<void(COrder&)>& edit);
    void AskAndDelete(const std::vector<CString>& orderKeys);
    void ChangeProduct(COrder old);
    // returns the rectangles of the cells that name the orders in `rows`
    std::vector<CRect> GetPlaces(const std::vector<COrderRow*>& rows) const;
    bool SendRows(const std::vector<COrderRow*>& rows, bool mayGoUnconfirmed);
    bool MayReplaceRows(std::vector<COrder> orders);
    Path ChooseOrdersFile(bool opens);

    const OrderGridKind& m_kind;
    CBucketOrderMgr* const m_store;  // null in a program without trade windows; the view then stays empty
    CString m_tabKey;
    bool m_isInBucketWindow = false;
    bool m_isDealOn = false;
    bool m_isRefreshDue = false;

    CNumberButton m_sendButton{" (%d)", CBucketTabItem::mostOrders};  // sends the ticked orders, and shows their number
    CComboBox m_accountList;
    std::vector<CString> m_accountIds;  // account of each item in m_accountList; empty for "all accounts"
    CVeltReportCtrl m_grid;
};
