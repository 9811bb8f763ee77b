#pragma once

#include "platform/core/Files.h"
#include "services/MgrObj.h"

// Hands the running quotes to the user's own programs by the optional quote API module. Without the setting, or without
// that library beside the program, it drives nothing.
class CMgrNydQuote : public CMgrObj {
public:
    explicit CMgrNydQuote(Path library = ProgramFolder() / "NyDQuoteObj.so")
        : CMgrObj("MgrNydQuote")
        , m_file(std::move(library))
    {
    }

    bool InitPre() override;
    void TermPos() override;

private:
    const Path m_file;
    void* m_library = nullptr;
};
