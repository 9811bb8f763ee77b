/*
 * Shows one numbered set of trade views, taken from the broker's XML that Create loads into
 * m_sets. LoadGroup selects the set, and m_setNumber then decides what FindGroup returns: a copy
 * kept in the user's pane layout, or the broker's own definition if there is no layout. Orders
 * handed over by message are offered to this window's tabs first and to the base class after that.
 * Account news of the active service reloads or updates the views.
 */
#include "trade/frame/views/VeltViewWnd.h"

#include "app/StockMgrUtil.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"

#include "modules/trade/logic/TradeFrameMessages.h"
#include "modules/utility/Cipher.h"
#include "modules/xml/AttrSet.h"
#include "trade/frame/TradeCodeMaps.h"
#include "ui/trade/bars/TradeBar.h"
#include "ui/trade/layout/LayoutBuilder.h"
#include "ui/trade/layout/VeltAppProp.h"

const MessageMap CVeltViewWnd::s_messages{&CTradeViewHost::s_messages,
                                          {
                                              {WM_TRADE_FRAME, &CVeltViewWnd::OnTradeFrame},
                                              {WM_TRADE_ACCOUNTS, &CVeltViewWnd::OnTradeAccounts},
                                          }};

bool CVeltViewWnd::Create(CWnd& parent, UINT id)
{
    // The result is ignored on purpose: without the XML, FindSet finds nothing and LoadGroup
    // returns false.
    std::ignore = m_sets.LoadString(CLayoutBuilder::GetTradeViewSetXML({}));
    return CTradeViewHost::Create(parent, id) && GetStockMgr() && GetStockMgr()->AddNotifyWnd(m_hWnd);
}

bool CVeltViewWnd::LoadGroup(int setNumber, int tab)
{
    const pugi::xml_node set = FindSet(setNumber);
    if (!set)
        return false;
    // The set is looked up before this point, so an unknown number leaves the open views alone.
    // The old group is closed before m_setNumber changes, because FindGroup would otherwise return
    // the new set's section while the old views are still open.
    CloseGroup();
    m_setNumber = setNumber;
    // A set that lacks the attribute counts as one without an order bar.
    if (!set.attribute("TradeBar").as_bool()) {
        SetTradeBar(nullptr);
    } else if (auto bar = std::make_unique<CTradeBar>();
               !GetTradeBar()
               && SetupTradeBar(DealMgr()->GetActServiceTSID(), bar.get(), this, true,
                                set.attribute("TradeBarLayout").value(), set.attribute("TradeBarType").as_int())) {
        SetTradeBar(std::move(bar));
    }
    OpenGroup(tab);
    return true;
}

int CVeltViewWnd::GetGroupKind() const
{
    const std::unique_ptr<IAttrSet> group = FindGroup();
    // A group without an ID counts as the first one: FirstId - FirstId = 0.
    return group ? group->Get<int>("ID").value_or(GroupKind::FirstId) - GroupKind::FirstId : GroupKind::None;
}

void CVeltViewWnd::ShowQueryView(const std::vector<COrder>& sent)
{
    if (const auto own = GetViewLocation(TradeViewKind::Query))
        TurnToOrders(sent, [this, own] { SelectTab(own->viewIndex); });
    else
        CTradeViewHost::ShowQueryView(sent);
}

bool CVeltViewWnd::SendToView(TradeViewKind kind, const OrderArray& orders)
{
    const auto location = GetViewLocation(kind);
    // Adding FirstId undoes the subtraction in GetGroupKind, so two group IDs are compared.
    return location && location->groupId == GroupKind::FirstId + GetGroupKind()
           && SendToTab(location->viewIndex, orders);
}

// Returns the user's copy of the view set, in which the views store their settings. When the broker has changed the
// set, the copy starts anew.
std::unique_ptr<IAttrSet> CVeltViewWnd::FindGroup() const
{
    std::unique_ptr<IAttrSet> original =
        CXmlAttrSet::Create(FindSet(m_setNumber).child("GroupDoc"), CXmlAttrSet::Access::Write);
    const CVeltAppProp* layout = FindTradePaneView(this);
    if (!original || !layout)
        return original;
    const std::unique_ptr<IAttrSet> own = layout->GetRoot()->GetKeyedChild("TradeViewSet", "ID", m_setNumber);
    const CString xml = original->GetXml(), stamp = EncryptMD5(xml);
    // The stamp is the digest of the broker's XML, not of the copy. Settings that views write into
    // the copy therefore don't reset it, while a change by the broker does.
    if (own->GetText("MadeFrom") != stamp) {
        own->GetChild("GroupDoc")->SetXml(xml);
        own->SetText("MadeFrom", stamp);
    }
    return own->GetChild("GroupDoc");
}

LRESULT CVeltViewWnd::OnTradeFrame(WPARAM code, LPARAM value)
{
    const int request = static_cast<int>(code);
    // The single order is wrapped in an array. If no tab here takes it, the base class gets the
    // message unchanged.
    if (request == TradeFrame::HandOverOrder && SendToView(TradeViewKind::OrderBucket, {FromParam<COrder>(value)}))
        return 1;
    if (request == TradeFrame::HandOverOrders && SendToView(TradeViewKind::OrderBucket, *FromParam<OrderArray>(value)))
        return 1;
    return CTradeViewHost::OnTradeFrame(code, value);
}

void CVeltViewWnd::OnTradeAccounts(TradeAccounts news, const char* tsid)
{
    if (!EqualsNoCase(tsid, DealMgr()->GetActServiceTSID()))
        return;
    if (news == TradeAccounts::Others)
        LoadGroup(m_setNumber);
    UpdateViews(tsid, news != TradeAccounts::Gone);
}

pugi::xml_node CVeltViewWnd::FindSet(int number) const
{
    return m_sets.GetRoot().find_child_by_attribute("TradeViewSet", "ID", std::to_string(number).c_str());
}
