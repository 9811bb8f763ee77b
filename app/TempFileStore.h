#pragma once

#include "app/SqlCloth.h"

// Pages that have no file of their own, for as long as the program runs. Failures are logged.
class CTempFileStore {
public:
    bool SaveFile(cstr key, std::string_view content);
    std::optional<std::string> LoadFile(cstr key);
    void DeleteFile(cstr key);

private:
    // Null when the database cannot be opened. The first call throws away what an earlier run has left.
    CSqlCloth* Prepare();

    Path m_file;
    std::optional<CSqlCloth> m_store;
};

CTempFileStore& GetTempFileStore();
