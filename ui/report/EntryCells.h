// Report cells that the user can tick, choose from or type into.
#pragma once

#include "platform/controls/TypedNumber.h"
#include "protocol/feed/Fields.h"
#include "ui/report/VeltBaseRecItem.h"
#include "ui/report/VeltPicker.h"

// A check box. A click sends VELT_NM_CHOICE.
class CVeltRecItemCheck : public CVeltBaseRecItem {
public:
    explicit CVeltRecItemCheck(bool checked, cstr label = "");

protected:
    void DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics) override;
    void OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell) override;
};

struct CellChoice {
    int value = 0;
    CString text;
};

// CVeltRecItemCombo: a value from a drop-down list. A change sends XTP_NM_REPORT_VALUECHANGED.
class CVeltRecItemCombo : public CVeltBaseRecItem {
public:
    CVeltRecItemCombo(int value, std::vector<CellChoice> choices);

    int GetValue() const { return m_value; }
    void SetValue(int value) { m_value = value; }
    const std::vector<CellChoice>& GetChoices() const { return m_choices; }
    void SetChoices(std::vector<CellChoice> choices) { m_choices = std::move(choices); }

    // returns the text of the chosen value; empty if that is not in the list
    CString GetCaption(const CXTPReportColumn* column = nullptr) const override;
    int GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const override;

protected:
    void DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics) override;
    void OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell) override;

private:
    int m_value;
    std::vector<CellChoice> m_choices;
};

// CVeltRecItemRadio: a value from a list whose choices are all visible. A change sends VELT_NM_CHOICE.
class CVeltRecItemRadio : public CVeltRecItemCombo {
public:
    using CVeltRecItemCombo::CVeltRecItemCombo;

    int GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const override;

protected:
    void DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics) override;
    void OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell) override;

private:
    int GetCount() const { return static_cast<int>(GetChoices().size()); }
};

// A number to type, to step with arrows or to pick from a list. The step is 1, unless the record is a
// CSpinTableProvider. A change sends XTP_NM_REPORT_VALUECHANGED, or VELT_NM_CHOICE for an entry that has a `kind`. An
// invalid text stays visible, and GetProblem tells the reason. GetValue then returns `none`, so that the previous
// number is not used by mistake.
class CVeltRecItemComboSpin : public CVeltBaseRecItem {
public:
    static constexpr double none = NO_DOUBLE;

    explicit CVeltRecItemComboSpin(double value, int mostDecimals = 0);

    double GetValue() const { return m_value; }
    CString GetProblem() const;  // why the typed text is no valid number; empty: it is one
    int GetKind() const { return m_kind; }
    void SetValue(double value);
    void SetKind(int kind, cstr text);  // shows a text instead of a number

    void SetCanZero(bool can) { m_rule.canZero = can; }
    void CanMinus(bool can) { m_rule.canMinus = can; }
    void SetMost(double most) { m_rule.most = most; }
    void EnableCombo(bool enabled) { m_hasList = enabled; }

    CString GetCaption(const CXTPReportColumn* column = nullptr) const override;
    int Compare(const CXTPReportColumn* column, const CXTPReportRecordItem* other) const override;
    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;
    int GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const override;
    bool OnEditChanged(const XTP_REPORTRECORDITEM_ARGS& cell, cstr text) override;

protected:
    void DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics) override;
    void OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell) override;

private:
    bool TakeValue(double value);  // changes the number; false: `value` is not allowed, or the cell already has it
    void Step(const XTP_REPORTRECORDITEM_CLICKARGS& cell, bool up);
    void Pick(const XTP_REPORTRECORDITEM_CLICKARGS& cell);

    bool HasNumber() const { return m_value != none && (m_value != 0 || m_rule.canZero); }

    double m_value;
    NumberRule m_rule;
    CString m_refused;  // the last text typed by the user that was no valid number
    int m_kind = 0;
    bool m_hasList = true;
};
