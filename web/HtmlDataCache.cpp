/*
 * Opens the database anew for each read or write and drops errors, so that a failed read looks
 * like a missing text.
 */
#include "web/HtmlDataCache.h"

#include "app/SqlCloth.h"
#include "app/UserValues.h"
#include "app/settings/Config.h"

CHtmlDataCache::CHtmlDataCache()
    : m_file(GetConfig().GetUserDataFolder() / ("HtmlData" + GetAppInfo("APPLANG") + ".db"))
{
}

std::optional<CString> CHtmlDataCache::Read(cstr key) const
{
    Result<CSqlCloth> store = FileExists(m_file) ? CSqlCloth::Open(m_file) : Error();
    return store ? store->LoadFile(key).value_or(std::nullopt) : std::nullopt;
}

void CHtmlDataCache::Write(cstr key, cstr text) const
{
    // Skips the file check that Read makes, since the first write finds no file yet.
    if (Result<CSqlCloth> store = CSqlCloth::Open(m_file))
        std::ignore = store->SaveFile(key, text);
}
