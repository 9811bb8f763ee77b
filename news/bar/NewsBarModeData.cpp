/*
 * Stores the look and the filter of a news bar in the registry and edits both in a dialog. The
 * dialog works on its own copy: it is filled when the dialog opens, read back on OK, and returned
 * only if the dialog closes with IDOK. Load and save must agree on the value names and on the
 * comma between list entries.
 */
#include "news/bar/NewsBarModeData.h"

#include "news/filter/NewsFilterControls.h"
#include "platform/dialogs/Dialog.h"
#include "platform/settings/RegConfig.h"

namespace {

constexpr UINT IDD_NEWS_BAR = 336;

class CSetNewsBarDlg : public CDialog {
public:
    CSetNewsBarDlg(CWnd* owner, const CNewsBarModeData& settings)
        : CDialog(IDD_NEWS_BAR, owner)
        , m_settings(settings)
    {
    }

    // A copy, so a cancelled dialog leaves the caller's settings unchanged. Public because
    // EditNewsBarSettings takes the result from here.
    CNewsBarModeData m_settings;

private:
    BOOL OnInitDialog() override
    {
        m_settings.look.Show(*this);
        m_filter.Show(m_settings.filter);
        return CDialog::OnInitDialog();
    }

    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override
    {
        // The filter controls see each command first; what they do not handle goes to the dialog.
        return m_filter.OnCmdMsg(id, code, extra, handlerInfo) || CDialog::OnCmdMsg(id, code, extra, handlerInfo);
    }

    void OnOK() override
    {
        m_settings.look.Read(*this);
        // If the filter cannot be read, the dialog stays open. The look has then been read
        // already, but it reaches the caller only after a successful OK.
        if (m_filter.Read(m_settings.filter))
            CDialog::OnOK();
    }

    CNewsFilterControls m_filter{*this};
};

}  // namespace

void CNewsBarModeData::LoadFromRegistry(const CRegConfig& reg, cstr section)
{
    look.Load(reg, section, "");
    filter.m_filterProvider = reg.Load(section, "FilterProvider", 0);
    filter.m_filterCat = reg.Load(section, "FilterCat", 0);
    // Skips empty parts, so "A,,B" gives two names.
    filter.m_providers = Split(reg.Load(section, "arProvider", ""), ',', EmptyParts::Skip);
    filter.m_categories = Split(reg.Load(section, "arCat", ""), ',', EmptyParts::Skip);
}

void CNewsBarModeData::SaveToRegistry(const CRegConfig& reg, cstr section) const
{
    look.Save(reg, section, "");
    reg.Save(section, "FilterProvider", filter.m_filterProvider);
    reg.Save(section, "FilterCat", filter.m_filterCat);
    reg.Save(section, "arProvider", Join(filter.m_providers, ","));
    reg.Save(section, "arCat", Join(filter.m_categories, ","));
}

std::optional<CNewsBarModeData> EditNewsBarSettings(CWnd* owner, const CNewsBarModeData& settings)
{
    CSetNewsBarDlg dialog(owner, settings);
    return dialog.DoModal() == IDOK ? std::optional(dialog.m_settings) : std::nullopt;
}
