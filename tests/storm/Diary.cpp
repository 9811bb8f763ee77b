#include "tests/storm/Diary.h"

#include <fstream>

CDiary::CDiary(Path file)
    : m_file(std::move(file))
{
    std::ifstream lines(m_file);
    for (std::string line; std::getline(lines, line);)
        Read(line);
}

void CDiary::NoteOrder(cstr cid)
{
    Write("order " + cid);
}

void CDiary::NoteOutcome(cstr cid, SendState state)
{
    Write("end " + cid + " " + std::to_string(static_cast<int>(state)));
}

void CDiary::NoteRow(cstr key)
{
    Write("row " + key);
}

void CDiary::NoteTouch(cstr key)
{
    Write("touch " + key);
}

void CDiary::NoteCount(cstr name)
{
    Write("count " + name);
}

void CDiary::Write(cstr line)
{
    std::ofstream(m_file, std::ios::app) << line << std::endl;
    Read(line);
}

void CDiary::Read(cstr line)
{
    const std::vector<CString> words = Split(line, ' ');
    if (words.size() < 2)
        return;
    if (words[0] == "order")
        m_outcomes[words[1]] = {};
    else if (words[0] == "end" && words.size() > 2)
        m_outcomes[words[1]] = static_cast<SendState>(ToInt(words[2]));
    else if (words[0] == "row")
        m_rows.insert(words[1]);
    else if (words[0] == "touch")
        m_touches.insert(words[1]);
    else if (words[0] == "count")
        ++m_counts[words[1]];
}
