#pragma once

#include <filesystem>

#include "services/boot/simple_load_step.h"

namespace game {

/// Names the folder of crash reports, and the files in each report.
struct CrashReportFolder {
  static std::filesystem::path Root();
  static constexpr std::string_view NamePattern = "*-*-*_*", NameTime = "yyyy-MM-dd_HHmmss";
  static constexpr const char* Files[] = {"error.log", "crash.dmp", "output.log"};  // the first file is logged
};

/// Logs each crash of earlier runs once, as an error, so that the log server receives it.
class CrashReportForwarder final : public SimpleLoadStep<CompletesAtOnce> {
 public:
  using Path = std::filesystem::path;

  static void ScanAll();
  static std::vector<Path> ListReportFolders();
  static void ProcessFolder(const Path& folder);
  static bool TryParseFolderTime(const Path& folder, std::int64_t& time);  // local time, in ticks
  static bool IsExpired(std::int64_t time);                                // after 7 days
  static bool IsComplete(const Path& folder);
  static bool IsReported(const Path& folder);
  static void Report(const Path& folder, std::int64_t time);

 private:
  void Run() override { ScanAll(); }
};

}  // namespace game
