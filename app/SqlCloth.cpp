#include "app/SqlCloth.h"

#include "platform/core/ScopeExit.h"

#include <sqlite3.h>

CSqlCloth::CSqlCloth(sqlite3* database)
    : m_database(database, sqlite3_close)
{
}

Result<CSqlCloth> CSqlCloth::Open(const Path& file)
{
    if (const auto made = MakeFolders(file.parent_path()); !made)
        return made.error();
    sqlite3* database = nullptr;
    sqlite3_open(file.c_str(), &database);
    CSqlCloth store(database);
    // "locking_mode" keeps other programs out once something is written. While one of them read the file, the window
    // would stand still for the time of "busy_timeout", and then have to do without the content.
    // "synchronous = OFF" lets writes return before the data are on the disk. The database holds only copies, so losing
    // them does no harm.
    for (const char* sql : {"PRAGMA locking_mode = EXCLUSIVE", "PRAGMA busy_timeout = 200", "PRAGMA synchronous = OFF",
                            "CREATE TABLE IF NOT EXISTS tn_string_data(id PRIMARY KEY, FileContent blob)"}) {
        if (const auto done = store.Run(sql); !done)
            return done.error();
    }
    return store;
}

Result<> CSqlCloth::SaveFile(cstr key, std::string_view content)
{
    const auto done = Run("REPLACE INTO tn_string_data VALUES(?, ?)", {key, content});
    return done ? Result<>() : done.error();
}

Result<std::optional<std::string>> CSqlCloth::LoadFile(cstr key)
{
    return Run("SELECT FileContent FROM tn_string_data WHERE id = ?", {key});
}

Result<> CSqlCloth::DeleteFile(cstr key)
{
    const auto done = Run("DELETE FROM tn_string_data WHERE id = ?", {key});
    return done ? Result<>() : done.error();
}

Result<std::optional<std::string>> CSqlCloth::Run(const char* sql, std::initializer_list<std::string_view> values)
{
    sqlite3_stmt* statement = nullptr;
    const ScopeExit finalize([&] { sqlite3_finalize(statement); });
    int state = sqlite3_prepare_v2(m_database.get(), sql, -1, &statement, nullptr);
    for (int place = 0; const std::string_view value : values) {
        if (state == SQLITE_OK)
            state = sqlite3_bind_blob64(statement, ++place, value.data(), value.size(), SQLITE_STATIC);
    }
    if (state == SQLITE_OK)
        state = sqlite3_step(statement);

    if (state == SQLITE_DONE)
        return std::optional<std::string>();
    if (state != SQLITE_ROW)
        return Error{0, fmt::format("sqlcloth err : sqlcmd: {} fail: {}", sql, sqlite3_errstr(state))};
    const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, 0));
    return std::optional<std::string>({bytes, bytes + sqlite3_column_bytes(statement, 0)});
}
