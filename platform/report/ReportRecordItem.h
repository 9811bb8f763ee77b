#pragma once

#include "platform/controls/ControlLook.h"
#include "platform/core/Calendar.h"
#include "platform/core/Object.h"

#include <vector>

class CXTPReportColumn;
class CXTPReportControl;
class CXTPReportRecordItem;
class CXTPReportRow;

// XTP_REPORTRECORDITEM_ARGS: names a cell of a report.
struct XTP_REPORTRECORDITEM_ARGS {
    CXTPReportControl* pControl = nullptr;
    CXTPReportRow* pRow = nullptr;
    CXTPReportColumn* pColumn = nullptr;
    CXTPReportRecordItem* pItem = nullptr;  // the cell's content; null if the record has none for this column
    CRect rcItem;                           // the cell's rectangle, without the indent of a tree
};

struct XTP_REPORTRECORDITEM_DRAWARGS : XTP_REPORTRECORDITEM_ARGS {
    CDC* pDC = nullptr;
};

struct XTP_REPORTRECORDITEM_CLICKARGS : XTP_REPORTRECORDITEM_ARGS {
    CPoint ptClient;
};

// How a cell is to look. First its item, then the record and then the report may change these values.
struct XTP_REPORTRECORDITEM_METRICS {
    CString strText;
    CFont font;
    COLORREF clrForeground = 0;
    COLORREF clrBackground = CLR_NONE;  // CLR_NONE: the background of the row
    UINT nColumnAlignment = DT_LEFT;
};

// CXTPReportHyperlink: a part of a cell's text that can be clicked. `begin` and `length` count bytes.
struct CXTPReportHyperlink {
    int begin = 0;
    int length = 0;
};

// CXTPReportRecordItem: a cell with a text, maybe with a check box before it and links in it.
class CXTPReportRecordItem : public CObject {
public:
    virtual CString GetCaption(const CXTPReportColumn* /*column*/ = nullptr) const { return m_caption; }
    void SetCaption(cstr caption) { m_caption = caption; }
    cstr GetFormatString() const { return m_format; }
    void SetFormatString(cstr format) { m_format = format; }
    DWORD_PTR GetItemData() const { return m_data; }
    void SetItemData(DWORD_PTR data) { m_data = data; }
    cstr GetTooltip() const { return m_tooltip; }
    void SetTooltip(cstr tooltip) { m_tooltip = tooltip; }

    void SetTextColor(COLORREF color) { m_textColor = color; }  // CLR_DEFAULT: the report's text colour
    void SetBackgroundColor(COLORREF color) { m_backgroundColor = color; }
    void SetBold(bool bold = true) { m_bold = bold; }

    bool HasCheckbox() const { return m_hasCheckbox; }
    void HasCheckbox(bool has) { m_hasCheckbox = has; }
    virtual bool IsChecked() const { return m_checked; }
    virtual void SetChecked(bool checked) { m_checked = checked; }
    bool IsEditable() const { return m_editable; }  // true: the user can type here, if the column can be edited, too
    void SetEditable(bool editable) { m_editable = editable; }

    void AddHyperlink(CXTPReportHyperlink link) { m_links.push_back(link); }
    void RemoveAllHyperlinks() { m_links.clear(); }
    int GetHyperlinksCount() const { return static_cast<int>(m_links.size()); }
    int HitTestHyperlink(const CRect& cell, const XTP_REPORTRECORDITEM_METRICS& metrics,
                         CPoint point) const;  // returns the index of the link at `point`; -1: there is none

    // Negative when this item sorts before `other`.
    virtual int Compare(const CXTPReportColumn* column, const CXTPReportRecordItem* other) const;

    // Called for each cell at each paint, to change how it looks.
    virtual void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics);
    virtual void Draw(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics);
    virtual void OnDrawCaption(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics);
    virtual int GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const;

    // Switches the check box, follows a link or starts editing. The owner gets NM_CLICK afterwards.
    virtual void OnClick(XTP_REPORTRECORDITEM_CLICKARGS* args);
    // Takes what the user typed; false refuses it.
    virtual bool OnEditChanged(const XTP_REPORTRECORDITEM_ARGS& args, cstr text);

protected:
    CRect GetTextRect(CRect cell) const;

private:
    CRect GetLinkRect(const CRect& cell, const XTP_REPORTRECORDITEM_METRICS& metrics, CXTPReportHyperlink link) const;

    CString m_caption;
    CString m_format;
    CString m_tooltip;
    std::vector<CXTPReportHyperlink> m_links;
    DWORD_PTR m_data = 0;
    COLORREF m_textColor = CLR_DEFAULT;
    COLORREF m_backgroundColor = CLR_DEFAULT;
    bool m_bold = false;
    bool m_hasCheckbox = false;
    bool m_checked = false;
    bool m_editable = false;
};

class CXTPReportRecordItemText : public CXTPReportRecordItem {
public:
    explicit CXTPReportRecordItemText(cstr text = "") { SetCaption(text); }

    CString GetValue() const { return GetCaption(); }
    void SetValue(cstr text) { SetCaption(text); }
};

// CXTPReportRecordItemNumber: `format` is printf's for one double. A caption that is set shows in place of the number,
// but the column still sorts by the number.
class CXTPReportRecordItemNumber : public CXTPReportRecordItem {
public:
    explicit CXTPReportRecordItemNumber(double value = 0, cstr format = "%.0f");

    double GetValue() const { return m_value; }
    void SetValue(double value) { m_value = value; }

    CString GetCaption(const CXTPReportColumn* column = nullptr) const override;
    int Compare(const CXTPReportColumn* column, const CXTPReportRecordItem* other) const override;
    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;
    bool OnEditChanged(const XTP_REPORTRECORDITEM_ARGS& args, cstr text) override;

private:
    double m_value;
};

// CXTPReportRecordItemDateTime: `format` has the placeholders of CTime::Format.
class CXTPReportRecordItemDateTime : public CXTPReportRecordItem {
public:
    explicit CXTPReportRecordItemDateTime(CTime value = CTime(), cstr format = "%Y/%m/%d %H:%M:%S");

    CTime GetValue() const { return m_value; }
    void SetValue(CTime value) { m_value = value; }

    CString GetCaption(const CXTPReportColumn* = nullptr) const override { return m_value.Format(GetFormatString()); }
    int Compare(const CXTPReportColumn* column, const CXTPReportRecordItem* other) const override;

private:
    CTime m_value;
};
