#pragma once

#include "tests/client/TestClient.h"
#include "tests/support/folder/FreshDataFolder.h"

class CvelDoc;

// Walks through the client as one who opens everything once. What opens must paint something within the time limit of a
// stop, and is closed again; a message box that nobody expects is a failure. $PELM_PICTURES gets a picture of each.
// $PELM_EDITION and $PELM_FONT choose the edition and the size of letters.
class CTour {
public:
    using Finder = std::function<std::vector<CWnd*>()>;
    enum class Wanted { Texts, Anything };  // a clock has one text, a dial none

    CTour();
    ~CTour();

    const CTestClient& Client() const { return m_client; }
    CMainFrame& Frame() const { return m_client.Frame(); }
    CvelDoc& Doc() const;
    CString GetPageUrl() const;  // empty where no page is shown
    void ChooseStyle() const;    // that of $PELM_STYLE, else black

    // Runs `open`, then looks at each dialog and window that came up and at the places that it should have filled.
    void Visit(cstr name, const std::function<void()>& open, const Finder& places = {}, Wanted wanted = Wanted::Texts);
    // The panes of the shown page, or the window of whatever else is shown there.
    std::vector<CWnd*> FindPanes() const;
    void OpenPage(cstr url);  // and visits its panes

private:
    void StandByForDialogs();
    void OnModal(CWnd& window);
    void LookAt(CWnd& window, cstr name);
    void Close(CWnd& window);

    CFreshDataFolder m_folder;
    CTestClient m_client;
    CString m_stop;
    bool m_isOver = false;
    int m_pictures = 0;
};

// Every window below of this class that can be seen.
template <class Window>
std::vector<Window*> FindShown(const CWnd& parent)
{
    std::vector<Window*> found;
    for (const HWND handle : parent.GetChildren()) {
        CWnd& child = *CWnd::FromHandle(handle);
        if (!child.IsWindowVisible())
            continue;
        if (auto* window = dynamic_cast<Window*>(&child))
            found.push_back(window);
        else
            std::ranges::move(FindShown<Window>(child), std::back_inserter(found));
    }
    return found;
}
