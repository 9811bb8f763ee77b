#pragma once

#include "platform/controls/ListCtrl.h"

// A table whose rows are sorted, as texts, by the column that the user clicks; again, the other way round.
class CSizedListCtrl : public CListCtrl {
public:
    // text IDs of the titles, and the widths
    void SetColumns(const std::vector<std::pair<UINT, int>>& titlesAndWidths);
    void SortAgain();  // call this after the rows were filled anew

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnColumnClick(NMLISTVIEW* click, LRESULT* result);

    int m_sortColumn = -1;
    bool m_isAscending = true;
};
