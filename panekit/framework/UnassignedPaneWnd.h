#pragma once

#include "panekit/framework/PaneWnd.h"

// A tab that has no window type yet, or one that the program lacks: it shows the name of its mode.
class CUnassignedPaneWnd : public CPaneWnd {
public:
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void PaintContent(CDC* dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);  // offers the window types
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);

    CRect m_promptBox;  // where the prompt was last painted
};
