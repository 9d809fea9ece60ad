/*
 * Finds the crash folders that earlier runs left behind and logs each usable one as an error.
 * ScanAll lists the folders and ProcessFolder checks them one at a time: name, age, completeness,
 * then whether a marker file exists. Report logs the text and then writes that marker, which is
 * the only memory of what was sent. Failures become warnings, so one unreadable folder does not
 * stop the others.
 */
#include "services/logging/crash_reports.h"

#include <algorithm>
#include <ctime>

#include "framework/needs/log.h"
#include "platform/machine/files.h"
#include "services/application/app_platform.h"

namespace game {
namespace {

using Path = CrashReportForwarder::Path;

constexpr std::string_view Marker = "reported";
constexpr std::int64_t TicksPerSecond = 10'000'000, TicksPerDay = 86'400 * TicksPerSecond;
// The Unix epoch in ticks, used to move between tick counts and the seconds of the C library.
constexpr std::int64_t UnixEpoch = 719'162 * TicksPerDay;

ILog& Logger() { return Log::LoggerOf<CrashReportForwarder>(); }

// Splits the local time into date fields without shifting it, then lets mktime read those fields
// as local time. At two hours ahead of UTC, 14:00 stays 14:00 in the fields and comes back as
// 12:00. Fractions of a second are lost.
std::int64_t UniversalTime(std::int64_t local) {
  std::time_t seconds = (local - UnixEpoch) / TicksPerSecond;
  std::tm parts{};
  gmtime_r(&seconds, &parts);
  parts.tm_isdst = -1;  // mktime finds out whether the date is in daylight saving time
  return std::mktime(&parts) * TicksPerSecond + UnixEpoch;
}

}  // namespace

std::filesystem::path CrashReportFolder::Root() { return AppPlatform::InstallFolder() / "crashes"; }

void CrashReportForwarder::ScanAll() {
  for (const Path& folder : ListReportFolders()) ProcessFolder(folder);
}

std::vector<Path> CrashReportForwarder::ListReportFolders() {
  try {
    return Directory::Folders(CrashReportFolder::Root(), CrashReportFolder::NamePattern);
  } catch (const std::exception& error) {
    Logger().Warn(FormatText("Cannot list the crash reports: {0}", error.what()));
    return {};
  }
}

void CrashReportForwarder::ProcessFolder(const Path& folder) {
  auto skip = [&](std::string_view why) {
    Logger().Info(FormatText("The crash report {0} is not sent: {1}", folder.string(), why));
  };
  try {
    Logger().Info("Crash report " + folder.string());
    std::int64_t time = 0;
    // The time comes first because the age check needs it. Both run before the checks that touch
    // the disk.
    if (!TryParseFolderTime(folder, time)) return skip("its name is not a time");
    if (IsExpired(time)) return skip("it is too old");
    // Skipping leaves no marker, so a later scan looks at the folder again until it expires.
    if (!IsComplete(folder)) return skip("it is not complete yet");
    if (IsReported(folder)) return skip("it was sent before");
    Report(folder, time);
  } catch (const std::exception& error) {
    Logger().Warn(FormatText("The crash report {0} cannot be read: {1}", folder.string(), error.what()));
  }
}

bool CrashReportForwarder::TryParseFolderTime(const Path& folder, std::int64_t& time) {
  return TryParseDate(folder.filename().string(), CrashReportFolder::NameTime, time);
}

// Both times are local. A report exactly 7 days old is already expired.
bool CrashReportForwarder::IsExpired(std::int64_t time) { return WallClock::Local() - time >= 7 * TicksPerDay; }

bool CrashReportForwarder::IsComplete(const Path& folder) {
  return std::ranges::all_of(CrashReportFolder::Files, [&](const char* name) { return File::Exists(folder / name); });
}

bool CrashReportForwarder::IsReported(const Path& folder) { return File::Exists(folder / Marker); }

void CrashReportForwarder::Report(const Path& folder, std::int64_t time) {
  std::string text = File::ReadAllText(folder / CrashReportFolder::Files[0]);
  Logger().Error(
      FormatText("The game crashed at {0} UTC:\n{1}", FormatDate(UniversalTime(time), "yyyy-MM-dd HH:mm:ss"), text));
  // Written last: if reading the text throws, the report stays unmarked and is tried again.
  // IsReported checks only that the file exists.
  File::WriteAllText(folder / Marker, "");
}

}  // namespace game
