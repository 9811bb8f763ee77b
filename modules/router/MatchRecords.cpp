/*
 * Writes each new report of an account update as one text record with fields at fixed offsets, 77
 * characters long for securities and 94 for futures accounts. MatchRecordsOf picks the writer by
 * the kind of account, and the small helpers above the writers turn order values into the codes of
 * single fields.
 */
#include "modules/router/MatchRecords.h"

#include "modules/trade/messages/Reports.h"

namespace {

enum ReportKind { Order = 1, Amend = 3, Cancel = 4, PriceChange = 6, Fill = 88 };

// Securities records have no code for a price change, so it is written as Amend there. Actions
// without a case of their own count as Cancel.
ReportKind KindOf(const OrderReport& report, bool knowsPriceChange)
{
    switch (report.detail.action) {
    case DetailAction::New: return Order;
    case DetailAction::Fill: return Fill;
    case DetailAction::Quantity: return Amend;
    case DetailAction::Price: return knowsPriceChange ? PriceChange : Amend;
    default: return Cancel;
    }
}

// The report's number within its order, by which reports of the same order differ.
int SequenceOf(const OrderReport& report)
{
    // Works only while `report.detail` refers to an element of `order.details`; a copy would give
    // a meaningless distance. The third detail gets 3.
    return static_cast<int>(&report.detail - report.order.details.data()) + 1;
}

char SessionDigit(const OrderReport& report)
{
    if (report.IsOddLot())
        return '2';
    return report.order.tradeType == NyT_TT::FixedPrice ? '1' : '0';
}

char CreditDigit(int orderType)
{
    switch (orderType) {
    case NyT_OT::Cash:
    case NyT_OT::SellFirst: return '0';
    case NyT_OT::Margin:
    case NyT_OT::AgencyMargin:
    case NyT_OT::OwnMargin: return '3';
    default: return '4';
    }
}

CString SecuritiesRecord(const OrderReport& report, cstr accountNumber)
{
    const auto& [order, detail] = report;
    CFixedRecord record(77);
    record.Text(0, 2, "10").Number(2, 2, KindOf(report, false)).Text(4, 7, accountNumber).Text(11, 5, order.orderNo);
    record.Letter(16, SessionDigit(report)).Letter(17, CreditDigit(order.orderType)).Letter(18, SideLetter(order.side));
    // Prices are written in hundredths here, so 905.5 becomes 90550. DerivativesRecord uses
    // thousandths.
    record.Text(19, 6, order.product).Number(25, 8, detail.price * 100).Number(33, 8, report.UnitsOf(detail.quantity));
    return record.Number(55, 8, detail.date).Number(63, 6, detail.time).Number(69, 8, SequenceOf(report)).GetText();
}

CString DerivativesRecord(const OrderReport& report, cstr accountNumber)
{
    const auto& [order, detail] = report;
    CFixedRecord record(94);
    record.Text(0, 2, "11").Letter(2, report.IsOption() ? 'O' : 'F').Number(3, 2, KindOf(report, true));
    record.Text(5, 7, accountNumber).Text(12, 5, order.orderNo).Letter(17, SideLetter(order.side));
    record.Letter(18, detail.price == 0 ? 'M' : 'L').Letter(19, order.cond).Letter(20, report.OffsetDigit());
    record.Text(21, 10, order.product).Letter(31, SideLetter(order.side)).Number(32, 10, report.LegPrice(0) * 1000);
    // Offsets 42 to 62 belong to the second leg and are not written for an order with one leg. The
    // later fields keep their offsets either way.
    if (report.HasTwoLegs())
        record.Text(42, 10, order.product2)
            .Letter(52, SideLetter(order.side2))
            .Number(53, 10, report.LegPrice(1) * 1000);
    record.Number(63, 4, detail.quantity);
    return record.Number(72, 8, detail.date).Number(80, 6, detail.time).Number(86, 8, SequenceOf(report)).GetText();
}

}  // namespace

std::vector<CString> MatchRecordsOf(const AccountUpdate& update, cstr accountNumber)
{
    // Every kind of account other than Futures gets securities records.
    const auto write = update.account.kind == AccountKind::Futures ? DerivativesRecord : SecuritiesRecord;
    std::vector<CString> records;
    for (const OrderReport& report : NewReportsOf(update))
        records.push_back(write(report, accountNumber));
    return records;
}
