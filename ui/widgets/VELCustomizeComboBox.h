#pragma once

#include "platform/controls/ComboBox.h"

// A drop-down list for panes. While closed, it has the colours that its owner has chosen.
class CVELCustomizeComboBox : public CComboBox {
public:
    struct Colors {
        COLORREF back;
        COLORREF fore;
        COLORREF border;
    };

    void SetComboColors(Colors colors);

protected:
    void DrawChoice(CDC& dc, int index, const CRect& rect, UINT state) override;
    COLORREF GetBorderColor() const override;

private:
    std::optional<Colors> m_colors;
};
