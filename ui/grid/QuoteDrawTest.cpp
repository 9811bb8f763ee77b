/*
 * Tests the quote cells and the grid that shows them against a simulated market. Each test case
 * gets a new QuoteHost, a window with its own market, colour set and grid of seven symbols. A
 * trade raises a market event, which the host offers to each symbol; where the symbol accepts it,
 * the host calls OnItemChanged. Cell() computes a new cell past the grid's kept rows, so it tests
 * the cell rules alone, while ShowsText, GetShownColor and FindPaintedText test what the grid has
 * painted.
 */
#include "ui/grid/QuoteDraw.h"

#include "app/MainFrameInterface.h"
#include "app/settings/SysParam.h"
#include "market/testing/TestMarket.h"
#include "modules/records/StockKey.h"
#include "platform/core/ScopeExit.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

namespace {

// A minimal owner of the grid, with one item for each symbol. It makes MakeCell public for the
// tests and counts its calls, which shows how often the grid computes cells.
class CQuotes : public CQuoteDraw {
public:
    int GetItemCount() const override { return static_cast<int>(m_symbols.size()); }
    QuoteCell MakeCell(int item, int field) const override
    {
        ++m_cellsMade;
        return MakeQuoteCell(m_symbols[item]->GetID(), m_symbols[item].get(), field, GetColorSet(), GetCellOptions());
    }

    std::vector<std::unique_ptr<CStockKey>> m_symbols;
    mutable int m_cellsMade = 0;
};

struct QuoteHost : CTestWindow, IColorSetHost {
    QuoteHost()
        : CTestWindow({1300, 240})
    {
        LoadColorSets();
        for (const char* id : {"2330.TW", "2317.TW", "2412.TW", "2454.TW", "0050.TW", "TSE.TW", "FITXN*1.TF"}) {
            grid.m_symbols.push_back(GetStockMgr()->CreateStockKey(id));
            grid.m_symbols.back()->UpdateQuote();
        }
        market.m_onEvent = [this](const NyDNotify& notice) {
            for (int item = 0; item < grid.GetItemCount(); ++item) {
                // The symbol takes in the event and tells whether it was concerned; only then does
                // its row become stale.
                if (grid.m_symbols[item]->OnNyDSDataNotify(notice.event, &notice))
                    grid.OnItemChanged(item);
            }
        };
        grid.Create(this, GetClientRect(), 1);
        // Tests address columns by their position in this list: 0 is the name, 1 the last price, 3
        // the change in percent.
        grid.SetFields({Field::Name, Field::Last, Field::Change, Field::ChangePercent, Field::Volume,
                        Field::TotalVolume, Field::Bid, Field::High, Field::Time, Field::TradedValue, Field::InnerShare,
                        Field::Trend, CHANGE_BAR_FIELD});
    }

    CColorSet* GetColorSet() override { return &colors; }

    QuoteCell Cell(int field) const { return grid.MakeCell(0, field); }
    // Takes the price in hundredths, as Price() returns it: 58050 is sent as 580.5.
    void Trade(int price) { market.Do(fmt::format("price 2330.TW {}", price / 100.0)); }
    int Price(int field) const { return grid.m_symbols[0]->GetField(field); }

    // Members are destroyed in reverse order, so the grid and its symbols go before the colour set
    // and the market.
    CTestMarket market;
    CColorSet colors;
    CQuotes grid;
};

}  // namespace

TEST_CASE_FIXTURE(QuoteHost, "a price is coloured against the reference, and boxed at a limit")
{
    using Mark = QuoteCell::Mark;
    const int reference = Price(Field::Reference);
    // The order of the trades matters: `trade` is the direction from the trade before, `change`
    // the one from the reference. Reference + 100 follows the upper limit, so its trade mark is
    // Down although its change is Up. The reference comes twice to get an Even.
    const struct {
        int price;
        int color;
        std::optional<int> ground;
        Mark trade;
        Mark change;
    } trades[] = {
        {Price(Field::LimitUp), Color::UpLimitText, Color::PriceUpLimitBK, Mark::Up, Mark::Up},
        {reference + 100, Color::PriceUp, {}, Mark::Down, Mark::Up},
        {reference, Color::Text, {}, Mark::Down, Mark::None},
        {reference, Color::Text, {}, Mark::Even, Mark::None},
        {Price(Field::LimitDown), Color::DownLimitText, Color::PriceDownLimitBK, Mark::Down, Mark::Down},
        {reference - 100, Color::PriceDown, {}, Mark::Up, Mark::Down},
    };
    for (const auto& trade : trades) {
        INFO(trade.price);
        Trade(trade.price);
        CHECK(Cell(Field::Last).color == colors.GetColor(trade.color));
        CHECK(Cell(Field::Last).ground
              == (trade.ground ? std::optional(colors.GetColor(*trade.ground)) : std::nullopt));
        CHECK(Cell(Field::Last).mark == trade.trade);
        CHECK(Cell(Field::Change).mark == trade.change);
    }
    // The last trade was 100 below the reference. The mark shows the fall, so the text has no
    // sign; without triangles the minus sign must be in the text.
    CHECK(Cell(Field::Change).text == "1.00");
    CHECK(MakeQuoteCell("", grid.m_symbols[0].get(), Field::Change, colors, {.showsTriangles = false}).text == "-1.00");
    CHECK(Cell(Field::TotalVolume).text == std::to_string(Price(Field::TotalVolume)));
    // Without a record there is no price, but the name is still found by the id.
    CHECK(MakeQuoteCell("2330.TW", nullptr, Field::Last, colors).text == "--");
    CHECK(MakeQuoteCell("2330.TW", nullptr, Field::Name, colors).text == "台積電(2330)");
    const auto aligned = [&](int item) {
        cstr id = grid.m_symbols[item]->GetID();
        return MakeQuoteCell(id, grid.m_symbols[item].get(), Field::Name, colors, {.alignsNames = true}).text;
    };
    CHECK(aligned(0) == "台積電(2330)");
    // A name of two characters gets a full-width space in the middle, which makes it as wide as
    // one of three.
    CHECK(aligned(1) == "鴻　海(2317)");
}

TEST_CASE_FIXTURE(QuoteHost, "while the line is down, prices have the colour of old ones")
{
    const auto tellStocks = [&](int status) {
        const NyDNotify notice{.event = NyDEvent::SystemStatus, .detail = StatusDetail{status}};
        market.m_stocks.SendMessage(WM_QUOTE_EVENT, notice.event, ToParam(&notice));
    };
    // A price at its limit has a ground, so the later check that the ground is gone can fail.
    Trade(Price(Field::LimitUp));
    const COLORREF old = colors.GetColor(Color::DelayedState);
    CHECK(Cell(Field::Last).color != old);
    tellStocks(LineStatus::Lost);
    CHECK(Cell(Field::Last).color == old);
    CHECK_FALSE(Cell(Field::Last).ground);
    CHECK(Cell(Field::Bid).color == old);
    // Only quoted prices turn old; the limit itself keeps its colour.
    CHECK(Cell(Field::LimitUp).color != old);
    tellStocks(LineStatus::Reconnected);
    CHECK(Cell(Field::Last).color != old);
}

TEST_CASE_FIXTURE(QuoteHost, "the total of an index names its unit, which is not the same for all")
{
    for (const auto& [id, unit] : {std::pair("TSE.TW", "億"), std::pair("XVEI.TE", "萬")}) {
        const auto index = GetStockMgr()->CreateStockKey(id);
        index->UpdateQuote();
        CHECK(MakeQuoteCell(id, index.get(), Field::TotalVolume, colors).text.ends_with(unit));
    }
}

TEST_CASE_FIXTURE(QuoteHost, "figures that belong together have one unit, and trades are counted one by one")
{
    market.Do("price 0005.HK 71 20");  // a trade in a stock whose lots have 400 shares
    const auto textOf = [&](cstr id, int field) {
        const auto symbol = GetStockMgr()->CreateStockKey(id);
        symbol->UpdateQuote();
        return MakeQuoteCell(id, symbol.get(), field, colors).text;
    };
    const auto hongKong = GetStockMgr()->CreateStockKey("0005.HK");
    hongKong->UpdateQuote();
    const CString trades = std::to_string(hongKong->GetField(Field::TradeCount));
    CHECK(textOf("0005.HK", Field::TradeCount) == trades);
    CHECK(FormatFieldNumber(*hongKong, Field::TradeCount) == trades);
    CHECK(textOf("0005.HK", Field::BidVolumeSum) == textOf("0005.HK", Field::BookBidVolume));

    CHECK(textOf("TSE.TW", Field::TradedValue) == textOf("TSE.TW", Field::TotalVolume));
    // std::stod stops at the unit after the number, so the comparison below holds only if all
    // three figures have the same unit.
    const auto shown = [&](int field) { return std::stod(textOf("TSE.TW", field)); };
    // Each figure is rounded by itself. With two decimals that is an error of up to 0.005 each,
    // 0.015 for the three, which stays below 0.02.
    CHECK(std::abs(shown(Field::BuyOrderVolume) - shown(Field::SellOrderVolume) - shown(Field::OrderVolumeGap)) < 0.02);
}

TEST_CASE_FIXTURE(QuoteHost, "the user's choice for a field comes before its rule, unless it cannot be read")
{
    // The setting is global, so it is put back at the end for the other tests.
    const ScopedValue restore(GetSysParam().FieldColor, UserColors());
    // A price above the reference makes the trend rise. The reversed trend must then give the
    // colour of a fall, and a time, which has no trend, the plain text colour. The nearly black
    // RGB(5, 5, 5) stands for a choice that cannot be read.
    Trade(Price(Field::Reference) + 100);
    const struct {
        int field;
        COLORREF chosen;
        COLORREF shown;
    } cases[] = {
        {Field::Last, FIELD_COLOR_BY_REVERSED_TREND, colors.GetColor(Color::PriceDown)},
        {Field::TotalVolume, FIELD_COLOR_BY_TREND, colors.GetColor(Color::PriceUp)},
        {Field::Time, FIELD_COLOR_BY_TREND, colors.GetColor(Color::Text)},
        {Field::Last, RGB(0, 200, 200), RGB(0, 200, 200)},
        {Field::Last, RGB(5, 5, 5), colors.GetColor(Color::Text)},
    };
    for (const auto& c : cases) {
        GetSysParam().FieldColor[c.field][0] = c.chosen;
        CHECK(Cell(c.field).color == c.shown);
    }
}

TEST_CASE_FIXTURE(QuoteHost, "many changes cost one refresh, and a changed cell flashes for a while")
{
    // Looks at the pixel one step inside the top left corner of the cell, where the frame of a
    // flash runs.
    const auto isFramed = [&](int row, int column) {
        return GetShownColor(grid, grid.GetCellRect(row, column).TopLeft() + CSize(1, 1))
               == colors.GetColor(Color::GridTextRefreshBorder);
    };
    Trade(Price(Field::Last) + 100);
    CHECK(ShowsText(grid, grid.m_symbols[0]->GetFieldText(Field::Last)));
    CHECK(isFramed(0, 1));
    CHECK_FALSE(isFramed(0, 0));
    CHECK_FALSE(isFramed(1, 1));
    // Messages must be handled while waiting, because the flash ends in WM_TIMER.
    CHECK(PumpUntil([&] { return !isFramed(0, 1); }));

    grid.m_cellsMade = 0;
    for (int change = 0; change < 1000; ++change)
        grid.OnItemChanged(0);
    grid.UpdateWindow();
    // UpdateWindow paints at once. The 1000 changes must cost one computation of the row, 13 cells
    // and not 13,000.
    CHECK(grid.m_cellsMade == grid.GetColumnCount());
}

TEST_CASE_FIXTURE(QuoteHost, "the rows follow the top item up and down")
{
    // Leaves room for three rows, so the top items below take each path of SetTopItem: 1 drops a
    // row at the top, 5 and 0 move too far to keep any, and 4 inserts one in front. At 5 only
    // items 5 and 6 are left to show.
    grid.MoveWindow(0, 0, 1300, grid.GetHeaderHeight() + 3 * grid.GetRowHeight());
    for (const int top : {1, 5, 4, 0}) {
        grid.SetTopItem(top);
        for (int item = top; item < std::min(top + 3, grid.GetItemCount()); ++item) {
            const auto name = FindPaintedText(grid, grid.MakeCell(item, Field::Name).text);
            REQUIRE(name);
            CHECK(grid.HitTestItem(name->rect.CenterPoint()) == item);
        }
    }
}

TEST_CASE_FIXTURE(QuoteHost, "the cells take the colours of each style")
{
    market.Do("step 5");
    Trade(Price(Field::LimitUp));
    // One symbol at its upper and one at its lower limit put both kinds of ground into the
    // pictures.
    market.Do(fmt::format("price 2412.TW {}", grid.m_symbols[2]->GetFieldText(Field::LimitDown)));
    grid.SetCursorItem(1);
    grid.SetSortMark(3, CQuoteDraw::SortOrder::Descending);
    for (int column = 0; column < grid.GetColumnCount(); ++column)
        grid.SetColumnWidth(column, grid.GetNeededWidth(column) + 8);
    grid.UpdateLayout();
    // Taken right after the trades, while their cells still flash.
    KeepPicture(grid, "quotes-flashing");
    for (int style = 0; style < colorStyleCount; ++style) {
        colors.ApplyStyle(style);
        // Reaches the grid as a child window and makes it compute its cells again in the new
        // colours.
        SendMessageToDescendants(WM_COLOR_SET_CHANGED);
        CHECK(FindPaintedText(grid, "台積電(2330)").value().color == GetSymbolNameColor("2330.TW", &colors));
        KeepPicture(grid, fmt::format("quotes-{}", style));
    }
}
