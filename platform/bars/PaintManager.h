#pragma once

#include "platform/drawing/Theme.h"

#include <optional>

class CDC;

// Draws bars flat, in the theme's colours. A bar with another background colour gets a paint manager of its own.
class CXTPPaintManager {
public:
    struct State {
        bool selected = false;  // the mouse is over the control
        bool pressed = false;
        bool checked = false;
        bool enabled = true;
    };

    virtual ~CXTPPaintManager() = default;

    int GetIconSize() const { return m_iconSize; }
    int GetControlHeight() const { return m_controlHeight; }
    void SetMeasures(int iconSize, int controlHeight);
    const CFont& GetRegularFont() const { return m_font ? *m_font : GetThemeFont(); }
    void SetRegularFont(const CFont& font) { m_font = font; }

    // The colours of the bar. Each one follows the theme until it is set.
    COLORREF GetBarColor() const;
    COLORREF GetControlEditBackColor() const;
    COLORREF GetTextColor(State state) const;
    COLORREF GetIconColor(State state) const;
    void SetBackColor(COLORREF color) { m_backColor = color; }  // background of the bar and of its fields
    void SetTextColor(COLORREF color) { m_textColor = color; }

    virtual void FillCommandBarEntry(CDC* dc, const CRect& bar);
    virtual void DrawRectangle(CDC* dc, const CRect& rect, State state);  // draws the background of a button
    // Draws the field of an edit or combo box. `state.pressed` means that the field has the focus.
    virtual void DrawField(CDC* dc, const CRect& rect, State state);
    virtual void DrawSeparator(CDC* dc, const CRect& gap, bool uprightBar);

private:
    int m_iconSize = Measure::toolIcon;
    int m_controlHeight = Measure::toolButton;
    std::optional<CFont> m_font;
    std::optional<COLORREF> m_backColor, m_textColor;
};

// The paint manager of all bars that have none of their own.
CXTPPaintManager* XTPPaintManager();
