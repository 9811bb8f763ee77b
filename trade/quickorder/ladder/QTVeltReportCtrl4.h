#pragma once

#include "platform/windows/Seen.h"
#include "platform/windows/Wnd.h"
#include "trade/quickorder/ladder/Ladder.h"

#include <chrono>

class CDC;

// Paints a ladder, scrolls it, and reports clicks. A click always means the price that was visible when the mouse
// button was pressed, even if the ladder has moved since.
class CQTVeltReportCtrl4 : public CWnd {
public:
    enum class Gesture { Trade, Cancel };

    // Receives the grid's events. Its functions may serve messages, so the grid may be deleted when they return.
    struct Listener {
        // `price`: that of the clicked row, or MARKET_PRICE
        virtual void OnCellClicked(Gesture gesture, int column, int price) = 0;
        virtual void OnPricePressed(int price) = 0;
        virtual void OnScrolling() = 0;  // called before the user moves the rows
        // True: the listener has used the turn of the wheel, so the rows don't scroll.
        virtual bool OnWheel(int notches) = 0;

    protected:
        ~Listener() = default;
    };

    // Last price, best bid and best ask, as scaled integers. 0 or less: there is none.
    struct MarketPrices {
        int last = 0, bid = 0, ask = 0;

        bool operator==(const MarketPrices&) const = default;
    };

    CQTVeltReportCtrl4(CLadder& ladder, const CQTModeData4& settings, Listener& listener);

    void Relayout();  // fits columns and rows to the window and the settings
    void Refresh();   // repaints the ladder after a change
    void Reset();     // forgets what was painted; clicks are ignored until the new rows have been painted

    int GetRowHeight() const;
    int GetColumnLeft(int column) const { return m_columnEdges[column]; }  // a hidden column has no width

    int GetAimedKeyPrice(char side) const;  // price at which the key being handled buys or sells; 0: none
    // True if the user could see the price when he pressed the key; otherwise scrolls it into view.
    bool ShowPrice(int price);
    CRect FindCell(int price, int column) const;  // the cell as painted last; empty if it isn't visible

    // Returns the symbol that was shown when the user aimed the press or key being handled.
    const CString& GetAimedSymbol() const { return m_symbol.GetAimed(); }
    MarketPrices GetAimedMarket() const
    {
        return {m_market.GetAimed(&MarketPrices::last), m_market.GetAimed(&MarketPrices::bid),
                m_market.GetAimed(&MarketPrices::ask)};
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    using Clock = std::chrono::steady_clock;

    struct Hit {
        int place = 0, column = 0, price = 0;
        bool isMarked = false;

        bool IsSameCell(const Hit& other) const { return place == other.place && column == other.column; }
    };

    struct Rows : std::vector<CQuickTradeRec3> {
        bool operator==(const Rows& other) const  // compares only the prices: true if each row still has the same one
        {
            return std::ranges::equal(*this, other, {}, &CQuickTradeRec3::price, &CQuickTradeRec3::price);
        }
    };

    struct Press {
        Hit hit;
        bool isLeft = true;
        bool isTaken = false;  // true: the press had an effect, so a second one completes a double click
        bool actsOnRelease = false;
    };

    struct PressedCell {
        int price, column;
        Clock::time_point until;
        bool isMissed = false;  // the press was ignored, because the price had only just moved there
    };

    // Messages
    void OnPaint();
    void OnSize(UINT, int, int) { Relayout(); }
    void OnFocusChanged(CWnd*);
    void OnButtonDown(UINT flags, CPoint point);
    void OnButtonUp(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave();
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screen);
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    void OnTimer(UINT_PTR id);

    void ScrollTo(int topRow);
    void TakeMarket();
    const Rows& GetPainted() const { return m_rows.Get(); }
    std::optional<Hit> HitTest(CPoint point) const { return HitTest(point, GetPainted()); }
    std::optional<Hit> HitTest(CPoint point, const Rows& rows) const;
    bool Acts(const Hit& hit, bool isLeft, bool isSecondPress) const;
    std::vector<int> GetTargetPrices(const Hit& hit) const;
    void ShowPressed(const std::vector<int>& prices, int column, bool isMissed = false);
    CRect GetCellRect(int place, int column) const;

    // Functions that draw the parts of the ladder, in the order in which they are called.
    void DrawHeader(CDC& dc) const;
    void DrawCell(CDC& dc, int place, int column) const;
    void DrawLongText(CDC& dc, cstr text, const CRect& face) const;
    void DrawHover(CDC& dc) const;

    CLadder& m_ladder;
    const CQTModeData4& m_settings;
    Listener& m_listener;
    std::array<int, LadderColumn::Count + 1> m_columnEdges{};

    CSeen<Rows> m_rows;       // the painted rows; a click applies to those that the user saw when he clicked
    CSeen<CString> m_symbol;  // the id of the painted symbol; knows which one the user saw when he clicked
    // The last price as painted; before the first trade, the reference price. The order keys count from it.
    CSeen<int> m_lastPrice;
    // the last price, bid and ask as painted; knows which ones the user saw when he clicked
    CSeen<MarketPrices> m_market;

    std::optional<Press> m_press;  // the last press; it is kept after the release, because a double click may follow
    std::vector<PressedCell> m_pressedCells;
    std::optional<CPoint> m_pointer;
};
