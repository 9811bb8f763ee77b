#include "news/reports/MatchReportBarData.h"

#include "modules/xml/AttrText.h"
#include "news/reports/ReportChoiceControls.h"
#include "platform/dialogs/Dialog.h"
#include "platform/settings/RegConfig.h"

namespace {

constexpr UINT IDD_MATCH_REPORT_BAR = 341;

class CMatchReportBarDlg : public CDialog {
public:
    CMatchReportBarDlg(CWnd* owner, const CMatchReportBarData& settings)
        : CDialog(IDD_MATCH_REPORT_BAR, owner)
        , m_settings(settings)
    {
    }

    CMatchReportBarData m_settings;

private:
    BOOL OnInitDialog() override
    {
        m_settings.look.Show(*this);
        m_choice.Show(m_settings.choice);
        return CDialog::OnInitDialog();
    }

    BOOL PreTranslateMessage(MSG* message) override
    {
        return m_choice.TakeKey(*message) || CDialog::PreTranslateMessage(message);
    }

    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override
    {
        return m_choice.OnCmdMsg(id, code, extra, handlerInfo) || CDialog::OnCmdMsg(id, code, extra, handlerInfo);
    }

    void OnOK() override
    {
        m_choice.Read(m_settings.choice);
        m_settings.look.Read(*this);
        CDialog::OnOK();
    }

    CReportChoiceControls m_choice{*this};
};

}  // namespace

void CMatchReportBarData::Load(const CRegConfig& reg, cstr section, const Path& accountsFile)
{
    look.Load(reg, section, "Match");
    choice.m_disTypes = AttrText<std::vector<int>>::Read(reg.Load(section, "DisType", "")).value_or(std::vector<int>());
    // A new main frame has no file yet, and begins with the accounts of the first frame.
    if (!choice.LoadAccountsFile(accountsFile))
        choice.LoadAccountsFile(accountsFile.parent_path() / "Accounts0.xml");
}

// Saves the settings. The file with the accounts is written only for users who have chosen accounts at some time.
void CMatchReportBarData::Save(const CRegConfig& reg, cstr section, const Path& accountsFile) const
{
    look.Save(reg, section, "Match");
    reg.Save(section, "DisType", AttrText<std::vector<int>>::Write(choice.m_disTypes));
    if (!choice.m_brokerId.empty())
        choice.SaveAccountsFile(accountsFile, "Info");
}

std::optional<CMatchReportBarData> EditMatchReportBarSettings(CWnd* owner, const CMatchReportBarData& settings)
{
    CMatchReportBarDlg dialog(owner, settings);
    return dialog.DoModal() == IDOK ? std::optional(dialog.m_settings) : std::nullopt;
}
