#pragma once

#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "settings/cloud/VELCloud.h"

// CCloudDlg: the user chooses which lists are kept in the cloud, and can upload or download them at once.
class CCloudDlg : public CDialog {
public:
    CCloudDlg(CVELCloud& cloud, CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnTransfer(UINT button);

    CVELCloud& m_cloud;
};

// CCloudHistoryDlg: shows earlier versions of the lists, on this machine and in the cloud, and restores them.
class CCloudHistoryDlg : public CXTResizeDialog {
public:
    CCloudHistoryDlg(CVELCloud& cloud, CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_ANSWER = WM_USER + 1;  // sent with an Answer when the cloud has replied

    struct Answer {
        CloudFile file;
        bool isContent;  // true: `text` is the content of one version; false: the names of all versions
        std::string text;
    };

    // Messages
    void OnListChosen();
    void OnAnswer(std::unique_ptr<Answer> answer);

    CloudFile GetFile() const;
    void ShowVersions();
    void AskCloud(cstr version);
    void Restore(std::string_view content);

    CVELCloud& m_cloud;
    CListCtrl m_list;
    std::vector<CVELCloud::Version> m_versions;
    std::jthread m_worker;
};
