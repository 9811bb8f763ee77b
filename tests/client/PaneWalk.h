#pragma once

#include "tests/client/DialogWalk.h"

#include <typeindex>

// Chooses every command that windows offer, each once: the menus of a right click, buttons and keys. The lists come
// from the menus as they open, and from the windows as they stand there.
class CPaneWalk : public CDialogWalk {
public:
    using Finder = std::function<CWnd*()>;

    CPaneWalk();

    // Chooses each command that was not chosen yet, in the window `top` and those below it, or else in the page. `open`
    // also brings back what a command has closed or changed.
    void WalkWindows(const std::function<void()>& open, const Finder& top = {});
    void PressControls(cstr bar, const Finder& find);  // presses the buttons of a tool bar

protected:
    void OnModal(CWnd& window) override;
    bool Wants(const MenuItem& entry, CWnd& owner) override;

private:
    bool IsNew(UINT command, CWnd& owner);
    void VisitWindow(cstr kind, const Finder& find);
    void PressKeys(cstr kind, const Finder& find);
    void RightClickEverywhere(cstr kind, const Finder& find);
    void PressDrawnButtons(cstr kind, const Finder& find);

    UINT m_command = 0;         // the command that was chosen last
    std::set<UINT> m_toRepeat;  // commands that open dialogs, which want several visits
    std::set<CString> m_kinds;
    std::set<CString> m_menus;
    std::set<std::pair<std::type_index, UINT>> m_commands;
};
