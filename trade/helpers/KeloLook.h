#pragma once

#include "platform/core/Listeners.h"
#include "platform/core/String.h"
#include "platform/core/Types.h"
#include "platform/drawing/Font.h"

class IKeloColorSetEvent {
public:
    virtual void OnColorSetChanged() = 0;

protected:
    ~IKeloColorSetEvent() = default;
};

// Gives add-ins the colours of the first main frame; 0 while there is none.
class IKeloColorSet {
public:
    static constexpr int currentStyle = -1;

    virtual int GetStyle() const;
    COLORREF GetColor(int index) const { return GetColorOfStyle(index, currentStyle); }
    virtual COLORREF GetColorOfStyle(int index, int style) const;
    COLORREF GetSymbolTextColor(cstr symbol) const { return GetSymbolTextColorOfStyle(symbol, currentStyle); }
    virtual COLORREF GetSymbolTextColorOfStyle(cstr symbol, int style) const;

    virtual bool AddSink(IKeloColorSetEvent* sink);  // false when the sink is null or already added
    virtual bool RemoveSink(IKeloColorSetEvent* sink);
    void NotifyStyleChanged() const;

private:
    CListeners<IKeloColorSetEvent> m_sinks;
};

// Gives add-ins the fonts that the user has chosen.
class IKeloFontMgr {
public:
    enum Kind { Text = 0, Digits = 1, BoldDigits = 2 };

    // An empty `face` means the user's font, a `size` of 0 the default size. Whether the font is bold depends on its
    // size.
    virtual LOGFONT GetFont(int kind, int size, cstr face) const;
    // Returns the size that is `steps` entries after `size` in CFontMgr2::SIZES; 0 if `size` is not in that table.
    virtual int StepFontSize(int size, int steps) const;
};

// The system parameters that add-ins may read and write, by name.
class IKeloUitl {
public:
    virtual CString GetSettingValue(cstr name) const;  // empty if the name is unknown
    virtual bool SetSettingValue(cstr name, int value);
};
