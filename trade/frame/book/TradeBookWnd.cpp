#include "trade/frame/book/TradeBookWnd.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/xml/AttrSet.h"
#include "ui/trade/layout/LayoutBuilder.h"

void CTradeBookWnd::Load()
{
    if (std::exchange(m_isLoaded, true))
        return;
    CloseGroup();
    std::ignore = m_book.LoadString(CLayoutBuilder::GetTradeBookXML({}));
    DropViewsWithoutAccount();
    OpenGroup(0);
}

// Removes each view for whose "Markets" (SupportTrade bits) the user has no account. The views after it get lower
// numbers.
void CTradeBookWnd::DropViewsWithoutAccount()
{
    pugi::xml_node group = m_book.GetRoot().child("GroupDoc");
    const int markets = DealMgr()->GetAccountSupportTrade(), all = group.attribute("ViewCount").as_int();
    int kept = 0;
    for (int index = 0; index < all; ++index) {
        pugi::xml_node view = group.child(fmt::format("View-{}", index).c_str());
        const int needed = view.attribute("Markets").as_int();
        if (needed != 0 && markets != 0 && !(needed & markets))
            group.remove_child(view);
        else
            view.set_name(fmt::format("View-{}", kept++).c_str());
    }
    group.attribute("ViewCount") = kept;
}

void CTradeBookWnd::FollowAccounts(cstr tsid, TradeAccounts news)
{
    UpdateViews(tsid, news != TradeAccounts::Gone);
    m_isLoaded = m_isLoaded && news != TradeAccounts::Others;
}

bool CTradeBookWnd::SendToView(TradeViewKind kind, const OrderArray& orders)
{
    const auto location = GetViewLocation(kind);
    return location && SendToTab(location->viewIndex, orders);
}

std::unique_ptr<IAttrSet> CTradeBookWnd::FindGroup() const
{
    return CXmlAttrSet::Create(m_book.GetRoot().child("GroupDoc"), CXmlAttrSet::Access::Write);
}
