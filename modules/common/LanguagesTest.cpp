/*
 * Loads the resources of each language in turn and opens a dialog, a menu and a message box by the
 * same numbers, checking the texts shown. Each opening call blocks, so ExpectTexts has to be
 * called before it.
 */
#include "modules/common/Messages.h"
#include "platform/dialogs/Dialog.h"
#include "platform/menus/Menu.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

constexpr UINT IDD_NETWORK = 355;
constexpr UINT IDM_MAIN = 2;
constexpr UINT IDS_BAD_FILE_NAME = 35071;

// Checks that the next menu or modal window shows these texts, and closes it.
void ExpectTexts(std::vector<CString> texts, int& windowsSeen)
{
    // The texts are copied, since the function runs after ExpectTexts has returned. The counter is
    // a reference and must outlive the window.
    WhenModal([texts, &windowsSeen](CWnd& window) {
        ++windowsSeen;
        for (cstr text : texts)
            CHECK_MESSAGE(ShowsText(window, text), text);
        PressKey(VK_ESCAPE);
    });
}

}  // namespace

TEST_CASE("a dialog, a menu and a message box come up by number in both languages")
{
    const struct {
        Language language;
        const char *dialog, *menu, *message, *okButton;
    } cases[] = {
        {Language::SimplifiedChinese, "自动", "文件", "格式不正确", "确定"},
        {Language::TraditionalChinese, "自動偵測", "檔案", "檔案名稱格式不正確", "確定"},
    };
    CTestWindow host;
    for (const auto& c : cases) {
        CString error;
        // Ends the test here, as the texts below mean nothing without the language.
        REQUIRE_MESSAGE(LoadResourceModule(c.language, error), error);
        int windowsSeen = 0;
        ExpectTexts({c.dialog, c.okButton}, windowsSeen);
        CDialog(IDD_NETWORK, &host).DoModal();
        ExpectTexts({c.menu}, windowsSeen);
        CMenu::LoadPopup(IDM_MAIN).TrackPopupMenu(TPM_NONOTIFY, 20, 20, &host);
        ExpectTexts({c.message, c.okButton}, windowsSeen);
        ShowMessageBoxById(&host, IDS_BAD_FILE_NAME);
        // A window that never came up would leave its checks unrun, and only this count would show
        // it.
        CHECK(windowsSeen == 3);
    }
}
