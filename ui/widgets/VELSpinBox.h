#pragma once

#include "platform/controls/SpinButtonCtrl.h"

class CDataExchange;

// A spin and its field as one. The value stays an integer: with two decimals, 1 to 1000 shows as 0.01 to 10.00.
class CVELSpinBox : public CSpinButtonCtrl {
public:
    void SetDP(int decimals);
    void SetValue(int value) { SetPos(value); }
    int GetValue() const { return GetPos(); }  // held inside the range

    // Refuses a text that is no number, has too many decimals or lies outside the range.
    friend void DDX_SpinBox(CDataExchange* exchange, CVELSpinBox& spin, int& value);

protected:
    CString TextOfPos(int position) const override;
    std::optional<int> PosOfText(cstr text) const override;

private:
    double GetScale() const;
    CString DescribeRange() const;

    int m_decimals = 0;
};

using CDeltaSpinBox = CVELSpinBox;  // name of the class in the strategy views
