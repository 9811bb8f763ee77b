#pragma once

#include "platform/core/Files.h"
#include "services/MgrObj.h"

// Starts the optional module that passes quotes on to the user's own programs. Does nothing if the setting is off, or
// if there is no such module beside the program.
class CMgrNydQuote : public CMgrObj {
public:
    explicit CMgrNydQuote(Path library = ProgramFolder() / "NyDQuoteObj.so")
        : CMgrObj("MgrNydQuote")
        , m_file(std::move(library))
    {
    }

    bool InitPre() override;
    void TermPos() override;

    // Tells the module what the login allows: whether quotes are passed on, and for how many symbols.
    void ApplyLimits() const;

private:
    template <class Function>
    Function Find(const char* name) const;

    const Path m_file;
    void* m_library = nullptr;
};
