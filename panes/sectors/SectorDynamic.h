#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "panes/sectors/Bubbles.h"
#include "panes/sectors/SectorTable.h"
#include "ui/tabs/DurezuTabCtrl.h"

class CSectorPaneWnd;

// The bubble chart of the chosen sector's members, or of all sectors. A click on a bubble shows its way through the
// day.
class CSectorDynamic : public CWnd {
public:
    static constexpr UINT ID_TABS = 8526;

    explicit CSectorDynamic(CSectorPaneWnd& pane);

    void Reload(cstr sectorID);  // shows the chart for the chosen sector; empty: shows nothing
    void OnDataNotify(int event, const NyDNotify& notice);
    void OnKey(UINT key);

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT_PTR ROTATION_TIMER = 1001, REFRESH_TIMER = 1002;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize();
    void OnPaint();
    void OnTimer(UINT_PTR id);
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { ShowStatus(nullptr); }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnTabChanged();
    void OnColorSetChanged() { Invalidate(); }

    bool ShowsMembers() const;
    FlowBase GetBase() const;
    void Subscribe();
    void Recompute();
    void StepTab(int step);
    CRect GetBubbleRect(const Bubble& bubble) const;
    bool Covers(const CRect& name, const Bubble& bubble) const;
    const Bubble* HitTest(CPoint point) const;
    CString GetAcrossName() const;
    void ShowStatus(const Bubble* bubble);

    // The steps of drawing, in their order
    void DrawGrid(CDC& dc) const;
    void DrawBubbles(CDC& dc) const;
    void DrawTrail(CDC& dc) const;

    CSectorPaneWnd& m_pane;
    CStockkeyPoolMgr m_pool;
    CSectorMembers m_members;
    std::vector<CString> m_indexIDs;
    std::vector<CString> m_symbolIDs;
    bool m_isRefreshDue = false;

    std::vector<Bubble> m_bubbles;
    double m_wholeTurnover = 0;
    BubbleScale m_scale;
    CString m_selectedID;
    std::vector<FlowPoint> m_trail;

    CDurezuTabCtrl m_tabs;
    CToolTipCtrl m_tips;
};
