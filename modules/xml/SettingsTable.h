// A table of settings with one row for each. Loads, saves and copies them, and sets defaults. The default of a setting
// is the initial value of its member.
//
//     const SettingsTable<CTickModeData> CTickModeData::s_settings{
//         {"Chart", &CTickModeData::m_chart, Required, Range{1, 5}},
//         {"FreqType", &CTickModeData::m_freqType, Optional, WriteIfChanged},
//     };
#pragma once

#include "modules/xml/AttrSet.h"

#include <functional>

enum SettingNeed { Optional, Required };
enum SettingWriting { WriteAlways, WriteIfChanged };

// The allowed range of a setting. A stored number outside is replaced by the default.
struct Range {
    std::int64_t min = INT64_MIN;
    std::int64_t max = INT64_MAX;

    template <class T>
    bool Holds(const T& value) const
    {
        if constexpr (std::integral<T> || std::is_enum_v<T>)
            return static_cast<std::int64_t>(value) >= min && static_cast<std::int64_t>(value) <= max;
        else
            return true;
    }
};

template <class Owner>
struct Setting {
    template <class T, class Base>
    Setting(const char* storedName, T Base::*member, SettingNeed isNeeded = Optional, Range allowed = {},
            SettingWriting whenWritten = WriteAlways)
        : name(storedName)
        , need(isNeeded)
        , writing(whenWritten)
        , range(allowed)
        , get([member](const Owner& owner) { return AttrText<T>::Write(owner.*member); })
        , set([member, allowed](Owner& owner, cstr text) {
            auto value = AttrText<T>::Read(text);
            const bool isSound = value && allowed.Holds(*value);
            if (isSound)
                owner.*member = std::move(*value);
            return isSound;
        })
    {
    }

    template <class T, class Base>
    Setting(const char* storedName, T Base::*member, SettingNeed isNeeded, SettingWriting whenWritten)
        : Setting(storedName, member, isNeeded, {}, whenWritten)
    {
    }

    CString name;
    SettingNeed need;
    SettingWriting writing;
    Range range;
    std::function<CString(const Owner&)> get;
    std::function<bool(Owner&, cstr)> set;  // sets the member; false: the text is invalid, and nothing has changed
};

template <class Owner>
class SettingsTable {
public:
    SettingsTable(std::initializer_list<Setting<Owner>> rows)
        : m_rows(rows)
    {
    }

    // Reads all settings. A missing or invalid one gets its default. False when a required setting is missing.
    bool Load(Owner& owner, const IAttrSet& set) const
    {
        bool isComplete = true;
        for (const auto& row : m_rows) {
            const auto text = set.GetText(row.name);
            if (!text || !row.set(owner, *text))
                row.set(owner, row.get(Defaults()));
            isComplete &= text || row.need == Optional;
        }
        return isComplete;
    }

    void Save(const Owner& owner, IAttrSet& set) const
    {
        for (const auto& row : m_rows) {
            const CString text = row.get(owner);
            if (row.writing == WriteAlways || text != row.get(Defaults()) || set.GetText(row.name))
                set.SetText(row.name, text);
        }
    }

    void Copy(Owner& to, const Owner& from) const
    {
        for (const auto& row : m_rows)
            row.set(to, row.get(from));
    }

    // Returns the setting with this name; null when there is none.
    const Setting<Owner>* Find(cstr name) const
    {
        const auto found = std::ranges::find(m_rows, name, &Setting<Owner>::name);
        return found == m_rows.end() ? nullptr : &*found;
    }

private:
    static const Owner& Defaults()
    {
        static const Owner defaults{};
        return defaults;
    }

    std::vector<Setting<Owner>> m_rows;
};
