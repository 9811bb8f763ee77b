#pragma once

#include "modules/lists/SymbolListMgr.h"
#include "tests/client/DialogWalk.h"

#include <typeindex>

// CPaneWalk chooses every command of a window once, in its context menus, by its buttons and by keys. Commands are
// found in the windows and menus themselves, so new ones are included.
class CPaneWalk : public CDialogWalk {
public:
    using Finder = std::function<CWnd*()>;

    CPaneWalk();

    // Tries each new command in the window `top` and its child windows; without `top`, on the whole page. `open` opens
    // the page, also again after a command has changed it.
    void WalkWindows(const std::function<void()>& open, const Finder& top = {});
    void PressControls(cstr bar, const Finder& find);  // presses every button of a tool bar

protected:
    void OnModal(CWnd& window) override;
    bool Wants(const MenuItem& entry, CWnd& owner) override;

private:
    // Gives the user his lists again. In a list that earlier commands have left with one symbol, "next symbol" does
    // nothing.
    void PutListsBack();
    bool IsNew(UINT command, CWnd& owner);
    void VisitWindow(cstr kind, const Finder& find);
    void PressKeys(cstr kind, const Finder& find);
    void RightClickEverywhere(cstr kind, const Finder& find);
    void PressDrawnButtons(cstr kind, const Finder& find);

    std::vector<CSymbolList> m_lists;  // the user's lists when the walk began; the first is the default
    UINT m_command = 0;                // the command that was chosen last
    std::set<UINT> m_toRepeat;         // commands that must be tried again, since their dialogs need several visits
    std::set<CString> m_kinds;
    std::set<CString> m_menus;
    std::set<std::pair<std::type_index, UINT>> m_commands;
};
