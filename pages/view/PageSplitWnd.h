#pragma once

#include "ui/split/VELSplitWnd.h"

class CPageData;
class CPageViewWnd;
class CPaneFrame;
struct CMultiPaneDataSet;

// The panes of one page. It keeps the page's order of panes, their places and its active pane as they are shown.
class CPageSplitWnd : public CVELSplitWnd {
public:
    CPageSplitWnd(CPageViewWnd& view, std::shared_ptr<CPageData> page);

    BOOL Create(const CRect& rect);  // hidden, with a frame for each pane
    void InitialUpdate();

    CPageData& GetPage() const { return *m_page; }
    CPaneFrame* GetFrame(int index) const;
    std::vector<CPaneFrame*> GetFrames() const;
    CPaneFrame* GetActiveFrame() const { return m_active; }
    void SetActiveFrame(CPaneFrame* frame);

    // The first new pane, or the one that takes the place, becomes the active one.
    void SplitActivePane(SplitKind kind);
    bool CanDeleteActivePane() const { return FindMergeSide().has_value(); }
    void DeleteActivePane();

    void SetPanesShown(bool shown);  // the page came into view, or left it
    bool CanZoom() const;
    void SetZoom(bool zoomed);
    void UpdateFrames();  // call it after a change of the page's state or groups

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
