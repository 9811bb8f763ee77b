/*
 * Shows one market's bucket tabs from a shared order store and keeps them in step with it. Show
 * picks the market, fits the order bar, makes the first tabs if there are none and calls Rebuild,
 * which writes m_group and m_tabKeys together, so a tab's index is also the index of its key. The
 * tab commands only call the store. The tabs themselves change when the store's event arrives in
 * OnSyncData, which also covers changes made by other windows. Until Show has run, m_market is
 * null, and the helpers that read the market's data must not be called.
 */
#include "trade/bucket/VeltBucketWnd.h"

#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "modules/xml/AttrSet.h"
#include "panekit/framework/TabDialogs.h"
#include "platform/bars/FrameLayout.h"
#include "platform/drawing/Theme.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/bucket/CaptionDlg.h"
#include "trade/bucket/StoredOrders.h"
#include "trade/frame/TradeCodeMaps.h"
#include "ui/trade/bars/TradeBar.h"
#include "ui/trade/layout/LayoutBuilder.h"

// One row ties together the numbers by which the store, the broker's layout, the trade views and
// the order bar know a market. m_market points into the constant table of these rows, so markets
// can be compared by address.
struct BucketMarket {
    UINT captionId;
    int setNumber;  // number of the view set that the broker's layout contains for this market
    int bucketType, supportBits, groupKind, trade;
};

namespace {

constexpr UINT IDM_BUCKET_TABS = 25155;
constexpr UINT IDI_UP = 7165, IDI_DOWN = 7166;
constexpr UINT IDS_TOO_MANY_TABS = 38861;  // 暫存匣不可超過%d組
constexpr UINT IDS_LAST_TAB = 38863;       // 暫存匣至少要保留一組
constexpr UINT IDS_ASK_DELETE = 38864;     // 確定要刪除此暫存匣?
constexpr UINT IDS_ADD_TITLE = 38867, IDS_ADD_PROMPT = 38868, IDS_RENAME_TITLE = 38869, IDS_RENAME_PROMPT = 38870;

// The market buttons take their ids in the order of `markets`: five rows fill 6711 to 6715. A
// sixth row would get 6716, the id of MenuStrip, so the range has to grow together with the table.
enum : UINT {
    FirstMarket = 6711,
    LastMarket = 6715,
    MenuStrip = 6716,
    ToggleBar = 6717,
    AddTab = 25156,
    DeleteTab = 25157,
    RenameTab = 25158,
    ReorderTabs = 25159,
};

// One of these bits is enough for the derivatives market to be offered.
constexpr int derivatives = SupportTrade::Futures | SupportTrade::Options | SupportTrade::OptionCombination;
// bit of GetSupportTrade that is set if the broker offers odd shares as a market of their own
constexpr int oddSharesOfTheirOwn = 0x80;

// The markets in the order of their buttons.
constexpr BucketMarket markets[] = {
    {38851, 21, BucketType::Securities, SupportTrade::Securities, GroupKind::Securities, TRADE_TYPE::Securities},
    {38852, 22, BucketType::Derivatives, derivatives, GroupKind::Derivatives, TRADE_TYPE::Futures},
    {38853, 23, BucketType::Emerging, SupportTrade::Emerging, GroupKind::Emerging, TRADE_TYPE::Emerging},
    {38854, 24, BucketType::SubBrokerage, SupportTrade::SubBrokerage, GroupKind::SubBrokerage,
     TRADE_TYPE::SubBrokerage},
    {38855, 25, BucketType::OddShares, oddSharesOfTheirOwn, GroupKind::OddShares, TRADE_TYPE::OddShares},
};

constexpr int firstTabCount = 3;
constexpr int marketRowHeight = 26, marketButtonWidth = 60, menuStripWidth = 20;

// The same bit must be set for the market, the account and the broker. If the account has only the
// futures bit and the broker only the options bit, the result is 0 and derivatives are not
// offered.
bool IsOffered(const BucketMarket& market)
{
    return market.supportBits & DealMgr()->GetAccountSupportTrade() & DealMgr()->GetSupportTrade();
}

// Searches the table by whichever number the caller has, such as a group kind or a bucket type.
// The result is the row itself, not a copy, so it may be stored in m_market. Null if no row has
// the value.
const BucketMarket* FindMarket(int value, int BucketMarket::*member)
{
    const BucketMarket* found = std::ranges::find(markets, value, member);
    return found != std::end(markets) ? found : nullptr;
}

// Gets the order that decides about the market. `value` is read according to `code`: as one order
// or as an array, of which the first order counts. Other codes and an empty array give null.
const COrder* FirstHandedOver(int code, LPARAM value)
{
    if (code == TradeFrame::HandOverOrder)
        return FromParam<const COrder>(value);
    const auto* orders = code == TradeFrame::HandOverOrders ? FromParam<const OrderArray>(value) : nullptr;
    return orders && !orders->empty() ? (*orders)[0] : nullptr;
}

}  // namespace

// The strip button and a right click share OnContextMenu, so both lead to the same tab commands.
const MessageMap CVeltBucketWnd::s_messages{&CTradeViewHost::s_messages,
                                            {
                                                {WM_BUCKET_EVENT, &CVeltBucketWnd::OnSyncData},
                                                {WM_TRADE_FRAME, &CVeltBucketWnd::OnTradeFrame},
                                                {WM_CONTEXTMENU, &CVeltBucketWnd::OnContextMenu},
                                                {Command{MenuStrip}, &CVeltBucketWnd::OnContextMenu},
                                                {Command{FirstMarket, LastMarket}, &CVeltBucketWnd::OnMarket},
                                                {Command{ToggleBar}, &CVeltBucketWnd::OnToggleBar},
                                                {Command{AddTab}, &CVeltBucketWnd::OnAddTab},
                                                {Command{DeleteTab}, &CVeltBucketWnd::OnDeleteTab},
                                                {Command{RenameTab}, &CVeltBucketWnd::OnRenameTab},
                                                {Command{ReorderTabs}, &CVeltBucketWnd::OnReorderTabs},
                                                {UpdateCommand{ReorderTabs}, &CVeltBucketWnd::OnUpdateReorderTabs},
                                            }};

// The store is kept by reference and must outlive this window.
CVeltBucketWnd::CVeltBucketWnd(CBucketOrderMgr& store, cstr instance, Form form)
    : m_store(store)
    , m_instance(instance)
    , m_form(form)
{
}

CVeltBucketWnd::~CVeltBucketWnd() = default;

// Creates the frame without a market: the tabs appear with the first Show, for example through
// ActivateMarket. The window is registered with the store last, when m_hWnd exists and the buttons
// are ready.
bool CVeltBucketWnd::Create(CWnd& parent, UINT id)
{
    if (!CTradeViewHost::Create(parent, id))
        return false;
    // The result may be ignored: if FindSet finds no set later, pugixml's empty nodes lead Rebuild
    // to open a group without tabs.
    std::ignore = m_sets.LoadString(CLayoutBuilder::GetTradeViewSetXML({}));
    m_menuStrip.Create("", WS_CHILD | WS_VISIBLE | BS_FLAT, {}, this, MenuStrip);
    m_menuStrip.SetIconId(IDI_DOWN);
    if (m_form == Form::Floating) {
        // The buttons are created hidden. UpdateMarketButtons shows those whose market is offered.
        for (UINT button = FirstMarket; const BucketMarket& market : markets)
            m_marketButtons.emplace_back(std::make_unique<CVELTwoStateTextBtn>())
                ->Create(LoadString(market.captionId), WS_CHILD, {}, this, button++);
        m_barToggle.Create("", WS_CHILD | WS_VISIBLE | BS_FLAT, {}, this, ToggleBar);
        m_barToggle.SetIconId(IDI_UP);
    }
    m_store.AddListener(m_hWnd);
    return true;
}

// An unknown group kind changes nothing. Unlike OnMarket, this also rebuilds a market that is
// already shown.
void CVeltBucketWnd::ActivateMarket(int groupKind)
{
    if (const BucketMarket* market = FindMarket(groupKind, &BucketMarket::groupKind))
        Show(*market);
}

void CVeltBucketWnd::OnDealStateChanged(cstr tsid, bool isOn)
{
    UpdateViews(tsid, isOn);
    if (!isOn || !m_market)
        return;
    // What is offered may differ after the change. A floating window then leaves a market that is
    // no longer offered for the first one that is, or stays if there is none. An embedded window
    // stays in any case. Show runs even for the same market, to refresh buttons, bar and tabs.
    const BucketMarket* first = std::ranges::find_if(markets, IsOffered);
    const bool changesMarket = m_form == Form::Floating && !IsOffered(*m_market) && first != std::end(markets);
    Show(changesMarket ? *first : *m_market);
}

int CVeltBucketWnd::GetGroupKind() const
{
    return m_market ? m_market->groupKind : GroupKind::None;
}

// Gives write access to m_group itself, so what is set through the result lands in the definition
// that Rebuild has made.
std::unique_ptr<IAttrSet> CVeltBucketWnd::FindGroup() const
{
    return CXmlAttrSet::Create(m_group.GetRoot(), CXmlAttrSet::Access::Write);
}

// Each TakeStrip cuts its part off the rectangle, so the order of the calls is the layout: first
// the market row over the full width, then the menu strip at the left, and the rest for the tabs.
void CVeltBucketWnd::PlaceTabs(CRect room)
{
    if (m_form == Form::Floating) {
        CRect row = TakeStrip(room, Side::Top, marketRowHeight);
        for (const auto& button : m_marketButtons) {
            // Hidden buttons take no room, so the visible ones stand without gaps. The style bit
            // is asked instead of IsWindowVisible, which is also false while a parent is hidden.
            if (button->GetStyle() & WS_VISIBLE)
                button->MoveWindow(TakeStrip(row, Side::Left, marketButtonWidth).Deflated(1, 1));
        }
        // `row` is now what the buttons have left. With five visible buttons, 300 of a row 350
        // wide are used and the remaining 50 are below 60, so the toggle is hidden. With four
        // buttons 110 remain and it can be shown.
        m_barToggle.ShowWindow(GetTradeBar() && row.Width() >= marketButtonWidth ? SW_SHOWNA : SW_HIDE);
        m_barToggle.MoveWindow(TakeStrip(row, Side::Right, marketRowHeight));
    }
    CRect strip = TakeStrip(room, Side::Left, menuStripWidth);
    m_menuStrip.MoveWindow(TakeStrip(strip, Side::Top, Measure::paneTitle));
    CTradeViewHost::PlaceTabs(room);
}

// Tells the store which tab is chosen. Show looks for the tab marked as active there when it comes
// back to this market.
void CVeltBucketWnd::OnViewActivated()
{
    if (m_market && GetChosenTab() >= 0)
        m_store.SetActiveTab(m_instance, m_market->bucketType, GetChosenTab());
}

LRESULT CVeltBucketWnd::OnSyncData(WPARAM record, LPARAM)
{
    // Loaded is handled before the test of the tab, because it concerns the whole store. Other
    // events count only if their tab belongs to this instance and the market shown; tabs of other
    // markets are read from the store when Show turns to them.
    const CBucketEvent& change = *FromParam<const CBucketEvent>(record);
    if (m_market && change.event == CBucketEvent::Loaded)
        Show(*m_market);
    if (!m_market || !change.tab || !change.tab->Matches(m_instance, m_market->bucketType))
        return 0;

    // For a tab that is not listed yet, such as one just added, the index equals the size of
    // m_tabKeys.
    const int index = static_cast<int>(std::ranges::find(m_tabKeys, change.tab->key) - m_tabKeys.begin());
    switch (change.event) {
    // Only the window that added the tab turns to it. Others keep their chosen tab.
    case CBucketEvent::TabAdded: Rebuild(change.source == m_hWnd ? change.tab->key : GetChosenKey()); break;
    // m_tabKeys still has the removed key here, so its neighbour can be found. Of the keys A, B,
    // C, removing A leads to B, and removing C (index 2) leads back to index 1, again B. For a
    // single tab the index is held at 0, and Rebuild copes with a key that is gone.
    case CBucketEvent::TabRemoved: {
        const bool isLast = index + 1 >= std::ssize(m_tabKeys);
        const int neighbour = std::max(isLast ? index - 1 : index + 1, 0);
        // Rebuild clears m_tabKeys before it compares the key, so it must be given a copy and not
        // a reference into that list.
        Rebuild(change.tab->key == GetChosenKey() ? CString(m_tabKeys[neighbour]) : GetChosenKey());
        break;
    }
    case CBucketEvent::TabsReordered: Rebuild(GetChosenKey()); break;
    // A new name needs only a new caption, so the views stay open.
    case CBucketEvent::TabRenamed: GetMainTab()->SetItemCaption(index, change.tab->name); break;
    // What remains concerns the content of a tab and goes to its view. It is sent, not posted,
    // because the view gets a pointer to the event of this call.
    default:
        if (const CViewBase* view = GetView(index))
            view->SendMessage(WM_TRADE_FRAME, TradeFrame::BucketChanged, ToParam(&change));
    }
    return 0;
}

// Passes orders from other windows to the view. The floating window first switches to the market of the orders; an
// embedded one stays, and its view ignores orders of other markets.
LRESULT CVeltBucketWnd::OnTradeFrame(WPARAM code, LPARAM value)
{
    // Ignores symbols from the order bar: the page would pass them on to its own order bar, too.
    if (static_cast<int>(code) == TradeFrame::ShowSymbol)
        return 0;
    // Codes that carry no order are left to the base class.
    const COrder* order = FirstHandedOver(static_cast<int>(code), value);
    if (!order)
        return CTradeViewHost::OnTradeFrame(code, value);
    // The first order decides for the whole array.
    const BucketMarket* market = FindMarket(BucketTypeOf(order->dealType), &BucketMarket::bucketType);
    if (market && market != m_market && m_form == Form::Floating)
        Show(*market);
    // The view is fetched only now, because Show closes the former views and opens others.
    return GetActiveView() ? GetActiveView()->SendMessage(WM_TRADE_FRAME, code, value) : 0;
}

// Opens the menu for the tab under the pointer. This tab is chosen first, because the commands are for the chosen tab.
void CVeltBucketWnd::OnContextMenu()
{
    CPoint point = GetCursorPos();
    GetMainTab()->ScreenToClient(&point);
    // Outside the tabs, as after a click on the strip button, the chosen tab stays.
    if (const int tab = GetMainTab()->HitTest(point); tab >= 0)
        SelectTab(tab);
    CMenu menu;
    // Tabs exist only after Show has set m_market, so this test also protects the commands, which
    // use m_market without a check.
    if (!m_tabKeys.empty() && menu.LoadMenu(IDM_BUCKET_TABS))
        menu.GetSubMenu(0)->TrackPopupMenu(0, GetCursorPos().x, GetCursorPos().y, this);
}

// The id gives the row: button 6713 minus 6711 is 2, the emerging market. A click on the market
// already shown does not rebuild its views.
void CVeltBucketWnd::OnMarket(UINT button)
{
    if (&markets[button - FirstMarket] != m_market)
        Show(markets[button - FirstMarket]);
}

// Shows or hides the order bar. The window grows or shrinks at its top, so that everything below the bar stays where it
// is on the screen.
void CVeltBucketWnd::OnToggleBar()
{
    CTradeBar* bar = GetTradeBar();
    if (!bar)
        return;
    // Reads the bar's own style bit, which doesn't depend on whether the parent windows are
    // visible.
    const bool shows = !(bar->GetStyle() & WS_VISIBLE);
    bar->ShowWindow(shows ? SW_SHOWNA : SW_HIDE);
    m_barToggle.SetIconId(shows ? IDI_UP : IDI_DOWN);
    CRect window = GetParent()->GetWindowRect();
    // With a bar 120 high, a top of 300 becomes 180 when the bar is shown and 300 again when it is
    // hidden.
    window.top += (shows ? -1 : 1) * bar->GetMinMaxSize().cy;
    GetParent()->MoveWindow(window);
    LayOut();
}

// Adds a tab for the market that is shown now. An order that arrives while the name is being asked may switch the
// window to another market.
void CVeltBucketWnd::OnAddTab()
{
    const int type = m_market->bucketType;
    // The limit is tested before the user is asked for a name. MakeFirstTabs passes a tab's index
    // where this call passes mostTabs, a number above the index of every tab listed here.
    if (std::ssize(m_tabKeys) >= CBucketOrderMgr::mostTabs)
        velShowMessage(this, IDS_TOO_MANY_TABS, MB_ICONEXCLAMATION, CBucketOrderMgr::mostTabs);
    else if (const std::optional<CString> name = AskName(IDS_ADD_TITLE, IDS_ADD_PROMPT, {}))
        m_store.AddTab(m_hWnd, m_instance, type, CBucketOrderMgr::mostTabs, *name);
}

void CVeltBucketWnd::OnDeleteTab()
{
    // Handle and key are copied, because the window may be closed or another tab chosen while the
    // question is open.
    const HWND self = m_hWnd;
    const CString key = GetChosenKey();
    if (m_tabKeys.size() <= 1)
        return void(ShowMessageBoxById(this, IDS_LAST_TAB));
    const CString question = LoadString(IDS_ASK_DELETE) + "\n\n" + GetTabCaption(GetChosenTab());
    // Cancel is the default button. After the box the handle is tested before any member is used,
    // since the window may be gone.
    if (ShowMessageBox(this, question, MB_OKCANCEL | MB_ICONQUESTION | MB_DEFBUTTON2) != IDOK || !IsWindow(self))
        return;
    // The user was asked only about the orders shown. Hidden ones, which can't be used now, move to another tab instead
    // of being deleted.
    const auto neighbour = std::ranges::find_if(m_tabKeys, [&](cstr other) { return other != key; });
    // Looked up after the question, because the tab may have been removed meanwhile.
    const CBucketTabItem* tab = m_store.FindTab(key);
    if (!tab || neighbour == m_tabKeys.end())
        return;
    // Must run before RemoveTab, while the tab still has its orders. Usable orders, which the user
    // saw, and withdrawn ones are not copied and go with the tab.
    for (const COrder& order : tab->GetOrders()) {
        if (!IsUsable(order) && !IsWithdrawn(order))
            m_store.AddOrderCopy(m_hWnd, *neighbour, order);
    }
    m_store.RemoveTab(m_hWnd, key);
}

void CVeltBucketWnd::OnRenameTab()
{
    // The key is kept instead of the index, which could mean another tab by the time the dialog
    // closes.
    const CString key = GetChosenKey();
    if (const auto name = AskName(IDS_RENAME_TITLE, IDS_RENAME_PROMPT, GetTabCaption(GetChosenTab())))
        m_store.RenameTab(m_hWnd, key, *name);
}

void CVeltBucketWnd::OnReorderTabs()
{
    // Market and keys are copied before the dialog, because both may change while it is open. The
    // names come from GetTabs in the same order as m_tabKeys, so oldIndex fits both lists.
    const int type = m_market->bucketType;
    const std::vector<CString> keys = m_tabKeys;
    std::vector<CString> names, reordered;
    for (const CBucketTabItem* tab : GetTabs())
        names.push_back(tab->name);
    const auto answer = AskAlone(*this, [&] { return AskTabOrder(this, names, TabRenaming::NotOffered); });
    if (!answer)
        return;
    // With the keys A, B, C and the old indexes 2, 0, 1, the new order is C, A, B.
    for (const OrderedTab& tab : *answer)
        reordered.push_back(keys[tab.oldIndex]);
    m_store.ReorderTabs(m_hWnd, m_instance, type, reordered);
}

void CVeltBucketWnd::OnUpdateReorderTabs(CCmdUI* item)
{
    item->Enable(m_tabKeys.size() > 1);
}

// The tabs belong to the store. Get the list again after changing the store, as Show does after
// MakeFirstTabs.
std::vector<const CBucketTabItem*> CVeltBucketWnd::GetTabs() const
{
    return m_store.GetTabs(m_instance, m_market->bucketType);
}

// Finds the broker's set by its number as text, for example the TradeViewSet with ID "22" for
// derivatives. If it is missing, the empty node can still be asked for children and attributes,
// and gives empty ones.
pugi::xml_node CVeltBucketWnd::FindSet() const
{
    return m_sets.GetRoot().find_child_by_attribute("TradeViewSet", "ID", std::to_string(m_market->setNumber).c_str());
}

// Returns nullopt when the user cancels, or when the window was closed meanwhile.
std::optional<CString> CVeltBucketWnd::AskName(UINT titleId, UINT promptId, cstr name)
{
    const int type = m_market->bucketType;
    // The check of the name captures the store, the type and a copy of the instance instead of
    // `this`, so it doesn't depend on the window or on its present market.
    CCaptionDlg dialog(this, titleId, promptId, name, [&store = m_store, type, instance = m_instance](cstr given) {
        return store.IsTabNameUsed(given, type, instance);
    });
    // An unchanged name counts as cancelled. For a new tab that is the empty name, for a renamed
    // one the old name.
    const bool isNamed = AskAlone(*this, [&] { return dialog.DoModal() == IDOK; }) && dialog.GetName() != name;
    return isNamed ? std::optional(dialog.GetName()) : std::nullopt;
}

void CVeltBucketWnd::Show(const BucketMarket& market)
{
    // Set first, because the steps below read the market from here.
    m_market = &market;
    FitTradeBar();
    UpdateMarketButtons();
    if (GetTabs().empty())
        MakeFirstTabs();
    // Read again, since MakeFirstTabs may just have added tabs. If none is active, the empty key
    // makes Rebuild choose the first one.
    const std::vector<const CBucketTabItem*> tabs = GetTabs();
    const auto active = std::ranges::find(tabs, true, &CBucketTabItem::isActive);
    Rebuild(active != tabs.end() ? CString((*active)->key) : CString());
}

// Creates the order bar if this window needs one, and lets it show a form for the window's market.
void CVeltBucketWnd::FitTradeBar()
{
    const pugi::xml_node set = FindSet();
    if (m_form == Form::Embedded || !set.attribute("TradeBar").as_bool())
        return SetTradeBar(nullptr);
    // A bar is set up only if there is none yet. If the setup fails, the window goes without one.
    if (auto bar = std::make_unique<CTradeBar>();
        !GetTradeBar()
        && SetupTradeBar(DealMgr()->GetActServiceTSID(), bar.get(), this, false,
                         set.attribute("TradeBarLayout").value(), set.attribute("TradeBarType").as_int()))
        SetTradeBar(std::move(bar));
    // A form that already belongs to this market is left as it is.
    if (CTradeBar* bar = GetTradeBar(); bar && BucketTypeOf(bar->GetDealType()) != m_market->bucketType)
        bar->ChangeTrade(m_market->trade);
}

// Names the tabs after the broker's view: the description "Tab" gives Tab1, Tab2 and Tab3 at the
// indexes 0 to 2. They are added without a source window, so OnSyncData doesn't take them for tabs
// that the user added here. Without a view definition nothing is added.
void CVeltBucketWnd::MakeFirstTabs()
{
    const pugi::xml_node view = FindSet().child("GroupDoc").child("View-0");
    for (int index = 0; view && index < firstTabCount; ++index)
        m_store.AddTab({}, m_instance, m_market->bucketType, index,
                       view.attribute("Description").value() + std::to_string(index + 1));
}

// Makes one section per tab from the broker's single view definition, then opens the group. The
// old group is closed before m_group is replaced.
void CVeltBucketWnd::Rebuild(cstr chosenKey)
{
    const pugi::xml_node view = FindSet().child("GroupDoc").child("View-0");
    CloseGroup();
    m_group = CXmlDoc("GroupDoc");
    m_tabKeys.clear();
    int chosen = 0;
    // Without a view definition the list is empty, ViewCount becomes 0 and no tab is shown.
    for (const CBucketTabItem* tab : view ? GetTabs() : std::vector<const CBucketTabItem*>()) {
        pugi::xml_node section = m_group.GetRoot().append_copy(view);
        // The sections are numbered View-0, View-1 and so on. The size is the right number because
        // the key is appended only at the end of the loop.
        section.set_name(fmt::format("View-{}", m_tabKeys.size()).c_str());
        const auto attributes = CXmlAttrSet::Create(section, CXmlAttrSet::Access::Write);
        attributes->SetText("Description", tab->name);
        attributes->SetText(tabKeyName, tab->key);
        // Stays 0 if no tab has the key, so an empty or outdated key leads to the first tab.
        chosen = tab->key == chosenKey ? static_cast<int>(m_tabKeys.size()) : chosen;
        m_tabKeys.push_back(tab->key);
    }
    // The count must be right before OpenGroup runs.
    FindGroup()->Set("ViewCount", static_cast<int>(m_tabKeys.size()));
    OpenGroup(chosen);
}

void CVeltBucketWnd::UpdateMarketButtons()
{
    // Walks through buttons and markets side by side, which relies on Create having made them in
    // the same order. An embedded window has no buttons, so nothing happens.
    for (const BucketMarket* market = markets; const auto& button : m_marketButtons) {
        button->ShowWindow(IsOffered(*market) ? SW_SHOWNA : SW_HIDE);
        button->SetCheck(market++ == m_market);
    }
}

// Returns an empty key while no tab is chosen or the index lies outside the list.
CString CVeltBucketWnd::GetChosenKey() const
{
    const int index = GetChosenTab();
    return index >= 0 && index < std::ssize(m_tabKeys) ? m_tabKeys[index] : CString();
}
