#pragma once

#include "modules/xml/XmlDoc.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/views/TradeViewHost.h"

enum class TradeAccounts;

// The account queries of the active service, a tab each.
class CTradeBookWnd : public CTradeViewHost {
public:
    void Load();  // opens the tabs, unless they are already open for the present accounts
    void FollowAccounts(cstr tsid, TradeAccounts news);

    // the trade book covers all markets, so it belongs to no group
    int GetGroupKind() const override { return GroupKind::None; }
    bool SendToView(TradeViewKind kind, const OrderArray& orders) override;

protected:
    std::unique_ptr<IAttrSet> FindGroup() const override;

private:
    void DropViewsWithoutAccount();

    CXmlDoc m_book;
    bool m_isLoaded = false;
};
