/*
 * Gathers the addresses that the client can open, from three sources: the menu configuration, the
 * page files among the resources, and the module numbers below 64. Addresses with a symbol go into
 * the set first, and a bare address is added only if no entry begins with it.
 */
#include "tests/client/BuiltInPages.h"

#include "app/UrlMacros.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/MenuConfig.h"
#include "pages/view/ChildViewWnd.h"
#include "platform/resources/Resources.h"

namespace {

bool HasView(cstr url)
{
    CPageUrl parsed;
    return parsed.Parse(url) && FindRootWindowKind(parsed);
}

// Returns the addresses of pages and views in the menu configuration, with 2330.TW for the symbol. Addresses of report
// kinds are left out, since they open no page.
std::set<CString> CollectConfiguredUrls()
{
    std::set<CString> urls;
    const std::function<void(pugi::xml_node)> collect = [&](pugi::xml_node node) {
        CString url = node.attribute("Url").value();
        url.Replace("[PELM.MENUSYMBOL]", "[PELM.SYMBOL]");
        url = GetSubstringBefore(ExpandUrlMacros(url, "2330.TW"), "?EXCHAUTH:");
        // A macro still unexpanded, a percent sign or an address without a root window kind rules
        // the entry out. Its children are visited all the same.
        if ((url.starts_with("page://") || url.starts_with("module://")) && !url.Contains("%")
            && !url.Contains("[PELM.MENU") && HasView(url))
            urls.insert(url);
        for (const pugi::xml_node child : node.children())
            collect(child);
    };
    collect(GetMenuConfig().GetRoot());
    return urls;
}

}  // namespace

std::set<CString> ListBuiltInPages()
{
    constexpr int moduleNumbers = 64;
    std::set<CString> urls = CollectConfiguredUrls();
    urls.insert({"module://2?8001.HK", "module://22?8001.HK", "module://15?1"});
    const auto addUnlisted = [&](cstr url) {
        // The set is sorted, so if an entry begins with url, the first one not less than url does,
        // and one look is enough.
        const auto next = urls.lower_bound(url);
        if (next == urls.end() || !next->starts_with(url))
            urls.insert(url);
    };
    for (cstr file : ListRawResources("pages/")) {
        if (file.ends_with(".velp"))
            addUnlisted(ExpandUrlMacros("page://[PELM.RCFILE]\\")
                        + GetSubstringBefore(GetSubstringAfter(file, "/"), ".velp"));
    }
    for (int number = 1; number < moduleNumbers; ++number) {
        if (const CString url = fmt::format("module://{}", number); HasView(url))
            addUnlisted(url);
    }
    return urls;
}
