#pragma once

#include "modules/lists/ListCategories.h"

class CXTPControlComboBox;

// Drives the two drop-downs with which a tool bar chooses the active pane's list: a category, and a list of it.
class CSymbolGroupSelector {
public:
    // The controls belong to the bar and must outlive the selector.
    CSymbolGroupSelector(CXTPControlComboBox& categories, CXTPControlComboBox& items);

    // Offers what a window type can show, which may be nothing, and chooses nothing.
    void Fill(int mode);
    void ShowList(int mode, const CListID* list);
    // Lists, holdings or groups have changed; the choice stays.
    void Reload();

    // Of ListType::Default while nothing is chosen.
    CListID GetSelectedListId() const;

    // The user has picked a category: its first list is chosen.
    void OnCategoryChanged();

private:
    void Show(ListPlace place);

    CXTPControlComboBox& m_categoryCombo;
    CXTPControlComboBox& m_itemCombo;
    std::vector<ListCategory> m_categories;
    int m_shownCategory = -1;  // whose lists are the items
    int m_mode = 0;
    CListID m_paneList;  // may be holdings that are not there yet
};
