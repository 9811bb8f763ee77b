// Cells in which the user ticks, chooses or types.
#pragma once

#include "platform/controls/TypedNumber.h"
#include "protocol/feed/Fields.h"
#include "ui/report/VeltBaseRecItem.h"
#include "ui/report/VeltPicker.h"

// A tick. Tells VELT_NM_CHOICE.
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

// CVeltRecItemCombo: a value out of a list. Tells XTP_NM_REPORT_VALUECHANGED.
class CVeltRecItemCombo : public CVeltBaseRecItem {
public:
    CVeltRecItemCombo(int value, std::vector<CellChoice> choices);

    int GetValue() const { return m_value; }
    void SetValue(int value) { m_value = value; }
    const std::vector<CellChoice>& GetChoices() const { return m_choices; }
    void SetChoices(std::vector<CellChoice> choices) { m_choices = std::move(choices); }

    CString GetCaption(const CXTPReportColumn* column = nullptr) const override;  // empty for a value not in the list
    int GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const override;

protected:
    void DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics) override;
    void OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell) override;

private:
    int m_value;
    std::vector<CellChoice> m_choices;
};

// CVeltRecItemRadio: a value out of a list, with all choices in sight. Tells VELT_NM_CHOICE.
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

// A number to type, step or pick; it steps by one unless its record is a CSpinTableProvider.
// Tells XTP_NM_REPORT_VALUECHANGED; for a picked entry with a kind, VELT_NM_CHOICE.
// What is typed and is no number that it takes stays in sight with its problem, and the value is then `none`: an owner
// that passes it on passes on nothing, never the number from before.
class CVeltRecItemComboSpin : public CVeltBaseRecItem {
public:
    static constexpr double none = NO_DOUBLE;

    explicit CVeltRecItemComboSpin(double value, int mostDecimals = 0);

    double GetValue() const { return m_value; }
    CString GetProblem() const;  // what is wrong with the typed text; empty: it could be read
    int GetKind() const { return m_kind; }
    void SetValue(double value);
    void SetKind(int kind, cstr text);  // shows the text in place of a number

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
    bool TakeValue(double value);  // false: not allowed, or nothing new
    void Step(const XTP_REPORTRECORDITEM_CLICKARGS& cell, bool up);
    void Pick(const XTP_REPORTRECORDITEM_CLICKARGS& cell);

    bool HasNumber() const { return m_value != none && (m_value != 0 || m_rule.canZero); }

    double m_value;
    NumberRule m_rule;
    CString m_refused;  // refused text, as it was typed
    int m_kind = 0;
    bool m_hasList = true;
};
