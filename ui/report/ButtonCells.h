#pragma once

#include "ui/report/VeltBaseRecItem.h"

// CArgs: one button in a cell.
struct CArgs {
    UINT command = 0;
    CString text;
    bool enabled = true;
};

using CActionArgs = std::vector<CArgs>;

// A cell of a CVeltReportCtrl with buttons side by side. A click sends VELT_NM_BUTTON.
class CVeltRecItemButton : public CVeltBaseRecItem {
public:
    explicit CVeltRecItemButton(CActionArgs actions)
        : m_actions(std::move(actions))
    {
    }

    CActionArgs& GetActions() { return m_actions; }

    int GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const override;

protected:
    virtual void DrawButton(CDC& dc, const CRect& face, const CArgs& action) const;

    void DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics) override;
    void OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell) override;

private:
    int GetCount() const { return static_cast<int>(m_actions.size()); }
    CRect GetButtonRect(const CRect& cell, int index) const { return GetPart(cell, index, GetCount()).Deflated(1, 1); }

    CActionArgs m_actions;
};

struct CVeltRecItemSingleButton : CVeltRecItemButton {
    CVeltRecItemSingleButton(cstr text, UINT command)
        : CVeltRecItemButton({{command, text}})
    {
    }
};

// These names are used for buttons with a text. They are the same types, because every button can have a text.
using CTextArgs = CArgs;
using CActionTextArgs = CActionArgs;
using CVeltRecItemButtonText = CVeltRecItemButton;
