#pragma once

#include "platform/report/ReportColumn.h"

class CXTPReportControl;

// The column titles of a report. A click sorts, a dragged edge sizes a column, a dragged title moves it.
class CXTPReportHeader {
public:
    explicit CXTPReportHeader(CXTPReportControl& control)
        : m_control(control)
    {
    }
    virtual ~CXTPReportHeader() = default;

    void AllowColumnReorder(bool allow) { m_allowsReorder = allow; }

    virtual int GetHeight() const;
    virtual void Draw(CDC& dc, const CRect& rect);
    // Sorts by the column, or reverses the order, and sends XTP_NM_REPORT_SORTORDERCHANGED.
    virtual void OnColumnClick(CXTPReportColumn& column);

    // The report calls these functions when it gets mouse events.
    CXTPReportColumn* DividerAt(CPoint point) const;  // the column whose right edge is at `point`
    void OnPress(CPoint point);
    void OnMove(CPoint point);
    void OnRelease(CPoint point);

protected:
    bool IsHot(const CXTPReportColumn* column) const { return column == m_hot; }

    CXTPReportControl& m_control;

private:
    CXTPReportColumn* TitleAt(CPoint point) const;

    bool m_allowsReorder = true;
    // The column under the mouse; only compared, since it may have been deleted.
    const CXTPReportColumn* m_hot = nullptr;
    // index of the column whose title is pressed; like m_sized, valid only while the report has captured the mouse
    int m_pressed = -1;
    int m_sized = -1;
};
