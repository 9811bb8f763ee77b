#include "settings/user/SizedListCtrl.h"

#include "platform/resources/Resources.h"

const MessageMap CSizedListCtrl::s_messages{&CListCtrl::s_messages,
                                            {{ReflectedNotification{LVN_COLUMNCLICK}, &CSizedListCtrl::OnColumnClick}}};

void CSizedListCtrl::SetColumns(const std::vector<std::pair<UINT, int>>& titlesAndWidths)
{
    for (int index = 0; const auto& [title, width] : titlesAndWidths)
        InsertColumn(index++, LoadString(title), LVCFMT_LEFT, width);
}

void CSizedListCtrl::SortAgain()
{
    if (m_sortColumn >= 0)
        SortItems([this](int first, int second) {
            const CString texts[] = {GetItemText(first, m_sortColumn), GetItemText(second, m_sortColumn)};
            return m_isAscending ? texts[0] < texts[1] : texts[1] < texts[0];
        });
}

void CSizedListCtrl::OnColumnClick(NMLISTVIEW* click, LRESULT*)
{
    m_isAscending = click->iSubItem != m_sortColumn || !m_isAscending;
    GetHeaderCtrl()->SetSortMark(m_sortColumn, SortMark::None);
    m_sortColumn = click->iSubItem;
    GetHeaderCtrl()->SetSortMark(m_sortColumn, m_isAscending ? SortMark::Ascending : SortMark::Descending);
    SortAgain();
}
