#pragma once

#include "platform/controls/Edit.h"

// The text field that lies over a label or cell while the user edits it. Enter and loss of the focus accept the text,
// Escape cancels.
class CInPlaceEdit : public CEdit {
public:
    using Done = std::function<void(std::optional<CString> text)>;  // nullopt: the user has cancelled

    void Begin(CWnd& parent, const CRect& rect, cstr text, Done done);
    // Keeps the whole text selected at the first click into the field, so that typing replaces it.
    void KeepChosen() { m_keepsChosen = true; }
    void Accept() { End(GetWindowText()); }
    void Cancel() { End(std::nullopt); }
    bool IsEditing() const { return m_done != nullptr; }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnKillFocus(CWnd* next);
    void OnLButtonDown(UINT flags, CPoint point);
    void End(std::optional<CString> text);

    Done m_done;
    bool m_keepsChosen = false;
};
