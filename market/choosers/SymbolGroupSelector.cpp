#include "market/choosers/SymbolGroupSelector.h"

#include "app/StockMgrUtil.h"
#include "platform/bars/ControlComboBox.h"

namespace {

// The window types that show a list.
constexpr struct {
    int mode;
    Rankings rankings;
} listModes[] = {
    {1, Rankings::Yes},   // 商品盤勢
    {4, Rankings::Yes},   // 報價組合
    {5, Rankings::No},    // 即時監控
    {8, Rankings::No},    // 即時選股
    {10, Rankings::Yes},  // 技術分析
    {11, Rankings::No},   // 即時新聞
    {12, Rankings::No},   // 多圖比較
    {16, Rankings::No},   // 績效比較
};

std::vector<ListCategory> CategoriesFor(int mode)
{
    for (const auto& row : listModes) {
        if (row.mode == mode && GetStockMgr())
            return GetListCategories(GetStockMgr()->GetSymbolListMgr(), row.rankings);
    }
    return {};
}

}  // namespace

CSymbolGroupSelector::CSymbolGroupSelector(CXTPControlComboBox& categories, CXTPControlComboBox& items)
    : m_categoryCombo(categories)
    , m_itemCombo(items)
{
}

void CSymbolGroupSelector::Fill(int mode)
{
    m_mode = mode;
    m_categories = CategoriesFor(mode);
    m_categoryCombo.ResetContent();
    for (const ListCategory& category : m_categories)
        m_categoryCombo.AddString(category.name);
    Show({});
}

void CSymbolGroupSelector::ShowList(int mode, const CListID* list)
{
    Fill(mode);
    m_paneList = list ? *list : CListID();
    if (list && !m_categories.empty())
        Show(FindListPlace(m_categories, GetStockMgr()->GetSymbolListMgr(), *list));
}

void CSymbolGroupSelector::Reload()
{
    const CListID chosen = GetSelectedListId();
    const CListID list = chosen.GetType() == ListType::Default ? m_paneList : chosen;
    ShowList(m_mode, list.GetType() == ListType::Default ? nullptr : &list);
}

void CSymbolGroupSelector::Show(ListPlace place)
{
    m_shownCategory = place.category;
    m_categoryCombo.SetCurSel(place.category);
    m_itemCombo.ShowDropDown(FALSE);
    m_itemCombo.ResetContent();
    if (place.category < 0)
        return;
    for (const CListID& list : m_categories[place.category].lists)
        m_itemCombo.AddString(list.GetName());
    m_itemCombo.SetCurSel(place.list);
}

CListID CSymbolGroupSelector::GetSelectedListId() const
{
    const int item = m_itemCombo.GetCurSel();
    return m_shownCategory < 0 || item < 0 ? CListID() : m_categories[m_shownCategory].lists[item];
}

void CSymbolGroupSelector::OnCategoryChanged()
{
    if (m_categoryCombo.GetCurSel() != m_shownCategory)
        Show({m_categoryCombo.GetCurSel(), 0});
}
