#pragma once

#include "ui/trade/QuoteStrip.h"
#include "ui/trade/bars/OrderForm.h"

// The page above a price ladder for one deal kind: account, symbol, terms and quantity. Side and price are the
// ladder's.
class CQuickBarBase4 : public COrderForm {
public:
    // To the parent
    static constexpr UINT WM_QUICK_CHOICE = WM_USER + 460;    // wParam: a Choice
    static constexpr UINT WM_QUICK_SIDE_BAR = WM_USER + 461;  // the side bar is to be shown or hidden
    static constexpr UINT WM_QUICK_FOCUS = WM_USER + 462;     // the ladder may take the focus back
    enum Choice { SymbolChosen = 0, AccountChosen = 1 };

    enum FontSize : int { Large = 0, Medium = 1, Small = 2, Tiny = 3 };

    // Choices: stored numbers. A value that is no choice, such as each of these, stands for the usual one.
    struct Choices {
        int volume = 0, offset = 4, condition = ' ', tradeType = NyT_TT::None, orderType = NyT_OT::Cash;
    };

    BOOL CtxCreate(UINT contextId, CWnd* parent);  // creates the page hidden
    void Clear();

    BOOL GetAccount(AccInfo* account) const;

    // Adds account, quantity and terms, and the symbol where the order has none. FALSE when one is missing, or the
    // order is for another symbol than the page shows. A symbol that is typed but not yet entered is missing: the
    // ladder still shows the prices of the former one.
    virtual BOOL FillOrder(COrder* order);

    // `id` may be of another deal kind than the page.
    virtual BOOL AcceptSymbol(cstr id, int& dealType) const;
    virtual CString GetSymbol(int& dealType) const;
    virtual void SetSymbol(cstr id);

    virtual Choices SaveChoices() const;
    virtual void RestoreChoices(const Choices& choices);

    bool DropEntry();  // drops a typed code that was not entered, or an unreadable number; false: none
    void DropCode();   // drops a code that is typed but not yet entered
    bool TakeCode();   // enters a typed code; false: there is none, or it is no symbol

    // The quantities on the buttons; the digits 1 to 8 choose them.
    void SetVolArray(const CUIntArray& volumes);
    void OnDigitKey(int digit);

    // The width of a window in which the page fits beside the side bar.
    int GetShowReportWidth(int fontSize, bool hasTouchOrders) const;
    void ChangeFontAndShowHide(bool showsSideBar, int fontSize, bool hasTouchOrders);
    void LeaveKeysToLadder(bool doKeysOrder);

protected:
    explicit CQuickBarBase4(int tradeType);

    void OnEnter(int controlId) override;
    void OnSearch() override;
    void ShowDraft() override;
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnAccountChanged() override { TellParent(WM_QUICK_CHOICE, AccountChosen); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnQuickQuantity(UINT id);
    void OnListClosed(UINT id);
    void OnQuantityArrow(NMUPDOWN* step, LRESULT* isHandled);
    void OnToggleSideBar() { TellParent(WM_QUICK_SIDE_BAR); }

    void TellParent(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;

    CQuoteStrip m_quote;
    CUIntArray m_volumes;
    std::map<int, CRect> m_templatePlaces;  // keyed by control
    int m_templateWidth = 0;
};

class QTBarCtxHelper {
public:
    // The class of a deal kind's page, and the id to create it with. Null for a kind that has none.
    static const CRuntimeClass* GetQTBarCtx4(int dealType, UINT& contextId);
};
