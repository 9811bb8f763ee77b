#pragma once

#include "market/RelatedSymbols.h"
#include "market/symbolbox/SymbolEditToolBar.h"
#include "platform/controls/ToolTipCtrl.h"

class CTickPaneWnd;

// The top of a tick pane: the symbol's name, which turns into a symbol box when the mouse rests on it, the menu
// button, and below them the groups that the symbol belongs to.
class CTickTitleWnd : public CWnd {
public:
    explicit CTickTitleWnd(CTickPaneWnd& pane)
        : m_pane(pane)
    {
    }

    void Reload();                // updates the title after a change of symbol, settings or fonts
    int GetNeededHeight() const;  // 0: the settings show no part of the title

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Link {
        enum Kind { Symbol, MenuButton, Group };

        Kind kind;
        CRect rect;
        CString id{};
        CString text{};
    };

    // Messages
    void OnPaint();
    void OnSize() { PlaceLinks(); }
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnTimer(UINT_PTR id);
    void OnSymbolBoxDue();
    void OnSymbolTyped();

    int GetTitleHeight() const;
    int GetGroupsHeight() const;
    void PlaceLinks();
    void DrawLink(CDC& dc, const Link& link, bool isHot);
    int HitTest(CPoint point) const;  // the index of the link at `point`; -1: none
    void SetHotLink(int index);
    bool IsOverSymbol() const { return m_hotLink >= 0 && m_links[m_hotLink].kind == Link::Symbol; }
    CPoint ScreenPointBelow(const Link& link) const;
    void HideSymbolBox();

    CTickPaneWnd& m_pane;
    std::vector<GroupName> m_groups;
    std::vector<Link> m_links;
    int m_hotLink = -1;
    CToolTipCtrl m_tips;
    CVELSymbolEditToolBar m_symbolBox;  // made when first needed
};
