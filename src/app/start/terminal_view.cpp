/*
 * Turns the events of the loader, the log and the frame loop into terminal output. The handlers
 * keep the current step, the number of errors and the number of frames. About once a second, the
 * frame handler builds a status from these, the battle and the running downloads. On a terminal,
 * the status stays in the last line and is drawn again after each printed line; in a file or pipe
 * it becomes an ordinary line.
 */
#include "app/start/terminal_view.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>

#include "app/autopilot/self_drive.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "content/bundles/bundle_jobs.h"
#include "content/bundles/bundle_task.h"
#include "framework/engine/iengine.h"
#include "framework/services/sequential_loader.h"
#include "model/battle/player.h"
#include "model/session.h"
#include "net/sharing/net_client.h"
#include "platform/core/testing.h"
#include "services/boot/engine_state.h"
#include "services/web/web_download.h"

namespace game {
namespace {

struct SessionNode : Node {
  Has<SessionComponent> Session;
};
struct OwnVehicleNode : Node {
  Has<DriveInputComponent> Own;
  Has<RigidbodyComponent> Body;
  Has<HealthComponent> Health;
};
struct BattleNode : Node {
  Has<BattleTimeComponent> Times;
  Has<BattleStartedComponent> Started;
};
// Leaves out bots, so that the status counts only people.
struct PlayerNode : Node {
  Has<NameComponent> Name;
  Lacks<BotIdComponent> Person;
};
struct JobNode : Node {
  Has<BundleJobComponent> Job;
};

double SecondsSince(std::chrono::steady_clock::time_point start) {
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Lists web downloads and then bundle jobs. The jobs are entities, so they are left out while the
// engine is not running.
std::string Downloads() {
  std::string text;
  auto add = [&](std::string_view name, float progress) {
    // Keeps the part after the last slash: "maps/city.bundle" at 0.5 gives "city.bundle 50 %".
    // Without a slash, `rfind` returns `npos`, and adding 1 wraps to 0, which keeps the whole
    // name.
    text += FormatText("  {0} {1:0} %", name.substr(name.rfind('/') + 1), progress * 100);
  };
  for (WebDownload* download : WebDownload::Live()) {
    // Cuts the query off first, because a slash in it would mislead the search for the file name.
    // Without a question mark the address stays whole.
    add(std::string_view(download->Url()).substr(0, download->Url().find('?')), download->Progress());
  }
  if (!EngineState::IsRunning()) return text;
  for (JobNode& job : IEngine::NodesOfType<JobNode>()) {
    // A job without a request has no progress to show.
    if (job.Job->Request) add((*job.Job->Bundle)->Name, job.Job->Request->Progress);
  }
  return text;
}

}  // namespace

std::string TerminalView::Harmless(std::string_view text) {
  constexpr std::string_view kept = "\n\t";
  std::string harmless;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const auto first = static_cast<unsigned char>(text[i]);
    // At the last byte, 0 stands in for the missing one, so a final 0xC2 is not taken for a pair.
    const auto second = static_cast<unsigned char>(i + 1 < text.size() ? text[i + 1] : 0);
    // The bytes C2 9B give one question mark, and the second byte is skipped below. The letter é,
    // C3 A9, passes unchanged.
    const bool isPair = first == 0xC2 && second >= 0x80 && second < 0xA0;  // U+0080 to U+009F in UTF-8
    const bool isControl = (first < 0x20 && kept.find(text[i]) == kept.npos) || first == 0x7F || isPair;
    harmless += isControl ? '?' : text[i];
    if (isPair) ++i;
  }
  return harmless;
}

TerminalView::TerminalView() : isTerminal(isatty(STDOUT_FILENO)) {
  for (const LogLine& line : LogLines()) OnLog(line.Text, line.Type);  // earlier lines can say why no window was opened
  stepListener = SequentialLoader::StepBegins().AddListener([this](ILoadStep* next) { OnStep(next); });
  logListener = Debug::LogMessageReceived().AddListener(
      [this](const std::string& text, const std::string&, LogType type) { OnLog(text, type); });
  frameListener = Frame::Ended().AddListener([this] { OnFrame(); });
}

TerminalView::~TerminalView() {
  // The listeners hold `this`, so they must be gone before the object is.
  SequentialLoader::StepBegins().RemoveListener(stepListener);
  Debug::LogMessageReceived().RemoveListener(logListener);
  Frame::Ended().RemoveListener(frameListener);
  // The pending erase sequence of `DrawStatus` goes out first. This then writes the last status
  // again and leaves the cursor on a new line.
  if (isTerminal) std::printf("%s\n", status.c_str());
}

// The event names the next step, so the time of the previous one is known only here. A null step
// ends the last one.
void TerminalView::OnStep(ILoadStep* next) {
  if (!step.empty()) Print(FormatText("{0,6:0} ms  {1}", SecondsSince(stepStart) * 1000, step));
  step = next ? std::string(ClassOf(*next).Name) : std::string();
  stepStart = Clock::now();
}

void TerminalView::OnLog(const std::string& text, LogType type) {
  if (type == LogType::Log) return;
  if (type != LogType::Warning) ++errors;
  Print((type == LogType::Warning ? "Warning: " : "Error: ") + text);
}

void TerminalView::OnFrame() {
  ++frames;
  // Once reached, the flag stays set and the query is no longer made. The engine must run before
  // its entities can be queried.
  if (!isReached && EngineState::IsRunning() && !IEngine::Select<SessionNode>().empty()) {
    isReached = true;
    status = Describe();
    Print(FormatText("Connected to the game server after {0:0.00} s", SecondsSince(start)));
  }
  if (Clock::now() < nextStatus) return;
  if (!status.empty()) framesPerSecond = frames;  // not at the first call, because less than a second has passed
  frames = 0;
  // Counts from now and not from the previous deadline, so a long pause is not followed by a burst
  // of updates.
  nextStatus = Clock::now() + std::chrono::seconds(1);
  ShowStatus(Describe());
}

static std::string Battle() {
  if (!EngineState::IsRunning()) return {};
  std::string text;
  for (OwnVehicleNode& own : IEngine::NodesOfType<OwnVehicleNode>()) {
    if (!own.Body->Rigidbody) continue;  // destroyed with its scene
    const Rigidbody& body = *own.Body->Rigidbody;
    text += FormatText("  {0:0.0} m/s at ({1:0}, {2:0})  health {3:0}  {4} hits in {5} shots",
                       body.Velocity().Magnitude(), body.Position().X, body.Position().Z, own.Health->Value,
                       ShotRecord::Current().Hits, ShotRecord::Current().Shots);
  }
  for (BattleNode& battle : IEngine::NodesOfType<BattleNode>()) {
    // If `Left` is 600 and the battle began 45 s ago, 555 s are shown. Before the start the
    // difference is negative, and the full 600 s are shown.
    const float passed = std::max(GameTime::Now() - battle.Started->Time, 0.0f);  // 0 during the countdown
    const std::size_t people = IEngine::Select<PlayerNode>().size();
    text += FormatText("  {0:0} s left  {1} {2}", std::max(battle.Times->Left - passed, 0.0f), people,
                       people == 1 ? "person" : "people");
  }
  return text;
}

std::string TerminalView::Describe() {
  const Injected<INetClient> server;
  const char* line = server && server->IsConnected() ? "connected" : "not connected";
  // After the first session the text follows the connection, so a lost server shows as "not
  // connected".
  std::string text = FormatText("{0:0} s  {1}", SecondsSince(start), isReached ? line : "starts");
  if (framesPerSecond > 0) text += FormatText("  {0} frames/s", framesPerSecond);
  if (!step.empty()) text += "  " + step;
  return text + Battle() + Downloads();
}

void TerminalView::Print(const std::string& line) {
  // On a terminal, this output also releases the erase sequence that `DrawStatus` left in the
  // buffer, so the line takes the place of the old status.
  std::printf("%s\n", Harmless(line).c_str());
  std::fflush(stdout);
  if (isTerminal) DrawStatus();
}

void TerminalView::ShowStatus(const std::string& text) {
  status = Harmless(text);
  isTerminal ? DrawStatus() : Print(text);
}

void TerminalView::DrawStatus() const {
  // The carriage return puts the cursor back at the start of the line, where the next output
  // begins.
  std::printf("%s\r", status.c_str());
  std::fflush(stdout);
  std::printf("\033[K");  // stays in the buffer until the next output, and then deletes the status line
}

}  // namespace game
