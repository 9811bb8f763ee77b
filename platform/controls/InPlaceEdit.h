#pragma once

#include "platform/controls/Edit.h"

// The field that lies over a label or cell while it is edited. Enter and loss of the focus accept, Escape cancels.
class CInPlaceEdit : public CEdit {
public:
    using Done = std::function<void(std::optional<CString> text)>;  // nothing: cancelled

    void Begin(CWnd& parent, const CRect& rect, cstr text, Done done);
    void KeepChosen() { m_keepsChosen = true; }  // at the first click, so that typing replaces it all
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
