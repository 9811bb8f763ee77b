#pragma once

#include "platform/core/Types.h"
#include "platform/windows/SeenPicture.h"

class CWnd;

// The keys that a question gets although they are meant for what lies behind it: a code or a number typed without
// looking up, a command key of its owner, the two keys that may end an entry, and what comes soon after them. Esc is
// none of them.
class CTypedElsewhere {
public:
    explicit CTypedElsewhere(const CWnd& question)
        : m_question(question)
    {
    }

    bool Takes(WPARAM key);

private:
    bool IsText(WPARAM key) const;

    const CWnd& m_question;
    CSeenPicture::Time m_typedAt;
    int m_keysBehindText = 0;
};
