#pragma once

#include "platform/core/String.h"

// CCrashNote: a text on the disk that only a program that dies leaves behind, as it is removed with the object. Write
// one before something that may end the program: the next start then finds out what that was. For the main thread.
class CCrashNote {
public:
    // Reads what was left behind in the data folder. Notes are written only after this call.
    static void ReadLeft();
    // Returns the texts about `subject` that were left behind, the oldest first. They stay until they are forgotten.
    static std::vector<CString> GetLeft(cstr subject);
    // Returns what the newest of all texts that were left behind is about; empty: there is none.
    static CString GetNewestSubject();
    static void Forget(cstr subject);

    CCrashNote() = default;  // no note
    CCrashNote(cstr subject, cstr text);
    CCrashNote(CCrashNote&& other) noexcept
        : m_number(std::exchange(other.m_number, 0))
    {
    }
    CCrashNote& operator=(CCrashNote&& other) noexcept
    {
        std::swap(m_number, other.m_number);
        other.Remove();
        return *this;
    }
    ~CCrashNote() { Remove(); }

private:
    void Remove();

    int m_number = 0;
};
