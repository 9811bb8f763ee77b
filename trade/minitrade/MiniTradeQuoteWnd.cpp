/*
 * Shows the quotes of one symbol: a tool row with the symbol box, a strip below it and a set of
 * tabbed views that fills the rest. Symbols that the user enters pass through SwitchSymbol, which
 * also tells the order forms while the link is on. Symbols of orders come through FollowOrder,
 * which does not report them back, so the two sides cannot echo each other. Both ways end in
 * ShowSymbol, and Subscribe then passes the symbol to the strip and the views.
 */
#include "trade/minitrade/MiniTradeQuoteWnd.h"

#include "app/RecentSymbols.h"
#include "app/settings/SysParam.h"
#include "app/symbols/SymbolText.h"
#include "market/RelatedSymbols.h"
#include "market/choosers/SearchSymbol.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/OrderUtil.h"
#include "panes/tick/TabContainerWnd.h"
#include "platform/controls/Button.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "trade/minitrade/MiniQuoteSearchWnd.h"
#include "trade/minitrade/MiniTradeSettings.h"
#include "trade/reports/ToolRow.h"

namespace {

constexpr UINT IDD_QUOTE_PAGE = 25195;
constexpr int IDC_VIEWS = 1001, IDC_STRIP = 1002, IDC_SYMBOL_TITLE = 5012;
constexpr UINT IDS_UNLINK = 25273;  // 取消同步
constexpr UINT IDS_LINK = 25277;    // 同步

constexpr int symbolBoxWidth = 170;
constexpr int viewKinds[] = {TickKind::Chart,  TickKind::Quote,      TickKind::Trades,
                             TickKind::KChart, TickKind::Integrated, TickKind::IntegratedTwo};

// The symbol whose quotes suit the order. For an order of two options that is their underlying, as the two have no
// quotes in common.
CString SymbolToShowFor(const COrder& order)
{
    // If no spread symbol can be made, the code falls through and the first leg, prodId, is shown.
    if (CString spread; order.dealType == NyT_DEAL::FuturesCombination
                        && COrderUtil::MakeFutureMProdID(order.prodId, order.prodId2, spread))
        return spread;
    if (order.dealType != NyT_DEAL::OptionCombination)
        return order.prodId;
    const std::vector<CString> underlying = GetRelatedSymbolIDs(order.prodId, Relation::Underlying);
    // Without a known underlying, the spot ID derived from the option's own key is used.
    return underlying.empty() ? CStaticKey(order.prodId).GetSpotID() : underlying.front();
}

}  // namespace

const MessageMap CMiniTradeQuoteWnd::s_messages{
    &CMiniTradeBaseWnd::s_messages,
    {
        {Notification{CBN_XTP_EXECUTE, CVELSymbolEditToolBar::ID_SYMBOL_COMBO}, &CMiniTradeQuoteWnd::OnSymbolTyped},
        {Command{ID_SWITCH}, &CMiniTradeQuoteWnd::OnSymbolTyped},
        {Command{ID_SEARCH}, &CMiniTradeQuoteWnd::OnSearch},
        {Command{ID_LINK}, &CMiniTradeQuoteWnd::OnToggleLink},
        {WM_SIZE, &CMiniTradeQuoteWnd::RecalcLayout},
    }};

bool CMiniTradeQuoteWnd::Create(CWnd& parent)
{
    // The strip must exist before MakeViews runs, because that sets the font of both the strip and
    // the views.
    if (!CDialog::Create(IDD_QUOTE_PAGE, &parent)
        || !m_strip.Create(this, IDC_STRIP, std::make_unique<CMiniQuoteSearchWnd>(), TickKind::Quote))
        return false;
    m_strip.ShowWindow(SW_SHOWNA);
    m_symbolBox.CreateToolBar(WS_CHILD | WS_VISIBLE, this);
    m_symbolBox.CreateSymbolCombo(symbolBoxWidth);
    m_symbolBox.GetCombo()->SetExecuteOnKillFocus(false);
    // Only sets a flag. The next execute notification from the box then opens the search instead
    // of reading the text.
    m_symbolBox.GetCombo()->m_onShowMore = [this] { m_wantsSearch = true; };
    AddTips({ID_SWITCH, ID_SEARCH, ID_LINK, ID_FONT_LARGER, ID_FONT_SMALLER});
    ShowLink();
    MakeViews(true);
    return true;
}

void CMiniTradeQuoteWnd::ShowSymbol(cstr id)
{
    const std::optional<CString> text = GetSymbolInfoText(id);
    // An ID without a symbol text leaves the page as it was.
    if (!text)
        return;
    // Set even if the symbol is unchanged, as the box may hold other text that the user has typed.
    m_symbolBox.SetSymbolText(*text);
    if (std::exchange(m_symbol, id) == id)
        return;
    // The views are rebuilt only when the Trades tab has to appear or vanish. Subscribe must
    // follow, since a new host has no symbol yet.
    if (const bool hasTrades = !AreDetailsWithheld(CStaticKey(id)); hasTrades != m_hasTrades)
        MakeViews(hasTrades);
    Subscribe();
}

void CMiniTradeQuoteWnd::FollowOrder(const COrder& order)
{
    if (m_settings.IsLinked())
        ShowSymbol(SymbolToShowFor(order));
}

void CMiniTradeQuoteWnd::SetActive(bool isShown)
{
    if (std::exchange(m_isShown, isShown) != isShown)
        Subscribe();
}

void CMiniTradeQuoteWnd::SetFontSize(int size)
{
    // Uses m_views unchecked, so the views must have been made first.
    for (CTickHostWnd* host : {&m_strip, m_views.get()}) {
        host->ChangeSettings([&](CTickModeData& settings) { settings.m_font.SetSize(size); });
        host->OnColorSetChanged();
    }
    RecalcLayout();
}

void CMiniTradeQuoteWnd::OnSymbolTyped()
{
    if (std::exchange(m_wantsSearch, false))
        return OnSearch();
    // Blank input is ignored and leaves the symbol alone.
    if (const CString typed = Trimmed(m_symbolBox.GetSymbolText()); !typed.empty())
        SwitchSymbol(SearchSymbol(this, typed));
}

void CMiniTradeQuoteWnd::OnSearch()
{
    SwitchSymbol(AskForSymbol(this, m_symbolBox.GetSymbolText()));
}

void CMiniTradeQuoteWnd::OnToggleLink()
{
    // Switching the link on passes no symbol by itself; it takes effect with the next symbol or
    // order.
    m_settings.SetLinked(!m_settings.IsLinked());
    ShowLink();
}

void CMiniTradeQuoteWnd::SwitchSymbol(const std::optional<CString>& id)
{
    // Covers a search without a result, and a page whose window is gone by the time the search
    // returns.
    if (!id || !m_hWnd)
        return;
    ShowSymbol(*id);
    if (GetSysParam().RemRecentSymbol)
        GetRecentSymbolMgr().AddRecentSymbol(*id);
    if (m_settings.IsLinked())
        m_onSymbolChosen(CStaticKey(*id));
    // Done last, so that the symbol box has the focus even if the order forms took it.
    m_symbolBox.FocusSymbolEdit();
}

void CMiniTradeQuoteWnd::MakeViews(bool withTrades)
{
    const auto* before = m_views ? static_cast<CTabContainerWnd*>(&m_views->GetView()) : nullptr;
    std::vector<CTabContainerWnd::Slot> slots;
    for (const int kind : viewKinds) {
        if (IsTickKindBuilt(kind) && (withTrades || kind != TickKind::Trades))
            slots.push_back({kind, GetTickKindCaption(kind), [kind] { return MakeTickView(kind); }});
    }
    auto container = std::make_unique<CTabContainerWnd>();
    container->SetSlots(std::move(slots));
    // Only a choice of the first tab is carried over. Index 0 means the same view with and without
    // Trades, while later ones shift: with all kinds built, KChart is tab 3 with Trades and tab 2
    // without.
    if (before && before->GetCurrentTab() == 0)
        container->SelectTab(0);

    m_hasTrades = withTrades;
    // Replaces the old host, so `before` must not be used from here on.
    m_views = std::make_unique<CTickHostWnd>();
    m_views->Create(this, IDC_VIEWS, std::move(container), TickKind::Quote);
    m_views->ChangeSettings([](CTickModeData& settings) { settings.m_showMaxMinPrice = false; });
    m_views->ShowWindow(SW_SHOWNA);
    // Also places the new host, since SetFontSize ends with RecalcLayout.
    SetFontSize(m_settings.GetFontSize());
}

void CMiniTradeQuoteWnd::Subscribe()
{
    for (CTickHostWnd* host : {&m_strip, m_views.get()})
        host->ShowSymbol(m_isShown ? m_symbol : CString());
}

void CMiniTradeQuoteWnd::ShowLink()
{
    GetDlgItemAs<CButton>(ID_LINK)->SetCheck(m_settings.IsLinked());
    // The tip names what the next click will do, not the present state.
    SetTip(ID_LINK, m_settings.IsLinked() ? IDS_UNLINK : IDS_LINK);
}

void CMiniTradeQuoteWnd::RecalcLayout()
{
    // Sizing messages can come during Create, before the views exist.
    if (!m_views)
        return;
    CRect room = GetClientRect();
    ArrangeToolRow(*this, room, {IDC_SYMBOL_TITLE}, {ID_FONT_SMALLER, ID_FONT_LARGER, ID_LINK, ID_SEARCH, ID_SWITCH});
    const CRect title = GetDlgItemRect(IDC_SYMBOL_TITLE);
    // The box ends before the switch button but is at most 340 wide. With the title ending at 60,
    // its right edge lies between 60 and 400, so a narrow window gives it no width rather than a
    // negative one.
    const int right = std::clamp<int>(GetDlgItemRect(ID_SWITCH).left - Measure::paneGap, title.right,
                                      title.right + 2 * symbolBoxWidth);
    m_symbolBox.MoveWindow({title.right, title.top, right, title.bottom});
    // The strip takes the height that its view needs for this room, and the views get what is
    // left.
    const CRect line(room.TopLeft(), CSize(room.Width(), m_strip.GetView().GetNeededHeight(room.Size())));
    room.top = line.bottom;
    m_strip.MoveWindow(line);
    m_views->MoveWindow(room);
}
