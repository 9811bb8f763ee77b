#pragma once

#include "platform/core/String.h"

#include <cstring>

// A text that is wiped from memory wherever it goes, so that no copy is left for a crash or a swap file to keep.
class CSecret : public CString {
public:
    CSecret() = default;
    CSecret(const std::string& text) { assign(text); }
    CSecret(const char* text) { assign(text); }
    // Moving a secret copies it, too. A real move would leave a short text behind in the old object.
    CSecret(const CSecret&) = default;
    ~CSecret() { Wipe(); }

    CSecret& operator=(const CSecret& other)
    {
        if (this != &other) {
            Wipe();
            assign(other);
        }
        return *this;
    }

private:
    void Wipe()
    {
        resize(capacity());  // includes the unused end of the buffer, which may still hold a part of an earlier text
        explicit_bzero(data(), size());
        clear();
    }
};
