#pragma once

#include "modules/lists/ListCategories.h"

class CXTPControlComboBox;

// Fills the two drop-downs in which a tool bar offers lists for the active pane: the categories, and the lists of the
// selected category.
class CSymbolGroupSelector {
public:
    // The controls belong to the bar and must outlive the selector.
    CSymbolGroupSelector(CXTPControlComboBox& categories, CXTPControlComboBox& items);

    // ShowList offers lists for the active pane, and selects `list` unless it is null. `offered` tells whether rankings
    // are offered, too; nullopt: no lists are offered.
    void ShowList(std::optional<Rankings> offered, const CListID* list);
    // Reads the lists again, after lists, holdings or groups have changed. The selected list stays selected.
    void Reload();

    // GetSelectedListId returns the list that is selected in the bar. If there is none, the ID's type is
    // ListType::Default.
    CListID GetSelectedListId() const;

    // Shows the lists of the category that the user has just picked, and selects the first one.
    void OnCategoryChanged();

private:
    void Fill(std::optional<Rankings> offered);
    void Show(ListPlace place);

    CXTPControlComboBox& m_categoryCombo;
    CXTPControlComboBox& m_itemCombo;
    std::vector<ListCategory> m_categories;
    int m_shownCategory = -1;  // the category whose lists m_itemCombo shows; -1: none
    std::optional<Rankings> m_offered;
    // the list that the active pane shows, even if m_itemCombo can't offer it yet because holdings are still loading
    CListID m_paneList;
};
