#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"
#include "ui/style/Colors.h"

class CWnd;

// The colours of the current style, for a main frame and all windows in it.
class CColorSet {
public:
    static constexpr int STYLE_BLACK = 0;
    static constexpr int STYLE_WHITE = 2;
    static constexpr int SERIES_COLOR_COUNT = 25;

    // Sets the style that the user has chosen. An unknown number means black.
    void ApplyStyle(int style);
    int GetSelectedStyle() const { return m_selectedStyle; }
    // Uses another style as long as a work-space needs it; nullopt: the user's own again.
    void SetStyleOverride(std::optional<int> style);
    int GetStyle() const { return m_overrideStyle.value_or(m_selectedStyle); }

    // The colour with this number, see Colors.h. Black if there is none.
    COLORREF GetColor(int number) const { return GetStyleColor(number, GetStyle()); }
    static COLORREF GetStyleColor(int number, int style);
    // The colour for a rise or a fall. The user can exchange `up` and `down`, or choose colours of his own.
    static COLORREF OfTrend(bool isUp, COLORREF up, COLORREF down);

    // The colour of the n-th overlay or compared symbol, counted from 0.
    COLORREF GetSeriesColor(int series) const;

    // The colour that the user has chosen for a quote field; nullopt: none.
    std::optional<COLORREF> GetFieldColor(int field) const;
    // The colour for symbol names of a colour class; 0 or less: the symbol has no class.
    COLORREF GetSymbolClassColor(int colorClass) const;

    // `chosen`, or the text colour if `chosen` can't be read on `ground`.
    COLORREF ReadableOn(COLORREF ground, COLORREF chosen) const;

    // The colours of the style as CSS, for web pages.
    const CString& GetCSSText() const;

    // The ids of mouse cursors that are visible on the background of the style.
    UINT GetCursorID() const;
    UINT GetAltCursorID() const;
    // returns the cursor id of the first drawing tool; those of the other tools follow it
    UINT GetCursorBaseID() const;

    // The 8 x 8 colours of palette 0, 1 or 2, row by row.
    static const std::vector<COLORREF>& GetPalette(int index);

private:
    int m_selectedStyle = STYLE_BLACK;
    std::optional<int> m_overrideStyle;
};

// False: the resources have no colours, and every colour is black.
bool LoadColorSets();

// A window that has the colours for all windows in it.
class IColorSetHost {
public:
    virtual CColorSet* GetColorSet() = 0;

protected:
    ~IColorSetHost() = default;
};

// The colours of the nearest IColorSetHost among the window, its parents and its owners. Without one, those of the
// black style. Never null.
CColorSet* GetFrameColorSet(CWnd* window);
