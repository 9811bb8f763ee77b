#pragma once

#include "platform/controls/TabCtrl.h"
#include "platform/dialogs/PropertyPage.h"
#include "platform/dialogs/StandardButtons.h"

constexpr DWORD PSH_WIZARD = 0x20;
constexpr DWORD PSH_WIZARDHASFINISH = 0x10;  // the Finish button stands beside Next and works on every page
constexpr DWORD PSWIZB_BACK = 1, PSWIZB_NEXT = 2, PSWIZB_FINISH = 4, PSWIZB_DISABLEDFINISH = 8;

// A dialog with pages behind tabs or, as a wizard, one after the other. Its largest page decides its size. DoModal
// returns IDOK, IDCANCEL or ID_WIZFINISH.
class CPropertySheet : public CDialog {
public:
    // PSM_SETWIZBUTTONS: post this message to call SetWizardButtons a little later; lParam has the flags.
    static constexpr UINT PSM_SETWIZBUTTONS = WM_USER + 112;
    static constexpr int tabControlId = 0x3020;

    explicit CPropertySheet(cstr caption = "", CWnd* parent = nullptr, int firstPage = 0);
    explicit CPropertySheet(UINT captionId, CWnd* parent = nullptr, int firstPage = 0);

    // Adds a page before the sheet opens. The sheet doesn't own the page, which must outlive the sheet's window.
    void AddPage(CPropertyPage* page) { m_pages.push_back(page); }
    void RemovePage(CPropertyPage* page) { std::erase(m_pages, page); }
    void SetWizardMode() { m_psh.dwFlags |= PSH_WIZARD; }
    bool IsWizard() const { return m_psh.dwFlags & PSH_WIZARD; }
    void SetTitle(cstr caption);

    int GetPageCount() const { return static_cast<int>(m_pages.size()); }
    CPropertyPage* GetPage(int index) const { return index >= 0 && index < GetPageCount() ? m_pages[index] : nullptr; }
    // returns the place of a page in this sheet; -1: the page is not in it
    int GetPageIndex(const CPropertyPage* page) const;
    int GetActiveIndex() const { return m_active; }
    CPropertyPage* GetActivePage() const { return GetPage(m_active); }
    BOOL SetActivePage(int index);  // FALSE: the present or the new page has refused
    BOOL SetActivePage(CPropertyPage* page) { return SetActivePage(GetPageIndex(page)); }
    CTabCtrl* GetTabControl() const { return GetDlgItemAs<CTabCtrl>(tabControlId); }

    // SetWizardButtons sets which buttons can be pressed. When a page opens, these are Back, except on the first page,
    // and Next, or Finish on the last page. The page's OnSetActive may change them.
    void SetWizardButtons(DWORD flags);
    // Keeps room right of the tabs for buttons of a derived class. To be called before the sheet opens.
    void ReserveBesideTabs(int pixels) { m_besideTabs = pixels; }

    BOOL PreTranslateMessage(MSG* message) override;

    struct {
        DWORD dwFlags = 0;
    } m_psh;

protected:
    // Calls OnKillActive of the active page, then OnApply of all pages that were shown. The first page that refuses
    // comes to the front.
    virtual bool ApplyPages();

    std::optional<DialogTemplate> GetTemplate() override;
    BOOL OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    LRESULT OnSetWizardButtons(WPARAM, LPARAM flags);
    void OnTabChanged();
    void OnWizardStep(UINT id);
    void OnWizardFinish();

    bool ShowPage(int index);
    bool CreatePage(CPropertyPage& page);

    CString m_caption;
    std::vector<CPropertyPage*> m_pages;
    int m_active;
    CRect m_pageRect;
    int m_besideTabs = 0;
};
