#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"
#include "platform/drawing/Font.h"

class IKeloColorSetEvent {
public:
    virtual void OnColorSetChanged() = 0;

protected:
    ~IKeloColorSetEvent() = default;
};

// The colours of the first main frame; 0 without one.
class IKeloColorSet {
public:
    static constexpr int currentStyle = -1;

    virtual int GetStyle() const;
    COLORREF GetColor(int index) const { return GetColorOfStyle(index, currentStyle); }
    virtual COLORREF GetColorOfStyle(int index, int style) const;
    COLORREF GetSymbolTextColor(cstr symbol) const { return GetSymbolTextColorOfStyle(symbol, currentStyle); }
    virtual COLORREF GetSymbolTextColorOfStyle(cstr symbol, int style) const;

    virtual bool AddSink(IKeloColorSetEvent* sink);  // false: null, or added already
    virtual bool RemoveSink(IKeloColorSetEvent* sink);
    void NotifyStyleChanged() const;

private:
    std::vector<IKeloColorSetEvent*> m_sinks;
};

// The user's fonts, as the client draws with them.
class IKeloFontMgr {
public:
    enum Kind { Text = 0, Digits = 1, BoldDigits = 2 };

    // An empty face is the user's; a size of 0 the default one. The size decides whether a text is bold.
    virtual LOGFONT GetFont(int kind, int size, cstr face) const;
    virtual int StepFontSize(int size, int steps) const;  // takes steps in SIZES; 0 for a size that is not there
};

// The system parameters that add-ins may read and write, by name.
class IKeloUitl {
public:
    virtual CString GetSettingValue(cstr name) const;  // empty for an unknown name
    virtual bool SetSettingValue(cstr name, int value);
};
