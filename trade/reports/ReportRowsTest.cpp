/*
 * Checks the rows of a report and the texts of its cells without opening a window. Records made by
 * Record go into CReportRows through Update, one at a time as notices would come, and OidsOf turns
 * the rows into one short string to compare. Other tests skip the rows and pass a COrder straight
 * to GetCellText. The last test walks through the layouts of ReportStyles.cpp and compares them
 * with the column tables from GetReportDefinition, so a new column or layout has to agree in both
 * places.
 */
#include "platform/resources/Resources.h"
#include "tests/trading/Trading.h"
#include "trade/reports/QuickLayouts.h"
#include "trade/reports/ReportTesting.h"

namespace {

// Builds a buy order with its fills. The number becomes both oid and key, so a second Record with
// the same number changes the row of the first instead of adding one.
NyTP_QUERYORDER_RECORD Record(int number, double price, int ordered, std::vector<std::pair<int, double>> fills = {})
{
    NyTP_QUERYORDER_RECORD record{
        {.product = "X", .side = NyTP_Side::Buy, .price = price, .oid = std::to_string(number)}};
    record.key = record.oid;
    record.qtyOrdered = ordered;
    record.createDate = 20250303;
    // A higher number means a later time: number 3 gives 90003, one second after number 2.
    // Expected texts such as "321" therefore have the newest order first.
    record.createTime = 90000 + number;
    for (const auto& [quantity, fillPrice] : fills) {
        // Each fill adds to the matched quantity, so {{2, 1000}, {3, 1100}} gives 5. The size of
        // details is read before the push: the first fill gets time 100000 and matchId "0", the
        // second 100001 and "1". The ids start anew in each record, so a repeated record repeats
        // its ids, which the summary test relies on.
        record.qtyMatched += quantity;
        record.details.push_back({.action = DetailAction::Fill,
                                  .date = 20250303,
                                  .time = 100000 + static_cast<int>(record.details.size()),
                                  .quantity = quantity,
                                  .price = fillPrice,
                                  .amount = quantity * fillPrice,
                                  .matchId = std::to_string(record.details.size())});
    }
    // An order filled in full can't be cancelled. The flag is set here once; a test that sets
    // qtyCancelled on the returned record leaves it as it is.
    record.actionFlags = record.qtyMatched < ordered ? ActionFlag::Cancel : 0;
    return record;
}

CString OidsOf(const CReportRows& rows)
{
    // The oids are joined without a separator, so the result is clear only while the numbers have
    // one digit.
    CString oids;
    for (int index = 0; index < rows.GetCount(); ++index)
        oids += rows.GetRecordData(index)->order->oid;
    return oids;
}

}  // namespace

TEST_CASE_FIXTURE(Trading, "rows keep their order, filter and ticks as notices come")
{
    CReportRows rows(GetReportDefinition(ReportMarket::Stock, ReportSide::Orders));
    rows.Assign({}, {.filter = OrderFilter::Unfinished});
    // The records come as 1, 3, 2, so "321" shows that rows are put in their place and not just
    // added at an end.
    for (const auto& record : {Record(1, 30, 5), Record(3, 20, 5), Record(2, 10, 5)})
        rows.Update(record);
    CHECK(OidsOf(rows) == "321");
    rows.SortBy({{Price}});
    // Ticks the three orders present now. Order 4 comes later and unticked, hence three ticked
    // orders among four rows.
    rows.CheckOrders([](const COrder&) { return true; });
    rows.Update(Record(2, 40, 5));
    rows.Update(Record(4, 25, 5));
    // The prices are now 20, 25, 30 and 40 for the orders 3, 4, 1 and 2. Order 2 has moved because
    // its price rose from 10 to 40, and it has kept its tick.
    CHECK(OidsOf(rows) == "3412");
    CHECK(rows.CollectCheckedOrders().size() == 3);
    // The fill of 5 out of 5 finishes order 4, so it leaves the filter Unfinished. The three rows
    // that remain are the ticked ones, and so all are checked.
    rows.Update(Record(4, 25, 5, {{5, 25}}));
    CHECK(OidsOf(rows) == "312");
    CHECK(rows.AreAllChecked());
}

TEST_CASE_FIXTURE(Trading, "the filters tell unfinished, failed and filled orders apart")
{
    // Three ways to end without a full fill: refused, cancelled as a whole, and filled for 2 with
    // the other 3 cancelled.
    NyTP_QUERYORDER_RECORD refused = Record(4, 10, 5), cancelled = Record(5, 10, 5), rest = Record(6, 10, 5, {{2, 10}});
    refused.state = OrderState::Refused;
    cancelled.qtyCancelled = 5;
    rest.qtyCancelled = 3;
    // Order 6 counts as filled, since it has a fill and nothing left open, while order 2 with 1 of
    // 5 is still unfinished. Order 5, cancelled without a fill, shows under All alone.
    const std::pair<OrderFilter, const char*> cases[] = {{OrderFilter::All, "654321"},
                                                         {OrderFilter::Unfinished, "21"},
                                                         {OrderFilter::Failed, "4"},
                                                         {OrderFilter::Filled, "63"}};
    for (const auto& [filter, oids] : cases) {
        CReportRows rows(GetReportDefinition(ReportMarket::Stock, ReportSide::Orders));
        rows.Assign({}, {.filter = filter});
        for (const auto& record :
             {Record(1, 10, 5), Record(2, 10, 5, {{1, 10}}), Record(3, 10, 5, {{5, 10}}), refused, cancelled, rest})
            rows.Update(record);
        CHECK(OidsOf(rows) == oids);
    }
}

TEST_CASE_FIXTURE(Trading, "a summary has the sums and the average of an order's fills, each counted once")
{
    for (const bool isSummary : {true, false}) {
        CReportRows rows(GetReportDefinition(ReportMarket::Stock, Fills));
        rows.Assign({}, {.isSummary = isSummary});
        // The second record repeats the first fill and adds another, and the third brings nothing
        // new. Counting a fill twice would give a quantity above 5 or more than two rows.
        rows.Update(Record(1, 1100, 9, {{2, 1000}}));
        rows.Update(Record(1, 1100, 9, {{2, 1000}, {3, 1100}}));
        rows.Update(Record(1, 1100, 9, {{2, 1000}, {3, 1100}}));
        REQUIRE(rows.GetCount() == (isSummary ? 1 : 2));
        Texts texts;
        for (const ReportField field : {FillQuantity, FillPrice, Amount, Time})
            texts.push_back(GetCellText(field, {*rows.GetRecordData(0)->order, ReportMarket::Stock}));
        // The summary has 2 + 3 = 5 pieces for 2,000 + 3,300 = 5,300, which makes an average of
        // 1,060, and the time of the last fill. Without a summary, row 0 is the newer fill alone.
        CHECK(texts
              == (isSummary ? Texts{"5", "1,060", "5,300", "10:00:01.000"}
                            : Texts{"3", "1,100", "3,300", "10:00:01.000"}));
    }
}

TEST_CASE_FIXTURE(Trading, "cells say what the order is")
{
    using enum ReportMarket;
    // A negative cancelled quantity raises the order: 3,000 and 1,000 more are shown as 4,000
    // ordered, with 0 cancelled.
    const COrder raised{.tradeType = NyT_TT::OddAfterHours, .vol = 3000, .cancelVol = -1000};
    // The Status cases fix which source of the text wins. A stateText replaces the text derived
    // from the quantities, a failed stateClass outweighs an open quantity, and a codeText turns a
    // cancelled order from 已刪單 into 委託失效.
    const struct {
        COrder order;
        ReportMarket market;
        ReportField field;
        const char* text;
    } cases[] = {
        {raised, Stock, Ordered, "4,000"},
        {raised, Stock, Cancelled, "0"},
        {raised, Stock, Open, "4,000"},
        {{.priceType = NyT_PT::MarketWithRange}, FutOpt, Price, "範圍市價"},
        {{.tradeType = NyT_TT::FuturesSpread, .price = -3}, Stock, Price, "-3"},
        {{.oid = "7"}, Stock, OrderNo, "7"},
        {{}, Stock, Average, "--"},
        {{.sourceCode = "K"}, Stock, Source, "觸價單"},
        {{.curVol = 2, .stateText = "waiting"}, Stock, Status, "waiting"},
        {{.curVol = 2}, Stock, Status, "委託成功"},
        {{.matchVol = 1, .curVol = 2}, Stock, Status, "部分成交"},
        {{.matchVol = 2, .curVol = 2}, Stock, Status, "完全成交"},
        {{.cancelVol = 2}, Stock, Status, "委託失效"},
        {{.cancelVol = 2, .state = OrderState::Cancelled}, Stock, Status, "已刪單"},
        {{.cancelVol = 2, .state = OrderState::Cancelled, .codeText = "closed"}, Stock, Status, "委託失效"},
        {{.curVol = 2, .stateClass = StateClass::Failed}, Stock, Status, "委託失敗"},
        {{.bs = NyT_BS::Sell, .priceType = NyT_PT::LongLivedLimit}, Overseas, Kind, "賣(長)"},
    };
    // Each case is copied, because the table is const and the id of the active service is known
    // only at run time.
    for (auto c : cases) {
        c.order.serviceId = DealMgr()->GetActServiceTSID();
        CHECK(GetCellText(c.field, {c.order, c.market}) == c.text);
    }
}

TEST_CASE_FIXTURE(Trading, "what reads as a number stands at the right, as a figure")
{
    const COrder order{
        .price = 12.5, .vol = 3000, .orderNo = "A0001", .matchVol = 1000, .matchPrice = 12.5, .amount = 12500};
    for (const ReportMarket market : {ReportMarket::Stock, ReportMarket::FutOpt}) {
        for (const ReportSide side : {ReportSide::Orders, Fills}) {
            for (const ReportColumn& column : GetReportDefinition(market, side).columns) {
                const CString text = GetCellText(column.field, {order, market});
                INFO(LoadString(column.captionId), ": ", text);
                // A text is a number if it has a digit and nothing besides digits, separators and
                // signs. "12.5" is one; "A0001" and a time with colons are not, nor is "--", which
                // has no digit.
                const bool isNumber = text.find_first_of("0123456789") != text.npos
                                      && text.find_first_not_of("0123456789.,%+-") == text.npos;
                // The rule goes one way: a number must be in a figure column, but a figure column
                // may show something else, such as "--".
                CHECK((IsFigure(column.field) || !isNumber));
            }
        }
    }
}

TEST_CASE_FIXTURE(Trading, "every layout shows only columns that its report has, and every column has a layout")
{
    using enum ReportMarket;
    // Columns that no layout shows. They count as placed from the start.
    std::set<std::tuple<ReportMarket, ReportSide, ReportField>> placed = {{Stock, ReportSide::Orders, Session},
                                                                          {Stock, ReportSide::Orders, ChangeTime},
                                                                          {Stock, ReportSide::Orders, MarketMaker},
                                                                          {Stock, ReportSide::Orders, Detail},
                                                                          {FutOpt, ReportSide::Orders, ChangeTime}};
    // Checks one layout against the table of its report and notes its columns in `placed`, which
    // the loop at the end reads.
    const auto check = [&](const ReportStyle& style, ReportMarket market, ReportSide side) {
        const std::span<const ReportColumn> columns = GetReportDefinition(market, side).columns;
        for (const ReportField field : style.fields) {
            // Must stop the test on failure, because the next step dereferences the result of
            // find. It also catches a field that is in the table twice.
            REQUIRE_MESSAGE(std::ranges::count(columns, field, &ReportColumn::field) == 1, "field ",
                            static_cast<int>(field), " is placed, but has no title in this report's table");
            const bool hasTitle = std::ranges::find(columns, field, &ReportColumn::field)->captionId != 0;
            // A column without a title is accepted only if its field holds no data.
            CHECK((hasTitle || !HoldsData(field)));
            placed.insert({market, side, field});
        }
    };
    for (const ReportMarket market : reportMarkets) {
        for (const ReportSide side : {ReportSide::Orders, Fills}) {
            for (const auto layout : {ReportLayout::Combined, ReportLayout::Vertical, ReportLayout::Horizontal})
                check(GetTradeReportStyle(layout, market, side), market, side);
        }
        // Goes through all layout numbers. Those for which ReportKindOf has no value show neither
        // orders nor fills and are skipped, as GetQuickReportStyle can't take them.
        for (int layout = 0; layout <= QuickLayout::Last; ++layout) {
            for (const bool isSummary : {false, true}) {
                if (const auto kind = ReportKindOf(layout))
                    check(GetQuickReportStyle(LayoutInMarket(layout, market), isSummary), market, kind->side);
            }
        }
        // Has to come after both loops above, when all layouts of this market have added their
        // columns. A column still absent from `placed` is one that users could never see.
        for (const ReportSide side : {ReportSide::Orders, Fills}) {
            for (const ReportColumn& column : GetReportDefinition(market, side).columns)
                CHECK_MESSAGE(placed.contains({market, side, column.field}), LoadString(column.captionId),
                              " is shown nowhere: give it a place in ReportStyles.cpp");
        }
    }
}
