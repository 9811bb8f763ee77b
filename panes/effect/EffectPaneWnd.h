#pragma once

#include "panekit/framework/SymbolPaneWnd.h"
#include "panes/effect/EffectCompareWnd.h"
#include "panes/effect/PFTimeWnd.h"

namespace EffectCommand {
enum : UINT {
    RemoveCompared = 6134,
    FirstFrequency = 8596,
    LastFrequency = 8601,
    FirstPeriod = 60026,
    LastPeriod = 60035,
    HidePrice = 60074,
    DrawTitle = 60075,
};
}

// The performance pane: the main symbol's quote, the chart, and the bar that sets the period.
class CEffectPaneWnd : public CSymbolPaneWnd {
public:
    // destroys the window first, because the chart still asks for the settings
    ~CEffectPaneWnd() override { DestroyWindow(); }

    CEffectCompareWnd& GetChartWnd() { return m_chart; }
    // AddCompareSymbol and RemoveCompareSymbol show a message when they can't.
    void AddCompareSymbol(cstr id);
    void RemoveCompareSymbol(cstr id);

    void SetTabActive(BOOL active) override;
    void ApplyModeData(CModeData* edited) override;
    void OnFontChanged() override { RecalcLayout(); }
    void OnColorSetChanged() override { RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN); }
    CToolPaneBase* GetToolChild() const override { return &m_chart; }
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override
    {
        return m_name.GetTip(*this, point, info) ? 1 : -1;
    }

protected:
    void SetupSymbol() override;
    int GetRotationSeconds() const override { return Settings().m_rotate ? Settings().m_cycleTime : 0; }
    void PaintBackground(CDC* dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnKeyDown(UINT key);
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { OnMouseMove(0, {-1, -1}); }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnChoice(UINT command);
    void OnUpdateChoice(CCmdUI* item);
    void OnAddCompared();
    void OnRemoveCompared();

    CEffectModeData& Settings() const { return GetSettings<CEffectModeData>(); }
    void RecalcLayout();
    std::optional<CString> AskForCompared();
    void DrawTitleBar(CDC& dc);  // draws the main symbol's name and newest bar; in EffectTitleBar.cpp

    mutable CEffectCompareWnd m_chart{*this};
    CPFTimeWnd m_timeBar;
    CToolTipCtrl m_tips;
    CRect m_titleBar;
    CSymbolLabel m_name;
    bool m_isNameHovered = false;
};
