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
        std::optional<ArrowDirection> arrow{};  // drawn in the room of the text
        int gapAfter = 0;
        CRect rect{};

        bool operator==(const Piece&) const = default;
    };

    struct Style {
        int lineColor = 0;  // colour of the symbol's line, which the words then take; 0: there is no line
        bool hasButton = false;
    };

    CQuoteTitle() = default;
    CQuoteTitle(const CTAObj& model, const CStockKey& symbol, const CKChartModeData& settings, const CRect& line,
                Style style);

    CRect GetNameRect() const { return m_pieces.empty() ? CRect() : m_pieces[m_nameIndex].rect; }
    CRect GetAlertMarkRect() const;  // behind the name
    CRect GetButtonRect() const;     // behind the alert mark, if the style has a button
    CRect GetBadgeRect() const { return m_nameIndex > 0 ? m_pieces.front().rect : CRect(); }
    cstr GetBadgeTip() const { return m_badgeTip; }

    void Draw(CDC& dc, bool underlineName) const;

    bool operator==(const CQuoteTitle&) const = default;

private:
    std::vector<Piece> m_pieces;
    int m_nameIndex = 0;
    CString m_badgeTip;
};
