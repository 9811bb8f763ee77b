#pragma once

#include "ui/widgets/Buttons.h"

// An icon button on the ground of a view. It leaves the focus where it is.
class CTickButton : public CVELIconButton {
public:
    void Create(CWnd* parent, UINT id, UINT stripId, int pictureWidth);  // hidden

protected:
    void Paint(CDC& dc) override;
};
