#pragma once

#include "platform/bars/FrameLayout.h"
#include "platform/bars/ToolBar.h"

#include <array>

// The menu bar and tool bars of one frame: where each is docked or floats, and how that is saved.
// It is a hidden child of the frame, and owns the bars.
class CXTPCommandBars : public CWnd {
public:
    CXTPCommandBars();
    ~CXTPCommandBars() override;

    // Shows a menu at a point of the screen, as CMenu::TrackPopupMenu does.
    static UINT TrackPopupMenu(const CMenu* menu, UINT flags, int x, int y, CWnd* owner);

    BOOL SetSite(CWnd* frame);
    CWnd* GetSite() const { return GetParent(); }

    // Add makes a bar and returns it; null if its window cannot be made. A docked bar gets a row of its own, next to
    // the frame's content.
    template <class Bar = CXTPToolBar>
    Bar* Add(UINT barId, cstr title, XTPBarPosition position = xtpBarTop)
    {
        return static_cast<Bar*>(Add(std::make_unique<Bar>(), barId, title, position));
    }
    CXTPToolBar* Add(std::unique_ptr<CXTPToolBar> bar, UINT barId, cstr title, XTPBarPosition position);
    CXTPMenuBar* SetMenu(cstr title, UINT menuId);  // makes the menu bar, or loads it anew
    void Remove(CXTPToolBar* bar);

    CXTPMenuBar* GetMenuBar() const { return m_menuBar; }
    CXTPToolBar* GetToolBar(UINT barId) const;
    std::vector<CXTPToolBar*> GetBars() const;

    void DockToolBar(CXTPToolBar* bar, XTPBarPosition side);
    void DockRightOf(CXTPToolBar* bar, CXTPToolBar* neighbour);
    void FloatToolBar(CXTPToolBar* bar, CPoint screenTopLeft);
    // docks the bar, or lets it float, where the user has dropped it
    void DropToolBar(CXTPToolBar* bar, CPoint screenPointer, CPoint offsetInBar);
    void RecalcFrameLayout();

    // Returns place and visibility of every bar as one line of text. LoadBarState skips unknown bars in it, and changes
    // nothing when the text is damaged.
    CString SaveBarState() const;
    BOOL LoadBarState(cstr state);

    BOOL PreTranslateFrameMessage(const MSG& message);  // handles the access keys of the menu bar
    // Called on a right click on a bar; by default no menu opens.
    virtual void ContextMenu(CXTPToolBar* bar, CPoint screenPoint);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Entry;
    class CDockBar;

    void OnSizeParent(FrameLayout* layout);

    Entry* EntryOf(const CXTPToolBar* bar) const;
    void Place(Entry& entry, XTPBarPosition position, int row);
    void MoveBefore(const Entry& entry, const Entry* successor);
    int NewRow(XTPBarPosition side) const;
    std::vector<std::vector<Entry*>> VisibleRows(XTPBarPosition side) const;
    void LayOutSide(XTPBarPosition side, CRect& free);
    void LayOutFloating(Entry& entry);
    void DockAt(Entry& entry, XTPBarPosition side, CPoint screenPointer);

    std::array<std::unique_ptr<CDockBar>, 4> m_docks;  // indexed by XTPBarPosition
    std::vector<std::unique_ptr<Entry>> m_entries;     // bars of the same row stand in this order
    CXTPMenuBar* m_menuBar = nullptr;
};
