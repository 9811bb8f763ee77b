/*
 * Keeps a menu as a tree of values in which each item owns its sub-menu. Calls that name an item
 * by command first find the menu that holds it and then work by position there; calls by position
 * stay in the menu they are made on. Loading builds the same tree from resource templates. The
 * functions at the end read or write the "&" marks in an item's text.
 */
#include "platform/menus/Menu.h"

#include "platform/resources/MenuTemplate.h"

#include <algorithm>

// These are defaulted here, not in the header, because unique_ptr needs the complete CMenu to
// delete it.
MenuItem::MenuItem() = default;
// Being noexcept, this lets a growing vector move its items; copying them would give the sub-menus
// new addresses.
MenuItem::MenuItem(MenuItem&&) noexcept = default;
MenuItem::~MenuItem() = default;

MenuItem::MenuItem(UINT flags, UINT itemId, cstr itemText)
    : id(itemId)
    , text(itemText)
    , separator(flags & MF_SEPARATOR)
    , enabled(!(flags & (MF_GRAYED | MF_DISABLED)))
    , checked(flags & MF_CHECKED)
{
}

// Written out because a unique_ptr cannot be copied. A new field must be added here too, or copies
// lose it.
MenuItem::MenuItem(const MenuItem& other)
    : id(other.id)
    , text(other.text)
    , separator(other.separator)
    , enabled(other.enabled)
    , checked(other.checked)
    , radio(other.radio)
    , visible(other.visible)
    , iconId(other.iconId)
    , data(other.data)
    , subMenu(other.subMenu ? std::make_unique<CMenu>(*other.subMenu) : nullptr)
{
}

MenuItem& MenuItem::operator=(MenuItem&&) noexcept = default;

MenuItem& MenuItem::operator=(const MenuItem& other)
{
    // The temporary selects the move assignment, and the copy is complete before the old sub-menu
    // goes.
    return *this = MenuItem(other);
}

void MenuItem::SetShortcutText(cstr shortcut)
{
    // Without a tab, substr keeps the whole text. "Open\tCtrl+O" with "F3" becomes "Open\tF3"; an
    // empty shortcut removes the tab as well.
    text = text.substr(0, text.find('\t')) + (shortcut.empty() ? "" : "\t" + shortcut);
}

CMenu::CMenu(const std::vector<MenuItemTemplate>& items)
{
    for (const MenuItemTemplate& item : items) {
        if (item.kind == MenuItemTemplate::Kind::Popup)
            AppendPopup(item.text, CMenu(item.items), item.id);
        else
            AppendMenu(item.kind == MenuItemTemplate::Kind::Separator ? MF_SEPARATOR : MF_STRING, item.id, item.text);
    }
}

BOOL CMenu::LoadMenu(UINT resourceId)
{
    // A failed load empties the menu and does not keep the old items.
    const auto items = LoadMenuTemplate(resourceId);
    *this = items ? CMenu(*items) : CMenu();
    return items.has_value();
}

CMenu CMenu::LoadPopup(UINT resourceId)
{
    CMenu menu;
    menu.LoadMenu(resourceId);
    if (menu.GetMenuItemCount() == 1 && menu.GetSubMenu(0))
        return *menu.GetSubMenu(0);
    return menu;
}

BOOL CMenu::CreatePopupMenu()
{
    m_items.clear();
    return TRUE;
}

BOOL CMenu::AppendMenu(UINT flags, UINT id, cstr text)
{
    m_items.emplace_back(flags, id, text);
    return TRUE;
}

BOOL CMenu::InsertMenu(UINT before, UINT flags, UINT id, cstr text)
{
    if (flags & MF_BYPOSITION) {
        // A position past the end appends.
        m_items.emplace(m_items.begin() + std::min<size_t>(before, m_items.size()), flags, id, text);
        return TRUE;
    }
    CMenu* holder = FindMenuHolding(before);
    return holder && holder->InsertMenu(holder->FindPosition(before), flags | MF_BYPOSITION, id, text);
}

CMenu& CMenu::AppendPopup(cstr text, CMenu subMenu, UINT id)
{
    return InsertPopup(GetMenuItemCount(), text, std::move(subMenu), id);
}

CMenu& CMenu::InsertPopup(int position, cstr text, CMenu subMenu, UINT id)
{
    // A negative position puts the item first, one past the end puts it last.
    const auto item =
        m_items.emplace(m_items.begin() + std::clamp(position, 0, GetMenuItemCount()), MF_POPUP, id, text);
    item->subMenu = std::make_unique<CMenu>(std::move(subMenu));
    return *item->subMenu;
}

void CMenu::AppendItemsOf(const CMenu& other)
{
    m_items.insert(m_items.end(), other.m_items.begin(), other.m_items.end());
}

BOOL CMenu::ModifyMenu(UINT item, UINT flags, UINT newId, cstr text)
{
    MenuItem* found = FindItem(item, flags);
    if (!found)
        return FALSE;
    // The item is built anew: radio, visible, iconId and data return to their defaults, and only
    // the sub-menu is carried over.
    MenuItem changed(flags, newId, text);
    changed.subMenu = std::move(found->subMenu);
    *found = std::move(changed);
    return TRUE;
}

BOOL CMenu::DeleteMenu(UINT item, UINT flags)
{
    if (!(flags & MF_BYPOSITION)) {
        CMenu* holder = FindMenuHolding(item);
        return holder && holder->DeleteMenu(holder->FindPosition(item), MF_BYPOSITION);
    }
    if (item >= m_items.size())
        return FALSE;
    m_items.erase(m_items.begin() + item);
    return TRUE;
}

BOOL CMenu::EnableMenuItem(UINT item, UINT flags)
{
    MenuItem* found = FindItem(item, flags);
    if (found)
        found->enabled = !(flags & (MF_GRAYED | MF_DISABLED));
    return found != nullptr;
}

BOOL CMenu::CheckMenuItem(UINT item, UINT flags)
{
    MenuItem* found = FindItem(item, flags);
    if (found)
        found->checked = flags & MF_CHECKED;
    return found != nullptr;
}

BOOL CMenu::CheckMenuRadioItem(UINT first, UINT last, UINT checked, UINT flags)
{
    // The range includes `last`, and ids that are not found are skipped. With 10, 12 and 11
    // checked, 11 gets the dot and 10 and 12 lose theirs.
    for (UINT item = first; item <= last; ++item) {
        if (MenuItem* found = FindItem(item, flags)) {
            found->radio = true;
            found->checked = item == checked;
        }
    }
    return FindItem(checked, flags) != nullptr;
}

UINT CMenu::GetMenuItemID(int position) const
{
    // A position of -1 becomes a huge UINT, fails the size test in FindItem and gives 0 here.
    const MenuItem* item = FindItem(position, MF_BYPOSITION);
    return item ? item->id : 0;
}

CMenu* CMenu::GetSubMenu(int position) const
{
    const MenuItem* item = FindItem(position, MF_BYPOSITION);
    return item ? item->subMenu.get() : nullptr;
}

MenuItem* CMenu::FindItem(UINT item, UINT flags)
{
    if (flags & MF_BYPOSITION)
        return item < m_items.size() ? &m_items[item] : nullptr;
    CMenu* holder = FindMenuHolding(item);
    return holder ? &holder->m_items[holder->FindPosition(item)] : nullptr;
}

const MenuItem* CMenu::FindItem(UINT item, UINT flags) const
{
    // The cast does no harm, as the other overload changes nothing itself.
    return const_cast<CMenu*>(this)->FindItem(item, flags);
}

CMenu* CMenu::FindMenuHolding(UINT id)
{
    // This menu comes before its sub-menus, so of two items with the same id the one nearer the
    // top is found here.
    if (FindPosition(id) >= 0)
        return this;
    for (MenuItem& item : m_items) {
        if (CMenu* holder = item.subMenu ? item.subMenu->FindMenuHolding(id) : nullptr)
            return holder;
    }
    return nullptr;
}

int CMenu::FindPosition(UINT id) const
{
    const auto found = std::ranges::find(m_items, id, &MenuItem::id);
    // Id 0 means no command. Separators and sub-menus usually carry it, so a search for it must
    // not find them.
    return id == 0 || found == m_items.end() ? -1 : static_cast<int>(found - m_items.begin());
}

CString EscapeMnemonics(cstr text)
{
    CString escaped = text;
    escaped.Replace("&", "&&");
    return escaped;
}

CString StripMnemonics(cstr text)
{
    CString plain;
    for (size_t at = 0; at < text.size() && text[at] != '\t'; ++at) {
        // Steps over the mark and copies what follows as it is, so "&&" gives one "&". A lone "&"
        // at the end is dropped.
        if (text[at] == '&' && ++at == text.size())
            break;
        plain += text[at];
    }
    return plain;
}

char AccessKeyOf(cstr text)
{
    // Going on at `at + 2` skips both halves of "&&". In "R&&D(&x)" the pair at 1 is passed, the
    // mark at 5 is found, and the result is 'X'.
    for (size_t at = text.find('&'); at != CString::npos && at + 1 < text.size(); at = text.find('&', at + 2)) {
        if (text[at + 1] != '&')
            return ToUpper(text.substr(at + 1, 1)).front();
    }
    return 0;
}
