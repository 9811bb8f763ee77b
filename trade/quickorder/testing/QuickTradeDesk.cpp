/*
 * Operates the quick trade window like a user, with clicks and keys, while commands to the
 * embedded services move the price. The constructor saves the settings, and Open then creates a
 * window and sets the symbol and the last price. The other methods that use the window or count in
 * ticks need a successful Open first. Failures are thrown as exceptions.
 */
#include "trade/quickorder/testing/QuickTradeDesk.h"

#include "app/commands/TradeCommands.h"
#include "modules/quotes/Quotes.h"
#include "platform/testing/WindowTesting.h"
#include "simulator/host/BrokerHost.h"
#include "ui/trade/bars/FormControls.h"

namespace {

void Await(const char* what, const std::function<bool()>& condition)
{
    if (!PumpUntil(condition))
        throw std::runtime_error(what);
}

}  // namespace

CQuickTradeDesk::CQuickTradeDesk(const CQTModeData4& settings)
{
    QuickTradeSettings all;
    // All entries get the same settings, so it doesn't matter which of them a window uses.
    all.fill(settings);
    QuickTradeFiles::OfTradeUser().Save(all);
}

CQTModeData4 CQuickTradeDesk::OneClickSettings()
{
    CQTModeData4 settings;
    settings.dblClk = false;
    settings.noConfirmation = settings.mitEnable = true;
    return settings;
}

CQuickTradeDlg4& CQuickTradeDesk::Open(cstr symbol)
{
    // Counts the open windows, so that the new one can be found at the next index: with two open,
    // it is expected at index 2.
    int index = 0;
    while (Manager().GetDialog(index))
        ++index;
    // Must be set up before the command, which may not return while a modal warning is open.
    if (!m_dialog)
        WhenModal([](CWnd& riskWarning) { riskWarning.PostMessage(WM_COMMAND, IDOK); });
    client.Command(TradeCommand::OpenQuickTrade);
    m_dialog = Manager().GetDialog(index);
    if (!m_dialog)
        throw std::runtime_error("no window has opened");

    auto& bar = static_cast<CQuickBarWnd4&>(Item(CQuickTradeWnd4::QuickBar));
    Click(*bar.GetPage().GetDlgItem(FormControl::Symbol));
    // Selects the old text, so that typing replaces it.
    PressKey('A', WithControl);
    TypeText(symbol);
    PressKey(VK_RETURN);
    Click(*bar.GetPage().GetDlgItem(FormControl::FirstQuickQuantity));
    m_symbol = CStockAttr(COrderDraft::FindSymbol(symbol));
    // Ticks count from this price until the next Open; later trades don't move it.
    m_lastPrice = NyDGetQuote(m_symbol.GetBaseAttr().handle).quote.last;
    // Sets the price again, because the order book may have moved away from the last trade.
    Do(fmt::format("price {} {}", m_symbol.GetID(), Price(0)));
    m_dialog->UpdateWindow();
    return *m_dialog;
}

CQuickTradeMgr& CQuickTradeDesk::Manager() const
{
    return static_cast<CQuickTradeMgr&>(*CTradeWindows::Find(TradeWindowKind::QuickTrade));
}

CWnd& CQuickTradeDesk::Item(int id) const
{
    return *m_dialog->GetDescendantWindow(id);
}

CQuickTradeWnd4& CQuickTradeDesk::Body() const
{
    return *Grid().FindAncestor<CQuickTradeWnd4>();
}

CQTVeltReportCtrl4& CQuickTradeDesk::Grid() const
{
    return static_cast<CQTVeltReportCtrl4&>(Item(CQTPriceWnd4::Grid));
}

// Goes one price at a time, because the size of a step can depend on the price. For -2 it takes
// the next lower price twice, and for 0 it returns the last price.
int CQuickTradeDesk::Tick(int ticksAboveLast) const
{
    int price = m_lastPrice;
    for (int tick = 0; tick < std::abs(ticksAboveLast); ++tick)
        price = ticksAboveLast > 0 ? m_symbol.FindUpperPrice(price) : m_symbol.FindLowerPrice(price);
    return price;
}

CPoint CQuickTradeDesk::Cell(int ticksAboveLast, int column) const
{
    // Paints first, so that the cell is sought in the current state of the ladder.
    Grid().UpdateWindow();
    const CRect cell = Grid().FindCell(Tick(ticksAboveLast), column);
    if (cell.IsRectEmpty())
        throw std::runtime_error("the cell is not on the screen");
    return cell.CenterPoint();
}

// Returns an empty text if nothing is painted at the middle of the cell, but throws if the cell is
// off the screen.
CString CQuickTradeDesk::CellText(int ticksAboveLast, int column) const
{
    const CPoint middle = Cell(ticksAboveLast, column);
    for (const PaintedText& painted : GetPaintedTexts(Grid())) {
        if (painted.rect.PtInRect(middle))
            return painted.text;
    }
    return {};
}

void CQuickTradeDesk::Do(cstr command) const
{
    if (const std::string answer = CEmbeddedServices::Shared()->Do(command); !answer.starts_with("ok"))
        throw std::runtime_error(answer);
}

void CQuickTradeDesk::Trade(int ticksAboveLast) const
{
    Do(fmt::format("price {} {}", m_symbol.GetID(), Price(ticksAboveLast)));
    // The ladder has caught up when the row is visible and the two aimed prices lie evenly around
    // the trade: for a trade at 100, 99 and 101 add up to 2 * 100.
    Await("the trade has not come", [&] {
        Grid().UpdateWindow();
        return !Grid().FindCell(Tick(ticksAboveLast), LadderColumn::Price).IsRectEmpty()
               && Grid().GetAimedKeyPrice(NyT_BS::Buy) + Grid().GetAimedKeyPrice(NyT_BS::Sell)
                      == 2 * Tick(ticksAboveLast);
    });
}

// Describes each order in a line such as "B 2 @-3 cancelled", with the price in ticks from the
// last price at Open. Stocks are counted in thousands of shares, and a partial cancellation is
// marked too.
std::vector<CString> CQuickTradeDesk::Journal() const
{
    constexpr int farthest = 200;
    const bool isStock = m_symbol.GetSymbolType() == SymbolType::Stock;
    std::vector<CString> lines;
    for (const Broker::Order& order :
         CEmbeddedServices::Shared()->Trading().Core().OrdersOf(isStock ? stocks : futures)) {
        // Tries the ticks upwards from -200. If none matches, the search ends at 200, so a limit
        // price farther away is also shown as 200.
        int ticks = -farthest;
        while (ticks < farthest && Broker::ToPrice(Price(ticks)) != order.request.price)
            ++ticks;
        lines.push_back(fmt::format("{} {} @{}{}", order.request.side == Broker::Side::Buy ? 'B' : 'S',
                                    order.request.quantity / (isStock ? 1000 : 1),
                                    order.request.priceType == NyT_PT::Limit ? std::to_string(ticks) : "market",
                                    order.cancelled > 0 ? " cancelled" : ""));
    }
    return lines;
}
