#pragma once

#include "charts/indicators/TitleBar.h"
#include "ui/marks/DrawFunc.h"

class CKChartModeData;
class CStockKey;
class CTAObj;

// The line above a K-line chart: state of trading, name, frequency and the newest bar. Where it is too short, the
// least wanted items are left out.
class CQuoteTitle {
public:
    static constexpr int BUTTON_SIZE = 16;

    struct Piece {
        CString text;
        CFont font;
        COLORREF color = 0;
        std::optional<COLORREF> ground{};
        std::optional<ArrowDirection> arrow{};  // an arrow to draw in the rectangle of the text
        int gapAfter = 0;
        CRect rect{};

        bool operator==(const Piece&) const = default;
    };

    struct Style {
        // colour of the symbol's line, also used for the words of the title; 0: the symbol has no line
        int lineColor = 0;
        bool hasButton = false;
    };

    CQuoteTitle() = default;
    CQuoteTitle(const CTAObj& model, const CStockKey& symbol, const CKChartModeData& settings, const CRect& line,
                Style style);

    CRect GetNameRect() const { return m_pieces.empty() ? CRect() : m_pieces[m_nameIndex].rect; }
    CRect GetAlertMarkRect() const;  // the place for the alert mark, right of the name
    // the place for a button, right of the alert mark; only a style with a button has one
    CRect GetButtonRect() const;
    CRect GetBadgeRect() const { return m_nameIndex > 0 ? m_pieces.front().rect : CRect(); }
    cstr GetBadgeTip() const { return m_badgeTip; }

    void Draw(CDC& dc, bool underlineName) const;

    bool operator==(const CQuoteTitle&) const = default;

private:
    std::vector<Piece> m_pieces;
    int m_nameIndex = 0;
    CString m_badgeTip;
};
