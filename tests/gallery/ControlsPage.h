#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "platform/dialogs/Dialog.h"

// A page with each control in all its states, and buttons that open the standard dialogs.
class CControlsPage : public CDialog {
public:
    static constexpr CSize size{736, 760};
    static constexpr int symbolFieldId = 200;

    void Create(CWnd& parent);

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnMessageBox();
    void OnFileDialog();
    void OnColorDialog();
    void OnSheet();

    template <class Control>
    Control& Add(const CRect& rect, DWORD style, cstr text = "", UINT id = DialogControl::noId);
    void AddButtons();
    void AddFields();
    void AddChoices();
    void AddLists();
    void AddTabsAndCalendar();

    std::vector<std::unique_ptr<CControl>> m_shown;
    CToolTipCtrl m_tips;
};
