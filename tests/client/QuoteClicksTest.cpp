/*
 * Clicks on prices in quote, tick and option tables and compares the order form with what was
 * clicked. Entered() gives the order as the form holds it at that moment, so it is asked again
 * after each step. Most cases go through ClickQuote, while some call PassQuoteToOrder to fix the
 * kind of click or the handling of odd shares. Prices and the state of the line are changed by
 * commands to the embedded services; their effect comes later, so the cases wait with PumpUntil
 * before they go on.
 */
#include "app/settings/SysParam.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "pages/view/VelDoc.h"
#include "panes/tick/TickPaneWnd.h"
#include "platform/core/ScopeExit.h"
#include "services/Session.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/client/TradeDeskTesting.h"
#include "tests/support/Testing.h"
#include "tests/trading/Trading.h"
#include "trade/frame/TradeWindows.h"
#include "trade/options/OptionPaneWnd.h"
#include "ui/trade/bars/FormControls.h"

TEST_CASE_FIXTURE(Desk, "a click on a quote fills the order bar as the user has it set")
{
    const auto key = CStockMgr2::GetNewStockKey(tsmc);
    CTPSettingType& market = *DealMgr()->GetTradeSetting()->GetTPSettingType(NyT_DEAL::Securities);
    // The order of the rows matters. The click on the limit-up price expects Sell only because the
    // row before it, a click on the ask, has left the form on that side.
    const struct {
        int field, direction;
        char side;
    } cases[] = {
        {Field::Bid, CTPSettingType::SameSide, NyT_BS::Buy},
        {Field::Ask, CTPSettingType::SameSide, NyT_BS::Sell},
        // a click on a price limit leaves the form on its side, buy or sell
        {Field::LimitUp, CTPSettingType::OtherSide, NyT_BS::Sell},
        {Field::Ask, CTPSettingType::OtherSide, NyT_BS::Buy},
        {Field::Bid, CTPSettingType::NoSide, NyT_BS::None},
    };
    for (const auto& c : cases) {
        INFO(c.field, " ", c.direction);
        market.clickDirection = c.direction;
        REQUIRE(ClickQuote(tsmc, c.field));
        CHECK(Entered().bs == c.side);
        // Quotes hold prices as whole numbers in a scale of their own. PriceToDouble turns them
        // into the unit of the form, and since both values come from the same conversion, they can
        // be compared exactly.
        CHECK(Entered().price == key->PriceToDouble(key->GetField(c.field)));
    }
    // A time is no price and an index can't be ordered, so these clicks must report that they
    // filled nothing.
    CHECK(!ClickQuote(tsmc, Field::Time));
    CHECK(!ClickQuote("TSE.TW", Field::Last));

    // Closes the bar, so that the next click has to show it again.
    client->Command(TradeCommand::ToggleOrderBar);
    REQUIRE(ClickQuote("FITXN*1.TF", Field::Last));
    CHECK(OrderBar().IsWindowVisible());
    CHECK(Entered().dealType == NyT_DEAL::Futures);
    // The quote's code with the asterisk stands for whichever contract is in turn, but an order
    // needs a definite one.
    CHECK(!Entered().prodId.Contains("*"));
    CHECK(CountOrdersAtBroker() == 0);
}

TEST_CASE_FIXTURE(Desk, "a click on a quote brings the order bar out from under the trade book and the order folder")
{
    const std::pair<UINT, TradeWindowKind> windows[] = {{TradeCommand::OpenBook, TradeWindowKind::Book},
                                                        {TradeCommand::OpenOrderFolder, TradeWindowKind::OrderFolder}};
    for (const auto& [command, kind] : windows) {
        client->Command(command);
        CWnd& window = *CTradeWindows::Find(kind)->GetWindow();
        // Lays the window exactly over the order bar, so that the two surely overlap before the
        // click.
        window.MoveWindow(OrderBar().GetWindowRect());
        REQUIRE(ClickQuote(tsmc, Field::Bid));
        CHECK(PumpUntil([&] { return !window.GetWindowRect().Intersects(OrderBar().GetWindowRect()); }));
    }
}

TEST_CASE_FIXTURE(Desk, "while no prices come, a double click on one says why it fills no form")
{
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    CEmbeddedServices::Shared()->Do("line off");
    REQUIRE(PumpUntil([] { return !IsQuoteDataFlowing(); }));
    // The click counts as handled although it fills nothing: its result is the message, and the
    // form keeps the share from the first click.
    CHECK(ClickQuote("2317.TW", Field::Bid));
    CHECK(ShowsText(*TopmostShownWindow(), "行情連線中斷"));
    CHECK(Entered().prodId == tsmc);
}

TEST_CASE_FIXTURE(Desk, "in the table of the day's prices the waiting orders give the side, also at the day's limit")
{
    auto& pane = *FindPane<CTickPaneWnd>(client->Frame());
    CTickModeData settings = pane.GetTickSettings();
    settings.m_layout = TickLayout::Single;
    settings.m_subchart = TickKind::PriceVolumeAnalysis;
    pane.ApplyModeData(&settings);
    // At the limit-up price the orders still waiting are those of buyers. The row is therefore
    // marked as the first bid, "買1", and a double click on it must give Buy.
    const CString limit = CStockMgr2::GetNewStockKey(tsmc)->GetFieldText(Field::LimitUp);
    CEmbeddedServices::Shared()->Do("price 2330.TW " + limit);
    CWnd& prices = *pane.GetShownView(TickKind::PriceVolumeAnalysis);
    // Waits for both the price and the mark, because without the mark the row would not yet tell
    // the side.
    REQUIRE(PumpUntil([&] { return ShowsText(prices, limit) && ShowsText(prices, "買1"); }));
    DoubleClick(prices, FindPaintedText(prices, limit)->rect.CenterPoint());
    CHECK(Entered().bs == NyT_BS::Buy);
}

TEST_CASE_FIXTURE(Desk, "a click on a quote takes the price that it was aimed at")
{
    const auto bidNow = [] {
        const auto key = CStockMgr2::GetNewStockKey(tsmc);
        return key->PriceToDouble(key->GetField(Field::Bid));
    };
    const double aimedAt = bidNow();
    REQUIRE(GetOrderEntry()->PassQuoteToOrder(CStockMgr2::GetNewStockKey(tsmc).get(), Field::Bid, OrderClick::Hover));
    // Taken before the price changes, so this moment belongs to a picture that still showed the
    // old bid.
    const auto pressedAt = std::chrono::steady_clock::now();
    CEmbeddedServices::Shared()->Do(fmt::format("price {} {}", tsmc, aimedAt + 20));
    REQUIRE(PumpUntil([&] { return bidNow() != aimedAt; }));
    for (const int wait : {0, 5000}) {  // milliseconds from the last painting to the press
        // While this object lives, clicks count as made on the picture painted at the first time
        // and pressed at the second. The form must get the old bid both at once and 5 seconds
        // later. The click after the loop, with the object gone, takes the current bid.
        const CSeenPicture seen(pressedAt, pressedAt + std::chrono::milliseconds(wait));
        REQUIRE(ClickQuote(tsmc, Field::Bid));
        CHECK(Entered().price == aimedAt);
    }
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    CHECK(Entered().price == bidNow());
}

TEST_CASE_FIXTURE(Desk, "the order bar's prices take the colours that the user has for a rise and a fall")
{
    // Puts the user's scheme back at the end of the case, also when a REQUIRE ends it early.
    const ScopedValue scheme(GetSysParam().UpDownColors, SysParamValues::UpDownScheme::GreenUp);
    // Changing the setting alone repaints nothing; the controls inside the bar have to be told.
    OrderBar().SendMessageToDescendants(WM_COLOR_SET_CHANGED);
    const auto limit = FindPaintedText(OrderBar(), CStockMgr2::GetNewStockKey(tsmc)->GetFieldText(Field::LimitUp));
    REQUIRE(limit);
    // The limit-up price is a rise, and with green for a rise it has to appear in the colour that
    // the theme calls `down`.
    CHECK(limit->color == GetTheme().down);
}

TEST_CASE_FIXTURE(Desk, "a click on an odd-share price in the quote table makes no order for whole lots")
{
    REQUIRE(GetOrderEntry()->PassQuoteToOrder(CStockMgr2::GetNewStockKey(tsmc).get(), Field::OddLast,
                                              OrderClick::Double, IOrderEntry::bySettings,
                                              IOrderEntry::asOddSurfaceIsSet));
    CHECK(Entered().IsOddLot());
}

TEST_CASE_FIXTURE(Desk, "a theoretical price in the option table comes to the bar as shown, but on the grid")
{
    COptionPaneWnd& pane = OpenOptionTable(Field::TheoreticalPrice);
    auto& calls = dynamic_cast<COptGrid&>(*pane.GetDlgItem(COptionPaneWnd::ID_CALL_GRID));
    const auto shown = [&] {
        return pane.GetTable().GetComputedValue(pane.GetTopRow(), OptionSide::Call, Field::TheoreticalPrice);
    };
    // The computed value is empty until the data for it has come, and the lambda's result is
    // dereferenced below.
    REQUIRE(PumpUntil([&] { return shown().has_value(); }));

    const CStockKey& call = *pane.GetTable().GetRecord(pane.GetTopRow(), OptionSide::Call);
    CEmbeddedServices::Shared()->Do(fmt::format("price {} 5", call.GetID()));
    REQUIRE(PumpUntil([&] { return call.PriceToDouble(call.GetField(Field::Last)) == 5; }));
    // Rows of the grid count from the first one in view and those of the table from its beginning,
    // so grid row 0 belongs to record GetTopRow().
    Click(calls, calls.GetCellRect(0, 0).CenterPoint());
    const int price = call.PriceFromDouble(Entered().price);
    // A theoretical price may lie between two valid prices, and the form takes the nearest valid
    // one, at most half a step away. With a step of 0.1, a shown 5.37 becomes 5.4, which is off by
    // 0.03 and within the allowed 0.05.
    CHECK(std::abs(Entered().price - *shown()) <= call.PriceToDouble(call.FindSpread(price)) / 2);
    // CheckUpperPrice leaves a price alone only if it is on the grid already.
    CHECK(call.CheckUpperPrice(price) == price);

    const auto pressedAt = std::chrono::steady_clock::now();
    // Moves the underlying far away, so that the theoretical price differs by more than 100 from
    // the one in the form and the two can't be confused.
    CEmbeddedServices::Shared()->Do(fmt::format("price {} 9000", pane.GetTable().GetSpot()->GetID()));
    REQUIRE(PumpUntil([&] { return shown() && std::abs(*shown() - Entered().price) > 100; }));
    const CSeenPicture seen(pressedAt, pressedAt);
    GridNotify again{.row = 0, .column = 0};
    // Sends the grid's double-click notice directly, without mouse input, while `seen` sets the
    // time of the picture.
    calls.SendNotification(CGrid::ROW_DBLCLK, &again.hdr);
    CHECK(call.PriceFromDouble(Entered().price) == price);  // the order has the price that the user saw when he clicked
}

TEST_CASE_FIXTURE(Desk, "one click on a price in the option table fills the order bar, and the table keeps the keys")
{
    COptionPaneWnd& pane = OpenOptionTable(Field::Ask);
    auto& calls = dynamic_cast<COptGrid&>(*pane.GetDlgItem(COptionPaneWnd::ID_CALL_GRID));
    const CStockKey& call = *pane.GetTable().GetRecord(pane.GetTopRow(), OptionSide::Call);
    // A contract without sellers has an ask of 0, which would be no price to compare with.
    REQUIRE(PumpUntil([&] { return call.GetField(Field::Ask) > 0; }));
    Click(calls, calls.GetCellRect(0, 0).CenterPoint());
    CHECK(std::pair(Entered().prodId, Entered().price)
          == std::pair(call.GetID(), call.PriceToDouble(call.GetField(Field::Ask))));
    CHECK(Entered().bs != NyT_BS::None);
    // A single click must leave the keyboard with the table; compare the double click in the next
    // case, which moves the focus to the quantity.
    CHECK(pane.HasFocus());
}

TEST_CASE_FIXTURE(Desk,
                  "where the order bar is closed, a double click opens it with the price that the first press hit")
{
    COptionPaneWnd& pane = OpenOptionTable(Field::Ask);
    auto& calls = dynamic_cast<COptGrid&>(*pane.GetDlgItem(COptionPaneWnd::ID_CALL_GRID));
    client->Command(TradeCommand::ToggleOrderBar);
    PumpMessages();  // closing the order bar gives the table more rows
    constexpr int row = 3;
    // Looked up after the bar was closed, since the table may begin at another row once it has
    // more space. Grid row 3 is record GetTopRow() + 3.
    const CStockKey& call = *pane.GetTable().GetRecord(pane.GetTopRow() + row, OptionSide::Call);
    REQUIRE(PumpUntil([&] { return call.GetField(Field::Ask) > 0; }));
    Click(calls, calls.GetCellRect(row, 0).CenterPoint());
    // A single click must not open a closed order bar; only the double click that follows may do
    // so.
    CHECK(!OrderBar().IsWindowVisible());
    DoubleClick(calls, calls.GetCellRect(row, 0).CenterPoint());
    CHECK(std::pair(Entered().prodId, Entered().price)
          == std::pair(call.GetID(), call.PriceToDouble(call.GetField(Field::Ask))));
    CHECK(Control(FormControl::Quantity).HasFocus());
}

TEST_CASE_FIXTURE(Desk, "the order bar and the symbol box follow the contract that is chosen in the option table")
{
    COptionPaneWnd& pane = OpenOptionTable(Field::Volume);
    auto& strikes = dynamic_cast<CStrikeColumnWnd&>(*pane.GetDlgItem(COptionPaneWnd::ID_STRIKES));
    auto& puts = dynamic_cast<COptGrid&>(*pane.GetDlgItem(COptionPaneWnd::ID_PUT_GRID));
    const auto putOf = [&](int row) { return pane.GetTable().GetRow(pane.GetTopRow() + row).put; };
    // True only if form, pane and symbol box all agree on the contract. The box may leave out the
    // end of the code, so its text only has to be a beginning of it: "ABC123" fits "ABC123.TF".
    // More than three characters are required, because an empty box or a bare product code would
    // fit every contract of the product.
    const auto isChosen = [&](cstr contract) {
        PumpMessages();
        const CString inBox = client->Frame().GetBars().GetSymbolBox(false)->GetEditText();
        CString ofPane;
        return Entered().prodId == contract && pane.GetSymbol(ofPane) && ofPane == contract
               && contract.starts_with(inBox) && inBox.size() > 3;
    };
    Click(puts, puts.GetCellRect(1, 0).CenterPoint());
    CHECK(isChosen(putOf(1)));

    // Gives the order a side, so that the check after the next choice can show that a change of
    // contract clears it.
    REQUIRE(ClickQuote(putOf(1), Field::LimitUp));
    Click(Control(FormControl::Buy));
    Click(strikes, strikes.GetSpotRect({2}).CenterPoint());
    CHECK(isChosen(putOf(2)));
    CHECK(Entered().bs == NyT_BS::None);

    // From here on the user has typed something into the order. Choosing another contract must
    // then not replace it: the form stays on the former one and says so.
    TypeQuantity("3");
    Click(strikes, strikes.GetSpotRect({3}).CenterPoint());
    CHECK(Entered().prodId == putOf(2));
    CHECK(ShowsText(OrderBar(), "未換為"));
}

TEST_CASE_FIXTURE(Desk, "a link to an option table opens its product again, whichever contract is chosen")
{
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\台指選擇權報價?MXO.TF", 0));
    REQUIRE(PumpUntil([&] { return FindPane<COptionPaneWnd>(client->Frame()) != nullptr; }));
    COptionPaneWnd& pane = *FindPane<COptionPaneWnd>(client->Frame());
    auto& puts = dynamic_cast<COptGrid&>(*pane.GetDlgItem(COptionPaneWnd::ID_PUT_GRID));
    Click(puts, puts.GetCellRect(1, 0).CenterPoint());
    // Makes sure that the click did change the current symbol; otherwise the check of the link
    // would prove nothing.
    REQUIRE(client->Frame().GetWorkspaces().GetCurrentSymbol() != "MXO.TF");
    CHECK(client->Frame().GetWorkspaces().GetActiveDoc()->GetUrlForLink().GetQuery().starts_with("MXO.TF"));
}

TEST_CASE_FIXTURE(Desk, "a new price keeps the other terms, and a double click on the button sends once")
{
    // Without a confirmation, the first press on the button already sends, so a second order from
    // the double click would show in the count.
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    ClickQuote(tsmc, Field::Bid);
    TypeQuantity("3");
    Choose(FormControl::Credit, NyT_OT::Margin);
    ClickQuote(tsmc, Field::LimitDown);
    // The form counts in lots and the order in shares: 3 lots of 1000 are 3000.
    CHECK(Entered().vol == 3000);
    CHECK(Entered().orderType == NyT_OT::Margin);
    DoubleClick(Control(FormControl::Send), {5, 5});
    REQUIRE(PumpUntil([&] { return CountOrdersAtBroker() > 0; }));
    // Handles messages that are still waiting, so that a second order would have its chance to
    // arrive before the count.
    PumpMessages();
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Desk, "what was chosen before the side stays when a price of the same share is clicked on")
{
    GetOrderEntry()->PriceToOrder(tsmc);
    Choose(FormControl::Credit, NyT_OT::Short);
    Choose(FormControl::Condition, NyT_COND::ImmediateOrCancel);
    TypeQuantity("3");
    // The first press gives the order its side, the second finds it there already. Neither may
    // reset what was chosen before.
    for (int press = 0; press < 2; ++press) {
        ClickQuote(tsmc, Field::Ask);
        CHECK(Entered().bs == NyT_BS::Sell);
        CHECK(Entered().orderType == NyT_OT::Short);
        CHECK(Entered().cond == NyT_COND::ImmediateOrCancel);
        CHECK(Entered().vol == 3000);
    }
    ClickQuote(tsmc, Field::Bid);  // the price is for the other side, so a new order begins
    CHECK(Entered().orderType == NyT_OT::Cash);
    // The new order starts again from the default of one lot, which is 1000 shares.
    CHECK(Entered().vol == 1000);

    Choose(FormControl::TradeType, NyT_TT::FixedPrice);
    ClickQuote(tsmc, Field::LimitDown);
    CHECK(Entered().price > 0);  // an order with a clicked price is a limit order

    for (const char* product : {"FITXN*1.TF", "7801.TE", "AAPL.US", "0005.HK"}) {
        INFO(product);
        GetOrderEntry()->PriceToOrder(product);
        // Not every product's form has this field, so it is looked for before a choice is made in
        // it.
        if (Control(FormControl::Quantity).GetParent()->GetDlgItem(FormControl::Offset))
            Choose(FormControl::Offset, NyT_OFFSET::Close);
        TypeQuantity("3");
        // A copy of the order from before the clicks, to compare with afterwards.
        const COrder before = Entered();
        for (int press = 0; press < 2; ++press)
            ClickQuote(product, Field::Bid);
        CHECK(Entered().bs == NyT_BS::Buy);
        CHECK(Entered().offset == before.offset);
        // The quantity typed is in units of the product, whose size differs between markets, so
        // the expected volume is 3 times that unit.
        CHECK(Entered().vol == 3 * Entered().GetVolUnit());
    }
}

TEST_CASE_FIXTURE(Desk, "an order that was begun in odd shares gets its price from a click, and never becomes lots")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    REQUIRE(ClickText(OrderBar(), "零股"));
    GetOrderEntry()->PriceToOrder(tsmc);
    // doctest runs the whole case once for each subcase, so everything below is checked both for
    // an order that has its side and for one that has none.
    SUBCASE("with its side")
    {
        OrderBar().FocusSymbol();
        TypeText("2330");
        PressKey(VK_RETURN);
        PressKey('B', WithAlt);
    }
    SUBCASE("without one") {}
    // Here the number is in shares, so the volume stays 40, without the factor of 1000 that lots
    // have.
    TypeQuantity("40");
    // The setting says which form a quote leads to. An order already begun in odd shares must stay
    // one under both values.
    for (const int surface : {CTradePriceSetting::ByQuote, CTradePriceSetting::AlwaysSecurities}) {
        DealMgr()->GetTradeSetting()->oddSurface = surface;
        for (const int field : {Field::Bid, Field::LimitDown}) {
            const auto key = CStockMgr2::GetNewStockKey(tsmc);
            REQUIRE(GetOrderEntry()->PassQuoteToOrder(key.get(), field, OrderClick::Double, IOrderEntry::bySettings,
                                                      IOrderEntry::asOddSurfaceIsSet));
            CHECK(Entered().price == key->PriceToDouble(key->GetField(field)));
            CHECK(Entered().IsOddLot());
            CHECK(Entered().vol == 40);
        }
    }
    Click(Control(FormControl::Send));
    REQUIRE(PumpUntil([&] { return CountOrdersAtBroker() == 1; }));
    // After sending, a click on the same share must still offer 40 odd shares. The loop below then
    // checks that another share doesn't bring back whole lots either.
    ClickQuote(tsmc, Field::Bid);
    CHECK(Entered().vol == 40);
    for (const char* next : {tsmc, "2317.TW"}) {
        ClickQuote(next, Field::Ask);
        CHECK(Entered().IsOddLot());
    }

    CMenu menu;
    Get().GetOrderEntry().AppendOrderItems(menu, *CStockMgr2::GetNewStockKey(tsmc));
    GetOrderEntry()->OpenOrderEntry(OrderCommand::SellLots, nullptr);
    CHECK(!Entered().IsOddLot());  // SellLots prepares an order for whole lots, even if the form was on odd shares
    CHECK(Entered().price > 0);
}
