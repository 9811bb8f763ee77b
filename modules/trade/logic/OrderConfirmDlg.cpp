/*
 * Asks the user to confirm orders before they are sent, cancelled or changed.
 * COrderDialogs::Confirm opens the window and hands it the callback that sends. A single order is
 * drawn in large letters by COrderSummary in place of the list, while several fill the list; both
 * take their texts from CellsOf. OnInitDialog subscribes to quotes so that amounts and the warning
 * in the footer stay current, and OnDestroy ends that. Confirmations can overlap, so a closing one
 * may hand the keyboard to an earlier one.
 */
#include "modules/trade/logic/OrderConfirmDlg.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/Button.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/DialogKeys.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/SeenPicture.h"
#include "protocol/feed/Events.h"

namespace {

constexpr UINT IDD_ORDER_CONFIRMATION = 21100;
constexpr UINT IDC_ORDERS = 1100, IDC_COUNT = 1101;

constexpr UINT IDS_KEEP_ORDER = 21153;            // 不刪單
constexpr UINT IDS_CANCEL_ORDER = 21154;          // 確認刪單(&Y)
constexpr UINT IDS_CHANGE_BASE = 21155;           // 刪單, 改量, 改價
constexpr UINT IDS_CONFIRM_CAPTION_BASE = 21160;  // one for each OrderAction
constexpr UINT IDS_CONFIRM_COLUMN_BASE = 21164;   // one for each Column
constexpr UINT IDS_CONFIRM_COUNT = 21172;         // 共 %d 筆
constexpr UINT IDS_IN_HOME_MONEY = 21174;         // 台幣交割　%s
constexpr UINT IDS_TOUCH_PRICE = 21175;           // 觸價 %s
constexpr UINT IDS_LONG_LIVED = 37230;            // 長效單

// The values are also offsets into the column titles and positions in CellsOf, so all three must
// keep the same order. Amount must stay last, because FillList leaves it out by stopping before
// it.
enum Column { Side, Product, Kind, Price, Quantity, Condition, Account, Amount, ColumnCount };

constexpr int mostRowsShown = 15;
constexpr CSize sendButton(120, 36);  // pixels

using ColoredText = std::pair<CString, COLORREF>;

// Shows a single order: side, product, price and quantity in large letters, everything else below.
class COrderSummary : public CControl {
public:
    // `details` picks the columns to show below the headline. Titles and values are copied, so
    // neither `cells` nor `details` has to outlive this call.
    COrderSummary(std::vector<ColoredText> headline, const std::vector<CString>& cells, std::span<const int> details)
        : m_headline(std::move(headline))
    {
        for (const int column : details)
            m_details.emplace_back(LoadString(IDS_CONFIRM_COLUMN_BASE + column), cells[column]);
    }

    // Must agree with Paint: one large line, a gap, then one row for each detail. The width is
    // that of the whole headline or of the widest detail with its title, whichever is larger.
    CSize GetIdealSize() const
    {
        int width = 0;
        for (const auto& [text, color] : m_headline)
            width += m_large.GetTextWidth(text);
        for (const auto& [title, value] : m_details)
            width = std::max(width, titleWidth + GetThemeFont().GetTextWidth(value));
        return {width, m_large.GetHeight() + Measure::groupGap + static_cast<int>(m_details.size()) * Measure::row};
    }

    void SetLastDetail(cstr value)
    {
        // Repaints only if the text differs, so frequent quotes with the same amount cause no
        // flicker.
        if (std::exchange(m_details.back().second, value) != value)
            Invalidate(FALSE);
    }

private:
    static constexpr int titleWidth = 80;

    void Paint(CDC& dc) override
    {
        FillGround(dc, CTLCOLOR_STATIC);
        int top = 0;
        const auto takeLine = [&](int height) {
            // Relies on braces evaluating their values from left to right: the old `top` is taken
            // first, and the last value is already the new one. From 0, a height of 30 gives the
            // rectangle from 0 to 30 and moves `top` to 30. Parentheses would not guarantee this
            // order.
            return CRect{0, std::exchange(top, top + height), GetClientRect().right, top};
        };
        CRect line = takeLine(m_large.GetHeight());
        dc.SetFont(m_large);
        for (const auto& [text, color] : m_headline) {
            dc.SetTextColor(color);
            // Each part takes its own width off the left of the line, so the next part starts
            // where this one ends and can have another colour.
            dc.DrawText(text, TakeLeft(line, m_large.GetTextWidth(text)), DT_ONE_LINE);
        }

        top += Measure::groupGap;
        dc.SetFont(GetThemeFont());
        for (const auto& [title, value] : m_details) {
            CRect row = takeLine(Measure::row);
            dc.SetTextColor(GetTheme().label);
            dc.DrawText(title, TakeLeft(row, titleWidth), DT_ONE_LINE);
            dc.SetTextColor(GetTheme().ink);
            dc.DrawText(value, row, DT_ONE_LINE);
        }
    }

    const CFont m_large{FACE_INTERFACE, 22, FW_BOLD};
    const std::vector<ColoredText> m_headline;
    std::vector<std::pair<CString, CString>> m_details;  // title, value
};

// The amount in the stock's own currency, even if the order is settled in home currency.
CString AmountOf(const COrder& order)
{
    const CString amount = CTradeFormatUtil::FormatAmount(order, DealMgr()->EstimateAmount(order));
    // Only sub-brokerage orders that are not paid in foreign money get the note about home
    // currency.
    const bool isInHomeMoney = order.dealType == NyT_DEAL::SubBrokerage && order.payType != NyT_PAY::ForeignMoney;
    return isInHomeMoney ? Format(LoadString(IDS_IN_HOME_MONEY), amount) : amount;
}

}  // namespace

const MessageMap COrderConfirmDlg::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {Notification{NM_CUSTOMDRAW, IDC_ORDERS}, &COrderConfirmDlg::OnCustomDraw},
        {WM_GETDLGCODE, &COrderConfirmDlg::OnGetDlgCode},
        {WM_QUOTE_EVENT, &COrderConfirmDlg::OnQuoteEvent},
        {WM_DESTROY, &COrderConfirmDlg::OnDestroy},
    }};

// The array does not own its orders, so the caller must keep them alive until the window has
// closed; quote events read them again and again.
COrderConfirmDlg::COrderConfirmDlg(const OrderArray& orders, OrderAction action, CWnd* owner)
    : CXTResizeDialog(IDD_ORDER_CONFIRMATION, owner)
    , m_orders(orders)
    , m_action(action)
{
    SetUnasked();
}

// PassKeysOn gives the keyboard focus to an earlier confirmation, but only if this window has covered a part of it.
// Otherwise the focus stays with the order window, where the user may be typing.
void COrderConfirmDlg::PassKeysOn()
{
    auto* earlier = dynamic_cast<COrderConfirmDlg*>(GetInnermostModal());
    // Both the sending callback and OnDestroy come here. The flag is set on the first call even if
    // there is nobody to take the focus, so the second call can never pull it away from another
    // window.
    if (std::exchange(m_hasPassedKeys, true) || !earlier || earlier == this || earlier->IsIconic()
        || !earlier->GetWindowRect().Intersects(GetWindowRect()))
        return;
    NoteOtherContent(*earlier, ChangedIn::AnotherWindow);  // ignores clicks made before the user could see `earlier`
    earlier->m_layUnderOther = true;
    // The focus goes to the declining button, so that a stray Enter does not send the earlier
    // order.
    earlier->GotoDlgCtrl(earlier->GetDlgItem(IDCANCEL));
}

BOOL COrderConfirmDlg::PreTranslateMessage(MSG* message)
{
    const WPARAM key = message->wParam;
    const bool scrolls = key == VK_PRIOR || key == VK_NEXT || key == VK_UP || key == VK_DOWN;
    // The list has no tab stop, so the focus stays on the buttons and scrolling keys must be
    // forwarded. TRUE ends their handling here; otherwise the arrow keys would also move between
    // the buttons.
    if (!m_singleOrder && message->message == WM_KEYDOWN && scrolls)
        return m_list.SendMessage(WM_KEYDOWN, key), TRUE;
    return RefuseTyping(*this, *message) || CXTResizeDialog::PreTranslateMessage(message);
}

BOOL COrderConfirmDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    SetWindowText(LoadString(IDS_CONFIRM_CAPTION_BASE + static_cast<UINT>(m_action)));
    ShowSideOnButton();
    // The anchors are set before the first call of Grow, so that the controls follow when the
    // window is enlarged.
    SetResize(IDC_ORDERS, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDC_COUNT, SZ_BOTTOM_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDOK, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    SetResize(IDCANCEL, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    if (m_orders.GetSize() == 1) {
        ShowSingleOrder();
    } else {
        FillList();
        FitToList();
        m_list.ModifyStyle(WS_TABSTOP, 0);  // Tab and the arrow keys move between the buttons only
    }
    // Must come after ShowSingleOrder, because the footer leaves out the count once
    // `m_singleOrder` is set.
    ShowFooter();
    const CWnd& footer = *GetDlgItem(IDC_COUNT);
    // Widens the window by what the footer's text lacks: a text of 260 pixels in a control of 200
    // adds 60. A negative result changes nothing.
    Grow({footer.GetFont()->GetTextWidth(footer.GetWindowText()) - footer.GetClientRect().Width(), 0});
    TradeHub()->AddNotifyWnd(m_hWnd);
    for (const COrder* order : m_orders) {
        // Both legs can move the amount. Only keys for which AddPoolStockKey returned true are
        // remembered, so OnDestroy gives back just those.
        for (cstr id : {order->prodId, order->prodId2}) {
            if (TradeHub()->AddPoolStockKey(id))
                m_subscribed.push_back(id);
        }
    }
    if (m_action == OrderAction::Cancel) {
        SetDlgItemText(IDOK, LoadString(IDS_CANCEL_ORDER));
        SetDlgItemText(IDCANCEL, LoadString(IDS_KEEP_ORDER));  // "cancel" could be taken to cancel the order
    }
    NameAnswers(*this);
    GotoDlgCtrl(GetDlgItem(IDCANCEL));
    // FALSE tells Windows to keep the focus set above. With TRUE it would go to the first control
    // with a tab stop.
    return FALSE;
}

void COrderConfirmDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_ORDERS, m_list);
}

void COrderConfirmDlg::OnDestroy()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
    for (cstr id : std::exchange(m_subscribed, {}))
        TradeHub()->DelPoolStockKey(id);
    // Has to happen while the window still exists, since PassKeysOn compares its rectangle with
    // that of the earlier one.
    PassKeysOn();
    CXTResizeDialog::OnDestroy();
}

// The question may stay open while the market moves, and an order at the market then costs another amount.
void COrderConfirmDlg::OnQuoteEvent(int event, const NyDNotify* notice)
{
    // A change of system status affects the footer only, and `notice` is not read for it. Amounts
    // are shown for new orders alone, so other actions ignore quotes.
    if (event == NyDEvent::SystemStatus)
        ShowFooter();
    else if (m_action == OrderAction::New && std::ranges::count(m_subscribed, notice->symbol) > 0)
        ShowAmounts();
}

void COrderConfirmDlg::OnCustomDraw(NMLVCUSTOMDRAW* cell, LRESULT*)
{
    if (cell->iSubItem == Side)
        cell->clrText = ColorOfSide(m_orders.GetAt(cell->iItem)->GetNetSide());
}

CString COrderConfirmDlg::GetChangeWord() const
{
    // The texts follow OrderAction from Cancel on: the action one above it takes 21155 + 1 =
    // 21156. New must be left out, as it has no text.
    const int change = static_cast<int>(m_action) - static_cast<int>(OrderAction::Cancel);
    return m_action == OrderAction::New ? CString() : LoadString(IDS_CHANGE_BASE + change);
}

// A cancellation has no colour, because it neither buys nor sells.
COLORREF COrderConfirmDlg::ColorOfSide(char side) const
{
    if (m_action == OrderAction::Cancel)
        return GetTheme().ink;
    return side == NyT_BS::Buy ? GetTheme().up : GetTheme().sell;
}

void COrderConfirmDlg::ShowSideOnButton()
{
    const Theme& theme = GetTheme();
    const auto isOnSide = [&](char side) {
        // A mixed set of buys and sells matches neither side and gets the neutral colour, so the
        // button never suggests a side that only some orders have.
        return m_action != OrderAction::Cancel
               && std::ranges::all_of(m_orders, [&](const COrder* order) { return order->GetNetSide() == side; });
    };
    if (auto* send = GetDlgItemAs<CButton>(IDOK))
        send->SetColors(isOnSide(NyT_BS::Buy)    ? ButtonColors{theme.limitUp, theme.limitInk}
                        : isOnSide(NyT_BS::Sell) ? ButtonColors{theme.sell, theme.ground}
                                                 : ButtonColors{theme.accent, theme.panel});
    const CRect place = GetDlgItemRect(IDOK);
    // Keeps the right edge and the vertical centre of the button: with its right edge at 400 and
    // its centre at 300, the corner is (280, 282).
    const CPoint corner(place.right - sendButton.cx, place.CenterPoint().y - sendButton.cy / 2);
    GetDlgItem(IDOK)->MoveWindow({corner, sendButton});
}

void COrderConfirmDlg::ShowSingleOrder()
{
    // Amount must be last: SetLastDetail updates it there, and for a change or cancellation it is
    // dropped by taking only the first three.
    constexpr int details[] = {Account, Kind, Condition, Amount};
    const COrder& order = *m_orders.GetAt(0);
    const std::vector<CString> cells = CellsOf(order);
    std::vector<ColoredText> headline;
    if (m_action != OrderAction::New)
        headline.emplace_back(GetChangeWord() + " " + order.orderNo + "  ", GetTheme().stale);
    const auto add = [&](char side, cstr product) {
        headline.emplace_back(CTradeFormatUtil::GetSideString(side) + " ", ColorOfSide(side));
        headline.emplace_back(product + " ", GetTheme().ink);
    };
    // Each leg is named with its own side, in that side's colour. The Side cell could show only
    // the net side.
    if (order.HasTwoLegs()) {
        const auto [side, side2] = order.GetLegSides();
        add(side, COrderUtil::FormatSymbolString(order.prodId, order.prodName) + " /");
        add(side2, COrderUtil::FormatSymbolString(order.prodId2, order.prodName2));
    } else {
        add(order.GetNetSide(), cells[Product]);
    }
    headline.emplace_back(fmt::format("{} × {}", cells[Price], cells[Quantity]), GetTheme().ink);
    auto summary = std::make_unique<COrderSummary>(std::move(headline), cells,
                                                   std::span(details).first(m_action == OrderAction::New ? 4 : 3));
    // The list's place is taken before the window grows. Its top left corner stays valid, since
    // growth only adds room to the right and below.
    CRect place = m_list.GetWindowRect();
    ScreenToClient(&place);
    m_list.ShowWindow(SW_HIDE);
    // Only missing room counts: a summary of 420 × 200 in place of a list of 360 × 220 adds 60 in
    // width and nothing in height.
    Grow(summary->GetIdealSize() - place.Size());
    summary->Create(WS_CHILD | WS_VISIBLE, {place.TopLeft(), summary->GetIdealSize()}, this, 0);
    // From here on, this pointer tells key handling, amounts and footer that a summary is shown
    // instead of the list.
    m_singleOrder = std::move(summary);
}

void COrderConfirmDlg::FillList()
{
    // Without Amount for changes and cancellations, so ShowAmounts must not run for them.
    const int columns = m_action == OrderAction::New ? ColumnCount : Amount;
    for (int column = 0; column < columns; ++column) {
        const bool isNumber = column == Price || column == Quantity || column == Amount;
        m_list.InsertColumn(column, LoadString(IDS_CONFIRM_COLUMN_BASE + column),
                            isNumber ? LVCFMT_RIGHT : LVCFMT_LEFT);
    }
    for (const COrder* order : m_orders) {
        const std::vector<CString> cells = CellsOf(*order);
        const int row = m_list.InsertItem(m_list.GetItemCount(), {});
        for (int column = 0; column < columns; ++column)
            m_list.SetItemText(row, column, cells[column]);
    }
    // Must precede FitToList, which takes the window's width from the total width of the columns.
    for (int column = 0; column < columns; ++column)
        m_list.SetColumnWidth(column, LVSCW_AUTOSIZE_USEHEADER);
}

void COrderConfirmDlg::ShowAmounts()
{
    // The cast holds because ShowSingleOrder is the only place that sets this pointer.
    if (m_singleOrder)
        return static_cast<COrderSummary&>(*m_singleOrder).SetLastDetail(AmountOf(*m_orders.GetAt(0)));
    for (int row = 0; row < m_orders.GetSize(); ++row) {
        // Writes only amounts that have changed, which spares the list a repaint on every quote.
        if (const CString amount = AmountOf(*m_orders.GetAt(row)); amount != m_list.GetItemText(row, Amount))
            m_list.SetItemText(row, Amount, amount);
    }
}

// Shows the number of orders, and a warning if quotes are interrupted: the user could confirm an order by an old price.
void COrderConfirmDlg::ShowFooter()
{
    std::vector<CString> parts;
    if (!m_singleOrder)
        parts.push_back(GetChangeWord() + Format(LoadString(IDS_CONFIRM_COUNT), m_orders.GetSize()));
    auto& footer = *GetDlgItemAs<CStatic>(IDC_COUNT);
    const CString loss = NyDDescribeLoss();
    if (!loss.empty())
        parts.push_back(loss);
    // The default colour has to be set again explicitly, or the footer would keep the warning
    // colour after quotes have returned.
    footer.SetTextColor(loss.empty() ? CLR_DEFAULT : GetTheme().stale);
    footer.SetWindowText(Join(parts, "  "));
}

// Makes the window large enough to show all orders and columns, up to mostRowsShown rows.
void COrderConfirmDlg::FitToList()
{
    // Needs at least one row, whose position includes the header. With the row at 24 and 20 high,
    // 3 orders need 24 + 20 × 4 = 104, and 40 orders are capped at 24 + 20 × 16 = 344.
    const CRect firstRow = m_list.GetItemRect(0), shown = m_list.GetClientRect();
    const int height = firstRow.top + firstRow.Height() * (std::min(m_orders.GetSize(), mostRowsShown) + 1);
    Grow({m_list.GetHeaderCtrl()->GetTotalWidth() - shown.Width(), height - shown.Height()});
}

void COrderConfirmDlg::Grow(CSize growth)
{
    // Never shrinks the window, as negative growth counts as 0. Callers can therefore pass plain
    // differences, one after another.
    const CSize size = GetWindowRect().Size() + CSize(std::max(growth.cx, 0), std::max(growth.cy, 0));
    SetWindowPos(nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER);
    CenterWindow();
}

std::vector<CString> COrderConfirmDlg::CellsOf(const COrder& order) const
{
    using Words = CTradeFormatUtil;
    constexpr int kindWords = Words::TradeType | Words::CreditOrOffset;
    const bool isDerivative = COrderUtil::AccountKindOf(order.dealType) == AccountKind::Futures;
    // Puts the code without its market before a stock's name: "2330.TW" gives "2330 ". Futures and
    // options show their name only.
    const CString code = isDerivative ? CString() : GetSubstringBefore(order.prodId, ".") + " ";
    return {
        Words::GetSideString(order.GetNetSide()),
        code + order.FormatSymbolString(),
        isDerivative ? Words::FormatFutOptTypeString(order, order.bs, kindWords)
                     : Words::FormatStockTypeString(order, kindWords),
        PriceOf(order),
        QuantityOf(order),
        ConditionOf(order),
        order.accountId,
        AmountOf(order),
    };
}

// The order's condition, and its trading day if the user may not expect it.
CString COrderConfirmDlg::ConditionOf(const COrder& order) const
{
    // A long-lived order outlasts the day, so its `cond` would mislead and is replaced by a text
    // of its own.
    const bool outlivesDay = order.priceType == NyT_PT::LongLivedLimit;
    const CString condition = outlivesDay ? LoadString(IDS_LONG_LIVED) : CTradeFormatUtil::GetCondString(order.cond);
    return m_action == OrderAction::New ? CTradeFormatUtil::WithDay(order, condition) : condition;
}

CString COrderConfirmDlg::PriceOf(const COrder& order) const
{
    // For a touch order the user confirms the price that fires it, so this comes before any other
    // price.
    if (order.userPrice != 0)
        return Format(LoadString(IDS_TOUCH_PRICE), CTradeFormatUtil::FormatPrice({.price = order.userPrice}));
    const CString price = CTradeFormatUtil::FormatPrice(order);
    // For a change, `price` already holds the new value, so the old one must come from the
    // broker's copy, giving for example "598 → 600". If that copy is not found, only the new price
    // is shown.
    const auto standing =
        m_action == OrderAction::Price ? COrderUtil::FindAtBroker(order, order.oid) : std::optional<COrder>();
    return standing ? CString(CTradeFormatUtil::FormatPrice(*standing) + " → " + price) : price;
}

CString COrderConfirmDlg::QuantityOf(const COrder& order) const
{
    const auto text = [&](int quantity) { return CTradeFormatUtil::FormatQuantity(order, quantity); };
    // Adds the number of shares only where a unit is more than one share and the order fills at
    // least one unit, so that lots cannot be mistaken for shares.
    if (m_action == OrderAction::New && order.vol >= order.GetVolUnit() && order.GetVolUnit() > 1)
        return fmt::format("{} ({})", text(order.vol), CTradeFormatUtil::FormatShares(order.vol));
    if (m_action == OrderAction::New || order.curVol == 0)
        return text(order.vol);
    // Changes and cancellations concern only what is still open. With `curVol` 5000, `matchVol`
    // 1000 and a new total of 3000, the quantities are 4000 → 2000; a cancellation shows 4000.
    const CString rest = text(order.curVol - order.matchVol);
    return m_action == OrderAction::Quantity ? CString(rest + " → " + text(order.vol - order.matchVol)) : rest;
}

void COrderDialogs::Confirm(const OrderArray& orders, OrderAction action, CWnd* owner, std::stop_token withdrawn,
                            const std::function<void()>& send)
{
    COrderConfirmDlg dialog(orders, action, owner);
    // Declared after `dialog` and so destroyed before it: the callback can never reach a dialog
    // that is gone. It runs in whichever thread requests the stop.
    const std::stop_callback decline(withdrawn, [&] { dialog.EndDialog(IDCANCEL); });
    dialog.DoModalThen([&] {
        // The focus is settled before send() runs, which may take time or open windows. The later
        // call in OnDestroy then does nothing.
        dialog.PassKeysOn();
        send();
    });
}

void COrderDialogs::ShowProblem(cstr text, CWnd* owner)
{
    MessageBox(owner, text, "", MB_OK | MB_ICONEXCLAMATION);
}
