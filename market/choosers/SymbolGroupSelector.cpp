/*
 * Fills a bar's category and list drop-downs and translates between their positions and list IDs.
 * Positions index m_categories, so Fill replaces that vector and both controls together, and Show
 * then sets the category and its lists. ShowList and Reload start from Fill; a category picked by
 * the user goes straight to Show.
 */
#include "market/choosers/SymbolGroupSelector.h"

#include "app/StockMgrUtil.h"
#include "platform/bars/ControlComboBox.h"

CSymbolGroupSelector::CSymbolGroupSelector(CXTPControlComboBox& categories, CXTPControlComboBox& items)
    : m_categoryCombo(categories)
    , m_itemCombo(items)
{
}

void CSymbolGroupSelector::Fill(std::optional<Rankings> offered)
{
    m_offered = offered;
    m_categories.clear();
    if (offered && GetStockMgr())
        m_categories = GetListCategories(GetStockMgr()->GetSymbolListMgr(), *offered);
    m_categoryCombo.ResetContent();
    for (const ListCategory& category : m_categories)
        m_categoryCombo.AddString(category.name);
    // This empties the list drop-down, whose entries belonged to the old categories.
    Show({});
}

void CSymbolGroupSelector::ShowList(std::optional<Rankings> offered, const CListID* list)
{
    Fill(offered);
    // Kept even when the list isn't found below, so that a later Reload can try again.
    m_paneList = list ? *list : CListID();
    if (list && !m_categories.empty())
        Show(FindListPlace(m_categories, GetStockMgr()->GetSymbolListMgr(), *list));
}

void CSymbolGroupSelector::Reload()
{
    // The selection has to be read before ShowList clears the controls. If nothing is selected,
    // the pane's list is tried instead.
    const CListID chosen = GetSelectedListId();
    const CListID list = chosen.GetType() == ListType::Default ? m_paneList : chosen;
    ShowList(m_offered, list.GetType() == ListType::Default ? nullptr : &list);
}

void CSymbolGroupSelector::Show(ListPlace place)
{
    // Remembered apart from the control, whose selection changes before OnCategoryChanged has
    // filled in the new lists.
    m_shownCategory = place.category;
    m_categoryCombo.SetCurSel(place.category);
    // The drop-down is closed before its entries are removed.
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
    // The category comes from m_shownCategory because `item` counts within the lists now shown,
    // not those of a category just picked.
    return m_shownCategory < 0 || item < 0 ? CListID() : m_categories[m_shownCategory].lists[item];
}

void CSymbolGroupSelector::OnCategoryChanged()
{
    // Picking the same category again must not throw the selection back to its first list.
    if (m_categoryCombo.GetCurSel() != m_shownCategory)
        Show({m_categoryCombo.GetCurSel(), 0});
}
