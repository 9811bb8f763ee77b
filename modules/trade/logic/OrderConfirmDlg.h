#pragma once

#include "modules/trade/logic/OrderPrompts.h"
#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"

struct NyDNotify;

// Asks the user to confirm orders before they are sent. Only Alt+Y, Esc and the two buttons answer. Other keys do
// nothing, because the user may be typing for the order window behind.
class COrderConfirmDlg : public CXTResizeDialog {
public:
    COrderConfirmDlg(const OrderArray& orders, OrderAction action, CWnd* owner);

    // PassKeysOn gives the keyboard focus to an earlier confirmation that this window has covered. Call it when the
    // user has answered this one.
    void PassKeysOn();

protected:
    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Handlers of the dialog's messages
    UINT OnGetDlgCode() { return m_layUnderOther ? 0 : DLGC_WANTALLKEYS; }
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnDestroy();
    void OnCustomDraw(NMLVCUSTOMDRAW* cell, LRESULT*);

    void ShowSideOnButton();
    void ShowSingleOrder();
    void FillList();
    void ShowAmounts();
    void ShowFooter();
    void FitToList();
    void Grow(CSize growth);
    CString GetChangeWord() const;
    COLORREF ColorOfSide(char side) const;
    std::vector<CString> CellsOf(const COrder& order) const;
    CString ConditionOf(const COrder& order) const;
    CString PriceOf(const COrder& order) const;
    CString QuantityOf(const COrder& order) const;

    const OrderArray& m_orders;
    const OrderAction m_action;
    CListCtrl m_list;
    std::vector<CString> m_subscribed;        // the products whose quotes the amounts follow
    std::unique_ptr<CControl> m_singleOrder;  // shown in place of the list for a single order
    bool m_hasPassedKeys = false;
    bool m_layUnderOther = false;
};

// Asks for confirmation with a COrderConfirmDlg, and shows problems in message boxes.
class COrderDialogs : public IOrderPrompts {
public:
    void Confirm(const OrderArray& orders, OrderAction action, CWnd* owner, std::stop_token withdrawn,
                 const std::function<void()>& send) override;
    void ShowProblem(cstr text, CWnd* owner) override;
};
