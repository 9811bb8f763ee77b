/*
 * Builds the order tabs of the mini trade window or page from one table keyed by kind of trade.
 * CreateIn gives the bar a layout object, which picks the tabs allowed by the support bits, names
 * them and creates their forms. The Place given there reaches each form and decides how Esc and
 * the quotes button behave. Orders and symbols come in through OpenOrder and FollowSymbol;
 * SendMiniOrder hands finished orders to the trade desk.
 */
#include "trade/minitrade/MiniTradeMainTab.h"

#include "modules/records/StockKey.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "trade/frame/OrderEntry.h"
#include "trade/frame/TradeDesk.h"
#include "ui/trade/bars/FormControls.h"
#include "ui/trade/bars/TradeBarForm.h"
#include "ui/trade/bars/TradeBarLayout.h"

namespace {

using Place = CMiniTradeMainTab::Place;

constexpr UINT IDD_SHARES = 45700, IDD_CONTRACT = 45701, IDD_COMBINATION = 45702, IDD_SPREAD = 45703;
constexpr UINT IDD_FOREIGN_SHARES = 45704;

constexpr UINT IDS_SECURITIES = 62640;     // 證券
constexpr UINT IDS_FUTURES = 62641;        // 期貨
constexpr UINT IDS_SPREAD = 62642;         // 期複
constexpr UINT IDS_OPTIONS = 62643;        // 選擇權
constexpr UINT IDS_COMBINATION = 62644;    // 選複
constexpr UINT IDS_EMERGING = 62645;       // 興櫃
constexpr UINT IDS_SUB_BROKERAGE = 62646;  // 複委託
constexpr UINT IDS_ODD_SHARES = 62648;     // 零股

// The map key names the tab, while tradeType is what its form is constructed with. Templates are
// shared: whole lots, odd shares and emerging stocks use 45700, futures and options 45701.
struct Tab {
    int supportBit, tradeType;
    UINT captionId, templateId;
};

// The tabs by kind of trade. The SupportTrade bit tells whether a tab is offered; odd shares have the same bit as whole
// lots.
const std::map<int, Tab> tabOfTrade = {
    {TRADE_TYPE::Securities, {SupportTrade::Securities, NyT_TT::WholeLots, IDS_SECURITIES, IDD_SHARES}},
    {TRADE_TYPE::OddShares, {SupportTrade::Securities, NyT_TT::OddInSession, IDS_ODD_SHARES, IDD_SHARES}},
    {TRADE_TYPE::Emerging, {SupportTrade::Emerging, NyT_TT::Emerging, IDS_EMERGING, IDD_SHARES}},
    {TRADE_TYPE::Futures, {SupportTrade::Futures, NyT_TT::Futures, IDS_FUTURES, IDD_CONTRACT}},
    {TRADE_TYPE::FuturesSpread, {SupportTrade::Futures, NyT_TT::FuturesSpread, IDS_SPREAD, IDD_SPREAD}},
    {TRADE_TYPE::Options, {SupportTrade::Options, NyT_TT::Options, IDS_OPTIONS, IDD_CONTRACT}},
    {TRADE_TYPE::OptionCombination,
     {SupportTrade::OptionCombination, NyT_TT::OptionCombination, IDS_COMBINATION, IDD_COMBINATION}},
    {TRADE_TYPE::SubBrokerage,
     {SupportTrade::SubBrokerage, NyT_TT::SubBrokerage, IDS_SUB_BROKERAGE, IDD_FOREIGN_SHARES}},
};

// Returns the SupportTrade bits of the tabs to show. Domestic stocks are included whatever accounts the user has.
int OfferedTrades(cstr tsid)
{
    // The service must support a trade in either case; the accounts only narrow the rest. If the
    // service has Securities, Futures and Options and the accounts have just Futures, the result
    // is Securities and Futures.
    return DealMgr()->GetSupportTrade(tsid)
           & (DealMgr()->GetAccountSupportTrade(tsid) | SupportTrade::Securities | SupportTrade::Emerging);
}

class CMiniTradeBase : public CTradeBarForm {
public:
    CMiniTradeBase(int tradeType, Place place)
        : CTradeBarForm(tradeType)
        , m_place(place)
    {
    }

    // In a window of its own Esc closes the window instead of emptying the form.
    BOOL PreTranslateMessage(MSG* message) override
    {
        const bool isEscape = message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE;
        // Calling COrderForm directly steps over CTradeBarForm's own handling of the key.
        return isEscape && m_place == Place::OwnWindow ? COrderForm::PreTranslateMessage(message)
                                                       : CTradeBarForm::PreTranslateMessage(message);
    }

protected:
    BOOL OnInitDialog() override
    {
        // The button sends WM_TOGGLE_QUOTES, which the form's page host does not handle, so a page
        // hides it.
        ShowDlgItem(FormControl::ToggleSideBar, m_place == Place::OwnWindow);
        return CTradeBarForm::OnInitDialog();
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // The form's parent is the bar, so the message has to go one step further, to the owner of the
    // bar.
    void OnToggleQuotes() { GetParent()->GetOwner()->SendMessage(CMiniTradeMainTab::WM_TOGGLE_QUOTES); }

    const Place m_place;
};

const MessageMap CMiniTradeBase::s_messages{&CTradeBarForm::s_messages,
                                            {{Command{FormControl::ToggleSideBar}, &CMiniTradeBase::OnToggleQuotes}}};

class CMiniTradeLayout : public CTradeBarLayout {
public:
    explicit CMiniTradeLayout(Place place)
        : m_place(place)
    {
    }

    std::vector<int> GetTrades(int supportTrade) const override
    {
        // The sequence from DealMgr sets the order of the tabs. The table is checked first because
        // at() throws for a kind that it lacks.
        std::vector<int> trades = DealMgr()->GetTradeBarSeq();
        std::erase_if(trades, [&](int trade) {
            return !tabOfTrade.contains(trade) || !(tabOfTrade.at(trade).supportBit & supportTrade);
        });
        return trades;
    }

    CString GetCaption(int trade) const override { return LoadString(tabOfTrade.at(trade).captionId); }
    int GetNoticeHeight() const override { return Measure::statusBar; }

    std::unique_ptr<CTradeBarForm> CreateForm(int trade, CWnd& bar) const override
    {
        // For example, TRADE_TYPE::OddShares gives a form of type NyT_TT::OddInSession on the
        // template for whole lots. The result is null if the dialog cannot be created.
        auto form = std::make_unique<CMiniTradeBase>(tabOfTrade.at(trade).tradeType, m_place);
        return form->Create(tabOfTrade.at(trade).templateId, &bar) ? std::move(form) : nullptr;
    }

private:
    const Place m_place;
};

}  // namespace

bool CMiniTradeMainTab::CreateIn(CWnd& parent, Place place, int firstTrade)
{
    const CString tsid = DealMgr()->GetActServiceTSID();
    SetupMarketInfo(DealMgr(), tsid);
    SetLayoutHandler(std::make_unique<CMiniTradeLayout>(place), tsid);
    SetSupportTrade(OfferedTrades(tsid));
    EnableIndicator(false);
    SetTrade(firstTrade);
    return TradeBarCreate(&parent);
}

void CMiniTradeMainTab::SetTradeServiceState(cstr tsid, bool isConnected)
{
    // News of a service other than the active one is ignored, as is news that comes before the
    // window exists.
    if (!m_hWnd || !EqualsNoCase(tsid, DealMgr()->GetActServiceTSID()))
        return;
    // The offered trades are worked out again only on a connection. After a disconnection the tabs
    // stay, and only dealing is switched off.
    if (isConnected)
        SetSupportTrade(OfferedTrades(tsid));
    GetActiveTradeDlgDealHelper()->EnableDeal(tsid, isConnected);
}

bool CMiniTradeMainTab::OpenOrder(const COrder& order)
{
    // An order without a quantity takes over terms from the order already entered for its kind.
    // One with a quantity is shown as it came.
    COrder kept = order;
    if (kept.vol == 0)
        KeepTermsOf(GetOrderOfKind(kept), kept);
    if (!ShowOrder(kept))
        return false;
    // Comes after ShowOrder, because the hint depends on the tab that is now chosen.
    ShowOddLotHint();
    return true;
}

// Fills in the symbol, but leaves the focus where the user has chosen the symbol.
bool CMiniTradeMainTab::FollowSymbol(const CStockAttr& symbol)
{
    const CString tsid = DealMgr()->GetActServiceTSID();
    const std::optional<TradedSymbol> traded = FindTradedSymbol(tsid, symbol);
    if (!traded || !GetActiveTradeDlgInterface())
        return false;
    // The order carries no side and no quantity, and KeepSide leaves the side in the form as it
    // is.
    const COrder order = BuildOrder(tsid, *traded, OrderCommand::KeepSide, NyT_BS::None, 0, HasShownOddShares());
    const HWND focus = HandleOf(GetFocus());
    // Marked as a change by the program, so that the page host, which offers only the user's
    // changes, does not send the symbol back.
    const bool isShown = FollowPage(order, SymbolChange::By::Program);
    if (CWnd* window = FromHandle(focus))
        window->SetFocus();
    return isShown;
}

COrder CMiniTradeMainTab::GetEnteredOrder() const
{
    // Without an active form the order is empty, which callers can tell by its empty prodId.
    return GetActiveTradeDlgInterface() ? GetActiveTradeDlgInterface()->GetOrder() : COrder();
}

void CMiniTradeMainTab::ShowOddLotHint()
{
    if (GetTrade() == TRADE_TYPE::OddShares)
        DealMgr()->ShowTT11Hint(this);
}

int SendMiniOrder(COrderTicket& ticket, const CWnd& frameOrChild)
{
    CTradeDesk* desk = CTradeDesk::Of(&frameOrChild);
    // The ticket is moved from once a desk is found, so the caller must not use its contents
    // afterwards. Without a desk it stays untouched.
    return desk ? desk->GetOrderEntry().SendOrders(std::move(ticket)) : 0;
}
