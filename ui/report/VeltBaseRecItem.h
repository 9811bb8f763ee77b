#pragma once

#include "platform/report/ReportRecordItem.h"

// The base of cells that the user can change or click. A disabled cell is drawn faint and ignores clicks.
class CVeltBaseRecItem : public CXTPReportRecordItem {
public:
    void Enable(bool enabled) { m_enabled = enabled; }
    bool IsEnabled() const { return m_enabled; }

    void Draw(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) final;
    void OnClick(XTP_REPORTRECORDITEM_CLICKARGS* args) final;

protected:
    virtual void DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics) = 0;
    virtual void OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell) = 0;

    // Repaints the cell and sends `code` to the report's parent, which may then delete the report.
    static void Announce(int code, const XTP_REPORTRECORDITEM_CLICKARGS& cell);
    // The rectangle of part `index`, if the cell is divided into `count` equal parts side by side.
    static CRect GetPart(const CRect& cell, int index, int count);

private:
    bool m_enabled = true;
};
