// Objects that change one setting of a device context, and put the old one back at the end of the scope:
//     const ScopedPen pen(dc, {PS_DOT, 1, colors.grid});
#pragma once

#include "platform/drawing/DC.h"

template <class Value, Value (CDC::*set)(Value)>
class [[nodiscard]] ScopedSetting {
public:
    ScopedSetting(CDC& dc, Value value)
        : m_dc(dc)
        , m_old((dc.*set)(value))
    {
    }
    ScopedSetting(const ScopedSetting&) = delete;
    ScopedSetting& operator=(const ScopedSetting&) = delete;
    ~ScopedSetting() { (m_dc.*set)(m_old); }

private:
    CDC& m_dc;
    Value m_old;
};

using ScopedPen = ScopedSetting<CPen, &CDC::SetPen>;
using ScopedBrush = ScopedSetting<CBrush, &CDC::SetBrush>;
using ScopedFont = ScopedSetting<CFont, &CDC::SetFont>;
using CColorText = ScopedSetting<COLORREF, &CDC::SetTextColor>;
using CColorBk = ScopedSetting<COLORREF, &CDC::SetBkColor>;
using CBkMode = ScopedSetting<int, &CDC::SetBkMode>;
using ScopedROP2 = ScopedSetting<int, &CDC::SetROP2>;
using ScopedTextAlign = ScopedSetting<UINT, &CDC::SetTextAlign>;
using ScopedSmoothing = ScopedSetting<bool, &CDC::SetSmoothing>;

// Restores everything at the end of the scope: tools, modes, mapping and clipping.
class [[nodiscard]] ScopedState {
public:
    explicit ScopedState(CDC& dc)
        : m_dc(dc)
        , m_saved(dc.SaveDC())
    {
    }
    ScopedState(const ScopedState&) = delete;
    ScopedState& operator=(const ScopedState&) = delete;
    ~ScopedState() { m_dc.RestoreDC(m_saved); }

private:
    CDC& m_dc;
    int m_saved;
};

// Draws only inside a rectangle, and restores everything at the end of the scope.
class [[nodiscard]] ScopedClip : public ScopedState {
public:
    ScopedClip(CDC& dc, const CRect& rect)
        : ScopedState(dc)
    {
        dc.IntersectClipRect(rect);
    }
};
