#include "platform/settings/FileProblems.h"

#include "platform/core/Guarded.h"

#include <set>

namespace {

struct Problems {
    std::vector<FileProblem> untold;
    std::set<Path> unwritable;
};

Guarded<Problems>& AllProblems()
{
    static Guarded<Problems> problems;
    return problems;
}

}  // namespace

void ReportDamagedFile(const Path& file, cstr detail)
{
    FileProblem problem{FileProblem::Kind::Damaged, KeepDamagedFileAside(file).value_or(file), detail};
    AllProblems().With([&](Problems& all) { all.untold.push_back(std::move(problem)); });
}

bool WriteFileOrReport(const Path& file, std::string_view bytes)
{
    const Result<> written = WriteFileAtomically(file, bytes);
    AllProblems().With([&](Problems& all) {
        if (written)
            all.unwritable.erase(file);
        else if (all.unwritable.insert(file).second)
            all.untold.push_back({FileProblem::Kind::NotWritten, file, written.error().detail});
    });
    return written.has_value();
}

std::vector<FileProblem> TakeFileProblems()
{
    return AllProblems().With([](Problems& all) { return std::exchange(all.untold, {}); });
}
