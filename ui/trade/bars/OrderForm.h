#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "ui/trade/bars/DealHelper.h"
#include "ui/trade/bars/OrderDraft.h"
#include "ui/widgets/FocusEdit.h"

struct NMUPDOWN;
struct SymbolChoice;

// A form for the account, symbols, terms and quantity of an order. Each input is written to m_draft at once. Then all
// controls show m_draft again.
class COrderForm : public CDialog {
public:
    CDealHelper& GetDealHelper() { return m_helper; }
    CString GetAccountProblem() const;  // why there is no account; call only if none is chosen
    // Why the typed quantity is no valid number; empty: it is one, or the field is empty.
    CString GetQuantityProblem() const;

    // The rectangles of `controls`, in client coordinates of `window`. Account is left out if there is only one to
    // choose.
    std::vector<CRect> GetPlaces(const CWnd& window, std::initializer_list<int> controls) const;

    // Moves what is typed, or composed by the input method, to the symbol field, if the focused control has no use for
    // it.
    bool TakeTypedCode(const MSG& message);
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    explicit COrderForm(int tradeType);

    // Called when the user presses Enter in a field or list.
    virtual void OnEnter(int controlId) = 0;
    virtual void OnEdited() {}  // called when the user has changed the order
    virtual void OnSearch();
    virtual void OnSearched() {}
    virtual void OnAccountChanged() {}  // called when the user has chosen another account
    virtual void ShowDraft();

    static bool IsHeldCommandKey(const MSG& message);
    bool HasAccount() const;  // true: an account is chosen and still logged in
    void Edited();
    // IsCodeTyped: a code has been typed, but not entered yet. The order still has the previous product.
    bool IsCodeTyped(int leg) const;
    // puts the typed product into the order; false: this form does not take it, and nothing has changed
    bool EnterCode(int leg);
    void ShowSymbols();          // replaces the typed codes by the symbols of m_draft
    virtual void DropNumbers();  // clears typed texts that are no valid numbers
    void ShowChoices(int id, const std::vector<int>& codes, int chosen, CString (*wordFor)(int));
    void ShowText(int id, cstr text);
    int GetChosenCode(int id) const;
    void RejectEntry(int id);
    void OnQuantityStep(NMUPDOWN* step, LRESULT* isHandled);

    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    COrderDraft m_draft;
    CDealHelper m_helper;
    bool m_isShowing = false;  // true while the program fills the fields: change events are then not the user's

private:
    // Messages
    void OnAccountChosen();
    void OnSymbolTyped();
    void OnTermChosen(UINT id);
    void OnQuantityTyped();

    void ShowAccounts();
    void ShowName(int leg);
    std::optional<int> ReadUnits() const;

    std::array<CFocusEdit, 2> m_symbols;
    CFocusEdit m_quantity;
    CToolTipCtrl m_tips;
    std::vector<CString> m_listedAccounts;
};
