#pragma once

#include "platform/controls/ComboBox.h"

// A choice between five lines, each shown as a sample. It fills itself.
class CLineSampleComboBox : public CComboBox {
protected:
    virtual CPen GetSamplePen(int index, COLORREF color) const = 0;

    void DrawChoice(CDC& dc, int index, const CRect& rect, UINT state) override;
    void PreSubclassWindow() override;
};

// The index is the pen style, PS_SOLID to PS_DASHDOTDOT.
class CVelLineStyleComboBox : public CLineSampleComboBox {
    CPen GetSamplePen(int index, COLORREF color) const override { return {index, 1, color}; }
};

// The index is one less than the width.
class CVelLineWidthComboBox : public CLineSampleComboBox {
    CPen GetSamplePen(int index, COLORREF color) const override { return {PS_ENDCAP_FLAT, index + 1, color}; }
};
