#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <memory>
#include <vector>

class CMenu;
class CWnd;
struct MenuItemTemplate;

// MF_BYCOMMAND and MF_BYPOSITION tell whether a number means an item's command or its position in the menu.
constexpr UINT MF_BYCOMMAND = 0;  // sub-menus are searched too
constexpr UINT MF_BYPOSITION = 0x400;

// Kind and state of an item.
constexpr UINT MF_STRING = 0;
constexpr UINT MF_ENABLED = 0;
constexpr UINT MF_UNCHECKED = 0;
constexpr UINT MF_GRAYED = 0x1;
constexpr UINT MF_DISABLED = 0x2;
constexpr UINT MF_CHECKED = 0x8;
constexpr UINT MF_POPUP = 0x10;
constexpr UINT MF_SEPARATOR = 0x800;

// Flags of TrackPopupMenu: where the menu stands, and what it returns.
constexpr UINT TPM_LEFTALIGN = 0;
constexpr UINT TPM_TOPALIGN = 0;
constexpr UINT TPM_LEFTBUTTON = 0;
constexpr UINT TPM_RIGHTBUTTON = 0x2;
constexpr UINT TPM_RIGHTALIGN = 0x8;
constexpr UINT TPM_BOTTOMALIGN = 0x20;
constexpr UINT TPM_NONOTIFY = 0x80;    // no update handlers are asked: items stay as the caller made them
constexpr UINT TPM_RETURNCMD = 0x100;  // the chosen id is the result, and no WM_COMMAND is posted

// A command, a separator or a sub-menu. Copying it copies its sub-menu.
struct MenuItem {
    MenuItem();
    MenuItem(UINT flags, UINT id, cstr text);
    MenuItem(const MenuItem& other);
    MenuItem(MenuItem&&) noexcept;
    MenuItem& operator=(const MenuItem& other);
    MenuItem& operator=(MenuItem&&) noexcept;
    ~MenuItem();

    void SetShortcutText(cstr shortcut);

    UINT id = 0;   // the command that the item sends; a sub-menu needs none
    CString text;  // "&" marks the access key, "\t" comes before the shortcut
    bool separator = false;
    bool enabled = true;
    bool checked = false;
    bool radio = false;  // a checked item shows a dot, as one choice out of several
    bool visible = true;
    UINT iconId = 0;  // 0: the icon of command `id`, if there is one
    LPARAM data = 0;
    std::unique_ptr<CMenu> subMenu;
};

// A list of menu items: a plain value, empty at first, copied with all its sub-menus.
class CMenu {
public:
    CMenu() = default;
    explicit CMenu(const std::vector<MenuItemTemplate>& items);

    // Reads the menu from the resources. A context menu is sub-menu 0 of its resource.
    BOOL LoadMenu(UINT resourceId);
    // LoadPopup returns a context menu from the resources: sub-menu 0 if the resource has nothing else, otherwise the
    // whole resource. Empty for an unknown number.
    static CMenu LoadPopup(UINT resourceId);
    BOOL CreatePopupMenu();

    // Adds an item at the end. A sub-menu keeps its address for as long as its item exists.
    BOOL AppendMenu(UINT flags, UINT id = 0, cstr text = {});
    BOOL InsertMenu(UINT before, UINT flags, UINT id = 0, cstr text = {});
    CMenu& AppendPopup(cstr text, CMenu subMenu = {}, UINT id = 0);
    CMenu& InsertPopup(int position, cstr text, CMenu subMenu = {}, UINT id = 0);
    void AppendItemsOf(const CMenu& other);

    // Changes an item. `item` is its id or, with MF_BYPOSITION, its position.
    BOOL ModifyMenu(UINT item, UINT flags, UINT newId, cstr text);
    BOOL DeleteMenu(UINT item, UINT flags = MF_BYCOMMAND);
    BOOL RemoveMenu(UINT item, UINT flags = MF_BYCOMMAND) { return DeleteMenu(item, flags); }
    BOOL EnableMenuItem(UINT item, UINT flags);
    BOOL CheckMenuItem(UINT item, UINT flags);
    BOOL CheckMenuRadioItem(UINT first, UINT last, UINT checked, UINT flags = MF_BYCOMMAND);

    int GetMenuItemCount() const { return static_cast<int>(m_items.size()); }
    UINT GetMenuItemID(int position) const;
    CMenu* GetSubMenu(int position) const;
    MenuItem* FindItem(UINT item, UINT flags = MF_BYCOMMAND);
    const MenuItem* FindItem(UINT item, UINT flags = MF_BYCOMMAND) const;
    CMenu* FindMenuHolding(UINT id);  // returns the menu that contains the command: this one or a sub-menu
    int FindPosition(UINT id) const;  // searches this menu alone; -1: not there
    std::vector<MenuItem>& Items() { return m_items; }
    const std::vector<MenuItem>& Items() const { return m_items; }

    // Shows the menu at a screen point and returns when it has closed. Before a menu or sub-menu opens, the owner gets
    // WM_INITMENUPOPUP (wParam: the CMenu) and its update handlers are asked. When the owner is a frame, commands
    // without a handler are grey. Separators that separate nothing are not shown.
    UINT TrackPopupMenu(UINT flags, int x, int y, CWnd* owner) const;

private:
    std::vector<MenuItem> m_items;
};

// A file or page name as a menu text: every "&" shows as itself.
CString EscapeMnemonics(cstr text);
// The text as the user reads it: without "&" marks and shortcut.
CString StripMnemonics(cstr text);
// The letter behind "&" in upper case; 0 when there is none.
char AccessKeyOf(cstr text);
