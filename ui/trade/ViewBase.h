#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "ui/trade/ViewHost.h"

class IAttrSet;

// TradeViewPlace: the window that makes a view, and its place there.
struct TradeViewPlace {
    CWnd& parent;  // the tab control
    int index = 0;
    CWnd* owner = nullptr;  // gets the view's notifications
    CVeltViewInterface* host = nullptr;
};

// A form on a tab of a trade window. The broker's configuration names it, so each derived class is MadeByName.
class CViewBase : public CXTResizeDialog {
public:
    static constexpr int FIRST_VIEW_ID = 59648;

    // Makes the view of a section "View-n", hidden. Null when the section names no view class, or the window fails.
    static std::unique_ptr<CViewBase> CreateView(IAttrSet& section, const TradeViewPlace& place);

    // Called whenever the view's tab is chosen; the first time WM_INITIALUPDATE comes before DoActive.
    void Activate(const DocViewSpecs& specs = {});
    bool IsInitialized() const { return m_initialized; }

    // DoPropExchange reads the view's own settings when it is made; StoreSettings writes them before it goes.
    virtual void DoPropExchange(IAttrSet& /*section*/) {}
    virtual void StoreSettings(IAttrSet& /*section*/) {}
    virtual void EnableDeal(cstr /*serviceId*/, bool /*enabled*/) {}
    virtual void ResetView() {}   // empties rows and inputs
    virtual void ResetQuest() {}  // gives up running queries
    virtual void SetOrder(const COrder&) {}
    virtual bool TakeKeys() { return false; }  // after a menu has opened the view; false: the order bar gets the keys
    virtual bool HasMoreToSend() { return false; }  // true: the view stays in front after a sending

    virtual bool SetQueryData(cstr /*accountId*/, bool /*queriesAtOnce*/) { return false; }  // false: it has no queries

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

    // Called in this order, once the window is there; DoPropExchange comes after the first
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
