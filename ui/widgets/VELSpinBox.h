#pragma once

#include "platform/controls/SpinButtonCtrl.h"

class CDataExchange;

// A number field with its arrows. The value is always an integer: with two decimals, 1 to 1000 is shown as 0.01 to
// 10.00.
class CVELSpinBox : public CSpinButtonCtrl {
public:
    void SetDP(int decimals);
    void SetValue(int value) { SetPos(value); }
    int GetValue() const { return GetPos(); }  // always within the range

    // Exchanges the field's number with `value`, for DoDataExchange. Refuses a text that is no number, has too many
    // decimals or is out of range.
    friend void DDX_SpinBox(CDataExchange* exchange, CVELSpinBox& spin, int& value);

protected:
    CString TextOfPos(int position) const override;
    std::optional<int> PosOfText(cstr text) const override;

private:
    double GetScale() const;
    CString DescribeRange() const;

    int m_decimals = 0;
};

using CDeltaSpinBox = CVELSpinBox;  // the strategy views use this name
