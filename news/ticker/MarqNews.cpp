/*
 * Feeds the ticker with headlines. AddNews and ReplaceNews fill a rotation, from which NextItem
 * takes a headline when the band has room, and wraps it in an item that shows time and title and
 * opens the headline on a click.
 */
#include "news/ticker/MarqNews.h"

#include "news/text/NewsHost.h"
#include "ui/style/ColorSet.h"

namespace {

class CMarqNewsItem : public CMarqueeItem {
public:
    explicit CMarqNewsItem(NewsItemPtr item)
        : m_item(std::move(item))
    {
    }

private:
    std::vector<Piece> Compose(const CColorSet& colors) const override
    {
        const COLORREF color = colors.GetColor(Color::Text);
        return {{.text = m_item->GetTimeText(), .color = color, .gapBefore = 20, .isHot = true},
                {.text = m_item->title, .color = color, .gapBefore = 10, .isHot = true}};
    }
    bool IsLink() const override { return true; }
    CString GetToolTipText() const override { return m_item->title; }
    void OnClick(CWnd& ticker, bool /*isDouble*/) override { OpenInNewsBar(ticker, m_item); }

    const NewsItemPtr m_item;
};

}  // namespace

void CMarqNews::AddNews(const CNewsArray& news)
{
    m_buffer.RemoveIf([&](const NewsItemPtr& item) { return news.GetItem(news.FindNews(item)) != item; });
    // A copy, since Add can push old entries out of the rotation, and these would then look new to
    // the loop.
    const std::deque<NewsItemPtr> known = m_buffer.GetLatest();
    // Add puts an entry in front, so the loop runs backwards: of 12 headlines it visits 9 down to
    // 0, and number 0, if new, is shown first.
    for (int index = std::min<int>(news.GetCount(), m_buffer.CAPACITY) - 1; index >= 0; --index) {
        if (std::ranges::count(known, news.GetItem(index)) == 0)
            m_buffer.Add(news.GetItem(index));
    }
}

void CMarqNews::ReplaceNews(const CNewsArray& news)
{
    m_buffer = {};
    AddNews(news);
    Reset();
}

std::unique_ptr<CMarqueeItem> CMarqNews::NextItem()
{
    const std::optional<NewsItemPtr> item = m_buffer.Next();
    return item ? std::make_unique<CMarqNewsItem>(*item) : nullptr;
}
