// Cells of quote tables: a field of a symbol. MakeQuoteCell works it out when the data change; DrawQuoteCell only
// draws.
#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

class CColorSet;
class CDC;
class CFontRef;
class CStockKey;

// Fields that are drawn as bars
constexpr int SHARE_BAR_FIELD = 160;  // today's volume against the last day's
constexpr int CHANGE_BAR_FIELD = 161;

// Columns that are no quote fields: an owner numbers its texts from the first of these, its figures from the second.
constexpr int FIRST_OWN_TEXT = 5000;
constexpr int FIRST_OWN_FIGURE = 5100;

struct QuoteCellOptions {
    bool showsTriangles = true;   // before a change, in place of its sign
    bool showsStateMarks = true;  // behind the last price
    bool showsSymbolCode = true;  // behind the name
    bool alignsNames = false;     // names of two characters are as wide as those of three
};

struct QuoteCell {
    enum class Mark : char { None, Up, Down, Even, Letter };

    int field = 0;
    int value = NO_VALUE;
    CString text = {};
    COLORREF color = 0;
    std::optional<COLORREF> ground = {};  // the box of a price at its limit

    // An arrow or letter behind a price, a triangle before a change
    bool hasMarkPlace = false;
    Mark mark = Mark::None;
    char markLetter = 0;
    COLORREF markColor = 0;

    bool operator==(const QuoteCell&) const = default;
};

// Without a record or a quote, every field but code and name is "--".
QuoteCell MakeQuoteCell(cstr id, const CStockKey* symbol, int field, const CColorSet& colors,
                        const QuoteCellOptions& options = {});

// QuoteCellStyle: shared by the cells of one paint.
struct QuoteCellStyle {
    const CColorSet& colors;
    const CFontRef& textFont;
    const CFontRef& digitFont;
};

// QuoteCellState: extras of a single cell.
struct QuoteCellState {
    bool isFlashing = false;  // the value has just changed; shown as the user's parameters say
    int barScale = 0;         // for fields drawn as bars: the value that fills the cell
};

// Leaves the ground to the caller. It may change the font, text colour and background mode of `dc`.
void DrawQuoteCell(CDC& dc, const CRect& rect, const QuoteCell& cell, const QuoteCellStyle& style,
                   QuoteCellState state = {});
int MeasureQuoteCell(const QuoteCell& cell, const QuoteCellStyle& style);  // width of a column that holds the cell

// The field whose value a column shows now: during an auction that of the simulated match.
int GetShownField(const CStockKey& symbol, int field);

bool IsNameField(int field);  // the code, or one of the names
bool IsTextField(int field);  // stands left, in the text font
bool IsChangeField(int field);
bool IsScaledBarField(int field);
