#pragma once

#include "frame/main/CommandTable.h"
#include "pages/config/MenuConfig.h"
#include "platform/menus/Menu.h"
#include "platform/windows/CmdTarget.h"

class CMainFrame;
class CXTPControlPopup;
struct BaseAttr;

// The menus of one main frame that are made at run time, and what their items do: the configured top menus, a symbol's
// menu, favourites, common pages, and the popups of the tool bars.
class CFrameMenus : public CCmdTarget {
public:
    explicit CFrameMenus(CMainFrame& frame);

    void Rebuild();                 // makes the menus from the configuration, for the user who is logged in now
    void RebuildMenuBar();          // fits the menu bar to the kind of work-space that is shown
    void FillWebBar(size_t index);  // shows the menus of web work-space `index`, counted from 0
    void AppendSymbolMenu(CMenu& menu, const BaseAttr& symbol);

    // Fills the menu that a button opens. Call this each time before the menu opens.
    void FillPopup(CXTPControlPopup& popup);
    void AdjustMenu(CMenu& menu);

    std::optional<CString> GetPrompt(UINT command) const;
    std::vector<MenuEntry> GetMenus() const;      // the configured menus, with the entries that this user may see
    std::vector<MenuEntry> GetPageMenus() const;  // the menus with only those items that open a page

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct NamedMenu {
        CString name;
        CMenu menu{};
    };

    void OnConfigured(UINT command);
    void OnSymbolMenuItem(UINT command);
    void OnCompanionChart(UINT command);
    void OnFavorite(UINT command);
    void OnUpdateItem(CCmdUI* item);
    void OnOwnSymbolPage(UINT command);
    void OnRelatedSymbols(UINT command);
    void OnUpdateRelatedSymbols(CCmdUI* item);
    void OnStockPage(UINT command);
    void OnUpdateStockPage(CCmdUI* item);
    void OnCommonPage(UINT command);

    const CCmdMgr::Entry* Lookup(UINT command) const;
    std::span<const NamedMenu> GetWebMenus() const;
    std::vector<MenuEntry> EntriesOf(const CMenu& menu) const;
    void LeavePages(std::vector<MenuEntry>& entries) const;
    bool HasTopMenu(size_t index) const;
    CString GetStockPageUrl(UINT command) const;
    CString GetRelatedSymbolsUrl(UINT command) const;
    void NameBarButtons();
    void AppendFavorites(CMenu& menu);

    CMainFrame& m_frame;
    CCmdMgr m_configured, m_general, m_ofSymbol, m_favorites;
    std::vector<CMenu> m_topMenus;
    std::vector<std::vector<NamedMenu>> m_webMenus;  // the menus of each web work-space
    size_t m_webIndex = 0;                           // web work-space whose menus are on the bar
    std::vector<CNode> m_stockPages;
    CString m_menuSymbol;  // the symbol whose menu was opened last, for the commands in it
};
