#pragma once

#include "ui/trade/QuoteStrip.h"
#include "ui/trade/bars/OrderForm.h"
#include "ui/trade/bars/TradeBarCtxInterface.h"

#include <set>

class CHandover;

// The form of an order bar for one kind of trade. Its orders go to the bar's owner.
class CTradeBarForm : public COrderForm, public CTradeBarCtxInterface {
public:
    // Control events
    static constexpr int FN_NOTICE = 0x20;   // GetNotice has changed
    static constexpr int FN_ACCOUNT = 0x21;  // the user has chosen another account

    // What became of the last order, or what is wrong with this one.
    struct Notice {
        CString text;
        bool isProblem = false;
        std::optional<COrder> accepted{};  // the order that it is about
    };

    explicit CTradeBarForm(int tradeType);

    void AddDepthLine();  // below the template's controls
    void EnableHandOver();
    int GetLeastHeight() const;  // its rows move together down to that
    Notice GetNotice() const;

    void EnterSymbol(cstr code);                           // as the beginning of an order
    std::function<CTradeBarForm*(cstr code)> m_onEntered;  // the form that has taken it in place of this one, or null

    BOOL SetOrder(const COrder& order) override;
    void AwaitNoQuantity();  // though a price was clicked
    COrder GetOrder() const override { return m_draft.GetOrder(); }
    char GetBS() const override { return m_draft.GetOrder().bs; }
    void Clear() override;
    bool GivesWayTo(const COrder& order, bool isByItself = false) override;
    void FollowBehind(const COrder& pageOrder, bool isByItself);  // another tab
    bool IsBeingEntered() const;
    bool IsHeldByCursor() const { return m_isHeldByCursor; }  // by nothing else, while the page has gone on
    COrder GetBegunOrder();  // empty: it was given a mere symbol, and nothing has been entered since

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
    using Clock = std::chrono::steady_clock;

    struct Problem {
        CString text;
        int controlId;
    };

    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnPress(UINT flags, CPoint point);
    void OnSideChosen(UINT id);
    void OnPriceTypeChosen();
    void OnPriceTyped();
    void OnPriceStep(NMUPDOWN* step, LRESULT* isHandled);
    void OnPricePicked(UINT id, CQuoteStrip::Pick* pick, LRESULT*);
    void OnSend();
    void OnHandOver();
    void OnClear();
    void OnOrdersLookedUp(const OrderArray* orders);
    void OnTradeNotice();
    void OnQuoteEvent(int event, const NyDNotify* record);
    void OnTimer(UINT_PTR id);

    void ShowGiven();
    bool BeginNextOrder(int controlId);  // that he leaves; 0: he chooses the side
    bool LeadToField(MSG& key, int typedAt);
    bool TypeLetterOnSide(MSG& key, int leg);
    bool ChooseSideOfNextOrder(const MSG& key);
    bool ChooseSideBesideNumber(const MSG& key);
    bool TakeQuantityForPrice();
    bool HasCodeInPrice() const;

    // Showing
    void FitRows();
    void FitButtons();
    void PackLegs(const CRect& secondLeg, int end);
    void SqueezeEntryRows(int amountTop);
    bool SqueezeRow(const CRect& row, int end);  // false: it can't be seen up to there
    void ShowSides();
    void ShowPrice();
    void ShowAmount();
    void ShowSendButton();
    void Rest();
    void DropNumbers() override;
    std::optional<double> ReadTypedPrice() const;

    // Sending
    bool CanSend() const;
    std::optional<Problem> FindSymbolProblem() const;
    std::optional<Problem> FindWrongNumber() const;
    std::optional<Problem> FindProblem() const;
    int FindSideToChoose() const;            // its first button; 0: none
    bool MayCountLots(const COrder& order);  // where the one before counted shares
    void RefuseSecondOrder();                // while the answer to the first one is awaited
    void Complain(const Problem& problem);
    void SetNotice(const Notice& notice, cstr problem = {}) { m_notice = notice, m_problem = problem; }
    void TakeOutcomes(const std::vector<COrder>& pieces);
    void TakeOutcome(const COrder& order);

    std::map<HWND, CRect> m_designed;  // where the template has the controls
    int m_designedHeight = 0;
    std::map<HWND, CRect> m_places;  // the same, with the rows as close as the window's height wants them
    CFocusEdit m_price;
    CQuoteStrip m_quote, m_depth;
    const std::shared_ptr<CHandover> m_handover;  // a sending holds it too
    struct {
        CString product;
        char bs = NyT_BS::None;
    } m_borrowedFor;                // the order that came with an account of its own
    Notice m_notice;                // what became of the last order
    CString m_problem;              // why the one in the form has not gone; no answer to an earlier one hides it
    COrder m_given;                 // as the form was filled last, before the user entered anything
    COrder m_pageOrder;             // of the symbol that the page has gone on to since
    bool m_isHeldByCursor = false;  // only that has kept its own since
    bool m_isMereSymbol = true;     // which it was given, and nothing has been entered since
    int m_day = 0;                  // on which it was entered, yyyymmdd
    bool m_isDone = false;          // it has gone, and of the next one at most terms have been chosen
    bool m_isResting = false;       // just after an order, against clicks that belong to it
    std::chrono::milliseconds m_rest{};
    std::set<CString> m_sentCids;  // of the last order, until something is entered; one for each of its pieces
    Clock::time_point m_sentAt, m_acceptedAt, m_refusedAt;
    Clock::time_point m_turnedAt;      // to another product without the user, as the page did
    CString m_typedOnSide;             // or in the number after it
    CString m_refusedProduct;          // whose order, or a number in it, was refused last
    int m_numberPastSide = 0;          // that Enter has led to from a symbol
    int m_numberLedTo = 0;             // from there, or from a side and on
    int m_nextNumber = 0;              // the field of what is typed on a side after a click; 0: as Enter leads on
    std::optional<int> m_unitsBefore;  // the key of a side that was pressed beside them
};
