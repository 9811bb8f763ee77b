#pragma once

#include "pages/config/MenuConfig.h"
#include "platform/windows/CmdTarget.h"

class CMainFrame;
class CVELSymbolEditComboBox;
struct NMXTPCONTROL;

// Carries out a text typed into a main frame's symbol box: a page number, a command, or a symbol.
class CSymbolEntry : public CCmdTarget {
public:
    explicit CSymbolEntry(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    CString GetText() const;
    void SetText(cstr text, bool focus, bool summonBox);

    // Finds the symbol that the user means. Asks him unless the text names one symbol beyond doubt, and after
    // RequestSearch in any case.
    std::optional<CString> Lookup(cstr typed);
    void RequestSearch() { m_searchRequested = true; }

    bool IsCodeTyped() const;  // true: the box holds a code that was typed but not entered
    bool EnterTyped();         // enters the text as Enter does; false: it names no symbol

    // Shows the symbol on the present page. If that page can't show symbols, opens the one that the user's settings
    // name for this case; with `later` only after this call has returned.
    bool OpenInActiveView(cstr id, bool later);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnBoxOrButton(UINT id, NMXTPCONTROL* notice, LRESULT* result);
    void OnUpdateBoxOrButton(CCmdUI* item);
    void OnSubmit();

    // shows the text in the symbol box, where the user can go on typing; opens a box if none is visible
    void LetType(cstr text);
    bool Run(CVELSymbolEditComboBox& box, UINT command);
    bool Submit(cstr text, UINT command);
    bool RunAsCommand(cstr text, CString& symbolText);
    bool OpenPageByNumber(int number);

    CMainFrame& m_frame;
    bool m_searchRequested = false;
};
