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

    virtual int GetStyle() const;
    COLORREF GetColor(int index) const { return GetColorOfStyle(index, currentStyle); }
    virtual COLORREF GetColorOfStyle(int index, int style) const;
    COLORREF GetSymbolTextColor(cstr symbol) const { return GetSymbolTextColorOfStyle(symbol, currentStyle); }
    virtual COLORREF GetSymbolTextColorOfStyle(cstr symbol, int style) const;

    virtual bool AddSink(IKeloColorSetEvent* sink);  // false for null, and for one that is there already
    virtual bool RemoveSink(IKeloColorSetEvent* sink);
    void NotifyStyleChanged() const;

private:
    std::vector<IKeloColorSetEvent*> m_sinks;
};

// The system parameters that add-ins may read and write, by name.
class IKeloUitl {
public:
    virtual CString GetSettingValue(cstr name) const;  // empty for an unknown one
    virtual bool SetSettingValue(cstr name, int value);
};
