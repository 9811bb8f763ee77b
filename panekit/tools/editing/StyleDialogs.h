// The dialogs for the look of a drawing. OK writes into the style they were given.
#pragma once

#include "panekit/tools/drawings/ToolData.h"
#include "platform/dialogs/Dialog.h"
#include "ui/colors/ColorPicker.h"
#include "ui/colors/LineComboBoxes.h"

class CToolColorDlg : public CDialog {
public:
    // Without a default fill the drawing has no inside.
    CToolColorDlg(StyleInfo& style, COLORREF defaultLine, std::optional<COLORREF> defaultFill, CWnd* parent);

private:
    void DoDataExchange(CDataExchange* exchange) override;

    StyleInfo& m_style;
    bool m_hasFill;
    CVelColorPicker m_linePicker;
    CVelColorPicker m_fillPicker;
};

class CToolLineDlg : public CDialog {
public:
    CToolLineDlg(StyleInfo& style, CWnd* parent);

private:
    void DoDataExchange(CDataExchange* exchange) override;

    StyleInfo& m_style;
    CVelLineWidthComboBox m_widthBox;
    CVelLineStyleComboBox m_styleBox;
};
