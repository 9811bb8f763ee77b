#pragma once

#include "platform/resources/MenuTemplate.h"

class CWnd;
struct MSG;

// A table of keys that run commands.
class CAcceleratorTable {
public:
    BOOL Load(UINT resourceId);  // on failure the table is empty

    // Translate sends the command of a pressed key to `target`, and returns TRUE. If the command is disabled, it
    // returns TRUE but sends nothing.
    BOOL Translate(CWnd& target, const MSG& message) const;

private:
    std::vector<AcceleratorTemplate> m_keys;
};
