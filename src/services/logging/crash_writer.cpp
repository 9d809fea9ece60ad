#include "services/logging/crash_writer.h"

#include <execinfo.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <ctime>

#include "platform/core/debug.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "services/logging/crash_reports.h"

namespace game {
namespace {

// Everything that the signal handler needs is prepared in advance: a crashing process cannot allocate memory.
constexpr int Signals[] = {SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT};
char root[512], outputLog[512], uncaught[1024];
long secondsFromUtc = 0;
std::terminate_handler terminateBefore = nullptr;
alignas(16) char handlerStack[1 << 16];  // the handler needs its own stack after a stack overflow

void Write(int file, const char* text) { (void)!write(file, text, std::strlen(text)); }

void Copy(int target, const char* path, off_t mostBytes) {
  const int source = open(path, O_RDONLY | O_CLOEXEC);
  if (source < 0) return;
  if (const off_t length = lseek(source, 0, SEEK_END); length > mostBytes)
    lseek(source, length - mostBytes, SEEK_SET);
  else
    lseek(source, 0, SEEK_SET);
  char buffer[4096];
  for (ssize_t count; (count = read(source, buffer, sizeof buffer)) > 0;) (void)!write(target, buffer, count);
  close(source);
}

int Create(const char* folder, const char* name) {
  char path[640];
  std::snprintf(path, sizeof path, "%s/%s", folder, name);
  return open(path, O_CREAT | O_WRONLY | O_TRUNC | O_CLOEXEC, 0600);
}

/// Creates a folder named after the local time: "2026-12-28_070552". Functions with time zones are avoided, because
/// the crashed code may hold their lock.
void MakeFolder(char (&folder)[600]) {
  using namespace std::chrono;
  const sys_seconds now{seconds(std::time(nullptr) + secondsFromUtc)};
  const auto day = floor<days>(now);
  const year_month_day date(day);
  const hh_mm_ss clock(now - day);
  std::snprintf(folder, sizeof folder, "%s/%04d-%02u-%02u_%02d%02d%02d", root, int(date.year()), unsigned(date.month()),
                unsigned(date.day()), int(clock.hours().count()), int(clock.minutes().count()),
                int(clock.seconds().count()));
  mkdir(folder, 0700);
}

void Die(int signal) {
  static volatile std::sig_atomic_t isDying = 0;
  if (!isDying) {
    isDying = 1;
    char folder[600];
    MakeFolder(folder);
    if (const int log = Create(folder, CrashReportFolder::Files[0]); log >= 0) {
      Write(log, sigdescr_np(signal) ?: "a signal");
      Write(log, "\n");
      Write(log, uncaught);
      void* frames[64];
      backtrace_symbols_fd(frames, backtrace(frames, 64), log);
      close(log);
    }
    if (const int dump = Create(folder, CrashReportFolder::Files[1]);
        dump >= 0) {  // addresses of the program and its libraries
      Copy(dump, "/proc/self/maps", 1 << 20);
      close(dump);
    }
    if (const int output = Create(folder, CrashReportFolder::Files[2]); output >= 0) {
      Copy(output, outputLog, 1 << 16);
      close(output);
    }
  }
  std::signal(signal, SIG_DFL);
  std::raise(signal);
}

/// Keeps the message of the uncaught exception for the signal handler, which runs next.
void Terminate() {
  if (const std::exception_ptr error = std::current_exception()) {
    try {
      std::rethrow_exception(error);
    } catch (const std::exception& failure) {
      std::snprintf(uncaught, sizeof uncaught, "%s\n", failure.what());
    } catch (...) {
      std::snprintf(uncaught, sizeof uncaught, "an error of an unknown kind\n");
    }
  }
  if (terminateBefore) terminateBefore();
  std::abort();
}

}  // namespace

void CrashWriter::Install() {
  const std::string folder = CrashReportFolder::Root().string(), log = Application::ConsoleLogPath().string();
  if (folder.size() >= sizeof root || log.size() >= sizeof outputLog) return;
  try {
    Directory::Create(folder);
  } catch (const platform::Error&) {
    return;  // read-only folder: crashes are not reported
  }
  std::strcpy(root, folder.c_str());
  std::strcpy(outputLog, log.c_str());
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  secondsFromUtc = local.tm_gmtoff;
  void* frame;
  backtrace(&frame, 1);  // loads the library for stack traces, which the handler cannot do

  const stack_t stack{.ss_sp = handlerStack, .ss_flags = 0, .ss_size = sizeof handlerStack};
  sigaltstack(&stack, nullptr);
  struct sigaction action{};
  action.sa_handler = &Die;
  action.sa_flags = SA_ONSTACK;
  for (int signal : Signals) sigaction(signal, &action, nullptr);
  terminateBefore = std::set_terminate(&Terminate);
}

}  // namespace game
