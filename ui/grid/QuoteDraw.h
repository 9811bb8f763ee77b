#pragma once

#include "ui/grid/Grid.h"
#include "ui/grid/QuoteCell.h"
#include "ui/style/FontSize.h"

#include <chrono>

// A grid with a symbol in each row and a quote field in each column. It stores the cells in view: however often a
// symbol changes, they are computed only once a frame, and only changed ones are painted. An "item" is a row of the
// owner's list; row r of the window shows item GetTopItem() + r.
class CQuoteDraw : public CGrid {
public:
    enum class SortOrder { Ascending, Descending };

    // Makes a column for each field, titled with its name; column widths stay.
    void SetFields(const std::vector<int>& fields);
    int GetField(int column) const { return m_fields.at(column); }
    void SetLook(const CFontSize& font, const QuoteCellOptions& options);
    void SetSortMark(int column, SortOrder order);  // shows the sort mark in the title of `column`; -1: in none
    int GetSortColumn() const { return m_sortColumn; }
    SortOrder GetSortOrder() const { return m_sortOrder; }
    // Lets cells flash when their value changes. Switch this off if whole rows change at once, as in a ranking.
    void EnableFlashes(bool enable) { m_canFlash = enable; }

    void SetTopItem(int item);
    int GetTopItem() const { return m_topItem; }
    void SetCursorItem(int item);  // highlights the row of `item`; -1: none
    int GetCursorItem() const { return m_cursorItem; }
    int HitTestItem(CPoint point) const;  // returns the item at `point`; -1: none

    // ReloadItems computes all rows anew, without flashes. Call it when the items or their order have changed.
    void ReloadItems();
    // updates the item with the next frame; fast enough to be called for each change of its record
    void OnItemChanged(int item);

    // The width that the title and the cells in view need. It only grows, until the fields or the look change.
    int GetNeededWidth(int column) const;

    int GetTextHeight() const override { return m_textFont->GetHeight(); }

protected:
    virtual int GetItemCount() const = 0;
    // Computes the cell for a field of an item, normally by MakeQuoteCell with GetColorSet() and GetCellOptions().
    virtual QuoteCell MakeCell(int item, int field) const = 0;
    // Width at the right of each cell that the owner uses itself.
    virtual int GetReservedWidth(int /*column*/) const { return 0; }
    virtual COLORREF GetRowGround(int row) const;
    virtual void OnNeededWidthGrown() {}  // called when a new value needs a wider column
    // true: the rows keep themselves sorted, so the title of the sorted column is highlighted
    virtual bool SortsItself() const { return true; }

    const QuoteCellOptions& GetCellOptions() const { return m_options; }
    QuoteCellStyle GetCellStyle() const { return {GetColorSet(), *m_textFont, *m_digitFont}; }

    void CalcColumnRects() override;
    void OnColorSetChanged() override;
    void DrawHeaderCell(int column, const CRect& cell, CDC* dc) override;
    void DrawBackground(CDC* dc, const CRect& clip) override;
    void DrawRow(int row, const CRect& rowRect, CDC* dc) override;
    void DrawCell(int row, int column, const CRect& cell, CDC* dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnPaint();
    void OnTimer(UINT_PTR id);  // derived classes must not use timer ids from 9000 on

private:
    using Clock = std::chrono::steady_clock;

    struct KeptCell {
        QuoteCell cell;
        std::optional<Clock::time_point> flashEnd = {};
    };
    struct KeptRow {
        std::vector<KeptCell> cells;
        bool isStale = false;
    };

    bool IsInPlainFullScreen() const;
    KeptRow MakeRow(int item);
    void FillRows();
    void RefreshStaleRows();
    void EndFlashes();
    bool NoteExtent(int column, const QuoteCell& cell);
    void DrawGridLines(CDC& dc, const CRect& cell) const;

    std::vector<int> m_fields;
    QuoteCellOptions m_options;
    const CFontRef* m_textFont = &CFontSize().GetFont(FontKind::Text);
    const CFontRef* m_digitFont = &CFontSize().GetFont(FontKind::BoldDigits);
    int m_sortColumn = -1;
    SortOrder m_sortOrder = SortOrder::Ascending;
    int m_topItem = 0;
    int m_cursorItem = -1;

    std::vector<KeptRow> m_rows;      // rows in view that have an item
    std::vector<int> m_neededWidths;  // for each column, the width that its cells need
    std::vector<int> m_barScales;
    bool m_isRefreshDue = false;
    bool m_isFlashing = false;
    bool m_canFlash = true;
};
