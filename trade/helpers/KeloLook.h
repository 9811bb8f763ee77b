#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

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

    int GetStyle() const;
    COLORREF GetColor(int index) const { return GetColorOfStyle(index, currentStyle); }
    COLORREF GetColorOfStyle(int index, int style) const;
    COLORREF GetSymbolTextColor(cstr symbol) const { return GetSymbolTextColorOfStyle(symbol, currentStyle); }
    COLORREF GetSymbolTextColorOfStyle(cstr symbol, int style) const;

    bool AddSink(IKeloColorSetEvent* sink);  // false for null, and for one that is there already
    bool RemoveSink(IKeloColorSetEvent* sink);
    void NotifyStyleChanged() const;

private:
    std::vector<IKeloColorSetEvent*> m_sinks;
};

// The system parameters that add-ins may read and write, by name.
class IKeloUitl {
public:
    static CString GetSettingValue(cstr name);  // empty for an unknown one
    static bool SetSettingValue(cstr name, int value);
};
