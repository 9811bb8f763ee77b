/*
 * Declares a modeless dialog that its owner drives: GetRanges supplies an input for the analysis,
 * ShowFigures displays the outcome, and the button calls back the function given to Create.
 */
#pragma once

#include "platform/dialogs/XTResizeDialog.h"
#include "trade/strategy/analysis/AnaList.h"
#include "trade/strategy/analysis/RangesSpin.h"

// The main figures of an analysed combination, and the field for the expected move of the index.
class CStrategySummary : public CXTResizeDialog {
public:
    static constexpr UINT ID_FIGURES = 26089;

    bool Create(CWnd& parent, std::function<void()> recalculate);

    // Falls back on the last ranges when the field yields no value.
    double GetRanges() { return m_ranges.TakeRanges(false).value_or(m_ranges.GetLastRanges()); }
    void ShowFigures(const CAnaList& model);
    int GetIdealHeight() const { return m_idealHeight; }

protected:
    // Enter and Esc would otherwise close the dialog.
    void OnOK() override {}
    void OnCancel() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnRangesTyped() { m_ranges.OnTyped(); }
    void OnRecalculate() { m_recalculate(); }
    // TRUE makes the list view reject the change, so rows can't be selected.
    void OnSelecting(NMHDR*, LRESULT* refuses) { *refuses = TRUE; }

    const CHeldQuote m_index{INDEX_OPTIONS_ID};
    CRangesSpin m_ranges;
    std::function<void()> m_recalculate;
    int m_idealHeight = 0;
};
