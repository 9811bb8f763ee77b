#pragma once

#include "ui/split/VELSplitWnd.h"

class CPageData;
class CPageViewWnd;
class CPaneFrame;
struct CMultiPaneDataSet;

// Shows the panes of one page. Their order, their rectangles and the active pane are written back to the page's data.
class CPageSplitWnd : public CVELSplitWnd {
public:
    CPageSplitWnd(CPageViewWnd& view, std::shared_ptr<CPageData> page);

    BOOL Create(const CRect& rect);  // creates the window hidden, with a frame for each pane
    void InitialUpdate();

    CPageData& GetPage() const { return *m_page; }
    CPaneFrame* GetFrame(int index) const;
    std::vector<CPaneFrame*> GetFrames() const;
    CPaneFrame* GetActiveFrame() const { return m_active; }
    void SetActiveFrame(CPaneFrame* frame);

    // SplitActivePane activates the first new pane. DeleteActivePane activates the pane that takes the place of the
    // deleted one.
    void SplitActivePane(SplitKind kind);
    bool CanDeleteActivePane() const { return FindMergeSide().has_value(); }
    void DeleteActivePane();

    void SetPanesShown(bool shown);  // tells the panes that the page is shown or hidden
    bool CanZoom() const;
    void SetZoom(bool zoomed);
    void UpdateFrames();  // updates the panes' layout and captions, after the page's state or its groups have changed

protected:
    bool CanDrag() const override;
    void OnPanesChanged() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnColorSetChanged() { Invalidate(); }

    std::unique_ptr<CPaneFrame> CreateFrame(std::shared_ptr<CMultiPaneDataSet> pane);
    std::optional<MergeSide> FindMergeSide() const;

    CPageViewWnd& m_view;
    std::shared_ptr<CPageData> m_page;
    CPaneFrame* m_active = nullptr;
    UINT m_lastFrameId = 0;
};
