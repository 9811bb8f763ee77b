/*
 * Decides who may log in, from a users file laid over a set of built-in names. Load reads the file
 * once, at construction; after that Verify, SetPassword and DemoHint ask Find, which prefers a
 * stored entry to a built-in one. SetPassword takes over a change only after Save has written it.
 * With a damaged file the users on its good lines can still log in, but saving is blocked, and so
 * are built-in users without a good line.
 */
#include "simulator/login/Users.h"

#include "simulator/login/Secrets.h"

namespace {

constexpr std::string_view wellKnownPassword = "demo1234";
constexpr std::string_view codePrefix = "code";
constexpr char mustChangeFlag = 'c', routerFlag = 'r', certificateFlag = 's', noFlag = '-';

}  // namespace

CUsers::CUsers(Path file, Credentials demo)
    : m_file(std::move(file))
    , m_demo(std::move(demo))
{
    Load();
}

std::optional<LoginUser> CUsers::Verify(const Credentials& credentials) const
{
    const auto entry = Find(credentials.user);
    if (!entry)
        return std::nullopt;
    const bool fits = entry->hasDemoPassword
                          ? SecretsMatch(credentials.password, m_demo.password)
                          : SecretsMatch(HashPassword(credentials.password, entry->salt), entry->hash);
    return fits ? std::optional(entry->user) : std::nullopt;
}

Result<> CUsers::SetPassword(cstr name, cstr password)
{
    auto entry = Find(name);
    if (!entry)
        return Error{0, "no such user"};
    entry->user.mustChangePassword = entry->hasDemoPassword = false;
    // A new salt with each change gives different hashes even for equal passwords.
    entry->salt = RandomKey();
    entry->hash = HashPassword(password, entry->salt);

    // The change is made in a copy and taken over once it is on disk, so a failed write leaves the
    // old password valid.
    auto entries = m_entries;
    entries[entry->user.name] = *entry;
    const Result<> saved = Save(entries);
    if (saved)
        m_entries = std::move(entries);
    return saved;
}

std::optional<Credentials> CUsers::DemoHint() const
{
    const auto entry = Find(m_demo.user);
    return entry && entry->hasDemoPassword && m_demo.password == wellKnownPassword ? std::optional(m_demo)
                                                                                   : std::nullopt;
}

void CUsers::Load()
{
    if (!FileExists(m_file))
        return;
    const auto content = ReadFile(m_file);
    // A file that exists but cannot be read counts as damaged, while a missing one just means that
    // nobody has a line yet.
    m_isDamaged = !content;
    for (cstr line : Split(content.value_or({}), '\n', EmptyParts::Skip)) {
        const std::vector<CString> words = Split(line, '\t');
        if (words.size() != 4) {
            m_isDamaged = true;
            continue;
        }
        const LoginUser user{words[0], words[3].Find(mustChangeFlag) >= 0, words[3].Find(routerFlag) >= 0,
                             words[3].Find(certificateFlag) >= 0};
        // hasDemoPassword keeps its default of false, so a stored line shuts out the demo
        // password.
        m_entries[user.name] = {user, words[1], words[2]};
    }
}

Result<> CUsers::Save(const Entries& entries) const
{
    // Writing now would replace the file by the lines that could be read, and lose the damaged
    // ones for good.
    if (m_isDamaged)
        return Error{0, "the users file is damaged"};
    std::string content;
    for (const auto& [name, entry] : entries) {
        content += fmt::format("{}\t{}\t{}\t{}{}{}\n", name.c_str(), entry.salt.c_str(), entry.hash.c_str(),
                               entry.user.mustChangePassword ? mustChangeFlag : noFlag,
                               entry.user.hasOrderRouter ? routerFlag : noFlag,
                               entry.user.needsCertificate ? certificateFlag : noFlag);
    }
    return WriteFileAtomically(m_file, content);
}

std::optional<CUsers::Entry> CUsers::Find(cstr typedName) const
{
    // The demo user keeps the spelling of the settings. Other names become lower case, which the
    // comparisons below rely on.
    const CString name = EqualsNoCase(typedName, m_demo.user) ? m_demo.user : ToLower(typedName);
    if (const auto stored = m_entries.find(typedName); stored != m_entries.end())
        return stored->second;
    // A damaged line of the file may hold the password that this user has chosen. So the demo password must not let him
    // in again.
    if (m_isDamaged)
        return std::nullopt;

    LoginUser user{name, name == "newpass", name == "sales", name == "cert"};
    // "code17" gives 17. "codex" and "code0" give 0, so they are not built-in users.
    if (name.starts_with(codePrefix))
        user.forcedCode = ParseNumber<int>(name.substr(codePrefix.size())).value_or(0);
    const bool isBuiltIn = name == m_demo.user || name == "demo2" || name == "several" || user.needsCertificate
                           || user.mustChangePassword || user.hasOrderRouter || user.HasNotices() || user.HasUSRight()
                           || user.LacksLiveHongKong() || user.forcedCode > 0;
    return isBuiltIn ? std::optional(Entry{user, {}, {}, true}) : std::nullopt;
}
