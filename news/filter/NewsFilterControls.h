#pragma once

#include "news/filter/NewsFilter.h"
#include "news/filter/NewsTree.h"

class CDialog;

// The two check boxes and trees by which a dialog edits a NewsFilter. The dialog offers it its commands.
class CNewsFilterControls : public CCmdTarget {
public:
    explicit CNewsFilterControls(CDialog& dialog)
        : m_dialog(dialog)
    {
    }

    void Show(const NewsFilter& filter);
    bool Read(NewsFilter& filter);  // false: a filter is on with nothing ticked, and the user has been told

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnFilterSwitched(UINT id);
    void OnItemToggled(UINT id, NMTREEVIEW* notice, LRESULT* result);
    void OnItemExpanding(UINT id, NMTREEVIEW* notice, LRESULT* result);

    CDialog& m_dialog;
    CNewsTree m_providers;
    CNewsTree m_categories;
};
