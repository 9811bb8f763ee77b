#pragma once

#include "platform/core/Files.h"

#include <memory>

struct sqlite3;

// Stores the contents of files by key, in an SQLite database.
class CSqlCloth {
public:
    // Makes the file and its folder when they are missing.
    static Result<CSqlCloth> Open(const Path& file);

    Result<> SaveFile(cstr key, std::string_view content);
    Result<std::optional<std::string>> LoadFile(cstr key);
    Result<> DeleteFile(cstr key);

private:
    explicit CSqlCloth(sqlite3* database);

    // Binds the values in order and returns the first column of the first row, if there is one.
    Result<std::optional<std::string>> Run(const char* sql, std::initializer_list<std::string_view> values = {});

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> m_database;
};
