// OnCrash and all that it calls run in a broken process: this code allocates nothing, takes no lock of ours and writes
// as it goes.
#include "start/crash/CrashReporter.h"

#include <backtrace.h>
#include <csignal>
#include <cstdarg>
#include <cstring>
#include <ctime>
#include <fcntl.h>
#include <link.h>
#include <sys/resource.h>
#include <ucontext.h>
#include <unistd.h>

namespace {

constexpr unsigned LONGEST_REPORT_SECS = 10;
constexpr std::size_t LONGEST_PATH = 4096, LONGEST_PIECE = 1024;
constexpr int MOST_FRAMES = 200;  // most frames to write; a runaway recursion has thousands

constexpr std::pair<int, const char*> signals[] = {
    {SIGSEGV, "SIGSEGV"}, {SIGBUS, "SIGBUS"}, {SIGFPE, "SIGFPE"}, {SIGILL, "SIGILL"}, {SIGABRT, "SIGABRT"},
};

struct Reporter {
    char filePrefix[LONGEST_PATH] = {};
    long zoneSecs = 0;  // seconds by which local time was ahead of UTC when the program started
    backtrace_state* symbols = nullptr;
    struct sigaction previous[std::size(signals)] = {};
    int file = -1;
    std::atomic_flag isBusy;
};
Reporter s_reporter;
alignas(16) char s_stack[256 << 10];  // stack for the signal handler: a crash may have used up the usual one

__attribute__((format(printf, 1, 2))) void Write(const char* pattern, ...)
{
    char piece[LONGEST_PIECE];
    va_list values;
    va_start(values, pattern);
    const int length = vsnprintf(piece, sizeof piece, pattern, values);
    va_end(values);
    if (length > 0)
        (void)!write(s_reporter.file, piece, std::min<std::size_t>(length, sizeof piece - 1));
}

std::tm LocalTime()
{
    const std::time_t seconds = std::time(nullptr) + s_reporter.zoneSecs;
    std::tm parts{};
    gmtime_r(&seconds, &parts);
    return parts;
}

// Place: the position of an address in its module's file, as the number of the segment (from 1) and the offset in it.
struct Place {
    std::uintptr_t address;
    int segment = 0;
    std::uintptr_t offset = 0;
    const char* module = "?";
};

int FindSegment(dl_phdr_info* module, std::size_t, void* data)
{
    Place& place = *static_cast<Place*>(data);
    for (int index = 0, segment = 0; index < module->dlpi_phnum; ++index) {
        const auto& header = module->dlpi_phdr[index];
        if (header.p_type != PT_LOAD)
            continue;
        ++segment;
        const std::uintptr_t start = module->dlpi_addr + header.p_vaddr;
        if (place.address >= start && place.address < start + header.p_memsz) {
            place.segment = segment;
            place.offset = place.address - start;
            place.module = *module->dlpi_name ? module->dlpi_name : "pelmkorvan";
            return 1;
        }
    }
    return 0;
}

Place Locate(std::uintptr_t address)
{
    Place place{address};
    dl_iterate_phdr(FindSegment, &place);
    return place;
}

void WriteRegisters(const ucontext_t& context)
{
    constexpr std::pair<const char*, int> registers[] = {
        {"RAX", REG_RAX}, {"RBX", REG_RBX}, {"RCX", REG_RCX}, {"RDX", REG_RDX}, {"RSI", REG_RSI}, {"RDI", REG_RDI},
        {"R8 ", REG_R8},  {"R9 ", REG_R9},  {"R10", REG_R10}, {"R11", REG_R11}, {"R12", REG_R12}, {"R13", REG_R13},
        {"R14", REG_R14}, {"R15", REG_R15}, {"RIP", REG_RIP}, {"RSP", REG_RSP}, {"RBP", REG_RBP}, {"Flags", REG_EFL},
    };
    Write("\r\nRegisters:\r\n");
    for (const auto& [name, number] : registers)
        Write("%s:%016llX\r\n", name, static_cast<unsigned long long>(context.uc_mcontext.gregs[number]));
}

struct Stack {
    std::uintptr_t crashedAt;
    bool hasBegun = false;  // true from the crashed function on; the frames before it belong to this reporter
    int frames = 0;
};

// Writes "_ZN9CFrameMgr7OnCloseEv" as CFrameMgr::OnClose. The runtime's demangler allocates memory, which a crashed
// process must not do. Parameters and template arguments are left out.
void WriteFunction(const char* symbol)
{
    const char* at = symbol + (std::strncmp(symbol, "_Z", 2) == 0 ? 2 : 0);
    if (at == symbol)
        return Write("%s", symbol);
    while (*at && std::strchr("NKVrL", *at))
        ++at;
    const char* parting = "";
    for (char* next = nullptr; *at >= '0' && *at <= '9'; parting = "::") {
        const std::size_t length = std::strtoul(at, &next, 10);
        if (strnlen(next, length) < length)
            break;
        Write("%s%.*s", parting, static_cast<int>(length), next);
        at = next + length + (next[length] == 'L' ? 1 : 0);
    }
    if (!*parting)
        Write("%s", symbol);
    else if (*at == 'C' || *at == 'D')
        Write("%s", *at == 'C' ? "::constructor" : "::destructor");
    else if (*at == 'I')
        Write("<>");
}

void IgnoreError(void*, const char*, int) {}

void WriteSymbol(void*, std::uintptr_t address, const char* symbol, std::uintptr_t start, std::uintptr_t)
{
    if (symbol) {
        WriteFunction(symbol);
        return Write("+%lX", address - start);
    }
    const Place place = Locate(address);
    Write("%04X:%08lX %s", place.segment, place.offset, place.module);
}

int WriteFrame(void* data, std::uintptr_t address, const char* file, int line, const char* function)
{
    Stack& stack = *static_cast<Stack*>(data);
    // The unwinder may report the crashed address less one, as it does with return addresses.
    stack.hasBegun = stack.hasBegun || address == stack.crashedAt || address + 1 == stack.crashedAt;
    if (!stack.hasBegun)
        return 0;
    Write("%016lX  %4d  ", address, stack.frames);
    if (function)
        WriteFunction(function);
    else  // without line tables the name comes from the symbol table
        backtrace_syminfo(s_reporter.symbols, address, WriteSymbol, IgnoreError, nullptr);
    if (file)
        Write("  %s line %d", file, line);
    Write("\r\n");
    return ++stack.frames >= MOST_FRAMES;
}

void WriteReport(int signal, const siginfo_t& info, const ucontext_t& context)
{
    const std::tm now = LocalTime();
    const auto* const name = std::ranges::find(signals, signal, &std::pair<int, const char*>::first);
    const auto crashedAt = static_cast<std::uintptr_t>(context.uc_mcontext.gregs[REG_RIP]);
    const Place place = Locate(crashedAt);

    Write("------------------------------------------------------------------------\r\n");
    Write("[%02d:%02d:%02d] Exception from [ExceptionLogger]\r\n", now.tm_hour, now.tm_min, now.tm_sec);
    Write("Exception code: %08X %s (%d)\r\n", signal, name->second, info.si_code);
    Write("Fault address:  %016lX %02X:%08lX %s\r\n", crashedAt, place.segment, place.offset, place.module);
    WriteRegisters(context);
    Write("\r\nCall stack:\r\nAddress           Frame Function            SourceFile\r\n");
    Stack stack{crashedAt};
    backtrace_full(s_reporter.symbols, 0, WriteFrame, IgnoreError, &stack);
    // The crashed address was in no frame, for instance after a jump to a wrong address, so all frames are written.
    if (!stack.hasBegun)
        backtrace_full(s_reporter.symbols, 0, WriteFrame, IgnoreError, &(stack = {crashedAt, true}));
    Write("\r\n");
}

void OnCrash(int signal, siginfo_t* info, void* context)
{
    while (s_reporter.isBusy.test_and_set())  // waits while another thread writes its report
        usleep(10'000);
    std::signal(SIGALRM, SIG_DFL);
    alarm(LONGEST_REPORT_SECS);  // ends the process even if writing the report hangs

    const std::tm today = LocalTime();
    char name[LONGEST_PATH + 16];
    snprintf(name, sizeof name, "%s%04d%02d%02d.rpt", s_reporter.filePrefix, 1900 + today.tm_year, 1 + today.tm_mon,
             today.tm_mday);
    s_reporter.file = open(name, O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (s_reporter.file >= 0) {
        WriteReport(signal, *info, *static_cast<const ucontext_t*>(context));
        close(s_reporter.file);
    }
    alarm(0);

    // Puts back the signal's former handler. A fault then happens again by itself and reaches it, but a signal that was
    // sent, as by abort, must be raised once more.
    const auto* const known = std::ranges::find(signals, signal, &std::pair<int, const char*>::first);
    sigaction(signal, &s_reporter.previous[known - signals], nullptr);
    if (info->si_code <= 0)
        raise(signal);
    s_reporter.isBusy.clear();
}

}  // namespace

void InstallCrashReporter(const Path& folder)
{
    // A core file would hold the user's password. With a limit of 0 the kernel still hands the core to a program that
    // collects crashes; with 1 it does not.
    rlimit withoutCore{};
    getrlimit(RLIMIT_CORE, &withoutCore);
    withoutCore.rlim_cur = std::min<rlim_t>(1, withoutCore.rlim_max);
    setrlimit(RLIMIT_CORE, &withoutCore);

    if (s_reporter.symbols || !MakeFolders(folder))
        return;
    snprintf(s_reporter.filePrefix, sizeof s_reporter.filePrefix, "%s/vel", folder.c_str());
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    s_reporter.zoneSecs = local.tm_gmtoff;
    constexpr int severalThreads = 1;
    s_reporter.symbols = backtrace_create_state(nullptr, severalThreads, IgnoreError, nullptr);

    const stack_t stack{.ss_sp = s_stack, .ss_flags = 0, .ss_size = sizeof s_stack};
    sigaltstack(&stack, nullptr);
    struct sigaction action {};
    action.sa_sigaction = OnCrash;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    for (std::size_t index = 0; index < std::size(signals); ++index)
        sigaction(signals[index].first, &action, &s_reporter.previous[index]);
}
