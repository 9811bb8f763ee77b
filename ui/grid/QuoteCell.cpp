/*
 * Turns one field of a symbol into a finished cell with text, value, colours and mark, so that
 * drawing needs no access to the symbol. A cell starts as "--" in the normal text colour. Names
 * are then completed on their own path; for other fields ReadValue sets text and value, and the
 * background, text colour and mark are derived from that value, in this order. A cell whose value
 * stays NO_VALUE skips these last steps. Trading state and user settings are read during the call,
 * so a cell must be made again when they change.
 */
#include "ui/grid/QuoteCell.h"

#include "app/StockMgrUtil.h"
#include "app/settings/SysParam.h"
#include "app/symbols/QuoteValues.h"
#include "modules/records/ExchAuthUtil.h"
#include "modules/records/StockKey.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"
#include "protocol/feed/SymbolTypes.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

namespace {

using Mark = QuoteCell::Mark;

// A column with this number stays blank instead of showing "--".
constexpr int UNUSED_FIELD = 121;
constexpr int SECOND_LAST_PRICE = 268;

// Puts a wide blank between the two characters of a short name, so that it becomes as wide as three characters.
CString WithWideBlank(cstr name, const CStockKey& symbol)
{
    constexpr int types[] = {SymbolType::Stock,      SymbolType::MarketIndex,   SymbolType::Index,
                             SymbolType::OrderIndex, SymbolType::QuantityIndex, SymbolType::EmergingStock};
    const std::u32string characters = ToUtf32(name);
    // Characters are counted in UTF-32, not bytes. A Big5 length of 4 means that both take two
    // bytes, so a name of two Latin letters, with length 2, stays as it is.
    if (characters.size() != 2 || Big5Length(name) != 4 || std::ranges::count(types, symbol.GetSymbolType()) == 0)
        return name;
    return ToUtf8(characters[0]) + "\u3000" + ToUtf8(characters[1]);
}

// A missing Name falls back to the code, while the other kinds of names show "--". The code goes
// through the stock manager if there is one; otherwise it is the id itself.
CString NameText(cstr id, const CStockKey* symbol, int field, const QuoteCellOptions& options)
{
    const CString code = GetStockMgr() ? GetStockMgr()->HandleDefaultExchangeSymbol(id) : id;
    if (field == Field::ID)
        return code;
    // Without a record, the name is looked up by the id alone, so a row can show it before any
    // quote has arrived.
    CString name = symbol ? symbol->GetTextField(field).value_or("") : CStaticKey(id).GetTextField(field).value_or("");
    if (field != Field::Name)
        return name.empty() ? NO_VALUE_TEXT : name;
    if (name.empty())
        return code;
    // Must come before the code is added: "name(code)" has more than two characters and would
    // never be widened.
    if (symbol && options.alignsNames)
        name = WithWideBlank(name, *symbol);
    return options.showsSymbolCode ? CString(name + "(" + code + ")") : name;
}

// True for fields that this type of symbol does not have, even if its record holds a value.
bool IsMissingFor(const CStockKey& symbol, int field)
{
    constexpr int WITHOUT_ORDERS = 10;
    const int type = symbol.GetSymbolType();
    // The order fields are tested as a range, so this relies on the numbering between
    // BuyOrderVolume and SellOrderCount.
    return (type == WITHOUT_ORDERS
            && ((field >= Field::BuyOrderVolume && field <= Field::SellOrderCount) || field == Field::TradedVolume))
           || (type == SymbolType::ForeignIndex && symbol.GetSubType() != 1
               && (field == Field::InnerVolume || field == Field::OuterVolume));
}

// Today's volume divided by the previous day's, in thousandths.
int GetVolumeRatio(const CStockKey& symbol)
{
    const double today = symbol.GetDoubleField(Field::TotalVolume),
                 before = symbol.GetDoubleField(Field::PreviousVolume);
    // 1500 today after 2000 the day before gives 750. A previous volume of 0 gives NO_VALUE
    // instead of a division by zero.
    return today >= 0 && before > 0 ? ToFieldValue(std::round(1000 * today / before)) : NO_VALUE;
}

CString GetStateText(const CStockKey& symbol)
{
    constexpr UINT IDS_STATES = 22900;  // then the letters of TradingState, from '0' on
    const int state = symbol.GetField(Field::State);
    // The strings must have the same order as the states, because the distance from Open is added
    // to the first id. A state outside the range shows "--".
    return state >= TradingState::Open && state <= TradingState::Simulated
               ? LoadString(IDS_STATES + state - TradingState::Open)
               : CString(NO_VALUE_TEXT);
}

// Formats a symbol's total volume. For an index this is an amount of money, so its unit is added: the other rows of a
// table show numbers of lots.
CString GetTotalText(const CStockKey& symbol, double total)
{
    const int type = symbol.GetSymbolType();
    // A total of 0 gets no unit, even for an index.
    const bool hasUnit = (IsStockIndexType(type) || type == SymbolType::QuantityIndex) && total > 0;
    return FormatFieldValue(symbol, Field::TotalVolume, total) + (hasUnit ? GetVolumeUnitText(symbol) : CString());
}

// Fills in text and value together, or leaves the value at NO_VALUE, by which the caller knows
// that there is nothing to colour or mark.
void ReadValue(QuoteCell& cell, const CStockKey& symbol, const QuoteCellOptions& options)
{
    // A bar needs only the value. Its text stays "--", which is drawn only if there is no ratio.
    if (cell.field == SHARE_BAR_FIELD) {
        cell.value = GetVolumeRatio(symbol);
        return;
    }
    // The value may come from another field than cell.field, which is left unchanged: triangle,
    // mark and drawing go by the field that the column asked for.
    const int field = GetShownField(symbol, cell.field);
    const bool hasTriangle = IsChangeField(cell.field) && options.showsTriangles;
    const double value =
        symbol.GetDoubleFieldString(field, cell.text, hasTriangle ? TextOption::Bare : TextOption::Plain);
    // The text must be set again here, because the call above may already have written a number
    // that this type of symbol should not show.
    if (cell.text == NO_VALUE_TEXT || IsMissingFor(symbol, field)) {
        cell.text = NO_VALUE_TEXT;
        return;
    }
    cell.value = ToFieldValue(value);
    if (field == Field::State)
        cell.text = GetStateText(symbol);
    // These texts replace the one read above. They are made from the double, not from cell.value,
    // which is only an int.
    if (field == Field::TotalVolume) {
        cell.text = GetTotalText(symbol, value);
    } else if (IsVolumeField(field)) {
        cell.text = FormatFieldValue(symbol, field, value);
    } else if (field == Field::TradedValue) {
        // For some types of symbol this column shows the total volume, with the same text as the
        // volume column.
        cell.text = CStockAttr::IsShowStockValueFieldAsVol(symbol.GetSymbolType())
                        ? GetTotalText(symbol, symbol.GetDoubleField(Field::TotalVolume))
                        : FormatNumberWanYi(symbol.GetStockValue().value_or(0), false);
    }
}

void SetDirectionMark(QuoteCell& cell, int direction, const CColorSet& colors)
{
    cell.mark = direction == 0 ? Mark::Even : (direction > 0 ? Mark::Up : Mark::Down);
    cell.markColor = GetSignColor(colors, direction);
}

struct Letter {
    char letter;
    int color;
};

// The letter behind the price, shown in certain trading states instead of an arrow for the last trade.
std::optional<Letter> StateLetter(const CStockKey& symbol, int state)
{
    const int exchange = symbol.GetExchID();
    const int entitlement = symbol.GetField(Field::Entitlement);
    const bool isTrading = CExchAuthUtil::IsInTradingTime(state);
    if (isTrading && CExchAuthUtil::IsEOD(exchange, entitlement))
        return Letter{'e', Color::EODState};
    if (isTrading && CExchAuthUtil::IsDelay(exchange, entitlement))
        return Letter{'d', Color::DelayedState};
    if (isTrading && CExchAuthUtil::IsTWClose(exchange, entitlement))
        return Letter{'c', Color::CloseState};

    switch (state) {
    case TradingState::Closed: return Letter{'s', Color::Text};
    case TradingState::Halted: return Letter{'!', Color::SuspendSymbol};
    case TradingState::BeforeOpen:
    case TradingState::Simulated: return Letter{'#', Color::SimulateState};
    case TradingState::CloseDeferred:
    case TradingState::ClosingAuction:
        // With this setting off, the closing states get no letter; the opening auctions below get
        // theirs regardless.
        if (!GetSysParam().ShowSimQuote)
            break;
        [[fallthrough]];
    case TradingState::OpeningAuction:
    case TradingState::OpenDeferred:
    case TradingState::OtherAuction: return Letter{'*', Color::SimulateState};
    }
    return std::nullopt;
}

// Chooses between a letter and a direction for the price in cell.value, which must already be set.
// Odd lots have their own state and previous trade, so the two sets of fields must not be mixed.
void SetStateMark(QuoteCell& cell, const CStockKey& symbol, const CColorSet& colors)
{
    const bool isOdd = cell.field == Field::OddLast || cell.field == Field::OddTrialPrice;
    const int deferred = isOdd ? symbol.GetField(Field::OddDeferredMatch) : 0;
    // '2' gives 1, shown as up, '1' gives -1, shown as down, and other codes give 0.
    const int deferredDirection = (deferred == '2') - (deferred == '1');
    std::optional<Letter> letter = StateLetter(symbol, symbol.GetField(isOdd ? Field::OddState : Field::State));

    // A trial price never shows a letter; having one only suppresses the arrow. It returns here
    // because it is not a trade to compare with the previous one.
    if (cell.field == Field::OddTrialPrice) {
        if (!letter && deferredDirection != 0)
            SetDirectionMark(cell, deferredDirection, colors);
        return;
    }
    // Odd lots get a "*" only while their match is deferred. An auction alone gives them none, because their last price
    // is that of a real trade.
    if (isOdd && (!letter || letter->letter == '*'))
        letter = deferredDirection != 0 ? std::optional(Letter{'*', Color::SimulateState}) : std::nullopt;

    if (letter) {
        cell.mark = Mark::Letter;
        cell.markLetter = letter->letter;
        cell.markColor = colors.GetColor(letter->color);
    } else if (const int before = symbol.GetField(isOdd ? Field::OddPreviousTrade : Field::PreviousTrade); before > 0) {
        // A price of 1005 after 1000 gives 1, so Up; an equal price gives Even. Without a previous
        // trade there is no mark.
        SetDirectionMark(cell, (cell.value > before) - (cell.value < before), colors);
    }
}

// The background of a symbol's name during Hong Kong's closing auction and cooling-off period.
std::optional<COLORREF> GetPhaseGround(const CStockKey& symbol, const CColorSet& colors)
{
    constexpr int CLOSING_AUCTION = 10, COOLING_OFF = 11;
    const int state = symbol.GetField(Field::State);
    return state == CLOSING_AUCTION ? std::optional(colors.GetColor(Color::HKCASBG))
           : state == COOLING_OFF   ? std::optional(colors.GetColor(Color::HKVCMBG))
                                    : std::nullopt;
}

// True while the close is delayed: the last price then gets neither an arrow nor the colours of a limit, as both may
// change.
bool AwaitsClose(const CStockKey& symbol, int field)
{
    // While a simulated match is shown, this is false, because the cell then holds the simulated
    // price and not the last trade.
    const int state = symbol.GetField(Field::State);
    return field == Field::Last && (state == TradingState::CloseDeferred || state == TradingState::ClosingAuction)
           && !IsSimulatedMatchingQuote(&symbol);
}

bool HasStateMark(int field)
{
    // Only fields listed here reach SetStateMark, so its odd-lot branches depend on the last two
    // entries.
    return field == Field::Last || field == SECOND_LAST_PRICE || field == Field::RatePair || field == Field::OddLast
           || field == Field::OddTrialPrice;
}

}  // namespace

QuoteCell MakeQuoteCell(cstr id, const CStockKey* symbol, int field, const CColorSet& colors,
                        const QuoteCellOptions& options)
{
    QuoteCell cell{.field = field, .text = NO_VALUE_TEXT, .color = colors.GetColor(Color::Text)};
    // Room is reserved even if the cell has no value or mark yet, so numbers in a column stay
    // aligned and do not jump when a mark appears.
    cell.hasMarkPlace = IsChangeField(field) ? options.showsTriangles : HasStateMark(field) && options.showsStateMarks;
    // Names keep NO_VALUE as their value, so code that uses the cell cannot tell from the value
    // whether a name was found.
    if (IsNameField(field)) {
        cell.text = NameText(id, symbol, field, options);
        if (field != Field::ID)
            cell.color = GetSymbolNameColor(id, &colors);
        if (symbol)
            cell.ground = GetPhaseGround(*symbol, colors);
        return cell;
    }
    if (field == UNUSED_FIELD)
        cell.text.clear();
    else if (symbol && symbol->IsQuoteValid())
        ReadValue(cell, *symbol, options);
    // Only ReadValue sets a value, and it runs only with a symbol, so past this line the pointer
    // is not null.
    if (cell.value == NO_VALUE)
        return cell;

    const bool awaitsClose = AwaitsClose(*symbol, field);
    if (!awaitsClose)
        cell.ground = GetLimitGround(colors, *symbol, field, cell.value);
    // Needs cell.ground from the step before: on a limit background the user's field colours are
    // ignored. While the close is awaited there is no such background, but the text still gets its
    // colour.
    cell.color = GetQuoteFieldColor(colors, symbol, field, cell.value,
                                    cell.ground ? UserFieldColors::Ignore : UserFieldColors::Heed);
    if (awaitsClose)
        return cell;
    if (cell.hasMarkPlace && !IsChangeField(field)) {
        SetStateMark(cell, *symbol, colors);
    } else if (cell.hasMarkPlace && cell.value != 0) {
        // The triangle takes the text's colour, as it stands for the number's sign. A change of 0
        // has no sign and gets no triangle.
        cell.mark = cell.value > 0 ? Mark::Up : Mark::Down;
        cell.markColor = cell.color;
    }
    return cell;
}

int GetShownField(const CStockKey& symbol, int field)
{
    // The bar number is replaced first, because the mapping to the simulated match needs the real
    // quote field.
    const int valueField = field == CHANGE_BAR_FIELD ? Field::ChangePercent : field;
    return IsSimulatedMatchingQuote(&symbol) ? MapPeriodCodeToField(valueField) : valueField;
}

bool IsNameField(int field)
{
    return field == Field::ID || field == Field::Name || (field >= Field::FullName && field <= Field::EnglishFullName)
           || field == Field::ShortName;
}

bool IsTextField(int field)
{
    // Must stay in ascending order, because binary_search may miss numbers in an unsorted list.
    constexpr int companyTexts[] = {81, 99, 100, 134, 135, 207, 208, 380, 382, 385, 386, 393};
    return IsNameField(field) || std::ranges::binary_search(companyTexts, field)
           || (field >= FIRST_OWN_TEXT && field < FIRST_OWN_FIGURE);
}

// These fields have their mark in front of the number, so they are not in HasStateMark, whose
// marks stand behind it.
bool IsChangeField(int field)
{
    constexpr int secondChange = 269;
    return field == Field::Change || field == secondChange || field == Field::OddChange;
}

// Field::InnerShare is a bar too, but its full length is fixed at 100 percent, so it needs no
// scale from the table.
bool IsScaledBarField(int field)
{
    return field == SHARE_BAR_FIELD || field == CHANGE_BAR_FIELD;
}
