#pragma once

#include "ui/trade/QuoteStrip.h"
#include "ui/trade/bars/OrderForm.h"

// The page above a price ladder, for one kind of product: account, symbol, terms and quantity. The user chooses side
// and price on the ladder.
class CQuickBarBase4 : public COrderForm {
public:
    // Messages to the parent.
    static constexpr UINT WM_QUICK_CHOICE = WM_USER + 460;    // wParam: a Choice
    static constexpr UINT WM_QUICK_SIDE_BAR = WM_USER + 461;  // the user wants to show or hide the side bar
    // The user has finished here, so the ladder can take the focus.
    static constexpr UINT WM_QUICK_FOCUS = WM_USER + 462;
    enum Choice { SymbolChosen = 0, AccountChosen = 1 };

    enum FontSize : int { Large = 0, Medium = 1, Small = 2, Tiny = 3 };

    // Choices: the quantity and terms that the user has chosen, as stored in the settings. A term that is not possible,
    // such as offset 4, stands for the usual one.
    struct Choices {
        int volume = 0, offset = 4, condition = ' ', tradeType = NyT_TT::None, orderType = NyT_OT::Cash;
    };

    BOOL CtxCreate(UINT contextId, CWnd* parent);  // creates the page, hidden
    void Clear();

    BOOL GetAccount(AccInfo* account) const;

    // FillOrder copies the page's account, quantity and terms into the order, and its symbol if the order has none.
    // FALSE: one of these is missing on the page, or the order is for another symbol. Also FALSE while the user is
    // typing a code, because the ladder still shows the prices of the previous symbol.
    virtual BOOL FillOrder(COrder* order);

    // True: a ladder can show this product. `dealType` returns the kind of product, which may need another page than
    // this one.
    virtual BOOL AcceptSymbol(cstr id, int& dealType) const;
    virtual CString GetSymbol(int& dealType) const;
    virtual void SetSymbol(cstr id);

    virtual Choices SaveChoices() const;
    virtual void RestoreChoices(const Choices& choices);

    bool DropEntry();  // discards a typed code that was not entered, and an invalid quantity; false: there was neither
    void DropCode();   // discards a typed code that was not entered
    bool TakeCode();   // enters a typed code; false: there is none, or it is invalid

    // Sets the quantities of the buttons, which the keys 1 to 8 choose, too.
    void SetVolArray(const CUIntArray& volumes);
    void OnDigitKey(int digit);

    // The window width at which this page fits next to the side bar.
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
    std::map<int, CRect> m_templatePlaces;  // rectangle of each control in the dialog template, by control id
    int m_templateWidth = 0;
};

class QTBarCtxHelper {
public:
    // Returns the class for a deal type, and in `contextId` the id for CtxCreate. Null: this type can't be ordered
    // here.
    static const CRuntimeClass* GetQTBarCtx4(int dealType, UINT& contextId);
};
