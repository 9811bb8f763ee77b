/*
 * Checks the parts of the Hong Kong page at three levels: plain calculations on queue and price
 * data, the page alone in a test window, and the page as a view in a tick pane. The cases that
 * need quotes set up a CTestMarket before anything else. Views are mostly recognised by their
 * Chinese labels, so a renamed label can fail a test although the view still works.
 */
#include "panes/hongkong/HKFigures.h"
#include "panes/hongkong/HKPageWnd.h"
#include "panes/hongkong/HKQueueRows.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/orders/TickHKBrokerData.h"
#include "tests/support/Testing.h"

namespace {

class CTestHKPage {
public:
    explicit CTestHKPage(cstr stock, CSize size = {1400, 800})
        : m_window(size)
    {
        m_page.Create(&m_window, 1);
        m_page.MoveWindow(m_window.GetClientRect());
        m_page.ShowStock(stock, {ListType::Symbols, "0005.HK,0016.HK,2330.TW"});
    }

    // Members are destroyed in reverse order, so m_page goes before the window that is its parent.
    // Keep m_window first.
    CTestWindow m_window;
    CHKPageWnd m_page;
};

}  // namespace

TEST_CASE("a broker queue lists its brokers price by price, and columns of it scroll together")
{
    CTickHKBrokerData queue;
    // Three bids with two brokers, none and one; no ask
    REQUIRE(queue.LoadCompact(std::array{3, 0, 7140, 10, 2, 7135, 10, 0, 7130, 10, 1, 12, 3445, 12345}));
    std::vector<CString> texts;
    // The first price has no heading row, and later ones start with their distance from it, "-1s"
    // and "-2s". A price without brokers still gives one empty row. Broker 12 is padded to "0012",
    // while 12345 keeps its five digits.
    for (const HKQueueRow& row : BuildQueueRows(queue, CTickHKBrokerData::Bids))
        texts.push_back(row.text);
    CHECK(texts == std::vector<CString>{"0012", "3445", "-1s", "", "-2s", "12345"});
    CHECK(BuildQueueRows(queue, CTickHKBrokerData::Asks).empty());

    // Two columns give 25 - 10 = 15, one column the full 25, and a count of 7, which is below 10,
    // stays 7.
    CHECK(CalcQueueStride(25, 10, 2) == 15);
    CHECK(CalcQueueStride(25, 10, 1) == 25);
    CHECK(CalcQueueStride(7, 10, 4) == 7);
}

TEST_CASE("until today is among the finished days, its price counts for the averages")
{
    CTestMarket market;
    CStockKey symbol;
    REQUIRE(symbol.Setup("0005.HK"));
    symbol.UpdateQuote();
    CHECK_FALSE(CalcDayAverage(symbol, 10));

    symbol.UpdateDBData(DBBlock::FinishedDays);
    double sum = symbol.PriceToDouble(symbol.GetQuote().last);
    for (int day = 0; day < 9; ++day)
        sum += std::atof(symbol.GetDBItemStringArrayAt(DBBlock::FinishedDays, day)->front().c_str());
    // The ten prices are the last price and nine finished days. value_or(0) turns a missing
    // average into a failed comparison instead of a read from an empty optional.
    CHECK(CalcDayAverage(symbol, 10).value_or(0) == doctest::Approx(sum / 10));
}

TEST_CASE("the Hong Kong page follows the market and its list, and says so where a stock has no analysis")
{
    CTestMarket market;
    CTestHKPage test("0005.HK");
    KeepPicture(test.m_page, "hongkong");
    market.Do("price 0005.HK 72.5 3");
    CHECK(GetValueOf(test.m_page, "成交價").text == "72.50");
    for (const char* text :
         {"匯豐控股(0005)", "恆生指數", "恆生金融分類", "買入經紀", "買入價", "評等：", "參考商品"}) {
        INFO(text);
        CHECK(ShowsText(test.m_page, text));
    }

    test.m_page.SendMessage(WM_COMMAND, PaneCommand::NextSymbol);
    CHECK(ShowsText(test.m_page, "恆生地產分類"));
    // The third stock of the list is 2330.TW, which has no analysis. One more step leaves the end
    // of the list and comes back to 0005.HK.
    test.m_page.SendMessage(WM_COMMAND, PaneCommand::NextSymbol);
    CHECK(ShowsText(test.m_page, "此商品不適用這項內容"));
    CHECK_FALSE(ShowsText(test.m_page, "買入經紀"));
    test.m_page.SendMessage(WM_COMMAND, PaneCommand::NextSymbol);
    CHECK(ShowsText(test.m_page, "買入經紀"));

    test.m_page.ShowStock("");
    CHECK(ShowsText(test.m_page, "此商品不適用這項內容"));
}

TEST_CASE("the tabs of the Hong Kong page are remembered as a text, of which a damaged one changes only what it names")
{
    CTestMarket market;
    CTestHKPage test("0005.HK");
    const struct {
        const char* text;
        const char* state;
    } cases[] = {
        {"2;5,0#8,3#", "2;5,0#8,3#"},      {"", "2;5,0#8,3#"}, {"2;8,2#5", "2;5,0#8,2#"}, {"1;5,99#", "2;5,1#8,2#"},
        {"9;4,1#77,1#x,y#", "2;5,1#8,2#"},
    };
    // The cases share one page, so each expected state builds on the one before and their order
    // matters. In the fourth case tab 99 of view 5 ends as 1, while view 8 keeps the 2 from the
    // third case.
    for (const auto& [text, state] : cases) {
        INFO(text);
        test.m_page.ApplyTabState(text);
        CHECK(test.m_page.GetTabState() == state);
    }
    CHECK(test.m_page.GetToolChild());
}

TEST_CASE("in a tick pane the page and the market rules go with Hong Kong stocks only")
{
    CTestMarket market;
    CTestTickPane page("0005.HK", OnlyKind(TickKind::HongKong), {1400, 800});
    CHECK(ShowsText(page, "買入經紀"));
    SendSymbol(page, "0016.HK");
    CHECK(ShowsText(page, "恆生地產分類"));
    SendSymbol(page, "2330.TW");
    CHECK_FALSE(ShowsText(page, "買入經紀"));

    CTestTickPane rules("0005.HK", OnlyKind(TickKind::MarketRules), {500, 300});
    KeepPicture(rules, "market-rules");
    CHECK(ShowsText(rules, "市調冷卻期(VCM)"));
    CHECK(GetValueOf(rules, "CAS參考價").text == rules.GetStockKey()->GetFieldText(Field::Last));
    // The texts for B, N and S all contain 買, so this checks that some direction arrived,
    // whichever it is.
    CHECK(GetValueOf(rules, "CAS差額方向").text.Contains("買"));
}
