#pragma once

#include "ui/grid/Grid.h"
#include "ui/grid/QuoteCell.h"
#include "ui/style/FontSize.h"

#include <chrono>

// A grid with a symbol in each row and a quote field in each column: heads, stripes, lines, cursor and flashes.
// It keeps the cells in view. However often a symbol is reported, its cells are worked out once a frame, and only
// those that differ are painted.
// "Items" are the owner's rows in the order shown; row r of the window shows item GetTopItem() + r.
class CQuoteDraw : public CGrid {
public:
    enum class SortOrder { Ascending, Descending };

    // Contents and look
    void SetFields(const std::vector<int>& fields);  // a column each, titled by the field; widths stay by place
    int GetField(int column) const { return m_fields.at(column); }
    void SetLook(const CFontSize& font, const QuoteCellOptions& options);
    void SetSortMark(int column, SortOrder order);  // -1: none
    int GetSortColumn() const { return m_sortColumn; }
    SortOrder GetSortOrder() const { return m_sortOrder; }
    void EnableFlashes(bool enable) { m_canFlash = enable; }  // off for rows that change whole

    void SetTopItem(int item);
    int GetTopItem() const { return m_topItem; }
    void SetCursorItem(int item);  // -1: none
    int GetCursorItem() const { return m_cursorItem; }
    int HitTestItem(CPoint point) const;  // -1: none

    // News from the owner
    void ReloadItems();            // the items or their order are others now: no flashes
    void OnItemChanged(int item);  // the item's record has digested an event; costs next to nothing

    // The width that the title and the cells in view need. Only grows until the fields or the look change.
    int GetNeededWidth(int column) const;

    int GetTextHeight() const override { return m_textFont->GetHeight(); }

protected:
    virtual int GetItemCount() const = 0;
    // Usually MakeQuoteCell with GetColorSet() and GetCellOptions().
    virtual QuoteCell MakeCell(int item, int field) const = 0;
    virtual int GetReservedWidth(int /*column*/) const { return 0; }  // for the owner, at the right of the cells
    virtual COLORREF GetRowGround(int row) const;
    virtual void OnNeededWidthGrown() {}               // called after a change of values
    virtual bool SortsItself() const { return true; }  // the head of its sorted column then stands out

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
    void OnTimer(UINT_PTR id);  // uses the ids from 9000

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
    std::vector<int> m_neededWidths;  // by column, like m_barScales
    std::vector<int> m_barScales;
    bool m_isRefreshDue = false;
    bool m_isFlashing = false;
    bool m_canFlash = true;
};
