#pragma once

#include "platform/dialogs/Dialog.h"

// The share of a change of the window's size by which a corner of a control moves: 0 stays, 1 follows.
struct CXTResizePoint {
    double x = 0;
    double y = 0;
};

constexpr CXTResizePoint SZ_TOP_LEFT{0, 0}, SZ_TOP_CENTER{0.5, 0}, SZ_TOP_RIGHT{1, 0};
constexpr CXTResizePoint SZ_MIDDLE_LEFT{0, 0.5}, SZ_MIDDLE_CENTER{0.5, 0.5}, SZ_MIDDLE_RIGHT{1, 0.5};
constexpr CXTResizePoint SZ_BOTTOM_LEFT{0, 1}, SZ_BOTTOM_CENTER{0.5, 1}, SZ_BOTTOM_RIGHT{1, 1};

// A dialog whose controls follow its size. With a sizing border it cannot be made smaller than its template,
// unless the screen is.
class CXTResizeDialog : public CDialog {
public:
    using CDialog::CDialog;

    // Counts from where the control stands now; a further call replaces its anchors.
    void SetResize(int id, CXTResizePoint topLeft, CXTResizePoint bottomRight);
    void SetResize(const CWnd* control, CXTResizePoint topLeft, CXTResizePoint bottomRight);
    void SetMinSize(CSize windowSize) { m_minSize = windowSize; }

    // Takes the size that was kept under this name, and keeps it there again when the window goes.
    // To be called after the anchors are set.
    void LoadPlacement(cstr name);

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnDestroy();

private:
    struct Anchored {
        HWND control;
        CXTResizePoint topLeft;
        CXTResizePoint bottomRight;
        CRect rect;  // at that client size; so rounding never adds up
        CSize clientSize;
    };

    std::vector<Anchored> m_anchored;
    CSize m_minSize;
    CString m_placementName;
};
