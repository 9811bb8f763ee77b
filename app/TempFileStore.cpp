#include "app/TempFileStore.h"

#include "app/settings/Config.h"
#include "modules/log/Log.h"

namespace {

template <class T>
bool Succeeded(const Result<T>& result)
{
    if (!result)
        MainLog().Error("CTempFileStore: {}", result.error().detail);
    return result.has_value();
}

}  // namespace

bool CTempFileStore::SaveFile(cstr key, std::string_view content)
{
    CSqlCloth* const store = Prepare();
    return store && Succeeded(store->SaveFile(key, content));
}

std::optional<std::string> CTempFileStore::LoadFile(cstr key)
{
    CSqlCloth* const store = Prepare();
    if (!store)
        return std::nullopt;
    auto content = store->LoadFile(key);
    return Succeeded(content) ? *std::move(content) : std::nullopt;
}

void CTempFileStore::DeleteFile(cstr key)
{
    if (CSqlCloth* const store = Prepare())
        Succeeded(store->DeleteFile(key));
}

CSqlCloth* CTempFileStore::Prepare()
{
    const Path file = GetConfig().GetConfigFolder() / fmt::format("VelTempFileSQLite{}.db", GetConfig().GetRegion());
    if (!m_store || file != m_file) {
        m_store.reset();
        m_file = file;
        std::error_code ignored;
        std::filesystem::remove(file, ignored);
        if (auto opened = CSqlCloth::Open(file); Succeeded(opened))
            m_store = *std::move(opened);
    }
    return m_store ? &*m_store : nullptr;
}

CTempFileStore& GetTempFileStore()
{
    static CTempFileStore store;
    return store;
}
