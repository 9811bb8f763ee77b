#pragma once

#include "ui/widgets/VELSpinBox.h"

// The field for the expected move of the index, in multiples of its historical volatility: up to 20, in steps of a
// half.
class CRangesSpin : public CVELSpinBox {
public:
    static constexpr UINT ID_FIELD = 1121, ID_SPIN = 26109;
    enum class Typing { Free, KeptInRange };

    void Attach(CWnd& dialog, Typing typing);
    void OnTyped();  // corrects the typed text; call this at the dialog's EN_CHANGE

    // Returns the value, or nullopt if it is out of range. Then the field shows the last valid value again, and with
    // `tellsUser` a message tells the range.
    std::optional<double> TakeRanges(bool tellsUser);
    double GetLastRanges() const { return m_lastRanges; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnStep(NMUPDOWN* step);

    Typing m_typing = Typing::Free;
    CString m_lastGoodText;
    double m_lastRanges = 2;
};
