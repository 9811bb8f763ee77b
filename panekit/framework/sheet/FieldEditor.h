#pragma once

#include "panekit/framework/sheet/SettingsPages.h"
#include "platform/dialogs/Dialog.h"

// CFieldEditor: shows one field of a settings page, and stores what the user enters. Its controls are called parts, and
// have consecutive ids.
class CFieldEditor {
public:
    static constexpr int MAX_PARTS = 8;

    // Dialog units
    static constexpr int ROW_HEIGHT = 15;
    static constexpr int GAP = 4;

    // Line: one row of a settings page, with a label and the controls behind it. The positions of the controls count
    // from the first one.
    struct Line {
        CString label;
        std::vector<DialogControl> controls;
    };

    struct Host {
        CDialog& page;
        const SettingField& field;
        CModeData& settings;
        int firstId;
    };

    static std::unique_ptr<CFieldEditor> Make(const Host& host);

    explicit CFieldEditor(const Host& host)
        : m_host(host)
    {
    }
    virtual ~CFieldEditor() = default;

    virtual std::vector<Line> Describe() const = 0;
    virtual void Show() = 0;                        // fills the controls from the settings
    virtual void OnEvent(int part, int event) = 0;  // stores the user's change if it is valid
    // called before the settings are used; false: an entry is invalid, and the user has been told
    virtual bool Finish() { return true; }
    void UpdateEnabling();

protected:
    template <class T>
    T Get() const
    {
        return std::get<T>(m_host.field.get(m_host.settings));
    }
    void Store(const SettingValue& value) { m_host.field.set(m_host.settings, value); }

    template <class Control>
    Control& Part(int part) const
    {
        return *m_host.page.GetDlgItemAs<Control>(m_host.firstId + part);
    }
    DialogControl MakePart(int part, ControlKind kind, int x, int width, cstr text = {}) const;
    CString GetLabel() const;

    const Host m_host;
};

int TextWidthInUnits(cstr text);
