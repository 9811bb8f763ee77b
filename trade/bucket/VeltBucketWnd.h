#pragma once

#include "modules/xml/XmlDoc.h"
#include "trade/frame/views/TradeViewHost.h"
#include "ui/widgets/Buttons.h"

class CBucketOrderMgr;
class CBucketTabItem;
struct BucketMarket;
struct CBucketEvent;

// The bucket tabs of one market at a time, each with a multi-order view. Unless it is embedded in a trade view it has
// a button for each market, and an order bar.
class CVeltBucketWnd : public CTradeViewHost {
public:
    enum class Form { Floating, Embedded };

    // Name of the entry in a view's "View-n" section that holds the key of the tab to show.
    static constexpr const char* tabKeyName = "BucketKey";

    CVeltBucketWnd(CBucketOrderMgr& store, cstr instance, Form form);
    ~CVeltBucketWnd() override;

    bool Create(CWnd& parent, UINT id);
    void ActivateMarket(int groupKind);
    void OnDealStateChanged(cstr tsid, bool isOn);

    int GetGroupKind() const override;

protected:
    std::unique_ptr<IAttrSet> FindGroup() const override;
    void PlaceTabs(CRect room) override;
    void OnViewActivated() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    LRESULT OnSyncData(WPARAM record, LPARAM);
    LRESULT OnTradeFrame(WPARAM code, LPARAM value);
    void OnContextMenu();

    // Commands
    void OnMarket(UINT button);
    void OnToggleBar();
    void OnAddTab();
    void OnDeleteTab();
    void OnRenameTab();
    void OnReorderTabs();
    void OnUpdateReorderTabs(CCmdUI* item);

    std::vector<const CBucketTabItem*> GetTabs() const;
    pugi::xml_node FindSet() const;
    std::optional<CString> AskName(UINT titleId, UINT promptId, cstr name);
    void Show(const BucketMarket& market);
    void FitTradeBar();
    void MakeFirstTabs();
    void Rebuild(cstr chosenKey);
    void UpdateMarketButtons();
    CString GetChosenKey() const;

    CBucketOrderMgr& m_store;
    const CString m_instance;
    const Form m_form;
    const BucketMarket* m_market = nullptr;
    CXmlDoc m_sets;
    // the definition of the tabs' views; each is a copy of the view that the broker defines for the market
    CXmlDoc m_group;
    std::vector<CString> m_tabKeys;
    std::vector<std::unique_ptr<CVELTwoStateTextBtn>> m_marketButtons;
    CXTButton m_barToggle, m_menuStrip;
};
