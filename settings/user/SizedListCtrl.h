#pragma once

#include "platform/controls/ListCtrl.h"

// A table that is sorted by the text in a column when the user clicks its title. A second click reverses the order.
class CSizedListCtrl : public CListCtrl {
public:
    // Makes the columns. `titlesAndWidths` has the text ID and the width of each.
    void SetColumns(const std::vector<std::pair<UINT, int>>& titlesAndWidths);
    void SortAgain();  // sorts the rows again after they were replaced

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnColumnClick(NMLISTVIEW* click, LRESULT* result);

    int m_sortColumn = -1;
    bool m_isAscending = true;
};
