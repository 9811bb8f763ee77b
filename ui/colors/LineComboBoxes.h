#pragma once

#include "platform/controls/ComboBox.h"

// A drop-down list of five lines, each drawn as a sample.
class CLineSampleComboBox : public CComboBox {
protected:
    virtual CPen GetSamplePen(int index, COLORREF color) const = 0;

    void DrawChoice(CDC& dc, int index, const CRect& rect, UINT state) override;
    void PreSubclassWindow() override;
};

// CVelLineStyleComboBox: a list of line styles. The index of an entry is its pen style, from PS_SOLID to PS_DASHDOTDOT.
class CVelLineStyleComboBox : public CLineSampleComboBox {
    CPen GetSamplePen(int index, COLORREF color) const override { return {index, 1, color}; }
};

// CVelLineWidthComboBox: a list of line widths in pixels. The index of an entry is its width minus 1.
class CVelLineWidthComboBox : public CLineSampleComboBox {
    CPen GetSamplePen(int index, COLORREF color) const override { return {PS_ENDCAP_FLAT, index + 1, color}; }
};
