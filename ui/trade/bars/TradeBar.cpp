#include "ui/trade/bars/TradeBar.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OddShares.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/Button.h"
#include "platform/controls/Static.h"
#include "platform/core/ScopeExit.h"
#include "platform/dialogs/DialogKeys.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/notices/PopupPlacement.h"
#include "platform/resources/Resources.h"
#include "ui/trade/bars/FormControls.h"
#include "ui/trade/bars/TradeBarForm.h"
#include "ui/trade/bars/TradeBarLayout.h"
#include "ui/trade/layout/VeltAppProp.h"

namespace {

constexpr UINT IDD_TRADE_BAR = 45620;
constexpr int IDC_TRADES = 1100, IDC_NOTICE = 1101, IDC_INDICATOR = 1102, IDC_FORM = 1103;

constexpr UINT IDS_LOGGED_IN = 37376;      // 已登入
constexpr UINT IDS_NOT_LOGGED_IN = 60110;  // 未登入

constexpr int indicatorWidth = 160;

int TradeOfBarType(int tradeBarType)
{
    switch (tradeBarType) {
    case 3: return TRADE_TYPE::Futures;
    case 4: return TRADE_TYPE::Emerging;
    case 5: return TRADE_TYPE::SubBrokerage;
    case 6: return TRADE_TYPE::OddShares;
    default: return TRADE_TYPE::Securities;
    }
}

bool CountsShares(const COrder& order)
{
    return order.GetVolUnit() == 1 && COrderUtil::AccountKindOf(order.dealType) != AccountKind::Futures;
}

}  // namespace

const MessageMap CTradeBar::s_messages{
    &CDialog::s_messages,
    {
        {Notification{TCN_SELCHANGE, IDC_TRADES}, &CTradeBar::OnTabChosen},
        {WM_TRADE_FRAME, &CTradeBar::OnTradeFrame},
        {WM_OTHER_TRADE_USER, &CTradeBar::OnOtherUser},
        {ControlEvent{CTradeBarForm::FN_NOTICE, IDC_FORM}, &CTradeBar::OnFormChanged},
        {ControlEvent{CTradeBarForm::FN_ACCOUNT, IDC_FORM}, &CTradeBar::OnAccountChosen},
        {WM_SIZE, &CTradeBar::LayOut},
        {WM_LBUTTONDOWN, &CTradeBar::OnLButtonDown},
    }};

CTradeBar::CTradeBar() = default;
CTradeBar::~CTradeBar()
{
    DestroyWindow();  // must come first, because the window's message handlers use m_forms
}

void CTradeBar::SetupMarketInfo(const CDealMgr* deals, cstr tsid)
{
    m_tsid = tsid;
    m_supportTrade = deals->GetSupportTrade(tsid);
    m_isConnected = deals->TradeConnState(tsid) == ConnState::In;
}

void CTradeBar::SetLayoutHandler(std::unique_ptr<CTradeBarLayout> layout, cstr tsid)
{
    if (layout)
        m_layout = std::move(layout);
    m_tsid = tsid;
}

BOOL CTradeBar::TradeBarCreate(CWnd* parent)
{
    if (m_hWnd)
        return FALSE;
    m_forms.clear();
    if (!m_layout)
        m_layout = std::make_unique<CTradeBarLayout>();
    if (!Create(IDD_TRADE_BAR, parent) || !MakeForms()) {
        DestroyWindow();
        return FALSE;
    }
    TradeHub()->AddNotifyWnd(m_hWnd);
    // Popups must not cover the strip of tabs, which also shows messages about orders.
    KeepClearOfPopups(m_tabs, {wholeExtent, CTabCtrl::stripHeight});
    MoveWindow({CPoint(0, 0), m_neededSize});
    ShowWindow(SW_SHOWNA);
    return TRUE;
}

void CTradeBar::SetSupportTrade(int supportTrade)
{
    if (std::exchange(m_supportTrade, supportTrade) != supportTrade && m_hWnd)
        MakeForms();
}

void CTradeBar::EnableHandOver()
{
    m_handsOver = true;
    for (const auto& [trade, form] : m_forms)
        form->EnableHandOver();
}

void CTradeBar::EnableIndicator(bool on)
{
    m_showsIndicator = on;
    ShowStatus();
}

BOOL CTradeBar::ChangeTrade(int trade, cstr tsid)
{
    if (!m_hWnd || FindTab(trade) < 0)
        return FALSE;
    if (!tsid.empty() && !EqualsNoCase(tsid, GetActiveTradeDlgDealHelper()->GetTSID()))
        EnableDeal(tsid, DealMgr()->TradeConnState(tsid) == ConnState::In);
    ShowForm(trade);
    return TRUE;
}

bool CTradeBar::ShowOrder(const COrder& order)
{
    CTradeBarForm* const before = GetActiveForm();
    const bool countedShares = HasShownOddShares() || (before && CountsShares(before->GetOrder()));
    const bool hadOddShares = HasShownOddShares();
    const CString productBefore = before ? before->GetOrder().prodId : CString();
    const int quantityBefore = before ? before->GetOrder().vol : 0;
    if (!ChangeTrade(CTradeUtility::TransTTToTradeType(order.GetTradeType())) || !GetActiveForm()->SetOrder(order))
        return false;
    const COrder shown = GetActiveForm()->GetOrder();
    const bool countsLots = shown.GetVolUnit() > 1 && COrderUtil::AccountKindOf(shown.dealType) != AccountKind::Futures;
    const bool isStillOpen = GetActiveForm() == before && quantityBefore == 0 && shown.prodId == productBefore;
    if (order.vol == 0 && (isStillOpen || (GetActiveForm() != before && countedShares && countsLots)))
        GetActiveForm()->DropQuantity();
    // The page has switched to whole lots here, not the user. So his own choice of odd shares is restored.
    if (hadOddShares && IsMereSymbol(order))
        m_tradeOfShares = TRADE_TYPE::OddShares;
    return true;
}

bool CTradeBar::FollowPage(const COrder& pageOrder, SymbolChange::By by)
{
    const ScopedValue changedBy(m_shown.by, by);
    const bool givesWay = TryGiveWayTo(pageOrder) && GetActiveForm()->TryGiveWayTo(pageOrder);
    const auto next = FindFormFor(pageOrder);
    const bool isTypedBehind = next != m_forms.end() && next->first != m_trade && next->second->IsTyped();
    // On a hidden tab, the user has typed an order for the page's symbol: that tab is shown now.
    if (givesWay && isTypedBehind)
        ShowForm(next->first);
    else if (givesWay)
        ShowOrder(pageOrder);
    for (const auto& [trade, form] : m_forms) {
        if (trade != m_trade)
            form->FollowBehind(pageOrder);
    }
    return givesWay;
}

bool CTradeBar::TryGiveWayTo(const COrder& order)
{
    const auto next = FindFormFor(order);
    const bool givesWay =
        !GetActiveForm()->HasTypedOther(order) && (next == m_forms.end() || !next->second->HasTypedOther(order));
    GetActiveForm()->TellLeftOut(givesWay ? COrder() : order);
    return givesWay;
}

COrder CTradeBar::GetOrderOfKind(const COrder& atNewPrice) const
{
    const bool staysOdd =
        atNewPrice.tradeType == NyT_TT::None && HasShownOddShares() && m_forms.at(TRADE_TYPE::OddShares)->HasBegun();
    const auto form = staysOdd ? m_forms.find(TRADE_TYPE::OddShares) : FindFormFor(atNewPrice);
    COrder order = form != m_forms.end() ? form->second->GetOrder() : COrder();
    if (form != m_forms.end() && form->first != m_trade && !form->second->IsTyped())
        order.vol = 0;  // the form is on a hidden tab, where the user can't see its quantity
    return order;
}

void CTradeBar::Clear()
{
    for (const auto& [trade, form] : m_forms)
        form->Clear();
}

void CTradeBar::FocusSymbol()
{
    if (CTradeBarForm* form = GetActiveForm())
        FocusControl(form->GetDlgItem(FormControl::Symbol));
}

bool CTradeBar::TakeTypedCode(const MSG& message)
{
    CTradeBarForm* form = GetActiveForm();
    return form && !form->IsChild(FromHandle(message.hwnd)) && form->TakeTypedCode(message);
}

bool CTradeBar::PassPressOn(MSG& press)
{
    const CWnd* pressed = FromHandle(press.hwnd);
    const auto* form = pressed->FindAncestor<CTradeBarForm>();
    const int id = pressed->GetDlgCtrlID();
    // the click on Send was meant for the order that was shown before the new code was entered
    if (form && id == FormControl::Send)
        return false;
    if (form && form != GetActiveForm())
        press.hwnd = HandleOf(GetActiveForm()->GetDlgItem(id));
    return press.hwnd != nullptr;
}

bool CTradeBar::HasUseFor(const MSG& message) const
{
    return IsWindowVisible() && GetActiveForm() && CTradeBarForm::IsSideKey(message);
}

bool CTradeBar::TakeKey(const MSG& message)
{
    return HasUseFor(message) && GetActiveForm()->TakeSideKey(message);
}

int CTradeBar::GetLeastHeight() const
{
    CRect needed(0, 0, 0, GetActiveForm() ? GetActiveForm()->GetLeastHeight() : 0);
    m_tabs.AdjustRect(TRUE, &needed);
    return needed.Height() + m_layout->GetNoticeHeight();
}

int CTradeBar::GetDealType() const
{
    return GetActiveForm() ? GetActiveForm()->GetOrder().dealType : NyT_DEAL::NotTradable;
}

// PELMTabChanged: asks for the connection state again. While another work-space was in front, the bar may have missed a
// login or logout.
void CTradeBar::PELMTabChanged()
{
    if (CDealHelper* helper = GetActiveTradeDlgDealHelper())
        EnableDeal(CString(helper->GetTSID()), DealMgr()->TradeConnState(helper->GetTSID()) == ConnState::In);
}

CTradeBarCtxInterface* CTradeBar::GetActiveTradeDlgInterface() const
{
    return GetActiveForm();
}

CDealHelper* CTradeBar::GetActiveTradeDlgDealHelper() const
{
    return GetActiveForm() ? &GetActiveForm()->GetDealHelper() : nullptr;
}

void CTradeBar::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_TRADES, m_tabs);
}

// A click on a tab moves the focus to the symbol field, even if the tab was already selected.
BOOL CTradeBar::PreTranslateMessage(MSG* message)
{
    if (message->hwnd == m_tabs.m_hWnd && message->message == WM_LBUTTONUP) {
        ShowForm(m_trade);
        MeanUnitOfTab();
        FocusSymbol();
    }
    if (message->hwnd == m_tabs.m_hWnd && TakeTypedCode(*message))
        return TRUE;
    return CDialog::PreTranslateMessage(message);
}

void CTradeBar::OnLButtonDown(UINT, CPoint)
{
    if (CTradeBarForm* form = GetActiveForm())
        form->TakeCursor();
}

// MeanUnitOfTab: remembers whether the clicked tab counts lots or shares. If the last one counted shares, the user must
// confirm an order in lots. Who leaves the tab for odd shares gets lots from the page again, unless an order is typed
// there.
void CTradeBar::MeanUnitOfTab()
{
    if (m_trade != TRADE_TYPE::OddShares && HasShownOddShares() && !m_forms.at(TRADE_TYPE::OddShares)->IsTyped())
        m_tradeOfShares = TRADE_TYPE::Securities;
    DealMgr()->SetLastUnit(COrderUtil::AccountKindOf(GetDealType()), GetActiveForm()->GetOrder().GetVolUnit());
}

void CTradeBar::OnTabChosen(NMHDR*, LRESULT*)
{
    ShowForm(static_cast<int>(m_tabs.GetItemData(m_tabs.GetCurSel())));
    MeanUnitOfTab();
    ::SendMessage(HandleOf(GetOwner()), WM_TRADE_FRAME, TradeFrame::PublishFocus, ToParam(this));
}

void CTradeBar::OnTradeFrame(int code)
{
    if (CDealHelper* helper = GetActiveTradeDlgDealHelper(); helper && code == TradeFrame::ConnectionChanged)
        EnableDeal(CString(helper->GetTSID()), DealMgr()->IsDealEnabled());
}

void CTradeBar::OnFormChanged()
{
    ShowStatus();
    const CString symbol = GetActiveForm() ? GetActiveForm()->GetOrder().prodId : CString();
    if (std::exchange(m_shown.symbol, symbol) != symbol && !symbol.empty() && m_onSymbolChanged)
        m_onSymbolChanged(m_shown);
}

void CTradeBar::OnAccountChosen()
{
    for (const auto& [trade, form] : m_forms)
        form->GetDealHelper().ShareChoice(*GetActiveTradeDlgDealHelper());
}

// Passes the account on to all forms. Otherwise a form shown for the first time could have an account that was chosen
// in another window.
void CTradeBar::EnableDeal(cstr tsid, bool isConnected)
{
    GetActiveTradeDlgDealHelper()->EnableDeal(tsid, isConnected);
    OnAccountChosen();
}

// OnOtherUser: creates new forms, so that no orders, accounts or units of the former user remain.
void CTradeBar::OnOtherUser()
{
    m_tsid = GetActiveTradeDlgDealHelper()->GetTSID();
    // The bar may not have been told of the login yet, so this asks for the state.
    m_isConnected = DealMgr()->TradeConnState(m_tsid) == ConnState::In;
    m_forms.clear();
    m_tradeOfShares = TRADE_TYPE::Securities;
    if (m_trade == TRADE_TYPE::OddShares)
        m_trade = TRADE_TYPE::Securities;
    MakeForms();
}

auto CTradeBar::FindFormFor(const COrder& order) const -> Forms::const_iterator
{
    return m_forms.find(CTradeUtility::TransTTToTradeType(order.GetTradeType()));
}

CTradeBarForm* CTradeBar::GetActiveForm() const
{
    const auto found = m_forms.find(m_trade);
    return m_hWnd && found != m_forms.end() ? found->second.get() : nullptr;
}

int CTradeBar::FindTab(int trade) const
{
    for (int tab = 0; tab < m_tabs.GetItemCount(); ++tab) {
        if (static_cast<int>(m_tabs.GetItemData(tab)) == trade)
            return tab;
    }
    return -1;
}

// Makes a tab and a form for each kind of trade. If a kind is no longer offered, only its tab is removed, because the
// form may still wait for an answer.
bool CTradeBar::MakeForms()
{
    const std::vector<int> trades = m_layout->GetTrades(m_supportTrade);
    if (trades.empty())
        return false;
    m_tabs.DeleteAllItems();
    m_tabs.SetInputCaret({});  // a code can be typed on a tab, also through the input method
    for (const int trade : trades) {
        if (!m_forms.contains(trade)) {
            std::unique_ptr<CTradeBarForm> form = m_layout->CreateForm(trade, *this);
            if (!form)
                return false;
            form->SetDlgCtrlID(IDC_FORM);
            KeepFormClearOfPopups(*form);  // the popup about one order must not cover the button for the next one
            if (m_handsOver)
                form->EnableHandOver();
            if (m_showsDepth)
                form->AddDepthLine();
            form->m_turnToFormOf = [this](cstr code) { return TurnToFormOf(code); };
            form->GetDealHelper().EnableDeal(m_tsid, m_isConnected);
            CRect needed = form->GetClientRect();
            m_tabs.AdjustRect(TRUE, &needed);
            needed.bottom += m_layout->GetNoticeHeight();
            m_neededSize = {std::max(m_neededSize.cx, needed.Width()), std::max(m_neededSize.cy, needed.Height())};
            m_forms[trade] = std::move(form);
        }
        m_tabs.InsertItem(m_tabs.GetItemCount(), m_layout->GetCaption(trade), trade);
    }
    ShowForm(std::ranges::count(trades, m_trade) > 0 ? m_trade : trades.front());
    return true;
}

// Selects the form for a typed code, and enters the code there; null: no other form takes it. A code never leads to or
// from the form for foreign stocks, because the same digits may be another stock there.
CTradeBarForm* CTradeBar::TurnToFormOf(cstr code)
{
    const SharedAttr symbol = COrderDraft::FindSymbol(code);
    const int dealType = symbol ? COrderDraft::DealTypeOf(*symbol) : NyT_DEAL::NotTradable;
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const bool isSetToOdd =
        settings && settings->oddSurface == CTradePriceSetting::AlwaysOdd && symbol && TradesOddShares(*symbol);
    const int trade =
        isSetToOdd ? TRADE_TYPE::OddShares : CTradeUtility::TransTTToTradeType(COrderUtil::TradeTypeOf(dealType));
    const bool isAbroad = trade == TRADE_TYPE::SubBrokerage || m_trade == TRADE_TYPE::SubBrokerage;
    if (dealType == NyT_DEAL::NotTradable || isAbroad || trade == m_trade || FindTab(trade) < 0)
        return nullptr;
    const bool countedShares = CountsShares(GetActiveForm()->GetOrder());
    ShowForm(trade);
    GetActiveForm()->BeginWith(code);
    if (countedShares && GetActiveForm()->GetOrder().GetVolUnit() > 1)
        GetActiveForm()->DropQuantity();
    ::SendMessage(HandleOf(GetOwner()), WM_TRADE_FRAME, TradeFrame::PublishFocus, ToParam(this));
    return GetActiveForm();
}

void CTradeBar::ShowForm(int trade)
{
    CTradeBarForm& next = *m_forms.at(trade);
    if (CTradeBarForm* shown = GetActiveForm()) {
        m_tsid = shown->GetDealHelper().GetTSID();
        m_isConnected = shown->GetDealHelper().IsEnabled();
        if (shown != &next && shown->IsChild(GetFocus()))
            m_tabs.SetFocus();
        shown->ShowWindow(shown == &next ? SW_SHOWNA : SW_HIDE);
    }
    const bool isOther = std::exchange(m_trade, trade) != trade;
    if (next.GetOrder().dealType == NyT_DEAL::Securities)
        m_tradeOfShares = trade;
    m_tabs.SetCurSel(FindTab(trade));
    EnableDeal(m_tsid, m_isConnected);
    LayOut();
    next.ShowWindow(SW_SHOWNA);
    if (isOther)
        ::SendMessage(HandleOf(GetOwner()), WM_TRADE_FRAME, TradeFrame::FooterChanged, trade);
}

// Shows the message about orders, and whether the user is logged in. If orders can't be sent, that is shown even with
// the indicator switched off.
void CTradeBar::ShowStatus()
{
    CTradeBarForm* form = GetActiveForm();
    if (!form)
        return;
    const auto show = [&](int id, cstr text, COLORREF color) {
        SetDlgItemText(id, EscapeAmpersands(text));
        GetDlgItemAs<CStatic>(id)->SetTextColor(color);
    };
    const Theme& theme = GetTheme();
    const COrderAnswers::Notice notice = form->GetNotice();
    show(IDC_NOTICE, notice.text, notice.isProblem ? theme.state : theme.ink);

    const CDealHelper& helper = form->GetDealHelper();
    const CString state = DealMgr()->GetConfigObject(helper.GetTSID()).name + " "
                          + LoadString(helper.CanDeal() ? IDS_LOGGED_IN : IDS_NOT_LOGGED_IN);
    show(IDC_INDICATOR, m_showsIndicator || !helper.CanDeal() ? state : CString(),
         helper.CanDeal() ? theme.accent : theme.stale);
    if (m_layout->GetNoticeHeight() > 0)
        LayOut();
}

void CTradeBar::LayOut()
{
    CTradeBarForm* form = GetActiveForm();
    if (!form)
        return;
    CRect page = GetClientRect();
    const CRect below(page.left, page.bottom - m_layout->GetNoticeHeight(), page.right, page.bottom);
    page.bottom = below.top;
    m_tabs.MoveWindow(page);
    CRect strip(m_tabs.GetIdealWidth() + Measure::groupGap, 0, page.right - Measure::groupGap,
                CTabCtrl::stripHeight - 1);
    if (!below.IsRectEmpty())
        strip = below.Deflated(Measure::cellPadding, 0);
    // Below the form, messages can use the whole width if the indicator has no text.
    const bool hasIndicator = below.IsRectEmpty() || !GetDlgItemText(IDC_INDICATOR).empty();
    GetDlgItem(IDC_INDICATOR)->MoveWindow(TakeRight(strip, hasIndicator ? indicatorWidth : 0));
    GetDlgItem(IDC_NOTICE)->MoveWindow(strip);
    m_tabs.AdjustRect(FALSE, &page);
    form->MoveWindow(page);
}

BOOL SetupTradeBar(cstr tsid, CTradeBar* bar, CWnd* window, bool showsQuote)
{
    CVeltAppProp configuration;
    configuration.InitAppData(DealMgr()->GetSupportTrade(tsid), tsid);
    return SetupTradeBar(tsid, bar, window, showsQuote, configuration.GetBarLayoutClass(), 0);
}

BOOL SetupTradeBar(cstr tsid, CTradeBar* bar, CWnd* window, bool showsQuote, cstr layoutClass, int tradeBarType)
{
    if (!bar || !window)
        return FALSE;
    bar->SetupMarketInfo(DealMgr(), tsid);
    bar->SetLayoutHandler(CreateObject<CTradeBarLayout>(layoutClass), tsid);
    bar->SetSupportTrade(NyTGetTSServiceType(DealMgr()->GetConfigObject(tsid).tsid));
    bar->EnableQuote(showsQuote);
    bar->EnableIndicator(false);
    bar->SetTrade(TradeOfBarType(tradeBarType));
    if (!bar->TradeBarCreate(window))
        return FALSE;
    bar->SetOwner(window);
    return TRUE;
}
