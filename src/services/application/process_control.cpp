#include "services/application/process_control.h"

#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <system_error>
#include <thread>

#include "platform/machine/application.h"
#include "platform/machine/files.h"

namespace game {

void ProcessControl::ForceExit() { _exit(0); }
int ProcessControl::CurrentProcessId() { return getpid(); }

void ProcessControl::SleepFor(int milliseconds) {
  std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

bool ProcessControl::WaitForExit(int processId, int timeoutMs) {
  constexpr int pause = 100;
  for (int waited = 0; kill(processId, 0) == 0; waited += pause) {
    if (waited >= timeoutMs) return false;
    Sleep(pause);
  }
  return true;
}

int ProcessControl::StartProcess(const Path& executable, const std::vector<std::string>& arguments) {
  if (!File::Exists(executable)) throw FileMissingError("program not found: " + executable.string());
  std::vector<std::string> texts{executable.string()};
  texts.insert(texts.end(), arguments.begin(), arguments.end());
  std::string line = "Starting";
  std::vector<char*> pointers;
  for (std::string& text : texts) {
    line += " " + text;
    pointers.push_back(text.data());
  }
  pointers.push_back(nullptr);
  Application::WriteLine(line);

  posix_spawn_file_actions_t files;
  posix_spawnattr_t attributes;
  posix_spawn_file_actions_init(&files);
  posix_spawnattr_init(&attributes);
  ScopeExit done([&] {
    posix_spawn_file_actions_destroy(&files);
    posix_spawnattr_destroy(&attributes);
  });
  posix_spawn_file_actions_addclosefrom_np(&files, 3);        // the new process must not inherit locks and connections
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);  // the new process keeps running when the terminal closes
  pid_t id;
  if (int error = posix_spawn(&id, executable.c_str(), &files, &attributes, pointers.data(), environ)) {
    throw InvalidOperationError("cannot start " + executable.string() + ": " + std::system_category().message(error));
  }
  return id;
}

bool ProcessControl::HasFailed(int processId) {
  int status = 0;
  return waitpid(processId, &status, WNOHANG) == processId && status != 0;
}

bool ProcessControl::IsWindows() {
  return Application::Platform() == RuntimePlatform::WindowsPlayer ||
         Application::Platform() == RuntimePlatform::WindowsEditor;
}

std::string ProcessControl::ExecutableFileName() {
  if (Application::Platform() == RuntimePlatform::MacPlayer) return std::string(MacFolder) + Application::ProductName();
  constexpr std::string_view dataSuffix = "_Data";
  std::string name = Application::DataPath().filename().string();
  if (name.ends_with(dataSuffix)) name.resize(name.size() - dataSuffix.size());
  return IsWindows() ? name + std::string(WindowsSuffix) : name;
}

}  // namespace game
