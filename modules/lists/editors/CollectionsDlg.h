#pragma once

#include "modules/lists/editors/RowEditing.h"
#include "modules/lists/editors/SymbolPicker.h"
#include "platform/dialogs/Dialog.h"
#include "platform/windows/SeenPicture.h"

// Base of the dialogs that edit symbol lists and column sets. The collections are on the left, the entries of the
// selected collection in the middle. On the right, each derived dialog offers the entries that can be added.
class CCollectionsDlg : public CDialog {
public:
    static constexpr UINT IDC_NEW = 1101, IDC_DELETE = 1102, IDC_UP = 1103, IDC_DOWN = 1104;
    static constexpr UINT IDC_REMOVE_ENTRIES = 1105, IDC_ENTRIES_UP = 1106, IDC_ENTRIES_DOWN = 1107, IDC_ADD = 1109;
    static constexpr UINT IDC_NAME = 1122, IDC_OFFER = 1141, IDC_COLLECTIONS = 1142, IDC_ENTRIES = 1143;

protected:
    CCollectionsDlg(UINT templateId, CWnd* owner, UINT newNameId, std::vector<CSymbolList> collections, cstr firstId);

    virtual CString RowOf(cstr entry) const = 0;
    virtual std::vector<CString> GetOffered() const = 0;  // the entries that the user has selected at the right
    virtual std::vector<CString> GetFirstEntries() const { return {}; }
    virtual void OnCollectionShown() = 0;
    virtual bool Store() = 0;  // false keeps the dialog open

    // Always valid: the last collection can't be deleted.
    CSymbolList& Current() { return m_collections[m_current]; }
    void ShowCollection(int index);
    void ShowEntries(const std::vector<int>& chosen);
    void InsertEntries(const std::vector<CString>& entries);

    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Handlers of the dialog's messages
    void OnCollectionChosen();
    void OnNameTyped();
    void OnNew();
    void OnDelete();
    void OnMove(UINT id);
    virtual void OnAdd();
    void OnRemoveEntries();
    void OnMoveEntries(UINT id);
    void UpdateButtons();

    std::vector<CSymbolList> m_collections;  // the lists or column sets as the user edits them; OK stores them
    CCodeListBox m_entryBox;

private:
    bool HasGoodName(const CSymbolList& collection) const;
    int CountNamed(cstr name) const;
    bool CanDelete() { return !Current().isSystem && m_collections.size() > 1; }

    UINT m_newNameId;
    int m_current = 0;
    CRowRemovals m_removals;
    std::vector<CSymbolList> m_before;
    CListBox m_collectionBox;
    CEdit m_name;
};
