#pragma once

#include "platform/core/Files.h"
#include "platform/windows/NotifyWindows.h"
#include "platform/windows/Wnd.h"
#include "trade/bucket/BucketTabItem.h"

// Sent to the listeners at each change; wParam is a const CBucketEvent*.
constexpr UINT WM_BUCKET_EVENT = WM_USER + 510;

struct CBucketEvent {
    enum Kind {
        TabAdded,
        TabRenamed,
        TabRemoved,
        TabsReordered,
        OrderAdded,
        OrderChanged,
        OrderRemoved,
        KeepChanged,
        Loaded
    };

    Kind event;
    // the window in which the user made the change; null: the store itself or an answer from the broker made it
    HWND source = {};
    // The tab that has changed. After a reordering: the first tab of the group; after loading: null.
    const CBucketTabItem* tab = nullptr;
    const COrder* order = nullptr;
};

// CBucketOrderMgr: the store of all prepared orders. Windows change the store, and redraw when it announces a change,
// whoever made it. Changes are saved when the program is next idle. Main thread only.
class CBucketOrderMgr : public CWnd {
public:
    static constexpr int mostTabs = 10;  // the most tabs that a group can have

    CBucketOrderMgr();
    ~CBucketOrderMgr() override;

    // Loads the user's tabs unless they are loaded already. False when the file was missing or damaged.
    bool Load(const Path& personFolder, const Path& sharedFolder);
    bool Save();

    // Functions for tabs. A returned pointer is valid only until the next message is served, so remember the tab's key
    // instead.
    // Null: the group already has mostTabs tabs.
    const CBucketTabItem* AddTab(HWND source, cstr instance, int type, int position, cstr name);
    void RemoveTab(HWND source, cstr key);
    bool RenameTab(HWND source, cstr key, cstr name);
    // Puts the tabs of a group into the order of `keys`, which must name all of them.
    bool ReorderTabs(HWND source, cstr instance, int type, const std::vector<CString>& keys);
    bool SetActiveTab(cstr instance, int type, int index);
    bool SetKeepOrder(cstr key, bool keeps);

    const CBucketTabItem* FindTab(cstr key) const { return Find(key); }
    std::vector<const CBucketTabItem*> GetTabs(cstr instance, int type) const;
    const std::vector<std::unique_ptr<CBucketTabItem>>& GetAllTabs() const { return m_tabs; }
    bool IsTabNameUsed(cstr name, int type, cstr instance) const;

    // Functions for orders, which are identified by their `bucketKey`.
    bool AddOrderCopy(HWND source, cstr tabKey, const COrder& order);
    bool ReplaceOrder(HWND source, cstr tabKey, const COrder& order);
    void RemoveOrder(HWND source, cstr tabKey, cstr orderKey);

    void AddListener(HWND window) { m_listeners.Add(window); }
    void RemoveListener(HWND window) { m_listeners.Remove(window); }

private:
    CBucketTabItem* Find(cstr key) const;
    bool ReadFile();
    void Announce(const CBucketEvent& event);
    void SaveSoon();

    Path m_file;
    std::vector<std::unique_ptr<CBucketTabItem>> m_tabs;  // the user's tabs with prepared orders, in the order shown
    CNotifyWindows m_listeners;
    bool m_isChanged = false;
};

CBucketOrderMgr* GetBucketOrderMgr();  // null while the program has no trade windows
