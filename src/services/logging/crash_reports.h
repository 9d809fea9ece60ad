#pragma once

#include <filesystem>

#include "services/boot/simple_load_step.h"

namespace game {

/// What a report consists of, in the folder "crashes" of the installation.
struct CrashReportFolder {
  static std::filesystem::path Root();
  static constexpr std::string_view NamePattern = "*-*-*_*", NameTime = "yyyy-MM-dd_HHmmss";
  static constexpr const char* Files[] = {"error.log", "crash.dmp", "output.log"};  // the first one is told
};

/// Logs each crash of earlier runs once, as an error, so that it reaches the log server.
class CrashReportForwarder final : public SimpleLoadStep<CompletesAtOnce> {
 public:
  using Path = std::filesystem::path;

  static void ScanAll();
  static std::vector<Path> ListReportFolders();
  static void ProcessFolder(const Path& folder);
  static bool TryParseFolderTime(const Path& folder, std::int64_t& time);  // local time, in ticks
  static bool IsExpired(std::int64_t time);                                // 7 days old or more
  static bool IsComplete(const Path& folder);
  static bool IsReported(const Path& folder);
  static void Report(const Path& folder, std::int64_t time);

 private:
  void Run() override { ScanAll(); }
};

}  // namespace game
