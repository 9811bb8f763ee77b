#pragma once

#include "platform/report/ReportColumn.h"

class CXTPReportControl;

// The head of a report. A click sorts, a dragged edge sizes a column, a dragged title moves it.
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
    // Sorts by the column, or turns the order round, and tells XTP_NM_REPORT_SORTORDERCHANGED.
    virtual void OnColumnClick(CXTPReportColumn& column);

    // The mouse, as the control hands it on
    CXTPReportColumn* DividerAt(CPoint point) const;  // the column that ends there
    void OnPress(CPoint point);
    void OnMove(CPoint point);
    void OnRelease(CPoint point);

protected:
    bool IsHot(const CXTPReportColumn* column) const { return column == m_hot; }

    CXTPReportControl& m_control;

private:
    CXTPReportColumn* TitleAt(CPoint point) const;

    bool m_allowsReorder = true;
    const CXTPReportColumn* m_hot = nullptr;  // compared, never read
    int m_pressed = -1;                       // places of columns, while the control has the capture
    int m_sized = -1;
};
