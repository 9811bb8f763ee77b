#pragma once

#include "pages/config/MenuConfig.h"
#include "platform/windows/CmdTarget.h"

class CMainFrame;
class CVELSymbolEditComboBox;
struct NMXTPCONTROL;

// CSymbolEntry: carries out a text typed into a main frame's symbol box: a page number, a command, or a symbol.
class CSymbolEntry : public CCmdTarget {
public:
    explicit CSymbolEntry(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    CString GetText() const;
    void SetText(cstr text, bool focus, bool summonBox);

    // Asks the user unless the text names one symbol beyond doubt, and after RequestSearch in any case.
    std::optional<CString> Lookup(cstr typed);
    void RequestSearch() { m_searchRequested = true; }

    bool IsCodeTyped() const;  // a code stands in the box that has not been entered
    bool EnterTyped();         // enters the text as Enter does; false: it names no symbol

    // Opens the page that the user's parameters name, where the shown page can't show the symbol. `later`: after this
    // call.
    bool OpenInActiveView(cstr id, bool later);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnBoxOrButton(UINT id, NMXTPCONTROL* notice, LRESULT* result);
    void OnUpdateBoxOrButton(CCmdUI* item);
    void OnSubmit();

    // shows the text in the symbol box, which opens where none is in sight, and lets the user type on
    void LetType(cstr text);
    bool Run(CVELSymbolEditComboBox& box, UINT command);
    bool Submit(cstr text, UINT command);
    bool RunAsCommand(cstr text, CString& symbolText);
    bool OpenPageByNumber(int number);

    CMainFrame& m_frame;
    bool m_searchRequested = false;
};
