#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "ui/trade/bars/DealHelper.h"
#include "ui/trade/bars/OrderDraft.h"
#include "ui/widgets/FocusEdit.h"

struct NMUPDOWN;
struct SymbolChoice;

// Account, symbols, terms and quantity of a draft as controls. What the user enters goes into the draft at once, and
// all controls then show the draft.
class COrderForm : public CDialog {
public:
    CDealHelper& GetDealHelper() { return m_helper; }
    CString GetAccountProblem() const;   // why there is no account, if none is chosen
    CString GetQuantityProblem() const;  // why the typed text is no quantity; empty: it is one, or nothing is typed

    // Places of those controls in `window`; the account only where there are several.
    std::vector<CRect> GetPlaces(const CWnd& window, std::initializer_list<int> controls) const;

    bool TakeTypedCode(const MSG& message);  // a key without use for the focused control begins a code
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    explicit COrderForm(int tradeType);

    // Called at Enter in a field or a box.
    virtual void OnEnter(int controlId) = 0;
    virtual void OnEdited() {}  // called after a change by the user
    virtual void OnSearch();
    virtual void OnSearched() {}
    virtual void OnAccountChanged() {}  // called after a change by the user
    virtual void ShowDraft();

    static bool IsHeldCommandKey(const MSG& message);
    bool HasAccount() const;  // the account is shown, and still logged in
    void Edited();
    // IsCodeTyped: a code has not been entered yet, and the order is still for the product before it.
    bool IsCodeTyped(int leg) const;
    bool EnterCode(int leg);     // false: the code is no product that this form takes, and the order stays
    void ShowSymbols();          // the draft's symbols replace what was typed
    virtual void DropNumbers();  // drops numbers that are typed and can't be read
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
    bool m_isShowing = false;  // fields are being filled: their changes are not the user's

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
