#pragma once

#include "platform/dialogs/Dialog.h"

// Edits two lists of symbols: those that the user must never order, and those to which his orders are limited.
class CTradeSafeProdDlg : public CDialog {
public:
    enum List { Excluded, Only };
    using Lists = std::array<std::vector<CString>, 2>;  // a list of quote ids for Excluded, and one for Only

    CTradeSafeProdDlg(CWnd& owner, Lists lists);

    const Lists& GetLists() const { return m_lists; }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnButton(UINT id);

    std::optional<CString> Resolve(List list);
    bool Add(List list);
    void Remove(List list);
    void ShowLists();

    Lists m_lists;
};
