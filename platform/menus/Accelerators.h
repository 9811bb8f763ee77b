#pragma once

#include "platform/resources/MenuTemplate.h"

class CWnd;
struct MSG;

// A table of keys that run commands.
class CAcceleratorTable {
public:
    BOOL Load(UINT resourceId);  // on failure the table is empty

    // Sends the key's command to `target`. The key of a disabled command is taken, but does nothing.
    BOOL Translate(CWnd& target, const MSG& message) const;

private:
    std::vector<AcceleratorTemplate> m_keys;
};
