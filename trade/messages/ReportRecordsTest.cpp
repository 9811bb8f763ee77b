/*
 * Checks the reading of pushed records together with the texts made from them. Keyed and Fixed
 * build records from short literals and pass them to the two readers; the cases then compare
 * fields of the order or the texts from GetReportContent, where flags and quantities show. The
 * last case tests FormatFailure on an order made by hand.
 */
#include "trade/messages/ReportRecords.h"
#include "tests/trading/Trading.h"
#include "trade/messages/ReportTexts.h"

namespace {

ReportOrigin Origin()
{
    return {DealMgr()->GetActServiceTSID(), Trading::stocks, "A"};
}

std::optional<COrder> Keyed(int kind, cstr body)
{
    // The date, time and order number stand after the body. The case that sends its own 30, with
    // month 13, relies on the first value of a number being the one that counts.
    CString text = fmt::format("1=2;5={}|{};30=20250303;31=093000;27=N1", kind, body);
    // The separators in a real record are control characters, so the literals use visible ones.
    for (const auto& [shown, sent] : {std::pair{'|', '\x05'}, {'=', '\x06'}, {';', '\x07'}})
        std::ranges::replace(text, shown, sent);
    return ReadKeyedReport(text, Origin());
}

std::optional<COrder> Fixed(std::initializer_list<std::pair<std::size_t, std::string_view>> fields)
{
    std::string text;
    // Blanks fill the gap before each field. The fields must come in ascending order without
    // overlapping, or the subtraction would wrap around.
    for (const auto& [at, value] : fields)
        text.append(at - text.size(), ' ').append(value);
    return ReadFixedReport(text, Origin());
}

}  // namespace

TEST_CASE_FIXTURE(Trading, "a pushed record is told with its true quantity and price")
{
    const struct {
        int kind;
        const char *body, *status, *terms;
    } cases[] = {
        {3, "1=01;9=2330;8=B;18=985.5;22=5", "委託成功", "5,000股 985.5元"},
        {3, "1=01;9=2330;8=B;18=985;22=5;5=2;33=0", "委託成功", " 5股 985元"},
        {3, "1=05;9=2330;8=S;18=985;22=3;33=1", "部分成交", " 3股 985元"},
        {3, "1=01;9=2330;8=B;7=4;22=1", "委託成功", "1,000股 市價"},
        {3, "1=01;9=2330;8=B;5=3;22=1", "委託成功", "1,000股 定價"},
        {3, "1=03;9=2330;8=B;22=2;23=5", "改量成功", "取消 3,000股, 剩餘 2,000股"},
        {3, "1=03;9=2330;8=B;22=2;23=2;18=980", "改價成功", "2,000股 980元"},
        {3, "1=04;9=2330;8=B;22=2", "刪單成功", "取消 2,000股"},
        {3, "1=04;9=2330;8=B;22=11111111", "刪單成功", "取消 2,147,483,647股"},
        {3, "1=04;9=2330;8=B;22=2;32=why", "委託失效 why", "取消 2,000股"},
        {3, "1=04;9=2330;8=B;22=2;32=0000", "刪單成功", "取消 2,000股"},
        {3, "1=02;9=2330;8=B;22=2;18=980;32=why", "委託失敗 why", "2,000股 980元"},
        {4, "1=01;12=F;10=X;8=B;7=O;22=2", "委託成功", "2口 範圍市價"},
        {4, "1=05;12=O;10=X;11=Y;15=B;16=S;19=12.5;20=10;22=1", "部分成交", "1口 -2.5點"},
        {4, "1=05;12=O;10=X;11=Y;15=B;16=B;19=12.5;20=10;22=1", "部分成交", "1口 22.5點"},
    };
    for (const auto& c : cases) {
        const auto report = Keyed(c.kind, c.body);
        REQUIRE(report);
        const ActReportContent content = GetReportContent(*report);
        INFO(c.body, ": ", content.detail);
        CHECK(content.status == c.status);
        // Only the end is compared, so the cases needn't repeat what precedes the quantity and
        // price.
        CHECK(content.detail.ends_with(c.terms));
    }
    CHECK(GetReportContent(*Keyed(3, "1=01;59=101112.5")).time == "10:11:12.500");
    // 10 before and 4 after give 6 cancelled; 12 after is more than before, so nothing is derived.
    CHECK(Keyed(1, "1=01;22=20;24=10;25=3;26=4")->cancelVol == 6);
    CHECK(Keyed(1, "1=01;22=20;24=10;25=3;26=12")->cancelVol == 0);
    // Refused are a silenced report, a date in month 13, the kind read only at fixed positions,
    // and an unknown kind.
    for (const auto& refused :
         {Keyed(3, "1=01;35=1"), Keyed(3, "1=01;30=20251303"), Keyed(5, "1=01"), Keyed(9, "1=01")})
        CHECK(!refused);
}

TEST_CASE_FIXTURE(Trading, "records of fixed places read like keyed ones, however short they are")
{
    const auto stock = Fixed({{0, "0305"}, {22, "2330  000985500S00000002"}, {54, "20250303093000"}});
    REQUIRE(stock);
    // The price 00098550 is in hundredths, and 2 lots of 1000 shares make 2000.
    CHECK(std::tuple(stock->prodId, stock->bs, stock->price, stock->matchVol) == std::tuple(tsmc, 'S', 985.5, 2000));
    CHECK(GetReportContent(*Fixed({{0, "0304"}, {54, "20250303093000"}})).status == "刪單成功");
    CHECK(GetReportContent(*Fixed({{0, "0304"}, {54, "20250303093000"}, {71, "L"}})).status == "委託失效");
    CHECK(Fixed({{0, "04F01"}, {39, "0023100500"}, {78, "20250303093000"}})->price == 23100.5);
    CHECK(Fixed({{0, "04F01"}, {39, "0023100500"}, {78, "20250303093000"}, {180, "000231002500"}})->price == 23100.25);
    CHECK(!Fixed({{0, "03"}}));
    // The x at 510 makes the record 511 characters long, one too many.
    CHECK(!Fixed({{0, "0305"}, {54, "20250303093000"}, {510, "x"}}));
}

TEST_CASE("a failure names the order of a change, and an order without an answer does not read as failed")
{
    COrder order;
    order.orderNo = "A0010";
    order.resultText = "why";
    CHECK(FormatFailure(order, false) == "刪改單失敗 A0010 why");
    CHECK(FormatFailure(order, true) == "委託失敗 why");
    // While the outcome is unknown, the text must not contain the word for failure.
    order.sendState = SendState::Unknown;
    CHECK(FormatFailure(order, true) == "why");
    CHECK(FormatFailure(order, false) == "刪改單 A0010 why");
}
