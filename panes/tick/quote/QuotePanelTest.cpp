/*
 * Tests the quote panel, the best-five view and the book and broker tables by painting panes on a
 * test market and reading back their texts, colours and pixels. Each case creates its market
 * before its panes, and most compare what is painted with fixed texts or with the market's own
 * quote. Text commands given to the market move prices, halt trading or let time pass. Two kinds
 * of view with made-up data are bound to tick kinds, so that a pane reaches them in the same way
 * as the real ones.
 */
#include "market/testing/TestMarket.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/ExchAuthUtil.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/quote/BookLayout.h"
#include "panes/tick/quote/BrokerTable.h"
#include "panes/tick/quote/TickBestBuySellWnd.h"
#include "panes/tick/quote/TickQuoteWnd.h"
#include "platform/windows/WindowDC.h"
#include "tests/support/Testing.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr CSize PANEL_SIZE{470, 350};

// Returns a copy, so a test has to fetch the quote again after the market has moved.
Quote MarketQuote(cstr id)
{
    return NyDGetQuote(NyDGetBaseAttr(id)->handle).quote;
}

// Quotes hold prices in hundredths: 93900 becomes "939.00".
CString Price(int hundredths)
{
    return Format("%.2f", hundredths / 100.0);
}

COLORREF ColorOf(int number)
{
    return CColorSet().GetColor(number);
}

// Shows made-up brokers, because the test market has no symbol with broker quotes.
class CMadeUpBrokersView : public CTickBoardWnd {
    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        // There are 25 equal buyers, more than the 20 that the table lists, and a single seller,
        // so the test sees both the cut and a side that runs out.
        std::vector<CTickBrokerData> brokers(25, {"甲", 2, 93900, true});
        brokers.push_back({"乙", 7, 94100, false});
        AddBrokerTable(board, symbol, brokers, {GetColors(), GetTextFont(), GetDigitFont()}, {0, 0, 400, 20},
                       GetClientRect().bottom);
    }
};

// Binds the view to this kind, so that a pane with only the order book shows the made-up brokers.
const TickView<CMadeUpBrokersView> brokersView{TickKind::OrderBook};

// Shows a book with a deferred match, because the test market never defers one.
template <char deferredMatch>
class CDeferredBookView : public CTickBoardWnd {
    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        const QuoteCellStyle style{GetColors(), GetTextFont(), GetDigitFont()};
        // The rest of the book is the symbol's real one; only the deferred match is replaced.
        Book book = ReadBook(symbol);
        book.deferredMatch = deferredMatch;
        CBookLayout(board, symbol, book, style).AddSideBySide({0, 0, 400, 22}, BOOK_LEVELS);
    }
};

// One view for each state of the deferred match, on three separate kinds, because a pane chooses
// its view by kind.
const TickView<CDeferredBookView<'0'>> undeferredView{TickKind::OddQuote};
const TickView<CDeferredBookView<'1'>> fallingView{TickKind::OddChart};
const TickView<CDeferredBookView<'2'>> risingView{TickKind::OddTrades};

}  // namespace

TEST_CASE("each kind of symbol has its own panel")
{
    CTestMarket market;
    // For each symbol, the labels that must have a real value beside them, and one text that must
    // not be painted at all because it belongs to another kind of symbol.
    const struct {
        const char* id;
        std::vector<CString> filled;
        const char* lacks;
    } cases[] = {
        {"2330.TW", {"成交", "振幅", "估計量", "成交值", "本益比", "內盤量", "買進"}, "未平倉"},
        {"FITXN06.TF", {"成交", "價差", "未平倉", "買進"}, "本益比"},
        {"TXO22200F4.TF", {"內含值", "未平倉", "買進"}, "價差"},
        {"TSE.TW",
         {"指數", "上漲/漲停家", "委買(萬張)", "成交(萬張)", "均買張", "委買賣差", "委買/委賣", "外盤量"},
         "買進"},
        {"TW50.TW", {"指數", "內盤家", "上漲家", "上漲量", "內盤量"}, "買進"},
        {"TWD.FX", {"成交", "買進", "賣出", "前匯價"}, "內"},
        {"00700.HK", {"成交", "總量", "買進"}, "未平倉"},
    };
    for (const auto& c : cases) {
        INFO(CString(c.id));
        CTestTickPane pane(c.id, OnlyKind(TickKind::Quote), PANEL_SIZE);
        KeepPicture(pane, CString("panel-") + c.id);
        for (const CString& label : c.filled) {
            INFO(label);
            const CString value = GetValueOf(pane, label).text;
            // The dashes stand for a missing value, so a label with dashes beside it fails too.
            // The inner parentheses are needed because the test macro cannot take apart an
            // expression with &&.
            CHECK((!value.empty() && value != "--"));
        }
        CHECK(!FindPaintedText(pane, c.lacks));
    }
}

TEST_CASE("a low or narrow panel cuts nothing off")
{
    CTestMarket market;
    for (const auto& [id, lastLabel] : {std::pair{"2330.TW", "本益比"}, {"TSE.TW", "委買/委賣"}}) {
        CTestTickPane roomy(id, OnlyKind(TickKind::Quote), PANEL_SIZE);
        // The roomy panel sets the number of texts that each smaller panel must paint as well.
        const std::size_t textCount = GetPaintedTexts(roomy).size();
        for (const CSize size : {CSize(570, 280), CSize(570, 208), CSize(410, 150), CSize(250, 350)}) {
            INFO(CString(id), " at ", size.cx, " x ", size.cy);
            CTestTickPane pane(id, OnlyKind(TickKind::Quote), size);
            KeepPicture(pane, Format("panel-%s-%dx%d", id, size.cx, size.cy));
            const std::vector<PaintedText> texts = GetPaintedTexts(pane);
            CHECK(texts.size() == textCount);
            CHECK(ShowsText(pane, lastLabel));
            for (const PaintedText& text : texts)
                CHECK(pane.GetClientRect().Deflated(0, 4).PtInRect(text.rect.CenterPoint()));
        }
    }
}

TEST_CASE("in a wide pane the book stands beside the figures, and the chart gets the rows saved")
{
    CTestMarket market;
    const auto setup = [](CTickModeData& settings) { settings.m_layout = TickLayout::QuoteInLeft; };
    // The same height with two widths, so that only the width decides whether the parts stand side
    // by side.
    for (const auto& [width, isBeside] : {std::pair{1400, true}, {600, false}}) {
        INFO(width);
        CTestTickPane pane("2330.TW", setup, {width, 680});
        const std::optional<PaintedText> price = FindPaintedText(pane, "成交"), inner = FindPaintedText(pane, "內");
        REQUIRE((price && inner));
        // Equal tops mean that the first figure and the bar of inner and outer trades share a row.
        // Comparing with isBeside tests both directions in one check.
        CHECK((price->rect.top == inner->rect.top) == isBeside);
        // Side by side the panel needs fewer rows, which must show in the height that the pane
        // gives it.
        CHECK((pane.GetShownView(TickKind::Quote)->GetClientRect().Height() < 220) == isBeside);
    }

    CTestTickPane alone("2330.TW", OnlyKind(TickKind::Quote), {1400, 680});
    // without a chart there is enough height for one part below the other
    CHECK(FindPaintedText(alone, "成交")->rect.top < FindPaintedText(alone, "內")->rect.top);
}

TEST_CASE("a very low panel keeps the best five, and leaves out the last figures rather than shrink on")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::Quote), {410, 100});
    const std::optional<PaintedText> price = FindPaintedText(pane, "成交");
    REQUIRE(price);
    // The text must not shrink below 12 pixels; from there on figures are dropped instead.
    CHECK(price->rect.Height() >= 12);
    CHECK(ShowsText(pane, "買進"));
    CHECK(!ShowsText(pane, "本益比"));

    // Lower still, the book must remain, and no text may reach below the window.
    CTestTickPane lower("2330.TW", OnlyKind(TickKind::Quote), {430, 70});
    KeepPicture(lower, "panel-lowest");
    CHECK(ShowsText(lower, "買進"));
    for (const PaintedText& text : GetPaintedTexts(lower))
        CHECK(text.rect.bottom <= lower.GetClientRect().bottom);
}

TEST_CASE("the mouse finds the field of a value, and none on a label")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::Quote), PANEL_SIZE);
    const auto& panel = static_cast<CTickQuoteWnd&>(*pane.GetShownView(TickKind::Quote));
    const auto fieldAt = [&](const PaintedText& text) { return panel.HitTestCell(text.rect.CenterPoint()); };
    CHECK(fieldAt(GetValueOf(pane, "最高")) == Field::High);
    CHECK(!fieldAt(*FindPaintedText(pane, "最高")));

    // The last row is the fifth level, with the columns bid volume, bid price, ask price and ask
    // volume. The fields of the levels are numbered in sequence, so level five is the first field
    // plus 4.
    const ShownRow fifthLevel = GetShownRows(pane).back();
    CHECK(fieldAt(fifthLevel.at(1)) == Field::BidPrice1 + 4);
    CHECK(fieldAt(fifthLevel.at(3)) == Field::AskVolume1 + 4);
}

TEST_CASE("the panel marks a limit price and a halt")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::Quote), PANEL_SIZE);
    market.Do("price 2330.TW 1030");
    const PaintedText last = GetValueOf(pane, "成交");
    CHECK(last.text == "1030.00");
    // The pixel just left of the digits shows the background of the cell and not the text.
    CHECK(GetShownColor(pane, {last.rect.left - 1, last.rect.CenterPoint().y}) == ColorOf(Color::PriceUpLimitBK));
    // This fits a reference price of 940, since 90 / 940 is 9.57%.
    CHECK(GetValueOf(pane, "漲跌幅").text == "+9.57");
    CHECK(GetValueOf(pane, "漲跌").color == ColorOf(Color::PriceUp));

    market.Do("halt 2330.TW 1");
    // The mark stands to the right of the price, so the price itself serves as the label by which
    // it is found.
    CHECK(GetValueOf(pane, "1030.00").text == "!");
    KeepPicture(pane, "panel-limit");
}

TEST_CASE("without Hong Kong's live data only the best prices are shown")
{
    CTestMarket market;
    for (const bool isLive : {false, true}) {
        // The permission is set before the pane is created, so that the pane is built under it.
        CExchAuthUtil::SetRealTimeExchanges(isLive ? std::vector<int>{Exchange::HongKong} : std::vector<int>());
        CTestTickPane pane("00700.HK", OnlyKind(TickKind::Quote), {470, 400});
        // The dashes must appear exactly when the data is not live; comparing with != isLive
        // states both cases.
        CHECK((GetValueOf(pane, "單量").text == "--") != isLive);
        // The last row is the deepest level of the book, which is blank without live data, while
        // the best ask below is shown either way.
        CHECK((Join(GetShownRows(pane).back()) == "-- -- -- --") != isLive);
        CHECK(ShowsText(pane, Price(MarketQuote("00700.HK").asks[0].price)));
    }
}

TEST_CASE("arrows beside the heads of the book tell which way a deferred match would go")
{
    CTestMarket market;
    const struct {
        int kind;
        bool rises, falls;
    } cases[] = {
        {TickKind::OddQuote, false, false}, {TickKind::OddChart, false, true}, {TickKind::OddTrades, true, false}};
    for (const auto& c : cases) {
        INFO(c.kind);
        CTestTickPane pane("2330.TW", OnlyKind(c.kind), PANEL_SIZE);
        KeepPicture(pane, Format("book-deferred-%d", c.kind));
        const CRect bid = FindPaintedText(pane, "買進")->rect, ask = FindPaintedText(pane, "賣出")->rect;
        // Arrows stand outside the heads: in the 10 pixels left of the bid's head and in the 10
        // pixels right of the ask's. Both places must show the same direction.
        for (const int left : {bid.left - 10, ask.right}) {
            const auto shows = [&](int color) {
                // It is enough that one pixel on the middle line of the head has the colour, so
                // the exact shape of the arrow does not matter.
                return std::ranges::any_of(std::views::iota(left, left + 10), [&](int x) {
                    return GetShownColor(pane, {x, bid.CenterPoint().y}) == ColorOf(color);
                });
            };
            CHECK(shows(Color::PriceUp) == c.rises);
            CHECK(shows(Color::PriceDown) == c.falls);
        }
    }
}

TEST_CASE("a trade repaints values and no labels")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::Quote), PANEL_SIZE);
    const CPoint inLabel = FindPaintedText(pane, "最高")->rect.TopLeft();
    constexpr COLORREF stain = RGB(1, 2, 3);
    // Puts a pixel of a foreign colour straight on the window, inside a label. Painting the label
    // again would wipe it out.
    CClientDC(pane.GetShownView(TickKind::Quote)).SetPixel(inLabel, stain);
    market.Do("price 2330.TW 950");
    // The new price shows that a repaint has taken place; without this check the stain could
    // survive merely because nothing was painted.
    CHECK(GetValueOf(pane, "成交").text == "950.00");
    CHECK(GetShownColor(pane, inLabel) == stain);
}

TEST_CASE("through a whole day the panel agrees with the market")
{
    CTestMarket market;
    // Before the opening there is no trade yet, so the open is missing and the share of inner
    // trades is shown as 0.00%.
    market.Do("time 20240613-084600");
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::Quote), PANEL_SIZE);
    KeepPicture(pane, "panel-before-open");
    CHECK(GetValueOf(pane, "開盤").text == "--");
    CHECK(GetValueOf(pane, "內").text == "0.00%");

    RunToTheClose(market, pane);
    const Quote quote = MarketQuote("2330.TW");
    // The expected texts below hold only for a closed market, such as the missing estimate of the
    // volume, so the test stops here if the day has not ended.
    REQUIRE(quote.state == TradingState::Closed);
    const std::pair<const char*, CString> expected[] = {
        {"成交", Price(quote.last)},
        {"最高", Price(quote.high)},
        {"最低", Price(quote.low)},
        {"開盤", Price(quote.open)},
        {"均價", Price(quote.average)},
        {"時間", TimeText(quote.time)},
        {"單量", std::to_string(quote.volume)},
        {"總量", std::to_string(quote.totalVolume)},
        {"內盤量", std::to_string(quote.innerVolume)},
        {"外盤量", std::to_string(quote.outerVolume)},
        {"內", Format("%.2f%%", 100.0 * quote.innerVolume / (quote.innerVolume + quote.outerVolume))},
        {"估計量", "--"},
    };
    for (const auto& [label, text] : expected) {
        INFO(CString(label));
        CHECK(GetValueOf(pane, label).text == text);
    }
    // As with the halt, the mark is found to the right of the last price.
    CHECK(GetValueOf(pane, Price(quote.last)).text == "s");
    KeepPicture(pane, "panel-closed");
}

TEST_CASE("the market's orders are shown with or without those for warrants")
{
    CTestMarket market;
    CTestTickPane pane("TSE.TW", OnlyKind(TickKind::Quote), PANEL_SIZE);
    const auto tenThousands = [&] { return std::stod(GetValueOf(pane, "成交(萬張)").text); };
    const double before = tenThousands();
    // A trade of 200000 in a warrant at its present price, which is 20 in the panel's unit of ten
    // thousand.
    market.Do(Format("price 030001.TW %s 200000", Price(MarketQuote("030001.TW").LastOrReference())));
    market.Do("step 10");
    // The panel starts without warrants, so the big trade must not show. The margin of 1 is for
    // other trades during the steps.
    CHECK(tenThousands() <= before + 1);

    // With the whole market chosen, the same trade must appear in full, without another step of
    // the market.
    Click(*pane.GetShownView(TickKind::Quote)->GetDlgItem(CTickQuoteWnd::ID_WHOLE_MARKET));
    CHECK(tenThousands() >= before + 20);
    CHECK(pane.GetTickSettings().m_tseMarket == 1);
}

TEST_CASE("buying less selling is the gap that the panel names, in a small market too")
{
    CTestMarket market;
    for (const char* index : {"TSE.TW", "OTC.TW"}) {
        INFO(CString(index));
        CTestTickPane pane(index, OnlyKind(TickKind::Quote), PANEL_SIZE);
        const auto shown = [&](cstr label) { return std::stod(GetValueOf(pane, label).text); };
        // If both sides were equal, the check of the gap would also pass for a panel that shows 0
        // all the time.
        CHECK(shown("委買(萬張)") != shown("委賣(萬張)"));
        // The difference of two decimal numbers is seldom exact in floating point, so the
        // comparison is approximate.
        CHECK(shown("委買賣差") == doctest::Approx(shown("委買(萬張)") - shown("委賣(萬張)")));
    }
}

TEST_CASE("the best five stand as a ladder or side by side")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::BestBidAsk), {320, 350});
    market.Do("step 30");
    // Fetched after the steps, so that it holds the same levels as the pane.
    const Quote quote = MarketQuote("2330.TW");
    const auto bid = [&](int level) {
        return std::to_string(quote.bids[level].volume) + " " + Price(quote.bids[level].price);
    };
    const auto ask = [&](int level) {
        return Price(quote.asks[level].price) + " " + std::to_string(quote.asks[level].volume);
    };

    std::vector<ShownRow> rows = GetShownRows(pane);
    KeepPicture(pane, "book-ladder");
    REQUIRE(rows.size() == 13);
    for (int level = 0; level < 5; ++level) {
        // Asks go up from the middle and bids go down: the best ask is in row 6 and the best bid
        // in row 7, the fifth ask in row 2 and the fifth bid in row 11.
        CHECK(Join(rows[6 - level]) == ask(level));
        CHECK(Join(rows[7 + level]) == bid(level));
    }

    Click(*pane.GetShownView(TickKind::BestBidAsk)->GetDlgItem(CTickBestBuySellWnd::ID_TOGGLE_LAYOUT));
    // The choice must also reach the settings of the page, not just the picture.
    CHECK(pane.GetTickSettings().m_bestBuySellQdtType == 4);
    rows = GetShownRows(pane);
    KeepPicture(pane, "book-side-by-side");
    // A row of heads and five levels, each with its bid on the left and its ask on the right.
    REQUIRE(rows.size() == 6);
    for (int level = 0; level < 5; ++level)
        CHECK(Join(rows[1 + level]) == bid(level) + " " + ask(level));
}

TEST_CASE("twenty brokers of each side are listed, as far as there is room")
{
    CTestMarket market;
    // At a row height of 20, the 700 pixels hold the head and all 20 brokers, while 110 pixels
    // hold the head and 4 brokers.
    for (const auto& [height, rowCount] : {std::pair{700, 21}, {110, 5}}) {
        CTestTickPane pane("2330.TW", OnlyKind(TickKind::OrderBook), {400, height});
        const std::vector<ShownRow> rows = GetShownRows(pane);
        REQUIRE(std::ssize(rows) == rowCount);
        // The sums cover the 20 listed buyers with 2 each, hence 40 and not 50, and they stay the
        // same when fewer rows fit.
        CHECK(Join(rows[0]) == "券商 買進 40 券商 賣出 7");
        CHECK(Join(rows[1]) == "甲 939.00 2 乙 941.00 7");
    }
}
