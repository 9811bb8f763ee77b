#pragma once

#include "ui/widgets/VELSpinBox.h"

// Over how many historical volatility ranges the index is expected to move: up to 20, in tenths, stepped by halves.
class CRangesSpin : public CVELSpinBox {
public:
    static constexpr UINT ID_FIELD = 1121, ID_SPIN = 26109;
    enum class Typing { Free, KeptInRange };

    void Attach(CWnd& dialog, Typing typing);
    void OnTyped();  // call at the dialog's EN_CHANGE

    // nullopt for a value outside the range: the field then shows the last good one again, and `tellsUser` says why.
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
