#pragma once

#include "platform/controls/Control.h"
#include "platform/drawing/ImageList.h"

// Shows that the user has to wait: the pictures of a strip in turn. Invisible when stopped.
class CGifAnimation : public CControl {
public:
    static constexpr UINT IDB_SPINNER = 1000;

    BOOL Start(UINT stripId = IDB_SPINNER);  // starts the animation; `stripId`: a strip of square pictures
    void Stop();

protected:
    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    UINT OnGetDlgCode() { return DLGC_STATIC; }
    void OnTimer(UINT_PTR id);

    CImageList m_frames;
    int m_frame = 0;
};
