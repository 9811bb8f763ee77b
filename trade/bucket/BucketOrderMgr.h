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
    HWND source = {};                     // the window that caused the event; null: the store, or the broker's answer
    const CBucketTabItem* tab = nullptr;  // after a reordering, the first of the group; null for Loaded
    const COrder* order = nullptr;
};

// CBucketOrderMgr: the store of all prepared orders. Windows only mirror it: they change it, and hear of that like any
// other. Each change reaches the file when the program is next idle. Main thread only.
class CBucketOrderMgr : public CWnd {
public:
    static constexpr int mostTabs = 10;  // tabs in a group

    CBucketOrderMgr();
    ~CBucketOrderMgr() override;

    // Replaces the tabs by those of a user, unless they are his already. False without a sound file.
    bool Load(const Path& personFolder, const Path& sharedFolder);
    bool Save();

    // Tabs. Pointers hold until the next message is served: keep the key.
    const CBucketTabItem* AddTab(HWND source, cstr instance, int type, int position, cstr name);  // null: too many
    void RemoveTab(HWND source, cstr key);
    bool RenameTab(HWND source, cstr key, cstr name);
    bool ReorderTabs(HWND source, cstr instance, int type, const std::vector<CString>& keys);  // all tabs in the group
    bool SetActiveTab(cstr instance, int type, int index);
    bool SetKeepOrder(cstr key, bool keeps);

    const CBucketTabItem* FindTab(cstr key) const { return Find(key); }
    std::vector<const CBucketTabItem*> GetTabs(cstr instance, int type) const;
    const std::vector<std::unique_ptr<CBucketTabItem>>& GetAllTabs() const { return m_tabs; }
    bool IsTabNameUsed(cstr name, int type, cstr instance) const;

    // Orders, which are known by their `bucketKey`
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
    std::vector<std::unique_ptr<CBucketTabItem>> m_tabs;  // shown in this order
    CNotifyWindows m_listeners;
    bool m_isChanged = false;
};

CBucketOrderMgr* GetBucketOrderMgr();  // null while the program has no trade windows
