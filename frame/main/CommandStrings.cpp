#include "frame/main/CommandStrings.h"

#include "app/CompanionInterface.h"
#include "app/PageFunctions.h"
#include "app/StockMgrUtil.h"
#include "app/UrlMacros.h"
#include "app/settings/SysParam.h"
#include "app/symbols/SymbolText.h"
#include "frame/main/MainFrame.h"
#include "frame/main/TypedText.h"
#include "frame/manager/FrameMgr.h"
#include "frame/manager/SessionTools.h"
#include "modules/common/Messages.h"
#include "modules/lists/ListID.h"
#include "modules/lists/SymbolTableMgr.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/PageNoTable.h"
#include "web/RedirectUrlWnd.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDS_OWN_PAGE_FAILED = 47090;  // 無法開啟您設定的走勢圖頁面, 是否開啟系統走勢頁面？
constexpr std::string_view commandScheme = "command://";
constexpr std::string_view menuSymbolMacro = "[PELM.MENUSYMBOL]";

// True if `function`, a PageFunction, opens the address that the menu configuration has under its number.
bool OpensConfiguredUrl(int function)
{
    constexpr std::pair<int, int> ranges[] = {{0, 2}, {5, 6}, {11, 49}, {63, 91}, {96, 96}, {100, 100}};
    return std::ranges::any_of(ranges, [&](auto range) { return function >= range.first && function <= range.second; });
}

// Returns the number of the command in a "command://NAME"; 0 for an unknown name, nothing for any other address.
std::optional<UINT> CommandOf(cstr text)
{
    if (!text.starts_with(commandScheme))
        return std::nullopt;
    return CMenuConfig::GetCommandIdByMapName(GetSubstringBefore(text.substr(commandScheme.size()), "?"));
}

bool OpensStrategyStore(cstr text)
{
    return text.starts_with(commandScheme) && text.Contains("sz_StrategyStore");
}

// Returns the "?KEY" at the end of a "command://NAME?KEY". Such a command is for a plug-in, whatever its name.
CString PluginQueryOf(cstr text)
{
    const std::size_t mark = text.starts_with(commandScheme) ? text.find('?') : CString::npos;
    return mark == CString::npos ? CString() : text.substr(mark);
}

// Opens the page in the companion program, if the user may see it only there. Returns whether it did.
bool OpensInCompanion(cstr command)
{
    ICompanion* const companion = GetCompanion();
    const CString page =
        companion && companion->IsOffered() ? GetPageNoTable().LookupCompanionPage(command) : CString();
    if (page.empty())
        return false;
    companion->OpenPage(page);
    return true;
}

// Returns the address for the user's browser that "ohttps://host/path" or "ohttp/window://host/path" stands for.
// Nothing for any other text.
std::optional<CString> ExternalUrlOf(cstr text)
{
    const CString scheme = ToLower(GetSubstringBefore(GetSubstringBefore(text, "://"), "/"));
    if (scheme != "ohttp" && scheme != "ohttps")
        return std::nullopt;
    return scheme.substr(1) + "://" + GetSubstringAfter(text, "://");
}

SharedAttr FindSymbol(cstr symbol)
{
    return GetStockMgr()->GetSymbolTableMgr().LookUpSymbol(GetSubstringBefore(symbol, "|"));
}

CString& OwnPageSetting(SymbolPage page)
{
    return page == SymbolPage::Trend ? GetSysParam().CustomPage0 : GetSysParam().CustomPage1;
}

bool UsesOwnPage(SymbolPage page)
{
    return (page == SymbolPage::Trend ? GetSysParam().Custom0 : GetSysParam().Custom1) && !OwnPageSetting(page).empty();
}

}  // namespace

CString GetAreaOf(cstr symbol)
{
    CString area;
    return GetStockMgr()->LookUpSymbolGetString(Field::Area, symbol, "", area) ? area : "A-CN";
}

bool CCommandStrings::CanExecute(cstr command) const
{
    if (OpensStrategyStore(command))
        return CStrategyStore::IsAvailable();
    if (const CString query = PluginQueryOf(command); !query.empty())
        return CFrameMgr::Get()->GetTools().GetPlugins().IsInstalled(query);
    if (const std::optional<UINT> id = CommandOf(command))
        return *id != 0 && m_frame.IsCommandEnabled(*id);
    return ExternalUrlOf(command) || m_frame.GetWorkspaces().CanOpen(command);
}

bool CCommandStrings::Execute(cstr command, int openFlags)
{
    if (OpensStrategyStore(command)) {
        if (CRedirectUrlWnd::Get() && CStrategyStore::IsAvailable())
            CRedirectUrlWnd::Get()->OpenStrategyStore(GetSubstringAfter(command, "?"));
        return false;  // The store's page opens in the user's browser, so this frame has opened no page.
    }
    if (const CString query = PluginQueryOf(command); !query.empty()) {
        CFrameMgr::Get()->GetTools().GetPlugins().PluginCommand(query);
        return true;
    }
    if (const UINT id = CommandOf(command).value_or(0))
        return m_frame.PostMessage(WM_COMMAND, id);
    if (OpensInCompanion(command))
        return true;
    if (const std::optional<CString> url = ExternalUrlOf(command)) {
        OpenInUsersBrowser(*url);
        return false;  // The page opens in the user's browser, so this frame has opened no page.
    }
    return !command.empty() && m_frame.GetWorkspaces().OpenPageUrl(command, openFlags);
}

void CCommandStrings::ExecuteFromMenu(CString url)
{
    std::optional<CString> symbol;
    if (url.Contains(menuSymbolMacro))
        symbol = ResolveSymbolText(m_frame.GetSymbolEntry().GetText());
    // The default symbol is only for an empty symbol box: in place of a symbol that the user may not see, the page
    // would show another company without a word.
    const char* const unnamed = !symbol && StartsWithNoCase(url, "http") ? "[PELM.DEFSYMBOL0]" : "";
    if (symbol && !GetStockMgr()->IsSymbolExchAuthorized(*symbol))
        symbol.reset();
    url.Replace(menuSymbolMacro, symbol ? "[PELM.SYMBOL]" : unnamed);
    m_frame.ExecuteCommandString(m_frame.GetWorkspaces().WithPageSymbol(ExpandForSymbol(url, symbol.value_or(""))), 0);
}

CString CCommandStrings::ExpandForSymbol(cstr url, cstr symbol) const
{
    if (symbol.empty())
        return ExpandUrlMacros(url);
    const CString withList = m_frame.GetWorkspaces().WithActiveList(symbol);
    if (StartsWithNoCase(url, "http-F10://"))
        return ExpandUrlMacros(url, symbol) + ";PG," + withList;
    return ExpandUrlMacros(url, StartsWithNoCase(url, "module://") ? withList : symbol);
}

void CCommandStrings::ExecuteFunction(int function, cstr argument)
{
    const bool isQuiet = function >= PageFunction::FirstQuiet && function <= PageFunction::LastQuiet;
    if (function == PageFunction::Trend || function == PageFunction::Technical) {
        OpenSymbolPage(argument, function == PageFunction::Trend ? SymbolPage::Trend : SymbolPage::Technical);
    } else if (function == PageFunction::Address || function == PageFunction::CommandString) {
        Execute(ExpandUrlMacros(argument), 0);
    } else if (OpensConfiguredUrl(function) && !(isQuiet && argument.empty())) {
        const bool namesGroup = !isQuiet && function >= PageFunction::FirstOfGroup
                                && function <= PageFunction::LastOfGroup && !FindSymbol(argument);
        const CString parameter = namesGroup ? CListID(ListType::Group, argument).ToString() : argument;
        Execute(ExpandUrlMacros(GetMenuConfig().GetUrlByType(function), parameter),
                isQuiet ? CWorkspaces::OPEN_QUIETLY : 0);
    }
}

// Shows the symbol that `arguments` name, on the page that they ask for. They come from outside the program, so only
// the ID of a known symbol is put into an address.
void CCommandStrings::RunLink(cstr arguments)
{
    const std::vector<CString> pieces = Split(arguments, ',', EmptyParts::Skip);
    if (const SharedAttr alone = pieces.size() == 1 ? FindSymbol(pieces[0]) : nullptr) {
        m_frame.SetSymbolBoxText(alone->id, FALSE, FALSE, -1);
        m_frame.OpenSymbolInActiveView(alone->id, FALSE);
        return;
    }
    const std::optional<LinkCommand> link = ParseLinkCommand(arguments);
    const SharedAttr symbol = link ? FindSymbol(link->symbol) : nullptr;
    if (!symbol)
        return;
    if (link->kind == LinkCommand::Kind::Trend || link->kind == LinkCommand::Kind::Technical) {
        OpenSymbolPage(symbol->id, link->kind == LinkCommand::Kind::Trend ? SymbolPage::Trend : SymbolPage::Technical);
    } else if (link->kind == LinkCommand::Kind::Industry) {
        Execute(ExpandUrlMacros(Format(GetMenuConfig().GetUrlByType(UrlType::Industry), symbol->id)), 0);
    } else {
        CString url = GetMenuConfig().GetUrlByType(UrlType::BaseInfo);
        url.Replace("&c=%s", "");
        Execute(ExpandUrlMacros(Format(url, GetAreaOf(symbol->id), symbol->id)), 0);
    }
}

bool CCommandStrings::OpenSymbolPage(cstr symbol, SymbolPage page)
{
    if (symbol.empty())
        return false;
    if (const SharedAttr known = FindSymbol(symbol); known && known->type == SymbolType::TextPage)
        return Execute("module://2?" + known->id, 0);
    if (UsesOwnPage(page)) {
        if (Execute(GetSymbolPageUrl(symbol, page), CWorkspaces::OPEN_QUIETLY))
            return true;
        if (ShowMessageBoxById(&m_frame, IDS_OWN_PAGE_FAILED, MB_YESNO) == IDNO)
            return true;
        OwnPageSetting(page).clear();
        GetSysParam().Save();
    }
    return Execute(GetSymbolPageUrl(symbol, page), 0);
}

CString CCommandStrings::GetDefaultPageUrl(cstr symbol)
{
    const SharedAttr known = FindSymbol(symbol);
    return known ? ExpandUrlMacros(GetMenuConfig().GetDefaultPage(*known), symbol) : CString();
}

CString CCommandStrings::GetSymbolPageUrl(cstr symbol, SymbolPage page)
{
    if (UsesOwnPage(page))
        return "page://" + ExpandUrlMacros(OwnPageSetting(page)) + "?" + symbol;
    return ExpandUrlMacros(GetMenuConfig().GetSymbolPageUrl(FindSymbol(symbol).get(), page), symbol);
}
