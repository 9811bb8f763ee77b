#pragma once

#include "modules/trade/logic/OrdersUnderWay.h"
#include "platform/core/Result.h"
#include "ui/trade/QuoteStrip.h"
#include "ui/trade/bars/OrderForm.h"
#include "ui/trade/bars/TradeBarCtxInterface.h"
#include "ui/trade/bars/TradeBarRows.h"

#include <set>

// The form of an order bar for one kind of trade. Its orders go to the bar's owner. What each key and click does stands
// in the README.
class CTradeBarForm : public COrderForm, public CTradeBarCtxInterface {
public:
    // Control events
    static constexpr int FN_NOTICE = 0x20;   // GetNotice has changed
    static constexpr int FN_ACCOUNT = 0x21;  // the user has chosen another account

    // Notice: the outcome of the last order, or the problem of this one.
    struct Notice {
        CString text;
        bool isProblem = false;
        std::optional<COrder> accepted{};  // the order that it is about
    };

    explicit CTradeBarForm(int tradeType);

    void AddDepthLine();  // below the template's controls
    void EnableHandOver();
    int GetLeastHeight() const { return m_rows.GetLeastHeight(); }
    Notice GetNotice() const;
    bool CanSend() const;  // false: the button is grey, and says why when it is pressed

    // the form in which a code of another kind is entered; null: none
    std::function<CTradeBarForm*(cstr code)> m_turnToFormOf;
    void BeginWith(cstr code);
    static bool IsSideKey(const MSG& key);  // Alt+B, Alt+S
    bool TakeSideKey(const MSG& key);       // pressed anywhere in the window

    BOOL SetOrder(const COrder& order) override;
    void DropQuantity();  // drops a quantity that the user has not typed in the unit that counts now
    COrder GetOrder() const override { return m_draft.GetOrder(); }
    char GetBS() const override { return m_draft.GetOrder().bs; }
    void Clear() override;
    bool IsTyped() const;  // a code or a number, since the form was filled last
    bool TryGiveWayTo(const COrder& pageOrder) override;
    void FollowBehind(const COrder& pageOrder);  // another tab

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnEnter(int controlId) override;
    void OnEdited() override;
    void OnSearched() override;
    void OnAccountChanged() override { SendControlEvent(FN_ACCOUNT); }
    void ShowDraft() override;
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Problem {
        CString text;
        int controlId;
    };

    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnCodeLeft();
    void OnSideChosen(UINT id);
    void OnPriceTypeChosen();
    void OnPriceTyped();
    void OnPriceStep(NMUPDOWN* step, LRESULT* isHandled);
    void OnPricePicked(UINT id, CQuoteStrip::Pick* pick, LRESULT*);
    void OnSend();
    void OnHandOver();
    void OnClear();
    LRESULT OnNotSent(WPARAM, LPARAM reason);
    void OnOrdersLookedUp(const OrderArray* orders);
    void OnTradeNotice();
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnTimer(UINT_PTR id);

    // Entering
    int FindSideOf(const MSG& key) const;  // at the cursor; 0: of two pairs it is at neither
    bool IsAnyCodeTyped() const;
    Result<CTradeBarForm*, Problem> EnterCodes();  // the form that has them now
    Result<CTradeBarForm*, Problem> TakeCodes();
    bool LeadTyping(MSG& key, int typedAt);
    void ShowGiven();

    // Showing
    void ShowSides();
    void ShowPrice();
    void ShowAmount();
    void ShowSendButton();
    void DropNumbers() override;
    std::optional<double> ReadTypedPrice() const;

    // Sending
    COrdersUnderWay::State GetState() const;  // whether this order is on its way already
    std::optional<Problem> FindProblemAt(int controlId) const;
    std::optional<Problem> FindProblem() const;
    void Tell(cstr problem);
    void Complain(const Problem& problem);  // tells the problem, and leads to its field
    void TakeOutcomes(const std::vector<COrder>& pieces);
    void TakeOutcome(const COrder& order);

    CTradeBarRows m_rows{*this};
    CFocusEdit m_price;
    CQuoteStrip m_quote, m_depth;

    COrder m_given;     // the order as the form was filled last; empty: an order that didn't go out counts as typed
    COrder m_page;      // the page's symbol, which this form has not followed; may be empty
    CString m_problem;  // why the order has not gone; no answer to an earlier one hides it
    struct {
        std::set<CString> cids;  // a CID for each piece; empty once something has been entered
        Notice notice;
    } m_last;                     // order
    std::set<CString> m_awaited;  // of any order whose end is not known yet
};
