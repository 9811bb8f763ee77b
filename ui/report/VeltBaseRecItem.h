#pragma once

#include "platform/report/ReportRecordItem.h"

// A cell that the user works with. While disabled it is faint and takes no click.
class CVeltBaseRecItem : public CXTPReportRecordItem {
public:
    void Enable(bool enabled) { m_enabled = enabled; }
    bool IsEnabled() const { return m_enabled; }

    void Draw(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) final;
    void OnClick(XTP_REPORTRECORDITEM_CLICKARGS* args) final;

protected:
    virtual void DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics) = 0;
    virtual void OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell) = 0;

    // Repaints and tells the report's parent, which may then delete the report.
    static void Announce(int code, const XTP_REPORTRECORDITEM_CLICKARGS& cell);
    // Rectangle of one of `count` equal parts side by side.
    static CRect GetPart(const CRect& cell, int index, int count);

private:
    bool m_enabled = true;
};
