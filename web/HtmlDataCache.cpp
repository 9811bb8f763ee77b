#include "web/HtmlDataCache.h"

#include "app/SqlCloth.h"
#include "app/UserValues.h"
#include "app/settings/Config.h"

CHtmlDataCache CHtmlDataCache::OfUser()
{
    return {GetConfig().GetUserDataFolder(), GetAppInfo("APPLANG")};
}

CHtmlDataCache::CHtmlDataCache(const Path& folder, cstr name)
    : m_file(folder / ("HtmlData" + name + ".db"))
{
}

std::optional<CString> CHtmlDataCache::Read(cstr key) const
{
    Result<CSqlCloth> store = FileExists(m_file) ? CSqlCloth::Open(m_file) : Error();
    return store ? store->LoadFile(key).value_or(std::nullopt) : std::nullopt;
}

bool CHtmlDataCache::Write(cstr key, cstr text) const
{
    Result<CSqlCloth> store = CSqlCloth::Open(m_file);
    return store && store->SaveFile(key, text);
}
