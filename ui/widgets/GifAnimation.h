#pragma once

#include "platform/controls/Control.h"
#include "platform/drawing/ImageList.h"

// The waiting picture: the frames of a strip in turn, and nothing while it stands still.
class CGifAnimation : public CControl {
public:
    static constexpr UINT IDB_SPINNER = 1000;

    BOOL Start(UINT stripId = IDB_SPINNER);  // `stripId`: a strip of square frames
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
