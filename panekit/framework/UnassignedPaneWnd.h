#pragma once

#include "panekit/framework/PaneWnd.h"

// Shown in a tab that has no window type yet, or one that this program lacks.
class CUnassignedPaneWnd : public CPaneWnd {
public:
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void PaintContent(CDC* dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);  // shows a menu of all window types
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);

    CRect m_promptBox;  // rectangle around the prompt as last painted
};
