#pragma once

#include "modules/lists/ListCategories.h"

class CXTPControlComboBox;

// Drives the two drop-downs with which a tool bar chooses the active pane's list: a category, and a list of it.
class CSymbolGroupSelector {
public:
    // The controls belong to the bar and must outlive the selector.
    CSymbolGroupSelector(CXTPControlComboBox& categories, CXTPControlComboBox& items);

    // Offers all lists, with or without the rankings, or none; null: nothing is chosen.
    void ShowList(std::optional<Rankings> offered, const CListID* list);
    // Lists, holdings or groups have changed; the choice stays.
    void Reload();

    // An ID of ListType::Default while nothing is chosen.
    CListID GetSelectedListId() const;

    // The user has picked a category: its first list is chosen.
    void OnCategoryChanged();

private:
    void Fill(std::optional<Rankings> offered);
    void Show(ListPlace place);

    CXTPControlComboBox& m_categoryCombo;
    CXTPControlComboBox& m_itemCombo;
    std::vector<ListCategory> m_categories;
    int m_shownCategory = -1;  // category whose lists are the items
    std::optional<Rankings> m_offered;
    CListID m_paneList;  // the pane's list; the boxes may lack it while holdings load
};
