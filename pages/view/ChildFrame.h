#pragma once

#include "platform/frames/MDIFrameWnd.h"

class CvelDoc;
class CvelView;

// The frame of one work-space, with one document for its whole life.
class CChildFrame : public CMDIChildWnd {
public:
    CvelView* GetView() const;
    CvelDoc* GetDocument() const;

    // shows the page's title, with a "*" for each level of unsaved changes
    void OnUpdateFrameTitle(BOOL addToTitle) override;

protected:
    void OnMDIActivate(BOOL activate, CWnd* activated, CWnd* deactivated) override;
};
