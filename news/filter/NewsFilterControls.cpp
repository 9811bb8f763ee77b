#include "news/filter/NewsFilterControls.h"

#include "modules/common/Messages.h"
#include "news/store/NewsCage.h"
#include "platform/dialogs/Dialog.h"

namespace {

constexpr UINT IDS_NO_PROVIDER = 43513;  // 尚未勾選任一新聞來源,請至少勾選一項
constexpr UINT IDS_NO_CATEGORY = 43514;  // 尚未勾選任一新聞類別,請至少勾選一項
constexpr UINT IDC_BY_PROVIDER = 1216, IDC_BY_CATEGORY = 1217, IDC_PROVIDERS = 26089, IDC_CATEGORIES = 26090;

}  // namespace

const MessageMap CNewsFilterControls::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{IDC_BY_PROVIDER, IDC_BY_CATEGORY}, &CNewsFilterControls::OnFilterSwitched},
        {Notification{TVN_CHECKCHANGED, IDC_PROVIDERS, IDC_CATEGORIES}, &CNewsFilterControls::OnItemToggled},
        {Notification{TVN_ITEMEXPANDING, IDC_PROVIDERS, IDC_CATEGORIES}, &CNewsFilterControls::OnItemExpanding},
    }};

void CNewsFilterControls::Show(const NewsFilter& filter)
{
    if (!m_providers.m_hWnd) {
        m_providers.SubclassDlgItem(IDC_PROVIDERS, &m_dialog);
        m_categories.SubclassDlgItem(IDC_CATEGORIES, &m_dialog);
    }
    std::vector<NewsCategoryInfo> providers;
    for (const NewsProviderInfo& provider : GetNewsCage().GetProviders())
        providers.push_back({"", provider.id, provider.name});
    m_providers.Fill(providers, filter.m_providers);
    m_categories.Fill(GetNewsCage().GetCategories(), filter.m_categories);
    m_dialog.CheckDlgButton(IDC_BY_PROVIDER, filter.m_filterProvider);
    m_dialog.CheckDlgButton(IDC_BY_CATEGORY, filter.m_filterCat);
}

bool CNewsFilterControls::Read(NewsFilter& filter)
{
    const NewsFilter chosen{m_dialog.IsDlgButtonChecked(IDC_BY_PROVIDER) != 0,
                            m_dialog.IsDlgButtonChecked(IDC_BY_CATEGORY) != 0, m_providers.GetCheckedCodes(),
                            m_categories.GetCheckedCodes()};
    const bool lacksProvider = chosen.m_filterProvider && chosen.m_providers.empty();
    if (lacksProvider || (chosen.m_filterCat && chosen.m_categories.empty())) {
        ShowMessageBoxById(&m_dialog, lacksProvider ? IDS_NO_PROVIDER : IDS_NO_CATEGORY);
        return false;
    }
    filter = chosen;
    return true;
}

void CNewsFilterControls::OnFilterSwitched(UINT id)
{
    if (!m_dialog.IsDlgButtonChecked(id))
        (id == IDC_BY_PROVIDER ? m_providers : m_categories).ClearAll();
}

void CNewsFilterControls::OnItemToggled(UINT id, NMTREEVIEW* notice, LRESULT*)
{
    CNewsTree& tree = id == IDC_PROVIDERS ? m_providers : m_categories;
    tree.OnItemToggled(notice->hItem);
    m_dialog.CheckDlgButton(id == IDC_PROVIDERS ? IDC_BY_PROVIDER : IDC_BY_CATEGORY, tree.AnyChecked());
}

void CNewsFilterControls::OnItemExpanding(UINT, NMTREEVIEW* notice, LRESULT* result)
{
    *result = notice->action == TVE_COLLAPSE;
}
