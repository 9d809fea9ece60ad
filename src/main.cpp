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
#include "app/errors/error_reporter.h"
#include "app/launcher/launcher_scene.h"
#include "app/start/terminal_view.h"
#include "platform/core/frame.h"
#include "platform/picture/screen_picture.h"
#include "platform/runtime/runtime.h"
#include "services/logging/crash_writer.h"

namespace {

using Clock = std::chrono::steady_clock;

/// When the first one came. Two can be handled at once, in two threads.
std::atomic<Clock::rep> interrupted = 0;

/// A later one ends a game that hangs. One right behind the first is the same, sent to the process and to its group.
void Interrupt(int signal) {
  const Clock::rep now = Clock::now().time_since_epoch().count();
  Clock::rep first = 0;
  if (interrupted.compare_exchange_strong(first, now)) return;
  if (Clock::duration(now - first) > std::chrono::seconds(1)) std::_Exit(128 + signal);
}

/// When the game ends by itself. Then it fails unless it was reached without an error.
struct Course {
  Clock::time_point End = Clock::time_point::max();  // "--seconds N"
  bool IsTrial = false;                              // "--trial": once its vehicle has driven and shot
  bool IsPractice = false;                           // "--practice": whoever plays need not know the password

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

/// A game that shows nothing has failed, however well it plays.
bool ShowsOneColour() {
  const auto pixels = platform::ScreenPicture(320, 180).Pixels;
  return std::ranges::all_of(pixels, [&](const platform::Color32& pixel) { return pixel == pixels.front(); });
}

/// Whatever is opened first gets the number of an output that is closed, and then the lines for the terminal.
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
  if (std::signal(SIGHUP, Interrupt) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // as under nohup
  const Course course(argc, argv);
  platform::Runtime runtime({.Arguments = {argv, argv + argc},
                             .FirstScene = game::LauncherScene,
                             .Seed = std::random_device()(),
                             .OpensWindow = true});
  game::CrashWriter::Install();
  game::TerminalView view;
  const bool isAlone = course.EndsByItself() || !runtime.HasWindow();  // nobody plays
  game::SelfDrive::IsOn() = isAlone;
  game::PracticeAccess::SignsInByItself() = isAlone || course.IsPractice;
  bool endsBlank = false;
  platform::Frame::Ended().AddListener([&] {
    if (interrupted != 0 || course.IsOver()) {
      endsBlank = course.IsTrial && ShowsOneColour();
      platform::Frame::RequestQuit(0);
    }
    if (!isAlone || !game::ErrorReporter::Shown()) return;
    const auto& error = game::ErrorRecord::Current();  // nobody reads its screen, or closes it
    view.Print(error ? error->Title + ": " + error->Message : "The game cannot go on");
    platform::Frame::RequestQuit(1);
  });
  int exitCode = runtime.Run();
  if (exitCode != 0 || !course.EndsByItself() || interrupted != 0) return exitCode;
  if (!view.IsGameReached()) return std::fprintf(stderr, "The game did not connect to its server\n"), 1;
  if (course.IsTrial && !game::ShotRecord::Current().HasFought())
    return std::fprintf(stderr, "The player's vehicle did not drive and shoot\n"), 1;
  if (endsBlank) return std::fprintf(stderr, "The screen is blank: all pixels have the same colour\n"), 1;
  return view.ErrorCount() == 0 ? 0 : 1;
}
