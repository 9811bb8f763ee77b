#pragma once

#include "platform/controls/DropDown.h"
#include "trade/strategy/LegStore.h"
#include "trade/strategy/gallery/StrategyPane.h"
#include "trade/strategy/views/LegRows.h"
#include "trade/strategy/views/ViewStrategyTitleReport.h"

class CMenu;

// CViewStrategyDeal: the view in which a combination is put together, analysed and sent. Each leg has a row.
class CViewStrategyDeal : public CViewStrategyTitleReport {
public:
    enum : UINT {
        ID_KEEP_ORDERS = 730,
        ID_ADD_OPTION = 740,
        ID_ADD_FUTURES,
        ID_STRIKES_UP,
        ID_STRIKES_DOWN,
        ID_MULTIPLY,
        ID_ALL_FIT_PRICES = 745,
        ID_ALL_MARKET,
        ID_ALL_ROD,
        ID_ALL_IOC,
        ID_ALL_FOK,
        ID_TICK_ALL = 750,
        ID_DELETE_TICKED,
        ID_SEND,
        ID_TERMS,
        ID_HOLDINGS = 757,
        ID_IMPORT,
        ID_EXPORT,
        ID_FIRST_GALLERY = 760,
        ID_LAST_GALLERY = 769,
    };

    CViewStrategyDeal();

    // Opens the deal view that belongs to the group of `from`, and adds the legs for `accountId`, or else for the
    // account chosen there. This happens a moment after the call.
    static void HandOver(const CViewBase& from, std::vector<StrategyLeg> legs, cstr accountId = {});
    void AddStrategyLegs(std::vector<StrategyLeg> legs);  // ticks the new legs and unticks all others

    void DoPropExchange(IAttrSet& section) override;
    void StoreSettings(IAttrSet& section) override;
    void EnableDeal(cstr tsid, bool isOn) override;
    void ResetView() override;
    bool HasMoreToSend() override { return GetReport().GetRowCount() > 0; }
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    BOOL OnInitDialog() override;
    void OnAccountChanged() override;
    void OnAccountSelected() override;
    void OnLegsChanged() override;
    void OnPositionQueryResult(cstr accountId, const std::vector<COrder>& positions) override;
    std::vector<COrder> GetTickedLegs() override;
    void OnQuote(cstr symbol) override;
    void LayOutRows(CRect room) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Functions in ViewStrategyDeal.cpp: editing and sending legs.
    void OnAddContract(UINT command);
    void OnShiftStrikes(UINT command);
    void OnMultiply();
    void OnTerms();
    void OnSetAllTerms(UINT command);
    void OnKeepOrders();
    void OnDeleteTicked();
    void SendCheckedOrders();
    void OnStoreChanged(WPARAM source, LPARAM);
    void OnDestroy();
    void OnCellChanged(XTP_NM_REPORTRECORDITEM* cell);
    void OnColorsChanged();
    void UpdateButtons();
    void OnRowButton(ReportButtonNotice* button);
    void OnRowKey(XTP_NM_REPORTRECORDITEM* key, LRESULT* isTaken);

    void AskAndDelete(const std::vector<CString>& bucketKeys);
    void AddOrderRow(StrategyLeg leg);
    const CSymbolInfoFutOpt* ChooseContract(int dealType, cstr current);
    void ChangeProduct(const COrder& order);
    UINT ShowMenuBelow(UINT buttonId, CMenu menu);
    void Follow(std::shared_ptr<CLegStore> store);  // shows the legs of `store`; null: nobody is logged in
    void ShowKeeping();
    void ShowLegs();
    void ShowAccountOfTicked();
    void StoreLegs();

    // Functions in DealSources.cpp: adding legs from files, positions and galleries.
    void OnImport();
    void OnExport();
    void OnHoldings();
    void ChooseRefStrategy(UINT command);
    void CreateRefButtons(IAttrSet& section);
    void AddStoredLegs(const std::vector<StrategyLeg>& stored);

    struct RefButton {
        CButton button;
        std::vector<CStrategyPane> panes;
    };
    CLegRows m_rows{GetReport()};
    std::shared_ptr<CLegStore> m_legs;        // null while nobody is logged in
    CString m_keeper;                         // user who wants to keep legs after they were accepted; may be empty
    std::vector<StrategyLeg> m_replacedLegs;  // legs to remove when the positions from the broker arrive
    std::vector<std::unique_ptr<RefButton>> m_refButtons;
    CStrategyTiles m_gallery;
    CDropDown m_galleryDropDown;
};
