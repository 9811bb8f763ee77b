/*
 * Turns the newest bar and the state of a symbol into one line of text pieces, placed once by the
 * constructor and then only read by drawing and by the rectangle getters. A maker builds the items
 * in the order in which they stand, a second step removes items by rank until the rest fits, and
 * the constructor then sets the pieces from left to right. The position of the name among the
 * pieces is remembered, because the badge, the alert mark, the button and the underline are all
 * found from it. Nothing is refreshed later, so new data needs a new title.
 */
#include "charts/kline/places/QuoteTitle.h"

#include "app/symbols/SymbolText.h"
#include "charts/kline/model/BarTexts.h"
#include "charts/kline/model/BarWords.h"
#include "charts/kline/model/TAObj.h"
#include "charts/kline/settings/KChartModeData.h"
#include "modules/records/ExchAuthUtil.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/marks/TradeStatus.h"
#include "ui/numbers/NumberTexts.h"

namespace {

using Piece = CQuoteTitle::Piece;

// The items of a title, the most important first. A narrow title leaves out the last ones.
enum class Want { Name, Caption, Close, Change, Date, Volume, Open, High, Low };

// The rank in `want` decides what is dropped first, while the place in the vector of items decides
// where it stands. The two orders are independent: the date stands before the close but is dropped
// earlier.
struct Item {
    Want want;
    std::vector<Piece> pieces;

    // Counts the gap after the last piece too, so the sum over the items is the distance that the
    // constructor moves x for them.
    int GetWidth() const
    {
        int width = 0;
        for (const Piece& piece : pieces)
            width += piece.font.GetTextWidth(piece.text) + piece.gapAfter;
        return width;
    }
};

// The items of a title in the order in which they stand.
class CItemMaker {
public:
    // `m_gap` is measured with `m_fonts`, so `m_fonts` has to stay declared before it. Model,
    // symbol and settings are held by reference and must outlive the maker.
    CItemMaker(const CTAObj& model, const CStockKey& symbol, const CKChartModeData& settings, CQuoteTitle::Style style)
        : m_model(model)
        , m_symbol(symbol)
        , m_settings(settings)
        , m_style(style)
        , m_fonts{settings.GetLargerFont(FontKind::Text).GetFont().WithWeight(FW_BOLD),
                  settings.GetLargerFont(FontKind::Digits).GetFont()}
        , m_gap(m_fonts.digits.GetTextWidth("9"))
    {
    }

    // The name has to come first, because the constructor takes the first item for it. A model
    // without bars gets name and caption only; the helpers used further down read the last bar and
    // may not run without one.
    std::vector<Item> MakeItems() const
    {
        const CString caption = CFrequencyUtility::GetKChartString(m_model.GetFrequency());
        std::vector<Item> items{MakeName(), {Want::Caption, {Word(caption, m_gap)}}};
        if (m_model.GetBarCount() == 0)
            return items;

        const int slot = m_model.GetBarCount() - 1;
        const VELHistData& bar = m_model.GetBars()[slot];
        items.push_back({Want::Date, {Word(FormatBarDate(bar, m_model.GetFrequency()), m_gap)}});
        items.push_back({Want::Open, {Word(LoadString(IDS_BAR_OPEN)), Price(bar.open, m_gap)}});
        items.push_back({Want::High, {Word(LoadString(IDS_BAR_HIGH)), Price(bar.high, m_gap)}});
        items.push_back({Want::Low, {Word(LoadString(IDS_BAR_LOW)), Price(bar.low, m_gap)}});
        items.push_back({Want::Close, MakeClose(bar.close)});
        items.push_back({Want::Volume,
                         {Word(LoadString(IDS_BAR_VOLUME) + CBarTexts(m_model, m_symbol).FormatVolume(slot), m_gap)}});
        items.push_back({Want::Change, {MakeChange()}});
        return items;
    }

    // Carries the rank of the name, but that has no effect: it is appended after the dropping is
    // done and is not compared with other items.
    Item MakeEllipsis() const { return {Want::Name, {Word("...")}}; }

private:
    // `lineColor` replaces the text colour of words, not of figures, so a title with a line colour
    // still shows its prices in rising and falling colours.
    Piece Word(cstr text, int gapAfter = 0) const
    {
        const int color = m_style.lineColor != 0 ? m_style.lineColor : Color::Text;
        return {.text = text, .font = m_fonts.text, .color = m_model.GetChartColor(color), .gapAfter = gapAfter};
    }

    Piece Figure(cstr text, int color, int gapAfter) const
    {
        return {.text = text, .font = m_fonts.digits, .color = m_model.GetChartColor(color), .gapAfter = gapAfter};
    }

    // Counts back from the newest bar: 0 is the last one. With a single bar, GetClose(1) computes
    // slot 1 - 1 - 1 = -1 and returns NO_VALUE, which the callers treat as "nothing to compare
    // with".
    int GetClose(int barsBack) const
    {
        const int slot = m_model.GetBarCount() - 1 - barsBack;
        return slot >= 0 ? m_model.GetBars()[slot].close : NO_VALUE;
    }

    // A missing reference gives the same colour as an unchanged price. MakeStateMark relies on
    // this when it takes the text colour to mean "no movement".
    static int ColorAgainst(int price, int reference)
    {
        return reference == NO_VALUE || price == reference ? Color::Text
               : price > reference                         ? Color::PriceUp
                                                           : Color::PriceDown;
    }

    // Returns the background colour of the name in two special phases of trading in Hong Kong; nothing at other times.
    std::optional<COLORREF> GetNameGround() const
    {
        constexpr int CLOSING_AUCTION = 10, COOLING_OFF = 11;
        switch (m_symbol.GetField(Field::State)) {
        case CLOSING_AUCTION: return m_model.GetChartColor(Color::HKCASBG);
        case COOLING_OFF: return m_model.GetChartColor(Color::HKVCMBG);
        default: return std::nullopt;
        }
    }

    // Puts the badge, if there is one, before the name, so the name is the last piece of this
    // item. Its index is therefore 0 without a badge and 1 with one, which is how GetBadgeRect
    // tells whether a badge exists.
    Item MakeName() const
    {
        Item item{Want::Name, {}};
        if (const auto status =
                GetTradeStatus(m_symbol.GetField(Field::State), m_symbol.GetField(Field::DeferredMatch)))
            item.pieces.push_back({LoadString(status->mark),
                                   m_settings.GetFont(FontKind::Text).GetFont(),
                                   m_model.GetChartColor(status->ink),
                                   m_model.GetChartColor(status->ground),
                                   {},
                                   m_gap});
        const CString name =
            GetSymbolDisplayText(m_symbol.GetID(), m_settings.m_showSymbolID ? ShownId::Yes : ShownId::No);
        const int button = m_style.hasButton ? CQuoteTitle::BUTTON_SIZE : 0;
        // The gap after the name holds the alert mark, a square as high as the text, and the
        // button if the style has one. With a text height of 18, a button of 16 and `m_gap` 8 it
        // is 18 + 16 + 4 = 38 pixels. GetAlertMarkRect and GetButtonRect place their rectangles in
        // this room, so they must change together with it.
        item.pieces.push_back(Word(name, m_fonts.text.GetHeight() + button + m_gap / 2));
        // With a line colour the name keeps the colour that Word gave it, which ties it to its
        // line in the chart.
        if (m_style.lineColor == 0)
            item.pieces.back().color = GetSymbolNameColor(m_symbol.GetID(), &m_model.GetColorSet());
        item.pieces.back().ground = GetNameGround();
        return item;
    }

    // Formats a price with as many decimals as the smallest price step. An American price has no trailing zeros.
    CString FormatPrice(int price) const
    {
        if (price == NO_VALUE)
            return m_symbol.GetPriceString(price);
        // Decimals are counted on the price itself for American symbols and on the price step for
        // others. With a step of 0.01, a price of 12.5 is written 12.50, but 12.5 for an American
        // symbol.
        const int finest = m_symbol.GetExchID() == Exchange::UnitedStates ? price : m_symbol.FindSpread(1);
        return FormatFixed(m_symbol.PriceToDouble(price), CountDecimals(m_symbol.PriceToDouble(finest)));
    }

    // Returns the price from which the title's change is computed: today's reference price, or for earlier and longer
    // bars the last close of an earlier date. Bars of a quarter or longer have none.
    int GetReference() const
    {
        const CKBarSeries& bars = m_model.GetBars();
        if (CFrequencyUtility::IsQHY(m_model.GetFrequency()))
            return NO_VALUE;
        if (IsOfToday() && m_symbol.GetQuote().reference > 0)
            return m_symbol.GetQuote().reference;
        // Bars within a day share their date, so the walk goes back past all bars of the newest
        // date. For the dates 3, 4, 4, 4 it starts at slot 2, stops at slot 0 and returns that
        // close. If no earlier date is loaded, slot ends at -1 and there is no reference.
        int slot = bars.GetCount() - 2;
        while (slot >= 0 && bars[slot].date == bars[bars.GetCount() - 1].date)
            --slot;
        return slot >= 0 ? bars[slot].close : NO_VALUE;
    }

    // Today's reference price and price limits may be applied to a bar only if this holds. Bars
    // longer than a day do not qualify, whatever their date. Needs at least one bar.
    bool IsOfToday() const
    {
        const int frequency = m_model.GetFrequency();
        return (!CFrequencyUtility::IsDayOrLonger(frequency) || CFrequencyUtility::IsDAdjustD(frequency))
               && m_model.GetBars()[m_model.GetBarCount() - 1].date == m_symbol.GetQuote().tradingDate;
    }

    Piece Price(int price, int gapAfter) const
    {
        const Quote& quote = m_symbol.GetQuote();
        Piece piece = Figure(FormatPrice(price), ColorAgainst(price, GetReference()), gapAfter);
        // A price at a limit gets its own text colour and ground in place of the rising or falling
        // colour. If both limits are equal to the price, the upper one wins.
        if (IsOfToday() && (price == quote.limitUp || price == quote.limitDown)) {
            const bool isUp = price == quote.limitUp;
            piece.color = m_model.GetChartColor(isUp ? Color::UpLimitText : Color::DownLimitText);
            piece.ground = m_model.GetChartColor(isUp ? Color::PriceUpLimitBK : Color::PriceDownLimitBK);
        }
        return piece;
    }

    // The "=" is not printed, since Draw paints the arrow instead. It is there to be measured, so
    // that the arrow gets a rectangle as large as a character.
    Piece Arrow(ArrowDirection direction, int gapAfter) const
    {
        Piece piece = Figure("=", direction == ArrowDirection::Up ? Color::PriceUp : Color::PriceDown, gapAfter);
        piece.arrow = direction;
        return piece;
    }

    // Returns the texts for the last price. While the matching of a stock is deferred, an arrow before the price shows
    // where it was heading.
    std::vector<Piece> MakeClose(int close) const
    {
        // The price is at index 1 here, followed by the mark after a gap of one pixel. The
        // recolouring below uses this index, so it has to happen before the arrow is inserted,
        // which moves the price to index 2.
        std::vector pieces{Word(LoadString(IDS_BAR_CLOSE)), Price(close, 1), MakeStateMark()};
        // Old quotes override the colours of Price, including the ground of a price at its limit.
        if (IsOfToday() && AreQuotesOld()) {
            pieces[1].color = m_model.GetChartColor(Color::DelayedState);
            pieces[1].ground.reset();
        }
        const int deferred = m_symbol.GetField(Field::DeferredMatch);
        if (m_symbol.GetSymbolType() == SymbolType::Stock
            && (deferred == DEFERRED_RISING || deferred == DEFERRED_FALLING))
            pieces.insert(pieces.begin() + 1,
                          Arrow(deferred == DEFERRED_RISING ? ArrowDirection::Up : ArrowDirection::Down, 0));
        return pieces;
    }

    // Returns a single mark: the first row of the table that applies, so the order of the rows is
    // their priority. The letters for the kind of quotes appear during trading only; without any
    // row, the mark shows the direction of the last close.
    Piece MakeStateMark() const
    {
        const int exchange = m_symbol.GetExchID(), entitlement = m_symbol.GetField(Field::Entitlement);
        const int state = m_symbol.GetField(Field::State);
        const bool isTrading = CExchAuthUtil::IsInTradingTime(state);
        const struct {
            bool applies;
            const char* text;
            int color;
        } marks[] = {
            {isTrading && CExchAuthUtil::IsEOD(exchange, entitlement), "e", Color::EODState},
            {isTrading && CExchAuthUtil::IsDelay(exchange, entitlement), "d", Color::DelayedState},
            {isTrading && CExchAuthUtil::IsTWClose(exchange, entitlement), "c", Color::CloseState},
            {state == TradingState::Closed, "s", Color::Text},
            {state == TradingState::Halted, "!", Color::SuspendSymbol},
        };
        for (const auto& mark : marks)
            if (mark.applies)
                return Figure(mark.text, mark.color, m_gap);

        // Compares the last two bars of the chart. With one bar the second close is NO_VALUE, the
        // colour is that of text, and the mark is "=".
        const int color = ColorAgainst(GetClose(0), GetClose(1));
        if (color == Color::Text)
            return Figure("=", color, m_gap);
        return Arrow(color == Color::PriceUp ? ArrowDirection::Up : ArrowDirection::Down, m_gap);
    }

    // Without an earlier bar the close is compared with itself for the difference, while the ratio
    // receives NO_VALUE, and the colour is that of text.
    Piece MakeChange() const
    {
        const int close = GetClose(0), before = GetClose(1);
        return Figure(m_symbol.GetPriceChangeString(close, before != NO_VALUE ? before : close) + "("
                          + CStockAttr::GetPriceChangeRatioString(close, before) + ")",
                      ColorAgainst(close, before), m_gap);
    }

    const CTAObj& m_model;
    const CStockKey& m_symbol;
    const CKChartModeData& m_settings;
    CQuoteTitle::Style m_style;
    TATitleFonts m_fonts;
    int m_gap;
};

// Removes the least important items until the title fits. The name always stays; `ellipsis` shows that items are
// missing.
void DropWhatDoesNotFit(std::vector<Item>& items, int width, const Item& ellipsis)
{
    // From here on `width` is the room that is left, negative if the items are too wide.
    for (const Item& item : items)
        width -= item.GetWidth();
    if (width >= 0)
        return;
    // The ellipsis is charged before anything is dropped, so that it fits afterwards. If 300
    // pixels face items of 350 and an ellipsis of 12, the room is -62; dropping an item of 60
    // leaves -2, so one more has to go.
    width -= ellipsis.GetWidth();
    while (width < 0 && items.size() > 1) {
        // Name is the smallest value of Want, so while another item exists the maximum is not the
        // name.
        const auto leastWanted = std::ranges::max_element(items, {}, &Item::want);
        width += leastWanted->GetWidth();
        items.erase(leastWanted);
    }
    // A name that stands alone gets no ellipsis item; FitName adds dots to its text if it has to
    // be cut.
    if (items.size() > 1)
        items.push_back(ellipsis);
}

// Shortens a name that is too long: drops the symbol's code first, then the last letters of the name.
void FitName(Piece& name, const CStockKey& symbol, int width)
{
    // Measures the present text at each call, as it holds `name` by reference.
    const auto fits = [&] { return name.font.GetTextWidth(name.text) <= width; };
    if (fits())
        return;
    name.text = GetSymbolDisplayText(symbol.GetID(), ShownId::No);
    // `rest` is the name without dots; the dots are added anew after each cut. If nothing of the
    // name fits, the text ends as "..." even when that is too wide as well.
    for (std::string rest = name.text; !fits() && !rest.empty(); name.text = rest + "...") {
        // The text is UTF-8: bytes of the form 10xxxxxx continue a character. They are removed
        // first and the leading byte after them, so a character goes as a whole; for C3 A9, A9
        // goes here and C3 below.
        while ((rest.back() & 0xC0) == 0x80)
            rest.pop_back();
        rest.pop_back();
    }
}

}  // namespace

CQuoteTitle::CQuoteTitle(const CTAObj& model, const CStockKey& symbol, const CKChartModeData& settings,
                         const CRect& line, Style style)
{
    constexpr int INSET = 2;
    // Leaves the title without pieces, for which GetNameRect returns an empty rectangle and Draw
    // paints nothing.
    if (line.IsRectEmpty())
        return;
    // Asks for the same status as MakeName, so there is a tip exactly when there is a badge.
    if (const auto status = GetTradeStatus(symbol.GetField(Field::State), symbol.GetField(Field::DeferredMatch)))
        m_badgeTip = LoadString(status->text);

    const CItemMaker maker(model, symbol, settings, style);
    std::vector<Item> items = maker.MakeItems();
    DropWhatDoesNotFit(items, line.Width() - INSET, maker.MakeEllipsis());
    m_nameIndex = static_cast<int>(items.front().pieces.size()) - 1;

    int x = line.left + INSET;
    for (Item& item : items) {
        for (Piece& piece : item.pieces) {
            // The number of pieces stored so far is the index of the next one, so this picks out
            // the name. It has to be shortened before it is measured below, and it may use the
            // room up to the right end of the line.
            if (std::ssize(m_pieces) == m_nameIndex)
                FitName(piece, symbol, line.right - x);
            const CSize size = piece.font.GetTextExtent(piece.text);
            piece.rect = {CPoint(x, line.Centered(size).top), size};
            x = piece.rect.right + piece.gapAfter;
            m_pieces.push_back(std::move(piece));
        }
    }
}

// A square that touches the name, made smaller by 2 pixels on each side: a name 18 pixels high
// gives a mark of 14 by 14.
CRect CQuoteTitle::GetAlertMarkRect() const
{
    const CRect name = GetNameRect();
    return CRect(CPoint(name.right, name.top), CSize(name.Height(), name.Height())).Deflated(2, 2);
}

// Starts one name height to the right of the name, just behind the square of the alert mark. The
// style is not stored, so a rectangle is returned for titles without a button too; the caller has
// to know whether it applies.
CRect CQuoteTitle::GetButtonRect() const
{
    const CRect name = GetNameRect();
    const CSize size(BUTTON_SIZE, BUTTON_SIZE);
    return name.IsRectEmpty() ? CRect() : CRect(CPoint(name.right + name.Height(), name.Centered(size).top), size);
}

void CQuoteTitle::Draw(CDC& dc, bool underlineName) const
{
    const ScopedState state(dc);
    // Keeps TextOut from painting a background of its own over the ground that is filled below.
    dc.SetBkMode(TRANSPARENT);
    for (const Piece& piece : m_pieces) {
        if (piece.ground)
            dc.FillSolidRect(piece.rect, *piece.ground);
        if (piece.arrow) {
            CDrawFunc::DrawArrow(dc, *piece.arrow, piece.color, piece.rect);
            continue;
        }
        dc.SetFont(piece.font);
        dc.SetTextColor(piece.color);
        dc.TextOut(piece.rect.left, piece.rect.top, piece.text);
    }
    // The line covers the lowest pixel row inside the name's rectangle, as `bottom` itself lies
    // outside it.
    if (const CRect name = GetNameRect(); underlineName && !name.IsRectEmpty())
        dc.FillSolidRect(name.left, name.bottom - 1, name.Width(), 1, m_pieces[m_nameIndex].color);
}
