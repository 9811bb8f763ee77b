// A cell of a quote table: one field of a symbol. MakeQuoteCell computes it when the data change; DrawQuoteCell only
// draws it.
#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

class CColorSet;
class CDC;
class CFontRef;
class CStockKey;

// Fields that are drawn as bars, not as numbers.
constexpr int SHARE_BAR_FIELD = 160;  // today's volume compared with the previous day's
constexpr int CHANGE_BAR_FIELD = 161;

// Column numbers that are not quote fields. From FIRST_OWN_TEXT on, a column shows a text that the table makes itself;
// from FIRST_OWN_FIGURE on, a number.
constexpr int FIRST_OWN_TEXT = 5000;
constexpr int FIRST_OWN_FIGURE = 5100;

struct QuoteCellOptions {
    bool showsTriangles = true;   // puts a triangle in front of a price change, instead of its sign
    bool showsStateMarks = true;  // shows marks for the trading state behind the last price
    bool showsSymbolCode = true;  // shows the code behind the name
    bool alignsNames = false;     // makes names of two characters as wide as those of three
};

struct QuoteCell {
    enum class Mark : char { None, Up, Down, Even, Letter };

    int field = 0;
    int value = NO_VALUE;
    CString text = {};
    COLORREF color = 0;
    std::optional<COLORREF> ground = {};  // background colour, set only for a price at the day's limit

    // True: the cell leaves room for `mark`, an arrow or letter behind a price, or a triangle in front of a change.
    bool hasMarkPlace = false;
    Mark mark = Mark::None;
    char markLetter = 0;
    COLORREF markColor = 0;

    bool operator==(const QuoteCell&) const = default;
};

// Computes the cell for a field of a symbol. Without a record or a quote, only code and name have a text; other fields
// show "--".
QuoteCell MakeQuoteCell(cstr id, const CStockKey* symbol, int field, const CColorSet& colors,
                        const QuoteCellOptions& options = {});

// QuoteCellStyle: the colours and fonts for all cells of one paint.
struct QuoteCellStyle {
    const CColorSet& colors;
    const CFontRef& textFont;
    const CFontRef& digitFont;
};

// QuoteCellState: whether a cell flashes, and the scale of its bar.
struct QuoteCellState {
    bool isFlashing = false;  // the value has just changed; the user's settings say how this is shown
    int barScale = 0;         // for fields drawn as bars: the value at which the bar fills the whole cell
};

// DrawQuoteCell draws a cell on the background of its row, which the caller must have painted. It changes the font,
// text colour and background mode of `dc`.
void DrawQuoteCell(CDC& dc, const CRect& rect, const QuoteCell& cell, const QuoteCellStyle& style,
                   QuoteCellState state = {});
int MeasureQuoteCell(const QuoteCell& cell, const QuoteCellStyle& style);  // the column width that this cell needs

// GetShownField returns the field whose value a cell for `field` shows. During an auction, this is the field of the
// simulated match.
int GetShownField(const CStockKey& symbol, int field);

bool IsNameField(int field);  // true for the code and all kinds of names
bool IsTextField(int field);  // true for fields that are left-aligned, in the font for texts
bool IsChangeField(int field);
bool IsScaledBarField(int field);
