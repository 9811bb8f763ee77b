#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/windows/Wnd.h"
#include "tests/support/folder/FreshDataFolder.h"

#include <functional>

class CEmbeddedServices;

// For tests: the embedded market in a fresh data folder, connected, and standing still at 10:00 of a fixed day.
class CPausedMarket : public CWnd {
public:
    static constexpr int TODAY = 20240612;

    // `settings` adds lines to the market's settings, such as "Symbols = 30000".
    explicit CPausedMarket(cstr settings = "");
    ~CPausedMarket() override;

    // Runs a tester's command ("step 60", "price 2330.TW 900 5") and delivers its events. Throws when it is refused.
    void Do(cstr command);

    const Path& GetFolder() const { return m_folder.GetPath(); }

    std::function<void(const NyDNotify&)> m_onEvent;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    CFreshDataFolder m_folder;
    std::shared_ptr<CEmbeddedServices> m_services;
};
