#pragma once

#include "ui/widgets/Buttons.h"

// An icon button on the background of a view. It does not take the focus.
class CTickButton : public CVELIconButton {
public:
    void Create(CWnd* parent, UINT id, UINT stripId, int pictureWidth);  // creates a hidden window

protected:
    void Paint(CDC& dc) override;
};
