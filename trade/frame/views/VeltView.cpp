/*
 * Shows the groups of the active trade service: a row of buttons chooses the group, the order bar
 * shows a form that suits it, and the base class shows its views in tabs. Reload fits the order
 * bar and the buttons to the service and opens the present group again. SwitchGroup changes the
 * group; as FindGroup depends on m_groupKind, it closes the old group before it sets the new kind.
 * Orders sent for a group that is not shown are counted in m_news and appear on its button until
 * it is opened.
 */
#include "trade/frame/views/VeltView.h"

#include "app/commands/PageCommands.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/core/ScopeExit.h"
#include "platform/drawing/Theme.h"
#include "trade/frame/panes/TradePaneManager.h"
#include "trade/frame/views/ViewPrintout.h"
#include "trade/frame/views/ViewTabContainer.h"

namespace {

constexpr UINT groupBarId = 1013;

bool IsDerivativesForm(int trade)
{
    // Relies on the derivatives forms having consecutive values from Futures to FuturesSpread.
    return trade >= TRADE_TYPE::Futures && trade <= TRADE_TYPE::FuturesSpread;
}

// The form that the order bar shows first for a group, as a TRADE_TYPE. nullopt: the group needs no order bar.
std::optional<int> TradeOfGroup(int kind, int derivativesTrade)
{
    using namespace GroupKind;
    switch (kind) {
    case Securities:
    case AfterHours:
    case SecuritiesAccounts:
    case Last: return TRADE_TYPE::Securities;
    case Derivatives:
    case DerivativesAccounts: return derivativesTrade;
    case OddShares: return TRADE_TYPE::OddShares;
    case SubBrokerage:
    case SubBrokerageAccounts: return TRADE_TYPE::SubBrokerage;
    case Emerging: return TRADE_TYPE::Emerging;
    default: return std::nullopt;
    }
}

}  // namespace

// WM_SIZE goes to OnSize instead of the base's LayOut, because the row of buttons has to be sized
// as well.
const MessageMap CVeltView::s_messages{
    &CTradeViewHost::s_messages,
    {
        {WM_SIZE, &CVeltView::OnSize},
        {Command{GroupKind::FirstId, GroupKind::FirstId + GroupKind::Last}, &CVeltView::OnGroupButton},
        {Command{PageCommand::PrintPreview, PageCommand::Print}, &CVeltView::OnPrintCommand},
        {UpdateCommand{PageCommand::PrintPreview, PageCommand::Print}, &CVeltView::OnUpdatePrintCommand},
    }};

CVeltView::CVeltView(CTradePaneManager& panes)
    : m_panes(panes)
{
}

CVeltView::~CVeltView() = default;

bool CVeltView::Create(CWnd& parent, UINT id)
{
    if (!CTradeViewHost::Create(parent, id) || !m_groupBar.CreateToolBar(WS_CHILD | WS_VISIBLE, this, groupBarId))
        return false;
    Reload();
    OnSize();
    return true;
}

bool CVeltView::IsGroupOffered(int kind) const
{
    if (kind < 0 || kind > GroupKind::Last || !m_panes.GetAppProp().FindGroup(GroupKind::FirstId + kind))
        return false;
    const int markets = GroupKindToServiceTypeMask(kind);
    // A mask of 0 means that the group is tied to no market. Otherwise one common bit is enough:
    // mask 4 fits offered markets 6, but not 3.
    return markets == 0 || (markets & GetOfferedMarkets(m_panes.GetActivePaneName()));
}

int CVeltView::GetFirstVisibleGroup() const
{
    for (const int id : m_panes.GetAppProp().GetGroupIds()) {
        if (IsGroupOffered(id - GroupKind::FirstId))
            return id - GroupKind::FirstId;
    }
    return GroupKind::None;
}

bool CVeltView::SwitchGroup(int kind, int tab)
{
    if (!IsGroupOffered(kind))
        return false;
    // After Unload, m_groupKind is still set but there are no tabs, so the same group has to be
    // opened anew.
    if (kind == m_groupKind && GetMainTab()->GetItemCount() > 0) {
        // The group is already shown. Unless a certain `tab` is wanted, the order bar returns to the form that is usual
        // for this group.
        if (tab < 0)
            FitTradeBarToGroup();
        SelectTab(tab >= 0 ? tab : GetChosenTab());
        return true;
    }
    // Must come before m_groupKind changes, or the settings of the old views would go to the new
    // group.
    CloseGroup();
    m_groupKind = kind;
    for (const auto& button : *m_groupBar.GetControls())
        button->SetChecked(static_cast<int>(button->GetID()) == GroupKind::FirstId + kind);
    // Comes before OpenGroup, because activating the view there tells it which form the bar shows.
    FitTradeBarToGroup();
    OpenGroup(tab);
    const auto orders = GetViewLocation(TradeViewKind::Query);
    // extract takes the count out of m_news: 3 orders that were shown on the group's button move
    // to the tab of its order view. If the group has no such view, the count is dropped.
    if (const auto news = m_news.extract(kind); news && orders)
        GetMainTab()->AddItemNews(orders->viewIndex, news.mapped());
    ShowNewsOfGroups();
    return true;
}

void CVeltView::TurnBelowBar(const std::function<void()>& turn)
{
    // While this is set, a visible order bar keeps its form; a hidden one is still fitted to the
    // group. The old value returns when this function ends, so `turn` must switch the group at
    // once and not by a posted call.
    const ScopedValue keeping(m_keepsForm, true);
    turn();
}

void CVeltView::Unload()
{
    // m_groupKind is kept, so that Reload can open the same group again.
    CloseGroup();
    m_news.clear();
}

void CVeltView::Reload()
{
    const CString tsid = m_panes.GetActivePaneName();
    const CDealHelper* helper = GetTradeBar() ? GetTradeBar()->GetActiveTradeDlgDealHelper() : nullptr;
    if (!m_panes.GetAppProp().HasTradeBar()) {
        SetTradeBar(nullptr);
    } else if (!helper || helper->GetTSID() != tsid) {
        auto bar = std::make_unique<CTradeBar>();
        const bool isMade = SetupTradeBar(tsid, bar.get(), this, true);
        SetTradeBar(isMade ? std::move(bar) : nullptr);
    }
    BuildGroupViewBar();
    // Falls back to the first offered group if the present one is no longer offered. A group whose
    // tabs are still open is not rebuilt, so Unload must come first where its definition has
    // changed.
    if (m_groupKind != GroupKind::None && !SwitchGroup(m_groupKind))
        SwitchGroup(GetFirstVisibleGroup());
}

std::unique_ptr<IAttrSet> CVeltView::FindGroup() const
{
    return m_groupKind == GroupKind::None ? nullptr : m_panes.GetAppProp().FindGroup(GroupKind::FirstId + m_groupKind);
}

CRect CVeltView::GetRoomForViews() const
{
    CRect room = GetClientRect();
    TakeStrip(room, Side::Top, Measure::toolBar);
    return room;
}

void CVeltView::OnViewActivated()
{
    TradeLog().Info("CVeltView TAB_CHANGE {}", GetTabCaption(GetChosenTab()));
}

void CVeltView::TellOfOrders(const std::vector<COrder>& sent)
{
    // The first order decides the group for all, so `sent` must not be empty.
    const int kind = DealTypeToGroupKind(sent.front().dealType);
    if (kind == m_groupKind)
        return CTradeViewHost::TellOfOrders(sent);
    m_news[kind] += static_cast<int>(sent.size());
    ShowNewsOfGroups();
}

void CVeltView::ShowNewsOfGroups()
{
    for (const auto& button : *m_groupBar.GetControls()) {
        const int id = static_cast<int>(button->GetID()), kind = id - GroupKind::FirstId;
        // The printing buttons are in the same bar; they are skipped here, as their IDs belong to
        // no group.
        const std::unique_ptr<IAttrSet> group = IsGroupOffered(kind) ? m_panes.GetAppProp().FindGroup(id) : nullptr;
        if (!group)
            continue;
        const CString caption = group->GetText("Description").value_or("");
        button->SetCaption(m_news.contains(kind) ? CString(fmt::format("{} ●{}", caption, m_news.at(kind))) : caption);
    }
}

void CVeltView::OnSize()
{
    m_groupBar.MoveWindow({0, 0, GetClientRect().right, Measure::toolBar});
    LayOut();
}

void CVeltView::OnGroupButton(UINT command)
{
    SwitchGroup(static_cast<int>(command) - GroupKind::FirstId);
}

void CVeltView::OnPrintCommand(UINT command)
{
    // Lives until the printing or the preview has returned.
    CSingleDBChecker guard;
    if (!GetActiveView() || !guard.Check(this))
        return;
    const auto* container = dynamic_cast<CViewTabContainer*>(GetView(GetChosenTab()));
    CViewPrintout printout(*GetActiveView(), container ? container->GetChosenCaption() : GetTabCaption(GetChosenTab()));
    (command == PageCommand::Print ? PrintWithDialog : ShowPrintPreview)(printout, *this);
}

void CVeltView::OnUpdatePrintCommand(CCmdUI* item)
{
    item->Enable(GetActiveView() && CViewPrintout::HasRows(*GetActiveView()));
}

void CVeltView::BuildGroupViewBar()
{
    m_groupBar.GetControls()->RemoveAll();
    for (const int id : m_panes.GetAppProp().GetGroupIds()) {
        const int kind = id - GroupKind::FirstId;
        if (!IsGroupOffered(kind))
            continue;
        const std::unique_ptr<IAttrSet> group = m_panes.GetAppProp().FindGroup(id);
        CXTPControl& button = *m_groupBar.GetControls()->AddButton(id);
        button.SetStyle(xtpButtonCaption);
        button.SetTooltip(group->GetText("Tips").value_or(""));
        // With xtpFlagManualUpdate the command update leaves the button alone, so the checked
        // state set by SwitchGroup stays. The printing buttons lack the flag, because
        // OnUpdatePrintCommand enables them.
        button.SetFlags(xtpFlagManualUpdate | (kind == GroupKind::BrokersHome ? xtpFlagRightAlign : DWORD{0}));
        button.SetChecked(kind == m_groupKind);
    }
    // The group buttons have no caption until this call sets it.
    ShowNewsOfGroups();
    // The trade work-space has no File menu, so it gets buttons for printing.
    for (const UINT command : {PageCommand::PrintPreview, PageCommand::Print})
        m_groupBar.GetControls()->AddButton(command)->SetFlags(xtpFlagRightAlign);
}

void CVeltView::FitTradeBarToGroup()
{
    CTradeBar* bar = GetTradeBar();
    if (!bar || (m_keepsForm && bar->IsWindowVisible()))
        return;
    // Remembers the form before it changes: if the user leaves the derivatives on FuturesSpread,
    // that form returns with the group.
    if (IsDerivativesForm(bar->GetTrade()))
        m_derivativesTrade = bar->GetTrade();
    std::optional<int> trade = TradeOfGroup(m_groupKind, m_derivativesTrade);
    // Without a group of their own, odd shares are traded in the securities group, so a bar that
    // has shown that form returns to it.
    if (trade == TRADE_TYPE::Securities && bar->HasShownOddShares() && !IsGroupOffered(GroupKind::OddShares))
        trade = TRADE_TYPE::OddShares;
    // SW_SHOWNA shows the bar without activating it. The bar is hidden if the group needs none or
    // if it can't change to the form.
    bar->ShowWindow(trade && bar->ChangeTrade(*trade) ? SW_SHOWNA : SW_HIDE);
}
