#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"
#include "ui/style/Colors.h"

class CWnd;

// The colours of one style, as a main frame and the windows in it draw with them.
class CColorSet {
public:
    static constexpr int STYLE_BLACK = 0;
    static constexpr int STYLE_WHITE = 2;
    static constexpr int SERIES_COLOR_COUNT = 25;

    // The style that the user chose; one that does not exist is taken as black.
    void ApplyStyle(int style);
    int GetSelectedStyle() const { return m_selectedStyle; }
    // Forces a style: some work-spaces are black or white while they are shown.
    void SetStyleOverride(std::optional<int> style);
    int GetStyle() const { return m_overrideStyle.value_or(m_selectedStyle); }

    // The colour with that number; black for a number that has none.
    COLORREF GetColor(int number) const { return GetStyleColor(number, GetStyle()); }
    static COLORREF GetStyleColor(int number, int style);
    // Of the colours of a rise and a fall, the one in which the user has the trend shown; or a colour of his own.
    static COLORREF OfTrend(bool isUp, COLORREF up, COLORREF down);

    // The colour of an overlay or a compared symbol, counted from 0.
    COLORREF GetSeriesColor(int series) const;

    // The user's choice for a quote field; nullopt: none.
    std::optional<COLORREF> GetFieldColor(int field) const;
    // The colour for names of a colour class; 0 or less: no class.
    COLORREF GetSymbolClassColor(int colorClass) const;

    // The user's colour, unless it cannot be read on `ground`: then the colour of texts.
    COLORREF ReadableOn(COLORREF ground, COLORREF chosen) const;

    // The style as CSS, for web views.
    const CString& GetCSSText() const;

    // Cursors that stand out against the selected style.
    UINT GetCursorID() const;
    UINT GetAltCursorID() const;
    UINT GetCursorBaseID() const;  // cursor of the first drawing tool

    // The 8 x 8 colours of palette 0, 1 or 2, row by row.
    static const std::vector<COLORREF>& GetPalette(int index);

private:
    int m_selectedStyle = STYLE_BLACK;
    std::optional<int> m_overrideStyle;
};

// False when the resources hold no colours; every colour is black then.
bool LoadColorSets();

// A window whose descendants draw with its colours.
class IColorSetHost {
public:
    virtual CColorSet* GetColorSet() = 0;

protected:
    ~IColorSetHost() = default;
};

// The colour set of the nearest host among the window, its parents and owners; without a host, the black style. Never
// null.
CColorSet* GetFrameColorSet(CWnd* window);
