#include "platform/settings/CrashNote.h"

#include "platform/core/Files.h"

#include <fcntl.h>
#include <map>
#include <unistd.h>

namespace {

struct Note {
    CString subject, text;
};

struct Notes {
    int file = -1;
    int lastNumber = 0;
    std::map<int, Note> left, present;  // by number, so the oldest come first
};

Notes& AllNotes()
{
    static Notes notes;
    return notes;
}

// Writes all notes at the start of the file, in one step and without waiting for the disk: what was written outlives
// the program, though not the machine. An empty subject ends the list, since older and longer lists may follow.
void WriteAll()
{
    const Notes& notes = AllNotes();
    std::string bytes;
    for (const auto* some : {&notes.left, &notes.present}) {
        for (const auto& [number, note] : *some)
            (bytes.append(note.subject.c_str()) += '\0').append(note.text.c_str()) += '\0';
    }
    bytes += '\0';
    if (notes.file >= 0)
        std::ignore = pwrite(notes.file, bytes.data(), bytes.size(), 0);
}

}  // namespace

void CCrashNote::ReadLeft()
{
    Notes& notes = AllNotes();
    const Path file = DataFolder() / "CrashNotes";
    const std::vector<CString> texts = Split(ReadFile(file).value_or({}), '\0');
    notes.left.clear();
    for (std::size_t index = 0; index + 1 < texts.size() && !texts[index].empty(); index += 2)
        notes.left[++notes.lastNumber] = {texts[index], texts[index + 1]};
    if (notes.file >= 0)
        close(notes.file);
    notes.file = open(file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
}

std::vector<CString> CCrashNote::GetLeft(cstr subject)
{
    std::vector<CString> texts;
    for (const auto& [number, note] : AllNotes().left) {
        if (note.subject == subject)
            texts.push_back(note.text);
    }
    return texts;
}

CString CCrashNote::GetNewestSubject()
{
    const auto& left = AllNotes().left;
    return left.empty() ? CString() : left.rbegin()->second.subject;
}

void CCrashNote::Forget(cstr subject)
{
    if (std::erase_if(AllNotes().left, [&](const auto& entry) { return entry.second.subject == subject; }) > 0)
        WriteAll();
}

CCrashNote::CCrashNote(cstr subject, cstr text)
    : m_number(++AllNotes().lastNumber)
{
    AllNotes().present[m_number] = {subject, text};
    WriteAll();
}

void CCrashNote::Remove()
{
    if (AllNotes().present.erase(std::exchange(m_number, 0)) > 0)
        WriteAll();
}
