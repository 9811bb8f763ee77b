#pragma once

#include "panes/framework/PaneWnd.h"

// A tab that has no window type yet, or one that the program lacks: it shows the name of its mode.
class CUnassignedPaneWnd : public CPaneWnd {
protected:
    void PaintContent(CDC* dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnLButtonDblClk();
};
