#include "trade/strategy/gallery/StrategyPane.h"
#include "trade/strategy/views/ViewStrategyDeal.h"

namespace {

constexpr UINT IDD_GALLERY = 400;
constexpr UINT ID_TILES = 665;

// A gallery of strategies. Those that the user chooses are added to the deal view.
class CViewStrategy : public CViewStrategyBaseFooter {
public:
    CViewStrategy()
        : CViewStrategyBaseFooter(IDD_GALLERY)
    {
    }

    void DoPropExchange(IAttrSet& section) override
    {
        m_tiles.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP, GetClientRect(), this, ID_TILES);
        m_tiles.SetPanes(
            CStrategyPane::Load(section), CStrategyTiles::Buttons::Shown,
            [this](const CStrategyPane& pane, CStrategyPane::Action action) { SendStrategy(pane, action); });
    }

protected:
    void LayOutAboveFooter(CRect area) override { m_tiles.MoveWindow(area); }

private:
    void SendStrategy(const CStrategyPane& pane, CStrategyPane::Action action)
    {
        const HWND self = m_hWnd;
        const CStrategyPackVector packs = pane.Choose(action, *this);
        if (IsWindow(self) && !packs.empty())
            CViewStrategyDeal::HandOver(*this, LegsOf(packs));
    }

    const CRuleBase m_market;  // subscribed now, so that the quotes have arrived when the user clicks
    CStrategyTiles m_tiles;
};

const MadeByName<CViewStrategy> byName{"CViewStrategy"};

}  // namespace
