#pragma once

#include "platform/core/Guarded.h"
#include "simulator/clock/Clock.h"
#include "simulator/control/Commands.h"
#include "simulator/settings/EmbeddedSettings.h"
#include "simulator/settings/Habits.h"

#include <filesystem>
#include <mutex>

// ServiceContext: shared by the embedded services, and outlives them all.
struct ServiceContext {
    std::filesystem::path folder;  // the folder exists; only its owner may enter
    CEmbeddedSettings settings;
    CClock clock;
    CCommands commands;
    CHabits habits;

    // `mutex` is held while the market moves and while a command runs. Services lock their own state with it, too.
    // Quotes can be read without it, so a slow journal never holds up a window.
    std::recursive_mutex mutex;

    Guarded<std::vector<CString>> announcements;  // messages that were sent to all clients, as XML, the oldest first
};
