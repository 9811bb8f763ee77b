#pragma once

#include "panekit/tools/drawings/ToolData.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/controls/XTButton.h"
#include "platform/dialogs/Dialog.h"
#include "ui/colors/ColorPicker.h"

// Edits the text and the look of a note. Each change is written to the note at once, and onChange lets the chart show
// it.
class CCommentToolDlg : public CDialog {
public:
    CCommentToolDlg(NoteInfo& note, std::function<void()> onChange, CWnd* parent);

private:
    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    void OnTextChanged();
    void OnSizeChosen();
    void OnStyle(UINT command);
    void OnAlign(UINT command);
    void OnColorChosen();

    void CreateButtons();
    void ShowLook();

    NoteInfo& m_note;
    std::function<void()> m_onChange;
    std::array<CXTButton, 6> m_buttons;  // three font styles, then three alignments
    CComClrBtn m_colorButton;
    CToolTipCtrl m_tips;
};
