#pragma once

#include "modules/xml/XmlDoc.h"
#include "trade/frame/views/TradeViewHost.h"

enum class TradeAccounts;

// Shows one of the broker's numbered sets of trade views inside any window.
class CVeltViewWnd : public CTradeViewHost {
public:
    bool Create(CWnd& parent, UINT id);
    // shows the view set with this number; false, with nothing changed, if the broker doesn't have it
    bool LoadGroup(int setNumber, int tab = -1);

    int GetGroupKind() const override;
    void ShowQueryView(const std::vector<COrder>& sent) override;
    bool SendToView(TradeViewKind kind, const OrderArray& orders) override;

protected:
    std::unique_ptr<IAttrSet> FindGroup() const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    LRESULT OnTradeFrame(WPARAM code, LPARAM value);
    void OnTradeAccounts(TradeAccounts news, const char* tsid);

    pugi::xml_node FindSet(int number) const;

    CXmlDoc m_sets;
    int m_setNumber = -1;
};
