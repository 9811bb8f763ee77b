/*
 * Puts a real tick pane into a test page, with settings adjusted by a callback before the window
 * is created.
 */
#include "panes/tick/testing/TestTickPane.h"

CTestTickPane::CTestTickPane(cstr symbol, const Setup& setup, CSize size)
    : m_page(size)
{
    auto settings = std::make_unique<CTickModeData>();
    settings->m_symbolID = symbol;
    // The default setup is an empty std::function, and calling that would throw.
    if (setup)
        setup(*settings);
    const auto tab = std::make_shared<CPaneData>();
    tab->SetMode(PaneMode::Tick);
    tab->AddModeData(std::move(settings));

    Create(&m_page, m_page.GetClientRect(), tab);
    ShowWindow(SW_SHOW);
    InitialUpdate();
    SetFocus();
}

CTestTickPane::~CTestTickPane()
{
    // The window goes first, while the pane's members and its parent page still exist.
    DestroyWindow();
}

void CTestTickPane::Change(const Setup& change)
{
    CTickModeData edited = GetTickSettings();
    change(edited);
    ApplyModeData(&edited);
}

CTestTickPane::Setup OnlyKind(int kind)
{
    return [kind](CTickModeData& settings) {
        settings.m_layout = TickLayout::Single;
        settings.m_subchart = kind;
        settings.m_showTitle = settings.m_showTab = false;
    };
}
