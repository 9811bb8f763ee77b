/*
 * Declares a command target that stores nothing but its view, and so looks up the active page and
 * pane anew for each command.
 */
#pragma once

#include "platform/windows/CmdTarget.h"

class CPageSplitWnd;
class CPageViewWnd;
struct CMultiPaneDataSet;

// The commands that split, delete, zoom, copy and paste the active pane of a page view.
class CPaneEditor : public CCmdTarget {
public:
    explicit CPaneEditor(CPageViewWnd& view)
        : m_view(view)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // The values follow the order of the radio buttons in the paste dialog, whose index is cast to
    // this type.
    enum class PasteChoice { InsertAll, InsertOne, ReplaceAll, ReplaceOne };

    // Commands
    void OnUndo();
    void OnDelete();
    void OnSplit(UINT command);
    void OnZoom();
    void OnCopy();
    void OnPaste(UINT command);
    void OnUpdateCommand(CCmdUI* item);

    bool IsEnabled(UINT command) const;
    CPageSplitWnd& Split() const;
    std::optional<PasteChoice> AskPasteChoice() const;
    bool Paste(CMultiPaneDataSet& pasted, PasteChoice choice);
    bool FitIntoActivePane(CMultiPaneDataSet& pasted);

    // The view owns this editor, so the reference lasts as long as it is needed.
    CPageViewWnd& m_view;
};
