#pragma once

#include "platform/menus/PopupMenuWnd.h"

#include <functional>

// MenuRequest: place and owner of a menu that is to open.
struct MenuRequest {
    // a rectangle on the screen: the menu opens below it, or above it if there is no room below. May be empty
    CRect anchor;
    UINT flags = 0;
    HWND owner;
    bool byKeyboard = false;  // the menu was opened by a key, so its first item is selected
    // For a menu of a bar: true when the pointer is over another menu's title on that bar.
    std::function<bool(CPoint screenPoint)> reachesNeighbour;
};

struct MenuOutcome {
    // PressedOutside: a press outside has closed the menu, and did nothing else.
    // ToPrevious, ToNext and ToPointer: the user goes on to another menu of the same bar.
    enum class Kind { Closed, PressedOutside, Chosen, ToPrevious, ToNext, ToPointer };

    Kind kind = Kind::Closed;
    UINT command = 0;
    CPoint pointer;  // for PressedOutside and ToPointer, on the screen
};

// Runs one menu with its sub-menus, taking all keys and mouse input until it closes. It sends no command itself.
class CMenuTracker : public CWnd {
public:
    explicit CMenuTracker(MenuRequest request);

    MenuOutcome Track(CMenu menu);

    // The rectangle of a menu: below or above `anchor`, or, for a sub-menu, beside its row.
    static CRect PlaceMenu(CSize size, const CRect& anchor, UINT flags, const CRect& workArea);
    static CRect PlaceSubMenu(CSize size, const CRect& row, const CRect& workArea);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnTimer(UINT_PTR id);

    bool TakeInput(const MSG& message);
    void OnPointerMoved(CPoint point);
    void OnButtonDown(CPoint point);
    void OnButtonUp(CPoint point);
    void OnKey(UINT key);
    void OnAccessKey(char key);

    std::unique_ptr<CPopupMenuWnd> Prepare(CMenu menu) const;
    int LevelAt(CPoint point) const;
    void Select(int level, int index);
    void Activate(int level, bool byKeyboard);
    void OpenSubMenu(int level, bool selectFirst);
    void CloseAbove(int level);
    void ShowPrompt(UINT command) const;
    void Finish(MenuOutcome outcome) { m_outcome = outcome; }
    int Deepest() const { return static_cast<int>(m_levels.size()) - 1; }

    MenuRequest m_request;
    std::vector<std::unique_ptr<CPopupMenuWnd>> m_levels;  // the menu, then its open sub-menus
    std::vector<int> m_openedFrom;                         // for each open sub-menu, its item in the menu above it
    std::optional<MenuOutcome> m_outcome;
    CPoint m_pointer = GetCursorPos();
    CPoint m_pointerAtStart = m_pointer;
    // True once the pointer has moved far enough. Before that, releasing the button that opened the menu chooses
    // nothing.
    bool m_armed = false;
};

// Asks the owner's update handlers about the items of one menu.
void UpdateMenuItems(CMenu& menu, CWnd& owner, bool greyWithoutHandler);
