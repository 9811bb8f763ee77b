/*
 * Gathers the entries of the main frame's menu bar, and of the menus that its bars open, into one
 * flat list. CollectMenuItems obtains a menu from each popup control, PrepareMenu lets the owner
 * bring it up to date level by level, and CollectItems then copies out the leaves. The order
 * matters: collecting reads the items and their visibility as it finds them, so a menu must be
 * prepared first.
 */
#include "tests/client/MenuItems.h"

#include "frame/main/MainFrame.h"
#include "platform/bars/CommandBars.h"

void PrepareMenu(CMenu& menu, CWnd& owner)
{
    // The message goes out before the loop, since the owner's handler may add the sub-menus that
    // the loop descends into.
    owner.SendMessage(WM_INITMENUPOPUP, ToParam(&menu));
    UpdateMenuItems(menu, owner, true);
    for (MenuItem& item : menu.Items()) {
        if (item.subMenu)
            PrepareMenu(*item.subMenu, owner);
    }
}

void CollectItems(const CMenu& menu, std::vector<MenuItem>& items)
{
    for (const MenuItem& item : menu.Items()) {
        if (item.separator || !item.visible)
            continue;
        if (item.subMenu)
            CollectItems(*item.subMenu, items);
        else
            items.push_back(item);
    }
}

std::vector<MenuItem> CollectMenuItems(CMainFrame& frame)
{
    std::vector<MenuItem> items;
    std::vector<CXTPToolBar*> bars = frame.GetCommandBars()->GetBars();
    // The menu bar goes in front because the loop recognises it as bars.front().
    bars.insert(bars.begin(), frame.GetCommandBars()->GetMenuBar());
    for (CXTPToolBar* bar : bars) {
        for (const auto& control : *bar->GetControls()) {
            auto* popup = dynamic_cast<CXTPControlPopup*>(control.get());
            // A button on the menu bar itself, such as that of the broker's web pages, is an entry, too.
            if (!popup && bar == bars.front() && !control->GetCaption().empty())
                items.emplace_back(control->GetEnabled() ? MF_ENABLED : MF_GRAYED, control->GetID(),
                                   control->GetCaption());
            if (!popup)
                continue;
            CMenu menu = popup->PrepareMenu();
            PrepareMenu(menu, frame);
            CollectItems(menu, items);
        }
    }
    return items;
}
