// An add-in for tests. It writes down what the program does with it.
#include "app/PluginInterface.h"
#include "protocol/feed/Fields.h"

namespace {

constexpr int ORDER = 100, CLOSE = 101, ASK = 102;  // actions by which the test makes the add-in do something

std::string s_log;
IKeloApp* s_application = nullptr;

class CWindow final : public IExtUIWindow {
public:
    void Show(bool show) override
    {
        m_isVisible = show;
        s_log += show ? "show " : "hide ";
    }
    bool IsVisible() const override { return m_isVisible; }
    bool CanShow() const override { return true; }
    void Advise(IExtUIWindowEvent* events) override { m_events = events; }
    void Unadvise(IExtUIWindowEvent*) override { m_events = nullptr; }
    void Close() { m_events->OnWindowEvent(this, IExtUIWindowEvent::Closed); }

private:
    bool m_isVisible = false;
    IExtUIWindowEvent* m_events = nullptr;
};

CWindow* s_window = nullptr;

}  // namespace

#define EXPORTED extern "C" __attribute__((visibility("default")))

EXPORTED IExtUIWindow* KeloPluginInit(IKeloApp* application, IFrameMgr*)
{
    s_application = application;
    s_window = new CWindow;
    s_log += "init " + application->GetHelper().GetQuoteFieldString("2330.TW", Field::Name) + " ";
    return s_window;
}

EXPORTED void KeloPluginFini(IExtUIWindow* window)
{
    delete static_cast<CWindow*>(window);
    s_log += "fini ";
}

EXPORTED int KeloPluginPreTranslateMessage(MSG* message)
{
    return message->message == WM_USER + 777;
}

EXPORTED void KeloPluginUIAction(int action, int)
{
    if (action == CLOSE)
        return s_window->Close();
    if (action == ASK) {
        s_application->OnSymbolListChanged(true, "1");
        s_log += s_application->ExecuteSymbolFunction("2603.TW", IKeloApp::TrendPage) ? "page " : "";
        s_log += s_application->GetSymbolMenu("2330.TW") ? "menu " : "";
        s_log += s_application->GetSymbolMenu("") ? "" : "none ";
        for (const int kind : {IKeloApp::AlertMgr, IKeloApp::SymbolAlertMgr, IKeloApp::SymbolAlertData, IKeloApp::Util})
            s_log += s_application->GetObject(kind) ? "object " : "";
    }
    if (action == ORDER)
        s_application->GetTradeHelper().SendSpecialOrder(
            {{.side = NyT_BS::Buy,
              .accountId = s_application->GetTradeHelper().GetAccounts().front().id,
              .product = "2330.TW",
              .units = 1,
              .price = s_application->GetHelper().GetNextTickPrice("2330.TW", false, 900)}});
    s_log += std::to_string(action) + " ";
}

EXPORTED double KeloPluginCmd(int command, const char* user)
{
    return command == 1 ? 1.5 : *user ? 1 : 0;
}

// NyDQuoteInit is exported because this library also serves as the quote API module, whose calls it writes down.
EXPORTED int NyDQuoteInit(const char* programFolder)
{
    s_log += *programFolder ? "api " : "";
    return 1;
}

EXPORTED void NyDQuoteFini()
{
    s_log += "fini ";
}

EXPORTED const char* TakeLog()
{
    static std::string taken;
    taken = std::exchange(s_log, {});
    return taken.c_str();
}
