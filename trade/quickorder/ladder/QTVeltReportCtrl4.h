#pragma once

#include "platform/windows/Seen.h"
#include "platform/windows/Wnd.h"
#include "trade/quickorder/ladder/Ladder.h"

#include <chrono>

class CDC;

// Paints a ladder, scrolls it, and tells what is clicked. A click means the price that was on the screen when its
// first press came, however the ladder has moved since.
class CQTVeltReportCtrl4 : public CWnd {
public:
    enum class Gesture { Trade, Cancel };

    // A listener may serve messages, and so delete the grid before it returns.
    struct Listener {
        virtual void OnCellClicked(Gesture gesture, int column, int price) = 0;  // a price or MARKET_PRICE
        virtual void OnPricePressed(int price) = 0;
        virtual void OnScrolling() = 0;         // called before the user moves the rows
        virtual bool OnWheel(int notches) = 0;  // true: the wheel was for something else than the rows

    protected:
        ~Listener() = default;
    };

    // Scaled; 0 or less: none.
    struct MarketPrices {
        int last = 0, bid = 0, ask = 0;

        bool operator==(const MarketPrices&) const = default;
    };

    CQTVeltReportCtrl4(CLadder& ladder, const CQTModeData4& settings, Listener& listener);

    void Relayout();  // call after a change of the settings
    void Refresh();   // call after a change of the ladder
    void Reset();     // call for another symbol: nothing can be clicked until it has been painted

    int GetRowHeight() const;
    int GetColumnLeft(int column) const { return m_columnEdges[column]; }  // a hidden column has no width

    int GetAimedKeyPrice(char side) const;           // price for the key that is being handled; 0: none
    bool ShowPrice(int price);                       // true: the price was in sight when that key was pressed
    CRect FindCell(int price, int column) const;     // the cell as painted; empty when it is not on the screen
    bool ActsAt(CPoint screen, UINT message) const;  // false: a press there only fills the price field

    // The symbol that was shown when the press or key being handled was aimed.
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
        bool operator==(const Rows& other) const  // the same prices in the same places
        {
            return std::ranges::equal(*this, other, {}, &CQuickTradeRec3::price, &CQuickTradeRec3::price);
        }
    };

    struct Press {
        Hit hit;
        bool isLeft = true;
        bool isTaken = false;  // a double click counts if its first press did
        bool actsOnRelease = false;
    };

    struct PressedCell {
        int price, column;
        Clock::time_point until;
        bool isMissed = false;  // nothing was sent: the price had only just come there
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

    // Drawing, in this order
    void DrawHeader(CDC& dc) const;
    void DrawCell(CDC& dc, int place, int column) const;
    void DrawLongText(CDC& dc, cstr text, const CRect& face) const;
    void DrawHover(CDC& dc) const;

    CLadder& m_ladder;
    const CQTModeData4& m_settings;
    Listener& m_listener;
    std::array<int, LadderColumn::Count + 1> m_columnEdges{};

    CSeen<Rows> m_rows;            // as painted
    CSeen<CString> m_symbol;       // as painted
    CSeen<int> m_lastPrice;        // as painted, or the price that stands in for a missing one; keys order from there
    CSeen<MarketPrices> m_market;  // as painted

    std::optional<Press> m_press;  // the last press, also when it is over: a double click starts with it
    std::vector<PressedCell> m_pressedCells;
    std::optional<CPoint> m_pointer;
};
