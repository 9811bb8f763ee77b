/*
 * Turns the new reports of an account update into text records and hands them to the message feed
 * in two formats. PublishAccountReports writes records with fixed positions to be stored, in one
 * layout for securities and another for derivatives, and then has PushAccountReports send the same
 * reports as keyed records. Helpers such as CodeOf and QuantitiesOf serve both formats, so a
 * change to them changes what is stored and what is pushed. An account without a message ID gets
 * neither.
 */
#include "modules/trade/messages/AccountReports.h"

#include "modules/trade/messages/KeyedRecord.h"
#include "modules/trade/messages/MessageFeed.h"
#include "modules/trade/messages/Reports.h"

namespace {

// Both formats carry this number: the keyed head as its ContentType, the stored record in its
// first two places, as "03" or "04".
constexpr int securitiesKind = 3, derivativesKind = 4;
using KeyedRecord::HeadTag, KeyedRecord::Tag;

// Collects fields for a head or a body. Each is the tag, endOfNumber and the value, so tag 22 with
// the value 5 becomes "22", '\x06', "5". Fields are written in the order in which they are added.
class CKeyedFields {
public:
    template <class Value>
    CKeyedFields& Add(int tag, const Value& value)
    {
        std::string text = fmt::format("{}", value);
        // A separator inside a value would end the field or the head too early, so these
        // characters are dropped. The range test works only while the three separators have
        // consecutive codes.
        std::erase_if(
            text, [](char letter) { return letter >= KeyedRecord::endOfHead && letter <= KeyedRecord::endOfField; });
        m_fields.push_back(fmt::format("{}{}{}", tag, KeyedRecord::endOfNumber, text));
        return *this;
    }

    // The separator stands between fields; there is none after the last.
    CString GetText() const { return Join(m_fields, {&KeyedRecord::endOfField, 1}); }

private:
    std::vector<CString> m_fields;
};

// Any action without a case of its own counts as a change, and QuantitiesOf relies on that.
int CodeOf(const OrderReport& report)
{
    switch (report.detail.action) {
    case DetailAction::New: return ReportCode::Accepted;
    case DetailAction::Fill: return ReportCode::Filled;
    case DetailAction::Cancel: return ReportCode::Cancelled;
    case DetailAction::Refused: return ReportCode::RefusedLater;
    default: return ReportCode::Changed;
    }
}

// QuantitiesOf returns the two quantities in the record of a report. If the order was changed, they are the open
// quantity after the change and before it; else the quantity of the report and 0.
std::pair<int, int> QuantitiesOf(const OrderReport& report)
{
    const NyTP_ORDER_DETAIL& detail = report.detail;
    if (CodeOf(report) != ReportCode::Changed)
        return {report.UnitsOf(detail.quantity), 0};
    // Finds the open quantity by taking the earlier fills off qtyCurrent. With lots of 1000, a
    // qtyCurrent of 8000, an earlier fill of 3000 and 2000 taken back by this change, the rest is
    // 5000 and the result is 5 and 7.
    int rest = detail.qtyCurrent;
    // The loop ends at the address of `detail`, which must therefore be an element of
    // order.details and not a copy. NewReportsOf builds its reports that way.
    for (const NyTP_ORDER_DETAIL* earlier = report.order.details.data(); earlier != &detail; ++earlier)
        rest -= earlier->action == DetailAction::Fill ? earlier->quantity : 0;
    // Other changes, such as one of the price, take nothing back, so both quantities are equal.
    const int takenBack = detail.action == DetailAction::Quantity ? detail.quantity : 0;
    return {report.UnitsOf(rest), report.UnitsOf(rest + takenBack)};
}

char TradeTypeDigit(int tradeType)
{
    switch (tradeType) {
    case NyT_TT::OddAfterHours: return '2';
    case NyT_TT::FixedPrice: return '3';
    case NyT_TT::Emerging: return '4';
    case NyT_TT::OddInSession: return '7';
    default: return '0';
    }
}

// Types other than SellFirst are written as their own digit, 3 as '3'. This holds only for numbers
// from 0 to 9.
char OrderTypeLetter(int orderType)
{
    return orderType == NyT_OT::SellFirst ? 'G' : static_cast<char>('0' + orderType);
}

// Used for derivatives only; records of securities carry the number of the price type itself.
// Whatever is not a market order counts as 'L'.
char PriceTypeLetter(int priceType)
{
    if (priceType == NyT_PT::MarketWithRange)
        return 'O';
    return priceType == NyT_PT::Market ? 'M' : 'L';
}

// Returns the mark for a quantity that counts shares instead of lots: "1" for a fill, "0" for an order. Empty for lots.
const char* UnitMark(const OrderReport& report)
{
    if (!report.CountsShares())
        return "";
    return report.IsFill() ? "1" : "0";
}

// Returns 'L' if the market has ended the order, for example at its close, and ' ' for all other reports.
char LapseMark(const OrderReport& report)
{
    // The code text is what tells such a cancellation from the others.
    return report.detail.action == DetailAction::Cancel && !report.order.codeText.empty() ? 'L' : ' ';
}

CString MakeKeyedRecord(const NyTP_ACCOUNT_INFO& account, const OrderReport& report)
{
    const auto& [order, detail] = report;
    const bool isSecurities = account.kind != AccountKind::Futures;
    const auto [quantity1, quantity2] = QuantitiesOf(report);

    CKeyedFields head, body;
    head.Add(HeadTag::Kind, 2).Add(HeadTag::MessageId, account.messageId).Add(HeadTag::MessageKey, account.messageKey);
    head.Add(HeadTag::ContentType, isSecurities ? securitiesKind : derivativesKind);

    body.Add(Tag::Code, fmt::format("{:02}", CodeOf(report))).Add(Tag::Account, account.accountId);
    body.Add(Tag::OrderNo, order.orderNo).Add(Tag::Condition, order.cond).Add(Tag::Side, SideLetter(order.side));
    body.Add(Tag::Quantity1, quantity1).Add(Tag::Quantity2, quantity2);
    // The time is a number without leading zeros: 93005 has to become "093005".
    body.Add(Tag::Date, detail.date).Add(Tag::Time, fmt::format("{:06}", detail.time));
    // The code text belongs to the order, not to the single detail, so without this test fills and
    // changes would carry it too. The field is still written, but empty.
    const bool mayHaveReason = detail.action == DetailAction::Refused || detail.action == DetailAction::Cancel;
    body.Add(Tag::Reason, mayHaveReason ? order.codeText : CString());
    if (isSecurities) {
        body.Add(Tag::Symbol, order.product)
            .Add(Tag::TradeType, TradeTypeDigit(order.tradeType))
            .Add(Tag::Unit, UnitMark(report));
        body.Add(Tag::OrderType, OrderTypeLetter(order.orderType))
            .Add(Tag::PriceType, order.priceType)
            .Add(Tag::Price, detail.price);
    } else {
        body.Add(Tag::ProductClass, report.IsOption() ? 'O' : 'F').Add(Tag::Offset, report.OffsetDigit());
        body.Add(Tag::PriceType, PriceTypeLetter(order.priceType));
        // An order with one leg gets the fields of the second leg as well, with an empty symbol.
        body.Add(Tag::Leg1, order.product)
            .Add(Tag::Leg1Side, SideLetter(order.side))
            .Add(Tag::Leg1Price, report.LegPrice(0));
        body.Add(Tag::Leg2, order.product2)
            .Add(Tag::Leg2Side, SideLetter(order.side2))
            .Add(Tag::Leg2Price, report.LegPrice(1));
    }
    return head.GetText() + KeyedRecord::endOfHead + body.GetText();
}

// Positions count from 0 and are followed by the width. Places that no call fills stay blank, so a
// new field must not overlap its neighbours.
CString StoredSecuritiesRecord(const OrderReport& report)
{
    const auto& [order, detail] = report;
    const auto [quantity1, quantity2] = QuantitiesOf(report);
    CFixedRecord record(126);
    record.Number(0, 2, securitiesKind).Number(2, 2, CodeOf(report)).Text(15, 5, order.accountId.Right(5));
    record.Letter(20, TradeTypeDigit(order.tradeType)).Letter(21, OrderTypeLetter(order.orderType));
    // The price is stored in hundredths: 52.35 becomes "00005235".
    record.Text(22, 6, order.product).Number(28, 8, detail.price * 100).Number(36, 1, order.priceType);
    record.Letter(37, SideLetter(order.side)).Number(38, 8, quantity1).Number(46, 8, quantity2);
    record.Number(54, 8, detail.date).Number(62, 6, detail.time);
    record.Letter(71, LapseMark(report)).Text(80, 8, order.orderNo);
    // The last mark is 0 if the quantities count shares and 1 if they count lots.
    return record.Number(112, 1, report.CountsShares() ? 0 : 1).GetText();
}

CString StoredDerivativesRecord(const OrderReport& report)
{
    const auto& [order, detail] = report;
    const auto [quantity1, quantity2] = QuantitiesOf(report);
    CFixedRecord record(204);
    record.Number(0, 2, derivativesKind).Letter(2, report.IsOption() ? 'O' : 'F').Number(3, 2, CodeOf(report));
    record.Text(19, 5, order.accountId.Right(5)).Letter(24, SideLetter(order.side));
    record.Letter(25, PriceTypeLetter(order.priceType)).Letter(26, order.cond).Letter(27, report.OffsetDigit());
    // The side written at 24 is repeated here as that of the first leg, just before the second
    // leg's symbol and side.
    record.Text(28, 10, order.product).Letter(38, SideLetter(order.side));
    record.Text(49, 10, order.product2).Letter(59, SideLetter(order.side2));
    record.Number(70, 4, quantity1).Number(74, 4, quantity2).Number(78, 8, detail.date).Number(86, 6, detail.time);
    record.Letter(95, LapseMark(report));
    // Prices of the legs keep four decimals: 17850.5 becomes "000178505000". Except in fills, the
    // second is all zeros, because LegPrice returns 0 for it.
    return record.Number(180, 12, report.LegPrice(0) * 10'000).Number(192, 12, report.LegPrice(1) * 10'000).GetText();
}

}  // namespace

void PublishAccountReports(const AccountUpdate& update)
{
    const NyTP_ACCOUNT_INFO& account = update.account;
    if (account.messageId.empty())
        return;
    const std::vector<OrderReport> reports = NewReportsOf(update);
    std::vector<CString> stored;
    for (const OrderReport& report : reports)
        stored.push_back(account.kind == AccountKind::Futures ? StoredDerivativesRecord(report)
                                                              : StoredSecuritiesRecord(report));

    // The whole day replaces the stored records even if it has no reports; the empty list then
    // clears them.
    if (update.isWholeDay)
        return ReplaceMessages(account.messageId, account.messageKey, std::move(stored));
    // Storing comes before pushing, so a client that reacts to the push already finds the report
    // in the store.
    AppendMessages(account.messageId, account.messageKey, std::move(stored));
    PushAccountReports(update);
}

void PushAccountReports(const AccountUpdate& update)
{
    const NyTP_ACCOUNT_INFO& account = update.account;
    if (account.messageId.empty())
        return;
    // Each report is pushed as a record of its own, in order of time.
    for (const OrderReport& report : NewReportsOf(update))
        PushMessage(account.messageId, account.messageKey, MakeKeyedRecord(account, report));
}
