#pragma once

#include "app/symbols/SymbolChange.h"
#include "platform/controls/TabCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "ui/trade/bars/DealHelper.h"
#include "ui/trade/bars/TradeBarCtxInterface.h"

class CDealMgr;
class CTradeBarForm;
class CTradeBarLayout;

// The order bar: a tab and a form for each kind of trade (TRADE_TYPE). Its owner gets WM_TRADE_FRAME with SendOrders,
// and with PublishFocus and the bar's address when the user chooses another tab.
class CTradeBar : public CDialog {
public:
    CTradeBar();
    ~CTradeBar() override;

    // Call before TradeBarCreate
    void SetupMarketInfo(const CDealMgr* deals, cstr tsid);  // the service, its kinds of trade and its connection
    void SetLayoutHandler(std::unique_ptr<CTradeBarLayout> layout, cstr tsid);
    void EnableQuote(bool on) { m_showsDepth = on; }  // shows a line with the best five bids and asks
    void SetTrade(int trade) { m_trade = trade; }     // a kind that the layout lacks becomes its first
    BOOL TradeBarCreate(CWnd* parent);                // FALSE when no kind is offered

    void SetSupportTrade(int supportTrade);
    void EnableHandOver();          // a further button, with which the owner gets HandOverOrder
    void EnableIndicator(bool on);  // the broker's name and whether he is connected

    // A form keeps what was entered while others are shown. FALSE for a kind that is not offered.
    BOOL ChangeTrade(int trade, cstr tsid = {});
    bool ShowOrder(const COrder& order);  // fills in the form of the order's kind
    // Follows the symbol that the page shows. False: a typed order stays.
    bool FollowPage(const COrder& pageOrder, SymbolChange::By by = SymbolChange::By::User);
    // False: an order for another product was typed, in the form in front or in that of this order's kind. The typed
    // order stays, and so does the tab; the form in front tells of it.
    bool TryGiveWayTo(const COrder& order);
    COrder GetOrderOfKind(const COrder& atNewPrice) const;  // the order in the form of that kind, also behind its tab
    void Clear();                                           // clears all forms
    void FocusSymbol();
    bool TakeTypedCode(const MSG& message);  // a key that was pressed beside the form
    // Takes a press on a form, after the code that was typed on the page has been entered, perhaps into another form.
    // False: the press has nothing more to do.
    bool PassPressOn(MSG& press);
    bool HasUseFor(const MSG& message) const;  // an Alt key of the shown form, pressed elsewhere in the window
    bool TakeKey(const MSG& message);
    int GetTrade() const { return m_trade; }
    bool HasShownOddShares() const { return m_tradeOfShares == TRADE_TYPE::OddShares; }  // shown later than whole lots
    int GetDealType() const;
    CSize GetMinMaxSize() const { return m_neededSize; }  // room for the largest form
    int GetLeastHeight() const;  // height with the rows of the shown form as close as they may get
    void PELMTabChanged();       // call when another work-space has come to the front

    // Null without a window. The bar passes what the helper is told on to its other forms.
    CTradeBarCtxInterface* GetActiveTradeDlgInterface() const;
    CDealHelper* GetActiveTradeDlgDealHelper() const;

    std::function<void(const SymbolChange&)> m_onSymbolChanged;  // called when the shown form has another symbol

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    using Forms = std::map<int, std::unique_ptr<CTradeBarForm>>;  // keyed by kind of trade

    // Messages
    void OnTabChosen(NMHDR*, LRESULT*);
    void OnTradeFrame(int code);
    void OnFormChanged();
    void OnAccountChosen();
    void OnOtherUser();
    void OnLButtonDown(UINT flags, CPoint point);

    CTradeBarForm* GetActiveForm() const;
    Forms::const_iterator FindFormFor(const COrder& order) const;
    int FindTab(int trade) const;  // -1: not offered
    bool MakeForms();
    CTradeBarForm* TurnToFormOf(cstr code);
    void EnableDeal(cstr tsid, bool isConnected);  // for the shown form
    void ShowForm(int trade);
    void MeanUnitOfTab();  // an order in another unit than the pressed tab's is asked about
    void ShowStatus();
    void LayOut();

    CString m_tsid;
    SymbolChange m_shown;        // what m_onSymbolChanged was told last
    bool m_isConnected = false;  // connection of the form that was shown last
    int m_supportTrade = 0;
    int m_trade = TRADE_TYPE::Securities;
    int m_tradeOfShares = TRADE_TYPE::Securities;  // Securities or OddShares, whichever was shown last
    bool m_showsDepth = false, m_showsIndicator = true, m_handsOver = false;
    CSize m_neededSize{0, 0};
    std::unique_ptr<CTradeBarLayout> m_layout;
    CTabCtrl m_tabs;
    Forms m_forms;
};

// Makes a bar ready and creates it in a window, which becomes its owner. The first takes the layout that the service's
// configuration names; the second that of a trade view set, with the kind of trade of the set's "TradeBarType".
BOOL SetupTradeBar(cstr tsid, CTradeBar* bar, CWnd* window, bool showsQuote);
BOOL SetupTradeBar(cstr tsid, CTradeBar* bar, CWnd* window, bool showsQuote, cstr layoutClass, int tradeBarType);
