#pragma once

#include "platform/windows/Wnd.h"

class CFontSize;
class CHtmlViewWnd;
class CStockKey;

constexpr int QUICK_WATCH_KIND = 27;  // number of the tick pane's view that shows a company's profile
// number of the profile page's address in the menu configuration; the address takes symbol, type and sub-type
constexpr int PROFILE_URL_TYPE = 8;

// One line with a symbol's name and, unless they are left out, the main figures of its quote.
class CBaseAttrWnd : public CWnd {
public:
    enum class Figures { Shown, Hidden };

    static int GetHeight(const CFontSize& font);

    // `symbol` and `font` belong to the owner, who repaints the strip when either changes.
    CBaseAttrWnd(const std::unique_ptr<CStockKey>& symbol, const CFontSize& font, Figures figures = Figures::Shown)
        : m_symbol(symbol)
        , m_font(font)
        , m_figures(figures)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHover(false); }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);

    CRect GetSymbolCellRect() const;  // where the symbol's name stands; empty without a symbol
    void SetHover(bool isOver);

    const std::unique_ptr<CStockKey>& m_symbol;
    const CFontSize& m_font;
    const Figures m_figures;
    bool m_isHover = false;
};

// Shows the overview that the quote service keeps for `symbol`, or a notice when it has none for this type of symbol.
void ShowBaseAttrHtml(CHtmlViewWnd& view, CStockKey* symbol);
