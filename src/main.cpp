#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <random>

#include "app/autopilot/self_drive.h"
#include "app/autopilot/self_sign_in.h"
#include "app/launcher/launcher_scene.h"
#include "app/scenes/error_reporter.h"
#include "app/start/terminal_view.h"
#include "platform/core/frame.h"
#include "platform/picture/screen_picture.h"
#include "platform/runtime/runtime.h"
#include "services/logging/crash_writer.h"

namespace {

using Clock = std::chrono::steady_clock;

/// The time of the first interrupt. Atomic, because two threads can handle signals at the same time.
std::atomic<Clock::rep> interrupted = 0;

/// Asks the game to end. If it hangs, another signal at least a second later ends the process. A signal right after the
/// first is ignored: the terminal can send one to the process and one to its group.
void Interrupt(int signal) {
  const Clock::rep now = Clock::now().time_since_epoch().count();
  Clock::rep first = 0;
  if (interrupted.compare_exchange_strong(first, now)) return;
  if (Clock::duration(now - first) > std::chrono::seconds(1)) std::_Exit(128 + signal);
}

/// Decides when the game ends without a player. The exit status then tells whether the game has connected without
/// errors.
struct Course {
  Clock::time_point End = Clock::time_point::max();  // "--seconds N"
  bool IsTrial = false;                              // "--trial": ends after the vehicle has driven and shot
  bool IsPractice = false;                           // "--practice": fills in the password for the player

  Course(int argc, char** argv) {
    for (int i = 1; i < argc; ++i) {
      if (std::strcmp(argv[i], "--trial") == 0) {
        IsTrial = true;
        End = Clock::now() + LongestTrial;
      } else if (std::strcmp(argv[i], "--seconds") == 0) {
        End = Clock::now() + Seconds(i + 1 < argc ? argv[i + 1] : "");
      } else if (std::strcmp(argv[i], "--practice") == 0) {
        IsPractice = true;
      }
    }
  }
  bool EndsByItself() const { return End != Clock::time_point::max(); }
  bool IsOver() const { return Clock::now() >= End || (IsTrial && game::ShotRecord::Current().HasFought()); }

 private:
  static constexpr std::chrono::seconds LongestTrial{120};

  static std::chrono::seconds Seconds(const char* text) {
    const char* end = text + std::strlen(text);
    unsigned seconds = 0;
    if (auto [rest, error] = std::from_chars(text, end, seconds); error != std::errc() || rest != end) {
      std::fprintf(stderr, "--seconds needs a whole number\n");
      std::exit(2);
    }
    return std::chrono::seconds(seconds);
  }
};

/// Returns whether the screen is blank. A run with "--trial" fails if it is.
bool ShowsOneColour() {
  const auto pixels = platform::ScreenPicture(320, 180).Pixels;
  return std::ranges::all_of(pixels, [&](const platform::Color32& pixel) { return pixel == pixels.front(); });
}

/// Opens /dev/null for closed standard streams. Otherwise the next opened file would get their numbers, and receive the
/// output for the terminal.
void FillClosedStreams() {
  int number = 0;
  while (number >= 0 && number <= STDERR_FILENO) number = open("/dev/null", O_RDWR);
  if (number >= 0) close(number);
}

}  // namespace

int main(int argc, char** argv) {
  FillClosedStreams();
  std::signal(SIGINT, Interrupt);
  std::signal(SIGTERM, Interrupt);
  if (std::signal(SIGHUP, Interrupt) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // stays ignored under nohup
  const Course course(argc, argv);
  platform::Runtime runtime({.Arguments = {argv, argv + argc},
                             .FirstScene = game::LauncherScene,
                             .Seed = std::random_device()(),
                             .OpensWindow = true});
  game::CrashWriter::Install();
  game::TerminalView view;
  const bool isAlone = course.EndsByItself() || !runtime.HasWindow();  // without a player
  game::SelfDrive::IsOn() = isAlone;
  game::PracticeAccess::SignsInByItself() = isAlone || course.IsPractice;
  bool endsBlank = false;
  platform::Frame::Ended().AddListener([&] {
    if (interrupted != 0 || course.IsOver()) {
      endsBlank = course.IsTrial && ShowsOneColour();
      platform::Frame::RequestQuit(0);
    }
    if (!isAlone || !game::ErrorReporter::Shown()) return;
    const auto& error = game::ErrorRecord::Current();  // printed, because no player can read the error screen
    view.Print(error ? error->Title + ": " + error->Message : "The game cannot go on");
    platform::Frame::RequestQuit(1);
  });
  int exitCode = runtime.Run();
  if (exitCode != 0 || !course.EndsByItself() || interrupted != 0) return exitCode;
  if (!view.IsGameReached()) return std::fprintf(stderr, "The game did not connect to its server\n"), 1;
  if (course.IsTrial && !game::ShotRecord::Current().HasFought())
    return std::fprintf(stderr, "The player's vehicle did not drive and shoot\n"), 1;
  if (endsBlank) return std::fprintf(stderr, "The screen is blank: all pixels have the same colour\n"), 1;
  if (view.ErrorCount() > 0) return 1;
  view.Print("Ended without errors");
  return 0;
}
