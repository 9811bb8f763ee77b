#pragma once

#include "platform/controls/Button.h"
#include "platform/drawing/ImageList.h"

// A flat button inside a view, with one picture of a strip. It leaves the focus where it is.
class CTickButton : public CButton {
public:
    void Create(CWnd* parent, UINT id, UINT stripId, int pictureWidth);  // hidden
    void SetPicture(int index);

protected:
    void Paint(CDC& dc) override;

private:
    CImageList m_pictures;
    int m_picture = 0;
};
