#pragma once

#include "app/symbols/SymbolChange.h"
#include "platform/controls/TabCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "ui/trade/bars/DealHelper.h"
#include "ui/trade/bars/TradeBarCtxInterface.h"

class CDealMgr;
class CTradeBarForm;
class CTradeBarLayout;

// The order bar, with a tab and a form for each kind of trade (TRADE_TYPE). Its owner gets WM_TRADE_FRAME: with
// SendOrders to send an order, with PublishFocus when the user has selected another tab, and with FooterChanged
// whenever another form is shown.
class CTradeBar : public CDialog {
public:
    CTradeBar();
    ~CTradeBar() override;

    // Call these before TradeBarCreate.
    // SetupMarketInfo takes over the service's kinds of trade and its connection state.
    void SetupMarketInfo(const CDealMgr* deals, cstr tsid);
    void SetLayoutHandler(std::unique_ptr<CTradeBarLayout> layout, cstr tsid);
    void EnableQuote(bool on) { m_showsDepth = on; }  // shows a line with the best five bids and asks
    // selects the tab that is shown first; if this kind is not offered, that is the first tab
    void SetTrade(int trade) { m_trade = trade; }
    BOOL TradeBarCreate(CWnd* parent);  // FALSE: the service offers no kind of trade

    void SetSupportTrade(int supportTrade);
    void EnableHandOver();          // adds a button that sends HandOverOrder to the owner
    void EnableIndicator(bool on);  // shows the broker's name and whether the user is logged in

    // Selects a tab. The other forms keep what the user has entered. FALSE: this kind is not offered.
    BOOL ChangeTrade(int trade, cstr tsid = {});
    bool ShowOrder(const COrder& order);  // fills in the form for this kind of order, and selects its tab
    // Shows the page's new symbol in the form. False: the user has typed an order, so the bar does not follow the page.
    bool FollowPage(const COrder& pageOrder, SymbolChange::By by = SymbolChange::By::User);
    // True: the bar may show `order`. False: the user has typed an order for another product, which stays. The active
    // form tells him so.
    bool TryGiveWayTo(const COrder& order);
    // GetOrderOfKind returns the order in the form for the kind of trade of `atNewPrice`, even if the tab of that form
    // is not selected.
    COrder GetOrderOfKind(const COrder& atNewPrice) const;
    void Clear();  // clears all forms
    void FocusSymbol();
    // Handles a character that was typed outside the form, as the beginning of a symbol code.
    bool TakeTypedCode(const MSG& message);
    // Redirects a mouse press on an order form to the active form. This may be another one if a code typed on the page
    // was entered just before. False: ignore the press.
    bool PassPressOn(MSG& press);
    // True: Alt+B or Alt+S, which the active form handles wherever the focus is.
    bool HasUseFor(const MSG& message) const;
    bool TakeKey(const MSG& message);
    int GetTrade() const { return m_trade; }
    // True: odd shares were shown last, and not whole lots.
    bool HasShownOddShares() const { return m_tradeOfShares == TRADE_TYPE::OddShares; }
    int GetDealType() const;
    CSize GetMinMaxSize() const { return m_neededSize; }  // the size that the largest form needs
    int GetLeastHeight() const;  // the height at which the rows of the active form are as close together as possible
    void PELMTabChanged();       // updates the connection state when another work-space has come to the front

    // The active form and its account; null before the window exists. An account chosen in the CDealHelper is passed on
    // to all forms.
    CTradeBarCtxInterface* GetActiveTradeDlgInterface() const;
    CDealHelper* GetActiveTradeDlgDealHelper() const;

    std::function<void(const SymbolChange&)> m_onSymbolChanged;  // called when the active form has another symbol

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    using Forms = std::map<int, std::unique_ptr<CTradeBarForm>>;  // the form for each kind of trade

    // Messages
    void OnTabChosen(NMHDR*, LRESULT*);
    void OnTradeFrame(int code);
    void OnFormChanged();
    void OnAccountChosen();
    void OnOtherUser();
    void OnLButtonDown(UINT flags, CPoint point);

    CTradeBarForm* GetActiveForm() const;
    Forms::const_iterator FindFormFor(const COrder& order) const;
    int FindTab(int trade) const;  // returns the index of the tab for a kind of trade; -1: this kind is not offered
    bool MakeForms();
    CTradeBarForm* TurnToFormOf(cstr code);
    // Connects the active form with a service, and passes its account on to all forms.
    void EnableDeal(cstr tsid, bool isConnected);
    void ShowForm(int trade);
    // remembers whether the tab counts lots or shares; an order in lots after shares must be confirmed
    void MeanUnitOfTab();
    void ShowStatus();
    void LayOut();

    CString m_tsid;
    SymbolChange m_shown;        // the symbol for which m_onSymbolChanged was last called, and what had changed it
    bool m_isConnected = false;  // whether the last active form was connected; new forms start with this
    int m_supportTrade = 0;
    int m_trade = TRADE_TYPE::Securities;
    int m_tradeOfShares = TRADE_TYPE::Securities;  // Securities or OddShares, whichever was shown last
    bool m_showsDepth = false, m_showsIndicator = true, m_handsOver = false;
    CSize m_neededSize{0, 0};
    std::unique_ptr<CTradeBarLayout> m_layout;
    CTabCtrl m_tabs;
    Forms m_forms;
};

// Creates the order bar in `window`, which becomes its owner. Without `layoutClass`, the service's configuration names
// the layout. `tradeBarType`: the "TradeBarType" of a trade view set.
BOOL SetupTradeBar(cstr tsid, CTradeBar* bar, CWnd* window, bool showsQuote);
BOOL SetupTradeBar(cstr tsid, CTradeBar* bar, CWnd* window, bool showsQuote, cstr layoutClass, int tradeBarType);
