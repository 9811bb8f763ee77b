#pragma once

#include "platform/core/String.h"

#include <cstring>

// A text that is wiped from memory wherever it goes, so that no copy is left for a crash or a swap file to keep.
class CSecret : public CString {
public:
    CSecret() = default;
    CSecret(const std::string& text) { assign(text); }
    CSecret(const char* text) { assign(text); }
    CSecret(const CSecret&) = default;  // in place of a move, which would leave a short text behind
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
        resize(capacity());  // a longer text may have stood there
        explicit_bzero(data(), size());
        clear();
    }
};
