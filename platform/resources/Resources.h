// The resource module velVersion: loading it, its texts and its raw files.
// Everything here may be called from any thread, and every view stays valid until the process ends.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <optional>
#include <string_view>
#include <vector>

enum class Language { TraditionalChinese, SimplifiedChinese };

// Makes the module of a language the one that all look-ups use. Without this call they use traditional Chinese.
// On failure the earlier module stays, and `error` names the file and what is wrong with it.
[[nodiscard]] bool LoadResourceModule(Language language, CString& error);

// Returns the text with this number; empty when there is none.
CString LoadString(UINT id);

// Translates a text from outside, which comes in traditional Chinese, into the language of the module.
CString TranslateText(CString text);

// Returns the text in the form in which searches compare it: "２３１７" is the same as "2317" there, and "臺積電" the
// same as "台積電" and "台积电". Each character stays one character.
CString ToSearchText(cstr text);

// CommandTexts: the three lines of a command's string. A missing line repeats the one before it.
struct CommandTexts {
    CString prompt, toolTip, caption;
};
CommandTexts LoadCommandTexts(UINT command);

// XML texts (UTF-8) and other files; empty when there is none. Names ignore the case of Latin letters.
std::string_view LoadRawResource(UINT id);                // for example, 141 is the file with the colour sets
std::string_view LoadRawResource(std::string_view name);  // "PELMKORVAN.XML", "pages/個股分析.velp"

// The names of the raw files that start with `prefix` ("pages/"), sorted.
std::vector<CString> ListRawResources(std::string_view prefix);

// The bytes of a WAV file; empty when there is none.
std::string_view LoadSoundResource(UINT id);
