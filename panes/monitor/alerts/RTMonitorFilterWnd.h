#pragma once

#include "platform/controls/Edit.h"
#include "ui/widgets/Buttons.h"
#include "ui/widgets/PlainControls.h"

// Told when the user changes the search in a CRTMonitorFilterWnd.
class IRTMonitorFilterEvent {
public:
    enum FilterMode { BySymbol, ByAlertName };

    virtual void OnFilterChange(FilterMode mode, cstr text) = 0;

protected:
    ~IRTMonitorFilterEvent() = default;
};

// A search field with buttons for searching symbols or alert names. It reports typed text after a pause, other changes
// at once.
class CRTMonitorFilterWnd : public CWnd {
public:
    using Mode = IRTMonitorFilterEvent::FilterMode;

    explicit CRTMonitorFilterWnd(IRTMonitorFilterEvent& sink)
        : m_sink(sink)
    {
    }

    BOOL Create(CWnd* parent, UINT id);
    void SetButtonFont(const CFont& font);
    int GetMinWidth() const;

    void SetFilter(Mode mode, cstr text);  // also calls OnFilterChange
    Mode GetMode() const { return m_alertButton.GetChecked() ? Mode::ByAlertName : Mode::BySymbol; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT ID_SYMBOL = 1101, ID_ALERT = 1102, ID_TEXT = 8470, ID_CLEAR = 26083;
    static constexpr UINT_PTR REPORT_TIMER = 1;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void LayOut();
    void OnTimer(UINT_PTR id);
    void OnTextChanged();
    void OnMode(UINT id);
    void OnClear() { SetFilter(GetMode(), ""); }
    void OnColorSetChanged();

    void PressMode(Mode mode);
    void Report();

    IRTMonitorFilterEvent& m_sink;
    CVELTwoStateTextBtn m_symbolButton, m_alertButton;
    CEdit m_text;
    CVELTwoStateBtn m_clearButton;
    CVELToolTip m_tips;
};

// Gives a button the look of the alert monitor's switches.
void ApplySwitchColors(CVELTwoStateTextBtn& button);
