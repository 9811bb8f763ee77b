#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "ui/trade/ViewHost.h"

class IAttrSet;

// TradeViewPlace: where a view is created.
struct TradeViewPlace {
    CWnd& parent;  // the tab control that will contain the view
    int index = 0;
    CWnd* owner = nullptr;  // the window that gets the view's notifications
    CVeltViewInterface* host = nullptr;
};

// A form on a tab of a trade window. The broker's configuration contains the names of the classes, so each one must be
// MadeByName.
class CViewBase : public CXTResizeDialog {
public:
    static constexpr int FIRST_VIEW_ID = 59648;

    // Creates the view for a configuration section "View-n", hidden. Null: the section has no view class, or the window
    // could not be created.
    static std::unique_ptr<CViewBase> CreateView(IAttrSet& section, const TradeViewPlace& place);

    // Activate calls OnInitialUpdate the first time, and DoActive each time. Call it whenever the view's tab is
    // selected.
    void Activate(const DocViewSpecs& specs = {});
    bool IsInitialized() const { return m_initialized; }

    // DoPropExchange reads the view's settings when it is created; StoreSettings writes them before it is destroyed.
    virtual void DoPropExchange(IAttrSet& /*section*/) {}
    virtual void StoreSettings(IAttrSet& /*section*/) {}
    virtual void EnableDeal(cstr /*serviceId*/, bool /*enabled*/) {}
    virtual void ResetView() {}   // clears rows and input fields
    virtual void ResetQuest() {}  // cancels running queries
    virtual void SetOrder(const COrder&) {}
    virtual CTradeBar* GetOwnBar() const { return nullptr; }  // null: the view has no order bar of its own
    // Called when the user has opened the view, so that it can set the focus. False: the view has not set the focus.
    virtual bool TakeKeys() { return false; }
    // true: the user has more orders to send here, so the view stays in front after an order was sent
    virtual bool HasMoreToSend() { return false; }

    // Shows the data of another account. False: this view makes no queries.
    virtual bool SetQueryData(cstr /*accountId*/, bool /*queriesAtOnce*/) { return false; }

    int GetFooterID() const { return m_footerId; }
    void SetFooterID(int id) { m_footerId = id; }
    void EnableIndicator(bool enabled) { m_hasIndicator = enabled; }
    bool IsIndicatorEnabled() const { return m_hasIndicator; }
    CVeltViewInterface* GetVeltViewFace() const { return m_host; }  // may be null
    void SetVeltViewFace(CVeltViewInterface* host) { m_host = host; }

protected:
    explicit CViewBase(UINT childTemplateId)
        : CXTResizeDialog(childTemplateId)
    {
    }

    // SetViewData, OnInitialUpdate and DoActive are called in this order when the window exists. DoPropExchange is
    // called after SetViewData.
    virtual void SetViewData(DWORD) {}
    virtual void OnInitialUpdate() {}
    virtual void DoActive(const DocViewSpecs&) {}

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    LRESULT OnInitialUpdateMessage(WPARAM, LPARAM);

    CVeltViewInterface* m_host = nullptr;
    int m_footerId = 0;
    bool m_hasIndicator = true;
    bool m_initialized = false;
};
