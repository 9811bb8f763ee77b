#pragma once

#include "platform/core/Geometry.h"
#include "platform/drawing/Font.h"

class CColorSet;
class CDC;
class CStockKey;
class CWnd;
struct TOOLINFO;

// The start of a title or legend: a symbol's name between its trading state and its alert mark.
class CSymbolLabel {
public:
    CSymbolLabel() = default;
    // The label stands at the left of `row`. `symbol` may be null.
    CSymbolLabel(cstr id, const CStockKey* symbol, cstr name, const CFont& font, const CRect& row);

    int GetRight() const { return m_alertMark.right; }
    CRect GetNameRect() const { return m_nameRect; }
    bool GetTip(const CWnd& window, CPoint point, TOOLINFO* info) const;
    void Draw(CWnd& window, CDC& dc, const CColorSet& colors, COLORREF color, bool isUnderlined = false) const;

private:
    CString m_id, m_name;
    CFont m_font;
    int m_state = 0, m_deferredMatch = 0;
    CRect m_statusMark, m_nameRect, m_alertMark;
};
