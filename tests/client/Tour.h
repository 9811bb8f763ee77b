#pragma once

#include "platform/menus/PopupMenuWnd.h"
#include "tests/client/TestClient.h"
#include "tests/client/Traces.h"
#include "tests/support/folder/FreshDataFolder.h"

class CTickModeData;
class CvelDoc;

// CTour opens things in the client once, as a curious user would. Each must paint something in time, and is then closed
// again. Unexpected message boxes, characters that no font has, and errors in the log fail the test. Environment
// variables: pictures go to the folder $PELM_PICTURES; $PELM_EDITION and $PELM_FONT choose the edition and the size of
// letters.
class CTour {
public:
    using Finder = std::function<std::vector<CWnd*>()>;
    // Wanted: what a window must show to pass the test: at least two texts, any text or drawing, or nothing.
    enum class Wanted { Texts, Anything, Nothing };

    CTour();
    virtual ~CTour();

    const CTestClient& Client() const { return m_client; }
    CMainFrame& Frame() const { return m_client.Frame(); }
    CvelDoc& Doc() const;
    // returns the address of the page that is shown; empty when the client shows something else
    CString GetPageUrl() const;
    void ChooseStyle() const;  // chooses the colour style in $PELM_STYLE, or black
    void BuyShares() const;    // buys shares, so that reports and holdings are not empty

    // ForEachTickView calls `visit` with the settings of each tick view, for a symbol that has this view. Returns the
    // views that no symbol has.
    static std::set<int> ForEachTickView(const std::function<void(int kind, CTickModeData& settings)>& visit);

    // Visit runs `open`, and checks each dialog and window that comes up. After that the windows in `places` must show
    // something or, without `places`, the panes of a page that was opened.
    void Visit(cstr name, const std::function<void()>& open, const Finder& places = {}, Wanted wanted = Wanted::Texts);
    // Returns the panes of the open page. If the client shows something else than a page, its only window.
    std::vector<CWnd*> FindPanes() const;
    void OpenPage(cstr url, Wanted wanted = Wanted::Texts);  // opens a page and visits its panes

    // Calls `act` as Visit does, and fails if nothing happens: no dialog, window or page opens, and the client looks as
    // before.
    void Try(cstr name, const CWnd& subject, const std::function<void()>& act);
    // Returns the entries of the menu that a right click opens; empty when it opens none.
    CString ReadMenu(const CWnd& window, CPoint rightClicked);
    // Opens a menu again and again, until every entry in it and in its sub-menus was chosen once. `prepare` returns the
    // window that has the menu. It first brings back what an entry has closed.
    void ChooseEachEntry(cstr name, const std::function<CWnd*()>& prepare,
                         const std::function<void(CWnd& subject)>& openMenu);

protected:
    static bool IsMessageBox(const CWnd& window);  // true for a dialog with nothing but a text and the standard buttons
    // Called when a dialog or message box has come up in a nested loop. The function has to close it.
    virtual void OnModal(CWnd& window);
    // Called when a window that is not modal has come up. The function has to close it.
    virtual void OnWindow(CWnd& window);
    // Returns whether this menu entry must be chosen now. `owner` is the window that gets its command.
    virtual bool Wants(const MenuItem& entry, CWnd& owner);

    void LookAt(CWnd& window, cstr name);
    void Close(CWnd& window);

private:
    void StandByForDialogs();
    void OnMenu(CPopupMenuWnd& menu);
    bool ChooseNext(CPopupMenuWnd& menu, cstr path, bool evenChecked);
    void ReadLog(bool errorsFail);

    CFreshDataFolder m_folder;
    CTestClient m_client;
    CString m_stop;
    int m_answers = 0;  // how many dialogs, windows and pages have opened so far
    HWND m_subject = 0;
    // what the client looked like before a command that must have an effect; otherwise empty
    std::optional<CTraces> m_before;
    bool m_isChoosing = false;   // true: in the next menu that opens, an entry must be chosen
    CString m_menu;              // the entries of the menu that was read last
    std::set<CString> m_chosen;  // paths of the entries that were chosen
    std::map<Path, std::size_t> m_readLogs;
    bool m_isOver = false;
    int m_pictures = 0;
};

// Finds all visible windows of this class below `parent`.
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
