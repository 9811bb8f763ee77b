#pragma once

#include "platform/controls/ListCtrl.h"
#include "ui/colors/ColorPopup.h"

// A table in which some columns hold colours. A click on a colour, or Space, opens the palette. The parent then gets
// CPN_XT_SELENDOK or CPN_XT_SELENDCANCEL, and can call GetEditedCell.
class CColorListCtrl : public CListCtrl {
public:
    // Results of TextToColor that stand for two colours. The cell shows both, one in each half.
    static constexpr COLORREF WHITE_OR_BLACK = ~0U, RED_OR_GREEN = ~1U, GREEN_OR_RED = ~2U;

    struct Cell {
        int row = 0;
        int column = 0;
    };

    bool SetColorColumn(int column);  // makes the cells of this column hold colours; false: there is no such column
    void SetPalette(std::vector<COLORREF> palette) { m_palette = std::move(palette); }
    std::optional<Cell> GetEditedCell() const { return m_editedCell; }

    virtual bool SetCellColor(int row, int column, COLORREF color);
    virtual std::optional<COLORREF> GetCellColor(int row, int column) const;
    virtual void ShowColorPopup(int row, int column);

protected:
    // The colours that the user can choose for a cell; nullopt: the colour can't be changed.
    virtual std::optional<std::vector<COLORREF>> GetPalette(int row, int column) const;
    virtual std::optional<COLORREF> GetDefaultColor(int /*row*/, int /*column*/) const { return std::nullopt; }
    virtual CString ColorToText(COLORREF color) const;  // returns the text of a cell with this colour, as "RRGGBB"
    virtual COLORREF TextToColor(cstr text) const;

    void DrawCell(CDC& dc, int index, int column, const CRect& cell) override;
    void PreSubclassWindow() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnLButtonDown(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnKillFocus() { m_popup.Cancel(); }

private:
    void OnPopupClosed(std::optional<COLORREF> choice);

    std::set<int> m_colorColumns;
    std::vector<COLORREF> m_palette;
    std::optional<Cell> m_editedCell;
    CMyXTColorPopup m_popup;
};
