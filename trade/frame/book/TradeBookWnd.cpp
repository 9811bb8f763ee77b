#include "trade/frame/book/TradeBookWnd.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/xml/AttrSet.h"
#include "trade/frame/TradeCodeMaps.h"
#include "ui/trade/layout/LayoutBuilder.h"

namespace {
constexpr int groupOfTab[] = {GroupKind::Securities, GroupKind::Derivatives, GroupKind::Emerging,
                              GroupKind::SubBrokerage};
}

void CTradeBookWnd::Load()
{
    if (std::exchange(m_isLoaded, true))
        return;
    CloseGroup();
    std::ignore = m_book.LoadString(CLayoutBuilder::GetTradeBookXML({}));
    const int markets = DealMgr()->GetAccountSupportTrade();
    const std::unique_ptr<IAttrSet> group = FindGroup();
    if (group && group->Get<int>("ViewCount") == std::ssize(groupOfTab) && markets != 0
        && !(markets & SupportTrade::SubBrokerage))
        group->Set<int>("ViewCount", std::ssize(groupOfTab) - 1);
    OpenGroup(0);
}

void CTradeBookWnd::SetDealState(cstr tsid, bool isOn)
{
    UpdateViews(tsid, isOn);
    m_isLoaded = m_isLoaded && isOn;
}

int CTradeBookWnd::GetGroupKind() const
{
    const int tab = GetChosenTab();
    return tab >= 0 && tab < std::ssize(groupOfTab) ? groupOfTab[tab] : GroupKind::None;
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
