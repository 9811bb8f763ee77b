#pragma once

#include "app/SqlCloth.h"

// Keeps pages that have no file of their own, as long as the program runs. Failures are logged.
class CTempFileStore {
public:
    bool SaveFile(cstr key, std::string_view content);
    std::optional<std::string> LoadFile(cstr key);
    void DeleteFile(cstr key);

private:
    // Opens the database, or returns null if that fails. The first call deletes what an earlier run has left.
    CSqlCloth* Prepare();

    Path m_file;
    std::optional<CSqlCloth> m_store;
};

CTempFileStore& GetTempFileStore();
