#pragma once

#include "platform/controls/Button.h"

#include <list>

class CTradeDesk;
class CXTPStatusBar;

// The trade buttons in the status bar. Each runs a command of CTradeDesk and shows its state.
class CTradeButtons {
public:
    void Create(CXTPStatusBar& statusBar, CTradeDesk& desk);
    void Update();

private:
    void Add(UINT command, cstr caption);

    CXTPStatusBar* m_statusBar = nullptr;
    CTradeDesk* m_desk = nullptr;
    std::list<CButton> m_buttons;
};
