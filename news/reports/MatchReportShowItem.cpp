/*
 * Turns text records with fields at fixed positions into rows of finished display texts, and picks
 * their text colours. ParseReportRecord chooses the parser by the record's first two characters;
 * both parsers read the common fields with ParseHead and then add side, symbol and price. The
 * order matters: SetSide needs the row's change, and SetPrice needs the symbolId from SetSymbol.
 * If a checked field is bad, the whole record gives no rows.
 */
#include "news/reports/MatchReportShowItem.h"

#include "app/StockMgrUtil.h"
#include "app/symbols/SymbolText.h"
#include "modules/quotes/Directory.h"
#include "modules/records/StockKey.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"

namespace {

using Row = CMatchReportShowItem;

// ParseHead adds the value of Row::Change to this ID, so the strings and the enum must keep the
// same order.
constexpr UINT IDS_FIRST_CHANGE = 47456;  // 委, 成, 刪, 改, 價
constexpr UINT IDS_FIRST_EFFECT = 47462;  // 新, 平, 沖
// The strings follow Row::Side without None, hence the - 1 in SetSide: BuyFill has the value 1 and
// gets the first string.
constexpr UINT IDS_FIRST_SIDE = 47471;    // 買進, 賣出, 委買, 委賣
constexpr UINT IDS_FIRST_CREDIT = 47475;  // (現), (資), (券)
constexpr UINT IDS_FIRST_TERM = 47478;    // FOK, IOC, ROD
constexpr UINT IDS_FIRST_LEG = 47481;     // 買, 賣
constexpr UINT IDS_MARKET_PRICE = 37229;  // 市價

struct Span {
    int offset;
    int width = 1;
};

// Layout: the positions of a record's fields. Records of securities and of derivatives have these fields at different
// positions.
struct Layout {
    // The least length of a record, which is the end of its last field: 69 + 8 = 77 and 86 + 8 =
    // 94. Once ParseHead has checked it, the parsers can read single characters before that
    // position.
    int length;
    Span kind, account, orderNo, quantity, date, time, seqNo;
};

constexpr Layout SECURITIES{77, {2, 2}, {4, 7}, {11, 5}, {33, 8}, {55, 8}, {63, 6}, {69, 8}};
constexpr Layout DERIVATIVES{94, {3, 2}, {5, 7}, {12, 5}, {63, 4}, {72, 8}, {80, 6}, {86, 8}};

CString TextAt(cstr record, Span field)
{
    return Trimmed(record.Mid(field.offset, field.width));
}

// Reads a number from a field of the record. Returns 0 for a blank field, and nullopt if the field is no number.
std::optional<std::int64_t> NumberAt(cstr record, Span field)
{
    const CString digits = TextAt(record, field);
    return digits.empty() ? 0 : ParseNumber<std::int64_t>(digits);
}

// Returns the name of `letter`. The strings from `firstId` on are the names of `letters`, in the same order.
CString NameOf(char letter, std::string_view letters, UINT firstId)
{
    // The place of the letter is the offset of its string: "3" is at 1 in "034", so it gets
    // firstId + 1. An unknown letter gives an empty name.
    const size_t found = letters.find(letter);
    return found == letters.npos ? CString() : LoadString(firstId + static_cast<UINT>(found));
}

std::optional<Row::Change> ChangeOf(std::int64_t kind, bool isDerivative)
{
    switch (kind) {
    case 1:
    case 2: return Row::Change::Order;
    case 3: return Row::Change::Amend;
    case 4: return Row::Change::Cancel;
    // Accepted for derivatives only. For securities the result is empty, as for an unknown kind,
    // and ParseHead refuses the record.
    case 6: return isDerivative ? std::optional(Row::Change::PriceChange) : std::nullopt;
    case 88: return Row::Change::Fill;
    default: return std::nullopt;
    }
}

std::optional<Row> ParseHead(cstr record, const Layout& layout)
{
    // Compares addresses, so callers must pass one of the two constants; a copy of DERIVATIVES
    // would count as securities.
    const bool isDerivative = &layout == &DERIVATIVES;
    // Text that is no number becomes -1, which the checks below refuse for kind, account, time and
    // quantity. A blank field becomes 0, which is valid for the last three.
    const auto number = [&](Span field) { return static_cast<int>(NumberAt(record, field).value_or(-1)); };
    const std::optional<Row::Change> change = ChangeOf(number(layout.kind), isDerivative);
    const int account = number(layout.account), time = number(layout.time), quantity = number(layout.quantity);
    if (record.GetLength() < layout.length || !change || std::min({account, time, quantity}) < 0)
        return std::nullopt;

    Row row{.seqNo = number(layout.seqNo),
            .isDerivative = isDerivative,
            .date = number(layout.date),
            .time = time,
            .change = *change,
            .quantity = quantity};
    // 93005 becomes "09:30:05". A time of 0 stays blank for securities but is shown as "00:00:00"
    // for derivatives.
    if (time != 0 || isDerivative)
        row.texts[Row::Time] = fmt::format("{:02}:{:02}:{:02}", time / 10000, time / 100 % 100, time % 100);
    row.texts[Row::OrderNumber] = TextAt(record, layout.orderNo);
    // Puts back the zeros lost in the number: 12345 becomes "0012345". CMatchReportRowList
    // compares this text with the account of a stream, so its form matters beyond display.
    row.texts[Row::Account] = fmt::format("{:07}", account);
    row.texts[Row::What] = LoadString(IDS_FIRST_CHANGE + static_cast<UINT>(*change));
    row.texts[Row::Quantity] = ConvertNumber(std::to_string(quantity));
    return row;
}

void SetSide(Row& row, char letter, cstr suffix)
{
    const bool isFill = row.change == Row::Change::Fill;
    // Another letter keeps the side that the row already has: None for a fresh row, the first
    // leg's side for the joined row of ParseFutOptRecord.
    if (letter == 'B')
        row.side = isFill ? Row::Side::BuyFill : Row::Side::BuyOrder;
    else if (letter == 'S')
        row.side = isFill ? Row::Side::SellFill : Row::Side::SellOrder;
    const CString name =
        row.side == Row::Side::None ? CString() : LoadString(IDS_FIRST_SIDE + static_cast<UINT>(row.side) - 1);
    row.texts[Row::BuyOrSell] = name + suffix;
}

void SetSymbol(Row& row, cstr code)
{
    const CString id = code.empty() ? CString() : NyDGetKeloID(Exchange::Any, code);
    // An unknown code serves as the ID, so the row still has a product to show and to compare.
    row.symbolId = id.empty() ? code : id;
    row.texts[Row::Product] = GetSymbolDisplayText(row.symbolId, ShownId::Yes);
}

// Writes the price with as many decimals as quotes of the row's symbol have.
CString PriceText(const Row& row, double price)
{
    if (const SharedAttr attr = NyDGetBaseAttr(row.symbolId)) {
        const CStockAttr symbol(attr);
        return symbol.GetPriceString(symbol.PriceFromDouble(price));
    }
    // Without attributes of the symbol the number of decimals is unknown, so the price gets its
    // shortest form, such as 12.5.
    return fmt::format("{}", price);
}

void SetPrice(Row& row, double price)
{
    row.texts[Row::Price] = price == 0 ? LoadString(IDS_MARKET_PRICE) : PriceText(row, price);
    const auto valueOf = [&](int field) {
        // Remains NO_VALUE if the lookup writes nothing.
        int value = NO_VALUE;
        GetStockMgr()->LookUpSymbolGetInt(field, row.symbolId, "", value);
        return value;
    };
    // The limits hold for one day only. A report of another date would be compared with the wrong
    // limits, so its limit stays None.
    if (price == 0 || valueOf(Field::LimitDate) != row.date)
        return;
    // Compares whole numbers in the symbol's own scale, since doubles made by division may differ
    // in the last bits.
    const int scaled = CStaticKey(row.symbolId).PriceFromDouble(price);
    row.limit = scaled == valueOf(Field::TableLimitUp)     ? Row::Limit::Up
                : scaled == valueOf(Field::TableLimitDown) ? Row::Limit::Down
                                                           : Row::Limit::None;
}

std::vector<Row> ParseOrderRecord(cstr record)
{
    constexpr int STATUS = 16, CREDIT = 17, SIDE = 18, EXTENDED_FLAG = 77, EXTENDED_LENGTH = 128;
    constexpr Span CODE{19, 6}, PRICE{25, 8};

    std::optional<Row> row = ParseHead(record, SECURITIES);
    const auto hundredths = NumberAt(record, PRICE);
    // The test of `row` comes first: only a parsed head proves that the record is long enough for
    // the status character.
    if (!row || !hundredths || record[STATUS] < '0' || record[STATUS] > '3')
        return {};
    // Status 3 needs the longer form of the record, with "1" or "2" as its flag. The length is
    // tested first because the flag lies just past the 77 characters that ParseHead ensures.
    if (record[STATUS] == '3'
        && (record.GetLength() < EXTENDED_LENGTH || (record[EXTENDED_FLAG] != '1' && record[EXTENDED_FLAG] != '2')))
        return {};

    SetSide(*row, record[SIDE], NameOf(record[CREDIT], "034", IDS_FIRST_CREDIT));
    SetSymbol(*row, TextAt(record, CODE));
    // The field counts hundredths: 12350 is a price of 123.5.
    SetPrice(*row, static_cast<double>(*hundredths) / 100);
    if (record[STATUS] >= '2')  // an odd lot: its quantity counts shares, not lots, and gets the mark "@"
        row->texts[Row::Quantity].insert(0, "@");
    return {*row};
}

std::vector<Row> ParseFutOptRecord(cstr record, Legs legs)
{
    constexpr int ORDER_SIDE = 17, PRICE_FLAG = 18, TERM = 19, EFFECT = 20;
    // The fields of the second leg lie 21 characters after those of the first, such as 21 and 42
    // for the code.
    constexpr struct {
        Span code;
        int side;
        Span price;
    } LEGS[] = {{{21, 10}, 31, {32, 10}}, {{42, 10}, 52, {53, 10}}};

    const std::optional<Row> head = ParseHead(record, DERIVATIVES);
    if (!head)
        return {};
    const CString term = NameOf(record[TERM], "FIR", IDS_FIRST_TERM);
    // Effect and term together, such as "(新 ROD)" for "0" and "R". An unknown effect leaves
    // "(ROD)"; an unknown term leaves out the whole suffix.
    const CString suffix =
        term.empty() ? "" : "(" + Trimmed(NameOf(record[EFFECT], "012", IDS_FIRST_EFFECT) + " " + term) + ")";
    const bool isFill = head->change == Row::Change::Fill;

    std::vector<Row> rows;
    std::vector<double> prices;
    // A blank at the start of the second code means that the order has one leg.
    for (const auto& leg : std::span(LEGS, record[LEGS[1].code.offset] == ' ' ? 1 : 2)) {
        const auto thousandths = NumberAt(record, leg.price);
        if (!thousandths)
            return {};
        // Prices of derivatives count thousandths, not hundredths as for securities.
        prices.push_back(static_cast<double>(*thousandths) / 1000);
        Row& row = rows.emplace_back(*head);
        row.isContinuation = rows.size() == 2;
        SetSide(row, record[leg.side], suffix);
        SetSymbol(row, TextAt(record, leg.code));
        // Quantity and price of an order with two legs belong to the order as a whole, so only its
        // first row shows them. In a fill each leg has its own price.
        if (row.isContinuation && !isFill)
            row.texts[Row::Quantity].clear();
        else if (*thousandths != 0 || record[PRICE_FLAG] != ' ')
            SetPrice(row, prices.back());
    }
    if (rows.size() == 1 || legs == Legs::RowEach)
        return rows;

    // The joined row keeps the symbolId of the first leg, which also decides the decimals of the
    // joined price.
    Row both = rows[0];
    const auto legText = [&](int leg) {
        return rows[leg].texts[Row::Product] + NameOf(record[LEGS[leg].side], "BS", IDS_FIRST_LEG);
    };
    both.texts[Row::Product] = legText(0) + "/" + legText(1);
    both.limit = Row::Limit::None;
    SetSide(both, record[ORDER_SIDE], suffix);
    // Legs on the same side add up, and legs on opposite sides give the second price minus the
    // first: 100 and 130 become 230 or 30. An order that is no fill keeps the price of its first
    // row.
    if (isFill)
        both.texts[Row::Price] = PriceText(both, prices[1] + (rows[0].side == rows[1].side ? prices[0] : -prices[0]));
    return {both};
}

// StyleColors: the text colours of the reports in one colour style. bySide has one for each Side, from Side::BuyFill
// on.
struct StyleColors {
    COLORREF bySide[4];
    COLORREF accent;  // colour of the column What, and of the prices of purchases
    COLORREF otherPrice;
};

constexpr StyleColors BLACK{
    {RGB(255, 0, 0), RGB(0, 176, 52), RGB(235, 107, 118), RGB(199, 225, 157)}, RGB(248, 244, 0), RGB(255, 0, 255)};
constexpr StyleColors PLAIN{
    {RGB(255, 0, 0), RGB(0, 159, 60), RGB(175, 93, 156), RGB(169, 131, 79)}, RGB(0, 168, 235), RGB(152, 0, 52)};
constexpr StyleColors BLACK_PROJECTOR{
    {RGB(238, 16, 90), RGB(0, 159, 60), RGB(80, 203, 253), RGB(172, 211, 114)}, RGB(238, 16, 90), RGB(255, 185, 106)};
constexpr StyleColors PLAIN_PROJECTOR{
    {RGB(238, 16, 90), RGB(2, 129, 65), RGB(165, 39, 163), RGB(0, 114, 188)}, RGB(255, 1, 255), RGB(98, 98, 98)};
// The index is the colour style. Some styles share one set of colours, and GetTextColor compares
// addresses to recognize PLAIN_PROJECTOR.
constexpr const StyleColors* STYLES[] = {&BLACK, &PLAIN, &PLAIN, &BLACK_PROJECTOR, &PLAIN_PROJECTOR, &PLAIN_PROJECTOR};

}  // namespace

bool CMatchReportShowItem::HasKeyOf(const Row& other) const
{
    const auto key = [](const Row& row) {
        // The record's index is left out, so the same event under another index still counts as a
        // duplicate.
        return std::tie(row.msgId, row.texts[Account], row.texts[OrderNumber], row.symbolId, row.change, row.time);
    };
    return key(*this) == key(other)
           && (change == Change::Fill ? seqNo == other.seqNo
                                      : quantity == other.quantity && texts[Price] == other.texts[Price]);
}

COLORREF CMatchReportShowItem::GetTextColor(int style, int column) const
{
    // A style outside the table takes the nearest entry, so 9 is treated as 5.
    const StyleColors& colors = *STYLES[std::clamp<int>(style, 0, std::size(STYLES) - 1)];
    const bool isAccented = side == Side::BuyOrder || (side == Side::BuyFill && &colors != &PLAIN_PROJECTOR);
    if (column == What || column == Price)
        return column == What || isAccented ? colors.accent : colors.otherPrice;
    // None takes the colour of SellOrder, because it has no entry of its own and would give the
    // index -1.
    return colors.bySide[static_cast<int>(side == Side::None ? Side::SellOrder : side) - 1];
}

std::vector<CMatchReportShowItem> ParseReportRecord(cstr record, int index, cstr msgId, Legs legs)
{
    std::vector<Row> rows = record.starts_with("10")   ? ParseOrderRecord(record)
                            : record.starts_with("11") ? ParseFutOptRecord(record, legs)
                                                       : std::vector<Row>();
    // The list needs both values to find the rows of a stream or of a resent record.
    for (Row& row : rows) {
        row.msgId = msgId;
        row.recordIndex = index;
    }
    return rows;
}
