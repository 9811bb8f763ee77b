#pragma once

#include "modules/trade/logic/OrdersUnderWay.h"
#include "platform/core/Result.h"
#include "ui/trade/bars/OrderAnswers.h"
#include "ui/trade/bars/PricedOrderForm.h"
#include "ui/trade/bars/TradeBarCtxInterface.h"

// The form of an order bar for one kind of trade. Its orders go to the bar's owner. What each key and click does stands
// in the README.
class CTradeBarForm : public CPricedOrderForm, public CTradeBarCtxInterface {
public:
    // Control events
    static constexpr int FN_NOTICE = 0x20;   // GetNotice has changed
    static constexpr int FN_ACCOUNT = 0x21;  // the user has chosen another account

    explicit CTradeBarForm(int tradeType);

    COrderAnswers::Notice GetNotice() const;  // the outcome of the last order, or the problem of this one
    bool CanSend() const;                     // false: the button is grey, and says why when it is pressed

    // the form in which a code of another kind is entered; null: none
    std::function<CTradeBarForm*(cstr code)> m_turnToFormOf;
    void BeginWith(cstr code);
    static bool IsSideKey(const MSG& key);  // Alt+B, Alt+S
    bool TakeSideKey(const MSG& key);       // a side key that was pressed anywhere in the window
    void TakeCursor();  // takes the focus after a press beside the fields: Esc would else leave the page

    BOOL SetOrder(const COrder& order) override;
    void DropQuantity();  // drops a quantity that the user has not typed in the unit that counts now
    COrder GetOrder() const override { return m_draft.GetOrder(); }
    char GetBS() const override { return m_draft.GetOrder().bs; }
    void Clear() override;
    bool IsTyped() const;                           // true: a code or a number was typed since the form was filled last
    bool HasTypedOther(const COrder& order) const;  // true: an order for another product was typed
    bool TryGiveWayTo(const COrder& pageOrder) override;
    void TellLeftOut(const COrder& order);       // names the symbol that a typed order has kept out; empty: none
    void FollowBehind(const COrder& pageOrder);  // call while another tab is in front

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnEnter(int controlId) override;
    void OnEdited() override;
    void OnSearched() override;
    void OnAccountChanged() override { SendControlEvent(FN_ACCOUNT); }
    void ShowDraft() override;
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Problem {
        CString text;
        int controlId;
    };

    // Messages
    void OnCodeLeft();
    void OnSideChosen(UINT id);
    void OnPricePicked(UINT id, CQuoteStrip::Pick* pick, LRESULT*);
    void OnSend();
    void OnHandOver();
    void OnClear();
    LRESULT OnNotSent(WPARAM, LPARAM reason);
    void OnOrdersLookedUp(const OrderArray* orders);
    void OnTradeNotice();
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnTimer(UINT_PTR id);
    void OnLButtonDown(UINT, CPoint) { TakeCursor(); }

    // Entering
    void ChooseSideAtCursor(int side);  // Buy or Sell; with two pairs of sides in that of the cursor
    bool TakePress(MSG& press, int pressedAt);
    bool TakeKey(MSG& key, int typedAt);
    bool LeadTyping(MSG& key, int typedAt);
    bool IsAnyCodeTyped() const;
    // EnterCodes and TakeCodes answer the form that has the typed codes now. TakeCodes also shows them on the page;
    // null: it has told the user which one is wrong.
    Result<CTradeBarForm*, Problem> EnterCodes();
    CTradeBarForm* TakeCodes();
    void ShowGiven();

    // Sending
    void ShowSendButton();
    COrdersUnderWay::State GetState() const;  // whether this order is on its way already
    std::optional<Problem> FindProblemAt(int controlId) const;
    std::optional<Problem> FindProblem() const;
    void Tell(cstr problem);
    void Complain(const Problem& problem);  // tells the problem, and leads to its field
    void TakeOutcomes(const std::vector<COrder>& pieces);
    void FinishOrder(const COrder& answered);

    COrder m_given;     // the order as the form was filled last; empty: an order that didn't go out counts as typed
    COrder m_leftOut;   // the symbol chosen in the page, where a typed order has kept it out; may be empty
    CString m_problem;  // why the order has not gone; no answer to an earlier one hides it
    COrderAnswers m_answers;
};
