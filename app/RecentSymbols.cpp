#include "app/RecentSymbols.h"

#include "app/settings/Config.h"

namespace {

// Returns the section of the settings store that holds the user's recent symbols. Users with settings of their own have
// a section each.
CString SectionOfUser()
{
    cstr user = GetConfig().GetUserName();
    return (user.empty() ? "" : user + "-") + "PelmSymbolEntry";
}

CString EntryName(std::size_t index)
{
    return fmt::format("PelmSymbol #{}", index + 1);
}

}  // namespace

void CRecentSymbolMgr::LoadRecentSymbols(const std::function<bool(cstr)>& isKnown)
{
    m_symbols.clear();
    for (std::size_t i = 0; i < MAX_SYMBOLS; ++i) {
        if (const CString id = GetUserReg().Load(SectionOfUser(), EntryName(i), ""); id.Find('.') > 0 && isKnown(id))
            m_symbols.push_back(id);
    }
}

void CRecentSymbolMgr::AddRecentSymbol(CString id)
{
    std::erase_if(m_symbols, [&](cstr symbol) { return EqualsNoCase(symbol, id); });
    m_symbols.insert(m_symbols.begin(), std::move(id));
    m_symbols.resize(std::min(m_symbols.size(), MAX_SYMBOLS));
    Save();
}

void CRecentSymbolMgr::ClearRecentSymbols()
{
    m_symbols.clear();
    Save();
}

int CRecentSymbolMgr::GetSymbolWindowHeight() const
{
    return GetUserReg().Load("", "SymbolWindowHeight", -1);
}

void CRecentSymbolMgr::SetSymbolWindowHeight(int height)
{
    GetUserReg().Save("", "SymbolWindowHeight", height);
}

void CRecentSymbolMgr::Save() const
{
    GetUserReg().DeleteSection(SectionOfUser());
    for (std::size_t i = 0; i < m_symbols.size(); ++i)
        GetUserReg().Save(SectionOfUser(), EntryName(i), m_symbols[i]);
}

CRecentSymbolMgr& GetRecentSymbolMgr()
{
    static CRecentSymbolMgr manager;
    return manager;
}
