#pragma once

#include "modules/trade/logic/OrdersUnderWay.h"
#include "platform/core/Result.h"
#include "ui/trade/bars/OrderAnswers.h"
#include "ui/trade/bars/PricedOrderForm.h"
#include "ui/trade/bars/TradeBarCtxInterface.h"

// The form for one kind of trade. Its orders are sent by the owner of the order bar. The README says what each key and
// click does.
class CTradeBarForm : public CPricedOrderForm, public CTradeBarCtxInterface {
public:
    // Notification codes for the order bar.
    static constexpr int FN_NOTICE = 0x20;   // GetNotice has changed
    static constexpr int FN_ACCOUNT = 0x21;  // the user has chosen another account

    explicit CTradeBarForm(int tradeType);

    // returns the message for the user: what is wrong with the order in the form, and what became of the one sent
    // before
    COrderAnswers::Notice GetNotice() const;
    bool CanSend() const;  // false: the Send button is grey, and a click on it tells why

    // Selects the form for a code that this form does not take, and enters the code there. Null: no form takes the
    // code.
    std::function<CTradeBarForm*(cstr code)> m_turnToFormOf;
    void BeginWith(cstr code);              // begins a new order, without a side
    static bool IsSideKey(const MSG& key);  // true: Alt+B or Alt+S
    bool TakeSideKey(const MSG& key);       // handles Alt+B and Alt+S, wherever they were pressed in the window
    void TakeCursor();  // sets the focus after a click beside the fields; otherwise Esc would leave the page

    BOOL SetOrder(const COrder& order) override;
    void DropQuantity();  // clears a quantity that the user has typed for another unit
    COrder GetOrder() const override { return m_draft.GetOrder(); }
    char GetBS() const override { return m_draft.GetOrder().bs; }
    void Clear() override;
    bool IsTyped() const;   // true: the user has typed a symbol, price or quantity since the form was last filled in
    bool HasBegun() const;  // true: the user has typed something, or the form has a product and a side
    bool HasTypedOther(const COrder& order) const;  // true: the user has typed an order for another product
    bool TryGiveWayTo(const COrder& pageOrder) override;
    // Tells the user that his typed order keeps this symbol out of the form; an empty order ends that.
    void TellLeftOut(const COrder& order);
    void FollowBehind(const COrder& pageOrder);  // takes over the page's symbol while another tab is selected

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
        int controlId = 0;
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

    // Functions that handle what the user enters.
    void ChooseSideAtCursor(int side);  // `side`: Buy or Sell; for two legs, sets the side of the leg with the focus
    bool TakePress(MSG& press, int pressedAt);
    bool TakeKey(MSG& key, int typedAt);
    bool LeadTyping(MSG& key, int typedAt);
    bool IsAnyCodeTyped() const;
    // EnterCodes enters the typed codes and returns the form that they belong to. TakeCodes also shows the symbols on
    // the page; null: a code is wrong, and the user has been told.
    Result<CTradeBarForm*, Problem> EnterCodes();
    CTradeBarForm* TakeCodes();
    void ShowGiven();

    // Functions that check and send the order.
    void ShowSendButton();
    COrdersUnderWay::State GetState() const;  // whether the same order is already being sent
    std::optional<Problem> FindProblemAt(int controlId) const;
    std::optional<Problem> FindProblem() const;
    void Tell(const Problem& problem);
    void Complain(const Problem& problem);  // shows the problem and moves the focus to its field
    void TakeOutcomes(const std::vector<COrder>& pieces);
    void FinishOrder(const COrder& answered);

    // The order as the program has filled it into the form; whatever differs now was typed by the user. If this is
    // empty, everything counts as typed.
    COrder m_given;
    // The fields show what an accepted order has left, and the user has entered nothing since. His next entry begins a
    // new order, so its day counts, not that of the accepted one.
    bool m_isLeftOver = false;
    COrder m_leftOut;   // a symbol chosen on the page that the typed order keeps out of the form; may be empty
    Problem m_problem;  // why the order was not sent; shown before the answer to an earlier order
    COrderAnswers m_answers;
};
