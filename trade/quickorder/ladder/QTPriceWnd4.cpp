/*
 * Joins the ladder grid, two rows of buttons and a price field, and turns what the user does there
 * into order and cancel requests. Clicks come back from the grid through the listener methods,
 * keys through PreTranslateMessage and OnKey, and button presses through OnButton. This window
 * writes the symbol, quote and orders into m_ladder, which the grid also reads, and must then tell
 * the grid to refresh or reset. Prices are whole numbers inside the ladder; the symbol converts
 * them to decimal prices when an order leaves. The settings are shared by reference with the grid,
 * so a change made here applies to both at once.
 */
#include "trade/quickorder/ladder/QTPriceWnd4.h"

#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeColor.h"
#include "platform/controls/TypedNumber.h"
#include "platform/drawing/Theme.h"
#include "platform/system/Sound.h"
#include "platform/windows/Composition.h"
#include "platform/windows/PressedKey.h"
#include "platform/windows/WindowDC.h"
#include "trade/quickorder/QuickTradeInterface4.h"
#include "trade/quickorder/ladder/LadderKeys.h"

namespace {

constexpr UINT IDS_BAD_PRICE = 60518;           // 不正確的價格輸入。
constexpr UINT IDS_BUY_AT_MARKET = 60525;       // 市買
constexpr UINT IDS_SELL_AT_MARKET = 60526;      // 市賣
constexpr UINT IDS_BUY_AT_LIMIT_UP = 60531;     // 漲停買
constexpr UINT IDS_SELL_AT_LIMIT_DOWN = 60532;  // 跌停賣
constexpr UINT IDS_BUY = 60516;                 // 買進
constexpr UINT IDS_SELL = 60517;                // 賣出
constexpr UINT IDS_PRE_ORDER = 45947;           // 預約%s
constexpr UINT IDS_NO_BID = 60533;              // 目前無買價
constexpr UINT IDS_NO_ASK = 60534;              // 目前無賣價
constexpr UINT IDS_NO_PRICE = 22611;            // 目前此商品尚無價格，無法下單

using Ladder = CQTPriceWnd4;

// A button of the upper row, below the columns that it acts on.
struct UpperButton {
    UINT id, textId;
    int firstColumn, lastColumn;
};

// Layout takes each button's edges from its columns, so the order in this table doesn't decide
// where a button stands. CancelAllBuys, for example, reaches from the left edge of CancelBuys to
// the right edge of Buys.
constexpr UpperButton upperButtons[] = {
    {Ladder::CancelAllTouchBuys, 60490, LadderColumn::CancelTouchBuys, LadderColumn::TouchBuys},
    {Ladder::CancelAllBuys, 60510, LadderColumn::CancelBuys, LadderColumn::Buys},
    {Ladder::BuyAtMarket, IDS_BUY_AT_MARKET, LadderColumn::Bids, LadderColumn::Bids},
    {Ladder::Centring, 59687, LadderColumn::Price, LadderColumn::Price},
    {Ladder::SellAtMarket, IDS_SELL_AT_MARKET, LadderColumn::Asks, LadderColumn::Asks},
    {Ladder::CancelAllSells, 60513, LadderColumn::Sells, LadderColumn::CancelSells},
    {Ladder::CancelAllTouchSells, 60491, LadderColumn::TouchSells, LadderColumn::CancelTouchSells},
};

// Unlike the upper row, these stand from left to right in the order of this table and share the
// width equally. The typed price has no caption, because OnCreate makes it an edit field and not a
// button.
constexpr std::pair<UINT, UINT> lowerControls[] = {
    {Ladder::BuyAtBid, 60527},       {Ladder::BuyAtAsk, 60528},  {Ladder::BuyAtTyped, IDS_BUY}, {Ladder::TypedPrice, 0},
    {Ladder::SellAtTyped, IDS_SELL}, {Ladder::SellAtAsk, 60530}, {Ladder::SellAtBid, 60529},
};

constexpr int frameWidth = 4, buttonPadding = 4;
// The wheel and the typed orders read the field by this same rule, and the message about a bad
// price is worded from it. A price such as 1.23456 has too many decimals.
constexpr NumberRule priceRule{.mostDecimals = 4, .most = 999'999};

}  // namespace

// The command range runs from 25100 to 25116. A new button needs an id inside it, or OnButton
// won't hear of its presses.
const MessageMap CQTPriceWnd4::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_CREATE, &CQTPriceWnd4::OnCreate},
                                              {WM_PAINT, &CQTPriceWnd4::OnPaint},
                                              {WM_SIZE, &CQTPriceWnd4::OnSize},
                                              {WM_MOUSEWHEEL, &CQTPriceWnd4::OnMouseWheel},
                                              {Command{CancelAllBuys, CancelAllTouchSells}, &CQTPriceWnd4::OnButton},
                                              {ControlEvent{EN_CHANGE, TypedPrice}, &CQTPriceWnd4::OnPriceTyped},
                                          }};

CQTPriceWnd4::CQTPriceWnd4(CQuickTradeInterface4& owner, CQTModeData4& settings)
    : m_owner(owner)
    , m_settings(settings)
{
}

// The deal type and the symbol must be set before ShowCaptions, which reads both to choose the
// captions. Clearing the field also raises EN_CHANGE, so OnPriceTyped notes the market day of the
// new symbol. The grid is reset and not just refreshed, so that a press can't be judged by rows of
// the former symbol.
void CQTPriceWnd4::SetSymbol(const CStockAttr& symbol, int dealType)
{
    m_dealType = dealType;
    m_ladder.SetSymbol(symbol, COrderUtil::GetVolUnit(dealType, COrderUtil::TradeTypeOf(dealType), symbol.GetID()));
    m_typedPrice.SetWindowText("");
    ShowCaptions();
    m_grid.Reset();
}

// The captions are checked with each quote too, because whether an order would wait can change
// while the symbol stays the same.
void CQTPriceWnd4::RefreshLadder(const Quote& quote)
{
    m_ladder.SetQuote(quote);
    m_grid.Refresh();
    ShowCaptions();
}

void CQTPriceWnd4::LoadWorkingOrders(std::span<const COrder> orders, std::span<const COrder> touchOrders)
{
    m_ladder.SetOrders(orders, touchOrders);
    for (const char side : {NyT_BS::Buy, NyT_BS::Sell}) {
        const bool isBuy = side == NyT_BS::Buy;
        // An order counts only if its own flags allow cancelling. With two working buys of which
        // neither can be cancelled, the button is grey. Touch orders have no such test: one of the
        // right side is enough.
        ShowUse(isBuy ? CancelAllBuys : CancelAllSells, std::ranges::any_of(orders, [side](const COrder& order) {
                    return order.bs == side && (order.actionFlags & ActionFlag::Cancel);
                }));
        ShowUse(isBuy ? CancelAllTouchBuys : CancelAllTouchSells,
                std::ranges::count(touchOrders, side, &COrder::bs) > 0);
    }
    m_grid.Refresh();
}

void CQTPriceWnd4::ApplySettings()
{
    // While keys order, a letter must arrive as a plain key press, which an input method would
    // swallow to compose text.
    if (m_settings.keyEnable) {
        KeepInputMethodOff(m_grid);
    } else {
        m_ladder.ResetKeyPrices();
        m_grid.SetInputCaret({});  // a code can be typed here
    }
    // The children's font is one pixel smaller than the grid's figures. The grid gets it as well,
    // but chooses its own fonts when it paints.
    const CFont font(FACE_INTERFACE, m_settings.GetFontPixels() - 1);
    for (const HWND child : GetChildren())
        FromHandle(child)->SetFont(&font);
    m_buttons[Centring].SetChecked(m_settings.fiveCenter);
    // The row height follows the font size, and the settings decide which columns are shown, so
    // both rows of buttons may have to move. This also resets the grid, which drops a press that
    // is under way.
    Layout();
    Invalidate(FALSE);
}

// Runs for the button and also from OnScrolling, when the user scrolls a centred ladder. Switching
// on moves the last price to the centre; switching off leaves the view where it is. The present
// quote is then passed through RefreshLadder again, so that the grid shows the result without
// waiting for a new one.
void CQTPriceWnd4::ToggleCentring()
{
    m_settings.fiveCenter = !m_settings.fiveCenter;
    m_buttons[Centring].SetChecked(m_settings.fiveCenter);
    if (m_settings.fiveCenter)
        m_ladder.CenterLastPrice();
    RefreshLadder(m_ladder.GetQuote());
}

// Handles keys here, because the dialog would use the arrow keys to move the focus. The second click of a double click
// on a button is ignored, so that it orders only once.
BOOL CQTPriceWnd4::PreTranslateMessage(MSG* message)
{
    if (message->message == WM_LBUTTONDBLCLK)
        return FromHandleAs<CXTButton>(message->hwnd) != nullptr;
    // Only keys meant for the grid are taken, so the price field keeps its own editing keys. Tab
    // stays with the dialog, as the way to leave the grid.
    if (message->message != WM_KEYDOWN || message->hwnd != m_grid.m_hWnd || message->wParam == VK_TAB)
        return FALSE;
    KeyStroke stroke{static_cast<UINT>(message->wParam), GetTypedCharacter(), IsKeyDown(VK_SHIFT),
                     IsKeyDown(VK_CONTROL) || IsKeyDown(VK_MENU), (HIWORD(message->lParam) & KF_REPEAT) != 0};
    // A digit of the keypad chooses a quantity. With NumLock off it arrives as an arrow key, which would send an order.
    if (m_settings.keyEnable && GetKeypadDigit())
        stroke.key = GetKeypadDigit();
    // Digits and letters, from either part of the keyboard, can belong to a symbol code. While
    // keys don't order, they are passed on so that a code can be typed.
    const bool isOfCode =
        (stroke.key >= '0' && stroke.key <= 'Z') || (stroke.key >= VK_NUMPAD0 && stroke.key <= VK_NUMPAD9);
    // A key that isn't let through here is used up even if OnKey does nothing with it. An arrow
    // key therefore doesn't move the focus, even while keys are switched off.
    if (stroke.key == VK_ESCAPE || stroke.key == VK_HOME || stroke.key == VK_INSERT || stroke.key == VK_APPS
        || (isOfCode && !m_settings.keyEnable))
        return FALSE;
    OnKey(stroke);
    return TRUE;
}

int CQTPriceWnd4::OnCreate(CREATESTRUCT*)
{
    constexpr DWORD child = WS_CHILD | WS_VISIBLE;
    // The map creates the button object in place on first use. Entries of a std::map don't move
    // when others are added, so a window object keeps its address.
    const auto addButton = [&](UINT id, UINT textId) {
        m_buttons[id].Create(LoadString(textId), child, {}, this, id);
        m_buttons[id].SetNoFocus();
    };
    // The empty rectangles are only a start: Layout gives the children their places on WM_SIZE.
    // Returning -1 makes the creation of this window fail.
    if (!m_grid.Create(nullptr, "", child | WS_VSCROLL | WS_TABSTOP, {}, this, Grid))
        return -1;
    for (const UpperButton& button : upperButtons)
        addButton(button.id, button.textId);
    for (const auto& [id, textId] : lowerControls) {
        if (id == TypedPrice)
            m_typedPrice.Create(child | WS_BORDER | WS_TABSTOP | ES_CENTER | ES_NOIME, {}, this, id);
        else
            addButton(id, textId);
    }
    return 0;
}

void CQTPriceWnd4::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetColor(ColorIndexVelt::Ground));
    const bool keysOrder = m_settings.keyEnable && m_grid.HasFocus();
    // The frame grows outwards from the children. A line of 1 pixel starts 3 pixels in and ends at
    // 4, where Layout lets the grid begin; a thicker one starts further out. The focus line must
    // therefore not be wider than frameWidth.
    const int width = keysOrder ? Measure::focusLine : 1;
    dc.FrameSolidRect(GetClientRect().Deflated(frameWidth - width, frameWidth - width),
                      keysOrder ? GetTheme().accent : GetTheme().line, width);
}

BOOL CQTPriceWnd4::OnMouseWheel(UINT, short delta, CPoint)
{
    return OnWheel(delta / WHEEL_DELTA);
}

void CQTPriceWnd4::OnButton(UINT id)
{
    using namespace NyT_BS;
    // Read before the focus moves and before anything is sent, so that the order uses the bid or
    // ask that the user was looking at and not one that arrives meanwhile.
    const CQTVeltReportCtrl4::MarketPrices market = m_grid.GetAimedMarket();
    // Gives the focus back to the grid, so that the keys work right after a button was pressed.
    // The test leaves out ids without a button, such as the price field.
    if (m_buttons.contains(id))
        m_grid.SetFocus();
    switch (id) {
    case CancelAllBuys: return m_owner.CancelOrders(Buy, std::nullopt);
    case CancelAllSells: return m_owner.CancelOrders(Sell, std::nullopt);
    case CancelAllTouchBuys: return m_owner.CancelMITTasks(Buy, std::nullopt);
    case CancelAllTouchSells: return m_owner.CancelMITTasks(Sell, std::nullopt);
    case Centring: return ToggleCentring();
    case BuyAtMarket: return TradeAtMarket(Buy, UsesLimitsForMarket());
    case SellAtMarket: return TradeAtMarket(Sell, UsesLimitsForMarket());
    case BuyAtTyped: return TradeAtTypedPrice(Buy);
    case SellAtTyped: return TradeAtTypedPrice(Sell);
    case BuyAtBid: return TradeAtBest(Buy, market.bid, IDS_NO_BID);
    case SellAtBid: return TradeAtBest(Sell, market.bid, IDS_NO_BID);
    case BuyAtAsk: return TradeAtBest(Buy, market.ask, IDS_NO_ASK);
    case SellAtAsk: return TradeAtBest(Sell, market.ask, IDS_NO_ASK);
    }
}

// Runs for each change of the field, also when a click on the ladder or the wheel fills it.
// TradeAtTypedPrice hands the day on with the price.
void CQTPriceWnd4::OnPriceTyped()
{
    m_typedDay = DealMgr()->GetMarketDay(GetPlainOrder());
}

// A Trade gesture never carries MARKET_PRICE, because the grid's Acts refuses a left press there.
// A Cancel gesture can carry it, since orders may be cancelled in the market row.
void CQTPriceWnd4::OnCellClicked(CQTVeltReportCtrl4::Gesture gesture, int column, int price)
{
    const bool trades = gesture == CQTVeltReportCtrl4::Gesture::Trade;
    const char side = LadderColumn::SideOf(column);
    TradeLog().Info(
        "CQTPriceWnd4::DoTrade Info()--Col=[{}] ActiveClick=[{:d}] Trade=[{:d}] SpreadStatus=[{:d}] Price=[{}]", column,
        LadderColumn::IsButton(column), trades, m_settings.GetSpreadOrder(), price);
    // Roles before TouchOrders are ordinary orders, so the order of that enumeration matters here.
    // A touch order goes out at a single price even when spread orders are on, as GetTargetPrices
    // in the grid shows it.
    if (LadderColumn::RoleOf(column) < LadderColumn::Role::TouchOrders)
        trades ? DoTrade(side, price, COrderGate::Same::Price) : m_owner.CancelOrders(side, price);
    else if (trades)
        m_owner.DoTradeMIT(side, m_ladder.GetSymbol().PriceToDouble(price));
    else
        m_owner.CancelMITTasks(side, price);
}

void CQTPriceWnd4::OnPricePressed(int price)
{
    if (m_owner.TakeCode())
        return;
    // Anything that is no price empties the field, such as the 0 that the grid sends after a press
    // that didn't count. An earlier price then can't be ordered in its place.
    m_typedPrice.SetWindowText(CLadderPrices::IsPrice(price) ? m_ladder.GetSymbol().GetPriceString(price) : "");
}

// The grid calls this before it sets the new top row. If centring stayed on, the ladder would keep
// returning to the last price.
void CQTPriceWnd4::OnScrolling()
{
    if (m_settings.fiveCenter)
        ToggleCentring();
}

// Returns false to let the grid scroll. The wheel changes the price only while the field has the
// focus and holds a valid number.
bool CQTPriceWnd4::OnWheel(int notches)
{
    const auto typed = ReadTypedNumber(m_typedPrice.GetWindowText(), priceRule);
    if (!m_typedPrice.HasFocus() || !typed)
        return false;
    const CStockAttr& symbol = m_ladder.GetSymbol();
    int price = symbol.PriceFromDouble(*typed);
    // Steps one tick at a time, because the symbol finds each next price from the one before. Two
    // notches with a spreadPt of 3 make six steps.
    for (int tick = 0; tick < std::abs(notches) * m_settings.spreadPt; ++tick)
        price = notches > 0 ? symbol.FindUpperPrice(price) : symbol.FindLowerPrice(price);
    m_typedPrice.SetWindowText(symbol.GetPriceString(price));
    return true;
}

void CQTPriceWnd4::OnKey(const KeyStroke& stroke)
{
    // The keypad is handled before the key functions are looked up, so none of them can take its
    // digits. VK_NUMPAD0 + 7 passes on 7.
    if (m_settings.keyEnable && stroke.key >= VK_NUMPAD0 && stroke.key <= VK_NUMPAD0 + 9)
        return m_owner.OnDigitKey(static_cast<int>(stroke.key - VK_NUMPAD0));
    const std::optional<int> function = FindKeyFunction(stroke);
    // A digit above the letters chooses no quantity, unlike one of the keypad, and a letter begins no code here.
    if (!function && stroke.key >= '0' && stroke.key <= 'Z' && !stroke.withControlOrAlt && !stroke.isRepeat)
        return Beep();
    // A function that is switched off is ignored without a sound, whereas a letter or digit that
    // has no function beeps above.
    if (!function || !m_settings.IsKeyActive(*function))
        return;
    switch (*function) {
    case KeyFunction::Buy: return TradeAtKeyPrice(NyT_BS::Buy);
    case KeyFunction::Sell: return TradeAtKeyPrice(NyT_BS::Sell);
    case KeyFunction::BuyAtMarket: return TradeAtMarket(NyT_BS::Buy, m_dealType == NyT_DEAL::Securities);
    case KeyFunction::SellAtMarket: return TradeAtMarket(NyT_BS::Sell, m_dealType == NyT_DEAL::Securities);
    case KeyFunction::CancelAll: return m_owner.CancelOrders(NyT_BS::None, std::nullopt);
    case KeyFunction::CancelBuys: return m_owner.CancelOrders(NyT_BS::Buy, std::nullopt);
    case KeyFunction::CancelSells: return m_owner.CancelOrders(NyT_BS::Sell, std::nullopt);
    // Whatever isn't Better moves the key prices the other way, so a new key function needs its
    // own case above.
    default: m_ladder.ImproveKeyPrices(*function == KeyFunction::Better ? 1 : -1); m_grid.Refresh();
    }
}

// Asks for the spread with the same arguments as GetTargetPrices in the grid, so that the orders
// match the cells framed under the pointer. Change both together.
void CQTPriceWnd4::DoTrade(char side, int price, COrderGate::Same same)
{
    const std::vector<int> rows =
        m_settings.GetSpreadOrder()
            ? m_ladder.GetPrices().GetSpread(price, side, m_settings.spreadNum, m_settings.spreadPt)
            : std::vector{price};
    std::vector<double> prices;
    for (const int row : rows)
        prices.push_back(m_ladder.GetSymbol().PriceToDouble(row));
    // The whole spread goes to the owner in one call, so that it can treat the orders as one
    // request.
    m_owner.TradeAtPrices(side, NyT_PT::Limit, prices, same);
}

// Sends a market order, or with `usesLimit` an order at the day's limit price. For stocks the keys always use the
// limit; the buttons do so only where market orders don't exist.
void CQTPriceWnd4::TradeAtMarket(char side, bool usesLimit)
{
    // A buyer at the upper limit accepts any offer of the day, and a seller at the lower limit any
    // bid, which comes close to a market order. The price passed is 0, because the price type
    // already says which price is meant.
    const int limit = side == NyT_BS::Buy ? NyT_PT::LimitUp : NyT_PT::LimitDown;
    if (RequirePrices())
        m_owner.TradeAtPrice(side, usesLimit ? limit : NyT_PT::Market, 0);
}

// Sends an order at the key's price. If that price isn't visible, it is only scrolled into view, and the next press
// sends the order.
void CQTPriceWnd4::TradeAtKeyPrice(char side)
{
    // The order of these tests matters. A missing price list is reported first, and a key price of
    // 0 must stop before ShowPrice, which would otherwise look for a row to scroll to.
    if (const int price = m_grid.GetAimedKeyPrice(side); RequirePrices() && price != 0 && m_grid.ShowPrice(price))
        DoTrade(side, price, COrderGate::Same::Side);
}

// Sends an order at the typed price. The checks for every order refuse a price that is beyond the limits or between two
// ticks.
void CQTPriceWnd4::TradeAtTypedPrice(char side)
{
    const auto price = ReadTypedNumber(m_typedPrice.GetWindowText(), priceRule);
    if (!price)
        return void(ShowMessageBox(this, LoadString(IDS_BAD_PRICE) + "\n" + DescribeFault(price.error(), priceRule)));
    if (RequirePrices())
        m_owner.TradeAtPrice(side, NyT_PT::Limit, *price, m_typedDay);
}

void CQTPriceWnd4::TradeAtBest(char side, int price, UINT missingTextId)
{
    // A price of 0 means that the side was empty when the user aimed. SellAtBid without a bid, for
    // instance, tells that there is no bid and sends nothing.
    if (price <= 0)
        ShowMessageBoxById(this, missingTextId);
    else
        m_owner.TradeAtPrice(side, NyT_PT::Limit, m_ladder.GetSymbol().PriceToDouble(price));
}

// An order without side, price and quantity. It tells when orders for the shown symbol would reach the market.
COrder CQTPriceWnd4::GetPlainOrder() const
{
    return {.dealType = m_dealType,
            .tradeType = COrderUtil::TradeTypeOf(m_dealType),
            .prodId = m_ladder.GetSymbol().GetID()};
}

// Shows the message itself, so a caller only has to stop when this returns false.
bool CQTPriceWnd4::RequirePrices()
{
    const bool hasPrices = m_ladder.GetPrices().HasPrices();
    if (!hasPrices)
        ShowMessageBoxById(this, IDS_NO_PRICE);
    return hasPrices;
}

// Decides both the caption and the price type of the market buttons, so that a button sends what
// it says.
bool CQTPriceWnd4::UsesLimitsForMarket() const
{
    return m_dealType == NyT_DEAL::Securities && !HasMarketOrders();
}

// Greys a button that has nothing to do. It still works when pressed, because the list may not contain the newest order
// yet.
void CQTPriceWnd4::ShowUse(UINT id, bool isOfUse)
{
    m_buttons[id].SetColors(isOfUse ? std::nullopt : std::optional(ButtonColors{GetTheme().panel, GetTheme().faint}));
}

void CQTPriceWnd4::Layout()
{
    // Works upwards from the bottom. With a client height of 400 and figures of 14 pixels, the
    // inside ends at 396 and a row of buttons is 14 + 7 + 4 = 25 high, so the rows start at 371
    // and 346.
    const CRect inside = GetClientRect().Deflated(frameWidth, frameWidth);
    const int height = m_grid.GetRowHeight() + buttonPadding, lower = inside.bottom - height, upper = lower - height;
    // In a very low window the grid shrinks to no height instead of a negative one. Relayout must
    // follow the move, since it divides the new width, and must precede the buttons, which take
    // their edges from it.
    m_grid.MoveWindow({inside.left, inside.top, inside.right, std::max(upper, inside.top)});
    m_grid.Relayout();

    const auto edge = [&](int column) {
        const int left = m_grid.GetColumnLeft(column);
        // The last edge is moved to the inside's right border, so that the last button also fills
        // the space below the scroll bar. Hidden columns at the end have the same left edge and
        // leave their buttons without width.
        return left == m_grid.GetColumnLeft(LadderColumn::Count) ? inside.right : inside.left + left;
    };
    for (const UpperButton& button : upperButtons)
        m_buttons[button.id].MoveWindow({edge(button.firstColumn), upper, edge(button.lastColumn + 1), lower});

    const auto lowerEdge = [&](int index) {
        // Multiplying before dividing leaves no gap at the end: 500 pixels for seven controls give
        // the edges 0, 71, 142 and so on up to exactly 500.
        return inside.left + inside.Width() * index / int{std::size(lowerControls)};
    };
    for (int index = 0; const auto& [id, textId] : lowerControls) {
        GetDlgItem(id)->MoveWindow({lowerEdge(index), lower, lowerEdge(index + 1), inside.bottom});
        ++index;
    }
}

// Names the buttons. While orders would wait for the next opening, those with the most room say so.
void CQTPriceWnd4::ShowCaptions()
{
    // This runs with each quote, so a caption is set only if it differs; otherwise the buttons
    // would repaint for nothing.
    const auto show = [this](UINT id, cstr text) {
        if (GetDlgItemText(id) != text)
            SetDlgItemText(id, text);
    };
    show(BuyAtMarket, LoadString(UsesLimitsForMarket() ? IDS_BUY_AT_LIMIT_UP : IDS_BUY_AT_MARKET));
    show(SellAtMarket, LoadString(UsesLimitsForMarket() ? IDS_SELL_AT_LIMIT_DOWN : IDS_SELL_AT_MARKET));
    const bool waits = DealMgr()->WouldWait(GetPlainOrder());
    for (const auto& [id, textId] : {std::pair{BuyAtTyped, IDS_BUY}, {SellAtTyped, IDS_SELL}})
        show(id, waits ? Format(LoadString(IDS_PRE_ORDER), LoadString(textId)) : LoadString(textId));
}
