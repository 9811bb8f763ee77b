// Dialogs for the colours and the lines of a drawing. OK writes into `style`.
#pragma once

#include "panekit/tools/drawings/ToolData.h"
#include "platform/dialogs/Dialog.h"
#include "ui/colors/ColorPicker.h"
#include "ui/colors/LineComboBoxes.h"

class CToolColorDlg : public CDialog {
public:
    // `defaultFill`: nullopt if the drawing cannot be filled.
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
