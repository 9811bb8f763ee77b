/*
 * Fills a drop-down list and maps its selection back to an id, relying on list positions being
 * equal to indices in m_items.
 */
#include "trade/options/ChoiceBox.h"

void CChoiceBox::SetItems(std::vector<Item> items, cstr chosenId)
{
    m_items = std::move(items);
    ResetContent();
    for (const Item& item : m_items)
        AddString(item.text);
    const auto chosen =
        std::ranges::find_if(m_items, [&](const Item& item) { return EqualsNoCase(item.id, chosenId); });
    // Without a match this index equals the item count, which selects nothing.
    SetCurSel(static_cast<int>(chosen - m_items.begin()));
}

CString CChoiceBox::GetChosenId() const
{
    return GetCurSel() >= 0 ? m_items.at(GetCurSel()).id : CString();
}
