#include "frame/main/LastPages.h"

#include "app/UrlMacros.h"
#include "modules/utility/TextUtil.h"
#include "pages/model/PageUrl.h"
#include "platform/controls/CheckListBox.h"
#include "platform/core/Files.h"
#include "platform/dialogs/Dialog.h"
#include "platform/settings/RegConfig.h"
#include "services/Session.h"

namespace {

constexpr UINT IDD_LAST_PAGES = 212;

class CSetWSDocDlg : public CDialog {
public:
    CSetWSDocDlg(CWnd& owner, const LastPages& pages)
        : CDialog(IDD_LAST_PAGES, &owner)
        , m_pages(pages)
    {
    }

    LastPages m_pages;

private:
    static constexpr int listId = 26089;

    CCheckListBox& List() const { return *GetDlgItemAs<CCheckListBox>(listId); }

    BOOL OnInitDialog() override
    {
        for (const auto& [workspace, page] : m_pages)
            List().SetCheck(List().AddString(page.title), BST_CHECKED);
        return CDialog::OnInitDialog();
    }

    void OnOK() override
    {
        std::erase_if(m_pages, [this, row = 0](const auto&) mutable { return List().GetCheck(row++) != BST_CHECKED; });
        CDialog::OnOK();
    }
};

CString UrlKey(int workspace)
{
    return fmt::format("LastUrl{}", workspace);
}

CString TitleKey(int workspace)
{
    return fmt::format("LastUrlTitle{}", workspace);
}

CString PlaceKey(int workspace)
{
    return fmt::format("LastPlace{}", workspace);
}

const CString userKey = "LastUser";

CString WithoutShown(cstr url)
{
    const CString plain = GetSubstringBefore(url, ";Tabs,");
    CPageUrl page;
    return page.Parse(plain) ? page.WithoutSymbol().GetUrl() : plain;
}

}  // namespace

bool IsPageThere(cstr url)
{
    CPageUrl page;
    return !url.empty()
           && (!page.Parse(ExpandUrlMacros(url)) || page.GetKind() != UrlKind::Page
               || !GetRcFileName(page.GetPath()).empty() || FileExists(page.GetPath().c_str()));
}

// Loads the pages of the last session. A user without settings of his own gets the shared ones. Pages that another user
// has left there open without that user's symbols and lists.
LastPages LoadLastPages(const CRegConfig& settings, cstr section)
{
    LastPages pages;
    const bool isOwn = settings.Load(section, userKey, GetLoginUser()) == GetLoginUser();
    for (int workspace = 0; workspace < QUOTE_WORKSPACES; ++workspace) {
        const CString url = ExpandUrlMacros(settings.Load(section, UrlKey(workspace), ""));
        if (IsPageThere(url))
            pages[workspace] = {settings.Load(section, TitleKey(workspace), ""), isOwn ? url : WithoutShown(url),
                                settings.Load(section, PlaceKey(workspace), "")};
    }
    return pages;
}

void StoreLastPages(const CRegConfig& settings, cstr section, cstr user, const LastPages& pages)
{
    for (int workspace = 0; workspace < QUOTE_WORKSPACES; ++workspace) {
        const PageLink page = pages.contains(workspace) ? pages.at(workspace) : PageLink();
        settings.Save(section, UrlKey(workspace), MacroizeUrl(page.url));
        settings.Save(section, TitleKey(workspace), page.title);
        settings.Save(section, PlaceKey(workspace), page.place);
    }
    settings.Save(section, userKey, user);
}

LastPages AskWhichLastPages(CWnd& owner, const LastPages& pages)
{
    CSetWSDocDlg dialog(owner, pages);
    return dialog.DoModal() == IDOK ? dialog.m_pages : LastPages();
}
