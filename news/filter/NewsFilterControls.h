#pragma once

#include "news/filter/NewsFilter.h"
#include "news/filter/NewsTree.h"

class CDialog;

// The two check boxes and trees with which a dialog edits a NewsFilter. The dialog must pass its commands on to this
// object.
class CNewsFilterControls : public CCmdTarget {
public:
    explicit CNewsFilterControls(CDialog& dialog)
        : m_dialog(dialog)
    {
    }

    void Show(const NewsFilter& filter);
    // Reads what the user has chosen into `filter`. If a filter is switched on but nothing is ticked in it, tells him
    // so and returns false.
    bool Read(NewsFilter& filter);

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
