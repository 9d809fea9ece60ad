/*
 * Runs the developer console. Each frame, Update reads the keys, slides the console and redraws
 * the input line; a finished line goes to Execute, which finds an entry by the first word and
 * calls its handler. Handlers and the log print through PrintLine into the output, from which
 * RefreshLines fills the labels. All state is in one shared ConsoleState, so static functions can
 * add commands and print without an instance. Commands and variables have a table each and share a
 * third, so adding or removing an entry must change two tables. Init must build the variables and
 * labels before Update uses them.
 */
#include "devtools/console/dev_console.h"

#include "battle/input/input_bindings.h"
#include "devtools/console/viewport_label.h"
#include "platform/graphics/texture.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/machine/screen.h"
#include "platform/machine/text_entry.h"
#include "platform/ui/event_system.h"
#include "services/application/app_platform.h"
#include "services/scene/scene_names.h"
#include "ui/text_input/text_focus.h"

namespace game {
namespace {

// In shares of the screen, from the bottom left corner.
constexpr Vector3 OpenPosition{0.01f, 0.65f, 0}, TallPosition{0.01f, 0.05f, 0}, HiddenPosition{0.01f, 1.1f, 0};
// A height of 10 is far above the top edge at 1, so the label is out of view.
constexpr Vector3 StatusPosition{0.8f, 1, 0}, HiddenStatusPosition{1, 10, 0};
constexpr Vector3 ConsoleScale{0.5f, 0.5f, 1};
// Scaled by ConsoleScale, this is 0.025 of the screen, which leaves room for about 14 lines above
// OpenPosition and 38 above TallPosition.
constexpr float LinePitch = 0.05f;
constexpr Color SurfaceColor{0.03f, 0.04f, 0.06f, 0.9f};

constexpr float SlideSeconds = 0.4f, ToggleRestSeconds = 0.35f, ShortestKeyFrame = 0.0166f;
constexpr int BlinkFrames = 8;
constexpr std::ptrdiff_t KeptLines = 500;  // the console keeps at least this many lines, which is more than it can show

constexpr std::string_view NoTrace = "(none so far)";
constexpr char NameSeparator = '.';
constexpr std::string_view ArgumentWords[] = {"true", "false", "Primary", "Secondary", "Teams", "Duel"};

// The state of the console, kept apart from the component so that static functions can reach it.
struct ConsoleState {
  using Flag = std::shared_ptr<ConsoleVariable<bool>>;

  int BlinkCounter = 0;
  bool IsCaretOn = false, IsFirstUpdate = true;
  float ToggleTimer = 0;
  // An index into History; equal to its size while no old line is chosen.
  int HistoryCursor = 0;
  // Null until Init has added the variables.
  Flag ShowStatus, TallConsole, ToggleLocked, EchoLog;
  Ref<ViewportLabel> StatusLabel, InputLabel;
  std::vector<Ref<ViewportLabel>> LineLabels;  // from the bottom up
  // AllNames holds the entries of both other tables, so a command and a variable cannot have the
  // same name.
  NameTable Commands, Variables, AllNames;
  std::vector<std::string> History, Output;
  std::string ExceptionTrace{NoTrace}, ErrorTrace{NoTrace}, WarningTrace{NoTrace};
  std::string InputLine;
  // 0 is hidden and 1 fully open. It follows IsVisible over SlideSeconds.
  float OpenFraction = 0;
  // AreLinesShown starts as true so that the first update of the closed console sees a change and
  // turns the labels off.
  bool IsVisible = false, AreLinesShown = true;
};

PerRun<ConsoleState> console;

std::vector<std::string> SplitAt(std::string_view text, std::string_view separators) {
  std::vector<std::string> pieces;
  // The condition includes the end of the text, so empty pieces are kept: "a  b " gives "a", "",
  // "b" and "", and an empty text gives one empty piece.
  for (std::size_t start = 0; start <= text.size();) {
    const std::size_t end = std::min(text.find_first_of(separators, start), text.size());
    pieces.emplace_back(text.substr(start, end - start));
    start = end + 1;
  }
  return pieces;
}

void RefreshLines() {
  // Nothing is lost by skipping: SetLinesShown calls this again when the lines appear.
  if (!console->AreLinesShown) return;
  auto line = console->Output.rbegin();
  // The newest line goes to the lowest label; labels beyond the oldest line become empty.
  for (const Ref<ViewportLabel>& label : console->LineLabels) {
    if (label) label->Text = line == console->Output.rend() ? "" : *line++;
  }
}

// One past the newest line, so that the next Up key shows the newest. Execute and PrintLine both
// come back to this.
void ResetHistoryCursor() { console->HistoryCursor = static_cast<int>(console->History.size()); }

void PrintIgnored(std::span<const std::string> words) {
  DevConsole::PrintLine(FormatText("Too many arguments, ignored: {0}", words.size()));
  for (const std::string& word : words) DevConsole::PrintLine("\"" + word + "\"");
}

void Echo(const std::string& line) {
  const DevConsole::Words words = DevConsole::SplitWords(line);
  std::string text;
  // Starts after the command name. Repeated spaces are already gone, so "echo a   b" prints "a b".
  for (std::size_t i = 1; i < words.size(); ++i) text += (i > 1 ? " " : "") + words[i];
  DevConsole::PrintLine(text);
}

void ListCommands(const std::string& line) {
  const DevConsole::Words pieces = DevConsole::SplitPieces(line);
  const std::string filter = pieces.size() > 1 ? pieces[1] : "";
  for (const auto& [name, command] : console->Commands) {
    // Matches anywhere in the name. The empty filter is found in every name, so "help" alone lists
    // all commands.
    if (name.find(filter) == name.npos) continue;
    const std::string synopsis =
        FormatText("{0,-25}{1}", name, command->Usage.empty() ? " " : " " + command->Usage + " ");
    DevConsole::PrintLine(FormatText("{0,-35}{1}", synopsis, command->Description));
  }
}

void ListVariables(const std::string&) {
  for (const auto& [name, variable] : console->Variables) {
    DevConsole::PrintLine(FormatText("{0,-50}{1}", name, variable->Description));
  }
}

void AddBuiltInCommands() {
  const auto clear = [](const std::string&) { DevConsole::ClearOutput(); };
  // Takes a pointer to the member, so the trace is read when the command runs and not when it is
  // added.
  const auto printTrace = [](std::string ConsoleState::* trace) {
    return [trace](const std::string&) { DevConsole::PrintTrace((*console).*trace); };
  };
  DevConsole::AddCommand("clear", "Empties the console", clear);
  DevConsole::AddCommand("cls", "Empties the console", clear);
  DevConsole::AddCommand("echo", "<text>", "Prints the text", &Echo);
  DevConsole::AddCommand("help", "Lists the commands, or those with a word in their name", &ListCommands);
  DevConsole::AddCommand("variables", "Lists the variables", &ListVariables);
  DevConsole::AddCommand("print", "<words>", "Prints the words", &Echo);
  DevConsole::AddCommand("quit", "Ends the game", [](const std::string&) { AppPlatform::Quit(); });
  DevConsole::AddCommand("trace.warning", "Prints the stack trace of the last warning",
                         printTrace(&ConsoleState::WarningTrace));
  DevConsole::AddCommand("trace.error", "Prints the stack trace of the last error",
                         printTrace(&ConsoleState::ErrorTrace));
  DevConsole::AddCommand("trace.exception", "Prints the stack trace of the last exception",
                         printTrace(&ConsoleState::ExceptionTrace));
}

bool IsInToggleCorner(float x, float y) {
  // On a screen of 1920 by 1080 this is x below 96 and y above 1026.
  return x < 0.05f * static_cast<float>(Screen::Width()) && y > 0.95f * static_cast<float>(Screen::Height());
}

bool IsToggleRequested() {
  // A back quote typed into another text field must not open the console, but an open console can
  // still be closed with it.
  const bool isTypedElsewhere = !console->IsVisible && TextFocus::IsEditingText();
  if (Input::GetKeyUp(KeyCode::BackQuote)) return !isTypedElsewhere;
  if (console->IsVisible && Input::GetKeyUp(KeyCode::Escape))
    return true;  // Escape also closes the console, for players who have opened it by accident
  // A touch and a held mouse button count in every frame. The rest time in HandleKeys limits them
  // to one toggle per 0.35 seconds.
  if (Input::TouchCount() > 0) return IsInToggleCorner(Input::GetTouch(0).Position.X, Input::GetTouch(0).Position.Y);
  if (Cursor::LockState == CursorLockMode::Locked) return false;  // a locked cursor has no valid position
  return Input::GetMouseButton(0) && IsInToggleCorner(Input::MousePosition().X, Input::MousePosition().Y);
}

void ToggleVisible() {
  // IsVisible changes only here, so that text entry, key bindings and menu navigation are switched
  // together with it.
  console->IsVisible = !console->IsVisible;
  // This also drops a back quote that the key press for closing may have typed, since the toggle
  // waits for the release of the key.
  if (console->IsVisible) console->InputLine.clear();
  console->IsVisible ? TextEntry::Begin(&console) : TextEntry::End(&console);
  InputBindings::ConsoleOpen() = TextFocus::IsTakenByConsole() = console->IsVisible;
  if (const auto system = EventSystem::Current()) system->SendNavigationEvents = !console->IsVisible;
}

/// Keeps key presses from the menu while the console is open, even if a click has selected a control there.
void KeepKeysFromMenu() {
  const auto system = EventSystem::Current();
  if (!console->IsVisible || !system) return;
  // Repeated in each frame, because ToggleVisible reaches only the event system that is current at
  // that moment.
  system->SendNavigationEvents = false;
  if (system->CurrentSelectedGameObject()) system->SetSelectedGameObject(nullptr);
}

void BrowseHistory() {
  const int step = Input::GetKeyDown(KeyCode::UpArrow) ? -1 : Input::GetKeyDown(KeyCode::DownArrow) ? 1 : 0;
  // With an empty history, the upper limit of the clamp below would be -1, under its lower limit.
  if (step == 0 || console->History.empty()) return;
  // With three lines and the cursor at 3, Up gives 2, the newest line. Further steps stop at 0 and
  // 2.
  console->HistoryCursor = std::clamp(console->HistoryCursor + step, 0, static_cast<int>(console->History.size()) - 1);
  console->InputLine = console->History[console->HistoryCursor];
}

/// Executes a typed line, and logs the exceptions of typing errors: an exception that escapes the frame would end the
/// game.
void ExecuteTyped(const std::string& line) {
  try {
    DevConsole::Execute(line);
  } catch (const FormatError& error) {
    // The warning comes back through OnLogMessage, so the player sees it in the console while
    // console.log is on.
    Debug::LogWarning(error.ToText());
  } catch (const OverflowError& error) {
    Debug::LogWarning(error.ToText());
  } catch (const IndexError& error) {
    Debug::LogWarning(error.ToText());
  }
}

void RemoveLastCharacter(std::string& line) {
  std::size_t last = 0;
  // Finds where the last character starts, since one character can take several bytes. In UTF-8,
  // "aé" has 3 bytes and `last` ends at 1, which leaves "a". An empty line stays empty.
  for (std::string_view rest = line; !rest.empty(); NextCharacter(rest)) last = line.size() - rest.size();
  line.resize(last);
}

void CompleteArgument(std::string& line) {
  for (std::string_view word : ArgumentWords) {
    for (std::size_t typed = 1; typed < word.size(); ++typed) {
      // The space makes sure that the whole last word is the beginning of the argument: "money.add
      // Pr" matches "Primary" and gets "imary". Case matters, and the first match wins.
      if (!line.ends_with(" " + std::string(word.substr(0, typed)))) continue;
      line += word.substr(typed);
      return;
    }
  }
}

void ShowInputLine() {
  console->InputLabel->Text = std::string(DevConsole::Prompt) + console->InputLine + (console->IsCaretOn ? "_" : "");
  console->BlinkCounter = (console->BlinkCounter + 1) % BlinkFrames;
  // Flips once in 8 frames, so a full blink takes 16 frames at any frame rate.
  if (console->BlinkCounter == 0) console->IsCaretOn = !console->IsCaretOn;
}

void ShowFrameRate() {
  const bool isShown = console->ShowStatus->Value;
  if (isShown) console->StatusLabel->Text = FormatText("{0} fps", 1 / Time::DeltaTime());
  // The label is a child of the console and moves with it, so its position is set again after
  // Slide in each frame.
  console->StatusLabel->GetTransform()->SetPosition(isShown ? StatusPosition : HiddenStatusPosition);
}

}  // namespace

void NameTable::Add(const Entry& entry) {
  // An existing entry is not replaced: the table stays as it was and the caller gets the
  // exception.
  if (!entries.emplace(entry->Name, entry).second)
    throw DuplicateKeyError("the console already has an entry " + entry->Name);
}

NameTable::Entry NameTable::Find(const std::string& name) const {
  const auto found = entries.find(name);
  return found == entries.end() ? nullptr : found->second;
}

NameTable::Entry NameTable::Nearest(const std::string& name) const {
  if (entries.empty()) return nullptr;
  const auto ceiling = entries.lower_bound(name);
  return ceiling == entries.end() ? entries.rbegin()->second : ceiling->second;
}

AnyConsoleVariable::AnyConsoleVariable(std::string name, std::string description) {
  Handler = &HandleLine;
  Name = std::move(name);
  Description = std::move(description);
}

void AnyConsoleVariable::HandleLine(const std::string& line) {
  const DevConsole::Words words = DevConsole::SplitVariableArgs(line);
  if (words.empty()) return;
  // The handler is static and gets only the line, so it finds its variable again by name. The cast
  // gives null for a command.
  const auto variable = std::dynamic_pointer_cast<AnyConsoleVariable>(console->AllNames.Find(words[0]));
  if (!variable) throw KeyNotFoundError("the console has no variable " + words[0]);
  // Only exactly two words set the value; with more, it is just printed.
  const bool sets = words.size() == 2;
  // ReadValue assigns only after a successful read, so an invalid word leaves the old value.
  if (sets && !variable->ReadValue(words[1])) throw FormatError(words[1] + " is not a value for " + words[0]);
  DevConsole::PrintLine(variable->Name + (sets ? " is now " : " is ") + variable->ValueText());
}

Ref<GameObject> DevConsole::Prefab() {
  return GameObject::Prefab("DevConsole", [](GameObject& object) {
    object.AddComponent<PersistentObjectMarker>();
    object.AddComponent<DevConsole>()->Font = Font::FromSystem(std::string(platform::Font::Monospace));
  });
}

void DevConsole::Awake() {
  DontDestroyOnLoad(GetGameObject());
  if (!Font) Debug::LogError("The console has no font", this);
  Init();
}

void DevConsole::Init() {
  // The labels are in the shared state, so a second console neither listens to the log again nor
  // adds the commands twice.
  if (console->InputLabel) return;
  Debug::LogMessageReceived().AddListener(&OnLogMessage);
  AddBuiltInCommands();
  console->ShowStatus = AddVariable("console.status", "Shows the frame rate", false);
  console->TallConsole = AddVariable("console.tall", "The console covers the whole screen", false);
  console->ToggleLocked = AddVariable("console.locked", "The console neither opens nor closes", false);
  console->EchoLog = AddVariable("console.log", "The console shows the log", true);
  BuildLabels();
}

void DevConsole::BuildLabels() {
  if (!Font) Debug::LogError("The console uses a font of the system", this);
  const Ref<platform::Font> font = Font ? Font : Font::FromSystem(std::string(platform::Font::Monospace));
  const auto addLabel = [&](std::string name, float height) {
    Ref<ViewportLabel> label = CreateLabelChild(*GetGameObject(), std::move(name))->GetComponent<ViewportLabel>();
    label->GetTransform()->SetLocalPosition({0, height, 0});
    label->Font = font;
    return label;
  };
  console->StatusLabel = addLabel("Status", 0);
  console->InputLabel = addLabel("Input", 0);
  for (int i = 0; i < LineCount; ++i) {
    console->LineLabels.push_back(addLabel("Line" + std::to_string(i), LinePitch * static_cast<float>(i + 1)));
  }
}

Ref<GameObject> DevConsole::CreateLabelChild(GameObject& parent, std::string name) {
  return parent.Child(std::move(name), [](GameObject& object) { object.AddComponent<ViewportLabel>(); });
}

void DevConsole::Update() {
  if (console->IsFirstUpdate) {
    // Tried again in each frame until the labels exist; nothing below may run without them.
    if (!console->StatusLabel || !console->InputLabel) return Debug::LogWarning("The console has no labels", this);
    console->IsFirstUpdate = false;
  }
  HandleKeys();
  KeepKeysFromMenu();
  // At 60 frames per second a step is about 0.042, so opening takes 24 frames.
  const float step = Time::DeltaTime() / SlideSeconds;
  console->OpenFraction = Mathf::Clamp01(console->OpenFraction + (console->IsVisible ? step : -step));
  // The lines stay on while the console slides out and go off when it is fully hidden.
  SetLinesShown(console->OpenFraction > 0);
  Slide();
  ShowInputLine();
  ShowFrameRate();
}

void DevConsole::OnGUI() {
  if (console->OpenFraction <= 0) return;
  // The color is shared by everything drawn this way, so the old one must come back.
  ScopeExit restore([before = *Gui::Color] { Gui::Color = before; });
  Gui::Color = SurfaceColor;
  const auto width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
  const float bottom = GetTransform()->Position().Y - LinePitch * ConsoleScale.Y * 1.5f;  // below the input line
  // Drawn from the top edge down. Open at 0.65, `bottom` is 0.6125 and the surface covers the
  // upper 0.3875 of the screen.
  Gui::DrawTexture({0, 0, width, height * (1 - bottom)}, Texture2D::White());
}

void DevConsole::SetLinesShown(bool shown) {
  // Before the early return, because console.status can change while the lines stay as they are.
  console->StatusLabel->SetEnabled(console->ShowStatus->Value);
  if (std::exchange(console->AreLinesShown, shown) == shown) return;
  console->InputLabel->SetEnabled(shown);
  for (const Ref<ViewportLabel>& label : console->LineLabels) label->SetEnabled(shown);
  // Needs the new AreLinesShown. It brings in the lines that were printed while the console was
  // hidden.
  RefreshLines();
}

void DevConsole::Slide() {
  const float s = console->OpenFraction;
  // Starts and ends slowly: 0.25 gives about 0.10, 0.5 gives 0.5 and 1 gives 1. Halfway to
  // OpenPosition the height is 0.875.
  const float eased = Mathf::Clamp01(s * s * s * (s * (6 * s - 15) + 10));
  const Vector3 open = console->TallConsole->Value ? TallPosition : OpenPosition;
  GetTransform()->SetPosition(HiddenPosition + (open - HiddenPosition) * eased);
  GetTransform()->SetLocalScale(ConsoleScale);
}

void DevConsole::HandleKeys() {
  // Counts at least 0.0166 seconds per frame, so the rest also ends when DeltaTime is 0, after 22
  // frames at the latest.
  console->ToggleTimer += std::max(Time::DeltaTime(), ShortestKeyFrame);
  // Typing waits for the rest time too, not only the next toggle.
  if (console->ToggleTimer < ToggleRestSeconds) return;
  if (IsToggleRequested()) {
    if (!console->ToggleLocked->Value) ToggleVisible();
    // Also restarted while the console is locked.
    console->ToggleTimer = 0;
    return;
  }
  if (!console->IsVisible) return;  // the keys belong to a chat line or a password
  BrowseHistory();
  ReadTyping();
}

void DevConsole::ReadTyping() {
  // A reference, because Complete and ExecuteTyped work on the same line in the middle of the
  // loop.
  std::string& line = console->InputLine;
  for (std::string_view typed = Input::InputString(); !typed.empty();) {
    switch (const char32_t character = NextCharacter(typed)) {
      case U'\b':
        RemoveLastCharacter(line);
        break;
      case U'\t':
        Complete();
        break;
      case U'\n':
      case U'\r':
        // The line is emptied before the command runs, so it is gone even if the handler throws.
        ExecuteTyped(std::exchange(line, {}));
        break;
      default:
        line += platform::ToText(character);
    }
  }
  // Covers a Tab key that gives no character. The search for the character prevents completing
  // twice for one press.
  if (Input::InputString().find('\t') == std::string::npos && Input::GetKeyDown(KeyCode::Tab)) Complete();
}

void DevConsole::Complete() {
  std::string& line = console->InputLine;
  const Words words = SplitWords(line);
  if (words.empty()) return;
  // Nearest gives null only for an empty table, and Init has added commands before any key is
  // read.
  std::string name = console->AllNames.Nearest(words[0])->Name;
  // Completes one part at a time: "bat" finds "battle.bots" and becomes "battle."; the next Tab
  // searches behind that dot and gives the full name.
  if (const std::size_t end = name.find(NameSeparator, words[0].size()); end != name.npos) name.resize(end + 1);
  // A line longer than the name already has arguments, so its last word is completed instead.
  if (name.size() < line.size()) {
    CompleteArgument(line);
  } else {
    line = name;
  }
}

void DevConsole::AddCommand(std::string name, std::string usage, std::string description, LineHandler handler) {
  // The first command of a name stays, so adding the same commands for each session changes
  // nothing.
  if (console->Commands.Find(name)) return;
  auto command = std::make_shared<ConsoleEntry>();
  command->Handler = std::move(handler);
  command->Name = std::move(name);
  command->Usage = std::move(usage);
  command->Description = std::move(description);
  console->AllNames.Add(command);  // before `Commands`, because a duplicate name throws
  console->Commands.Add(command);
}

void DevConsole::AddCommand(std::string name, std::string description, LineHandler handler) {
  AddCommand(std::move(name), "", std::move(description), std::move(handler));
}

void DevConsole::AddCommand(std::string name, LineHandler handler) {
  AddCommand(std::move(name), std::string(ConsoleEntry::NoDescription), std::move(handler));
}

void DevConsole::RemoveCommand(const std::string& name) {
  // Without this check, the name of a variable would be removed from AllNames but stay in
  // Variables.
  if (!console->Commands.Find(name)) return;
  console->Commands.Remove(name);
  console->AllNames.Remove(name);
}

bool DevConsole::Register(const std::shared_ptr<AnyConsoleVariable>& variable) {
  // The existing variable stays, and false tells the caller that the new one is not in the
  // console.
  if (console->Variables.Find(variable->Name)) {
    Debug::LogError("The console already has a variable " + variable->Name);
    return false;
  }
  console->AllNames.Add(variable);  // before `Variables`, because a duplicate name throws
  console->Variables.Add(variable);
  return true;
}

void DevConsole::RemoveVariable(const AnyConsoleVariable& variable) {
  // A copy, because the tables may hold the last references: removing the entry could destroy the
  // variable and its name.
  const std::string name = variable.Name;
  console->Variables.Remove(name);
  console->AllNames.Remove(name);
}

void DevConsole::Execute(const std::string& line) {
  // Printed first, so that the typed line stands above its results.
  PrintLine(std::string(Prompt) + line);
  const Words words = SplitWords(line);
  if (words.empty()) return;
  const NameTable::Entry entry = console->AllNames.Find(words[0]);
  if (!entry) return PrintLine("No command or variable is called " + words[0]);
  // Stored before the handler runs, so a line that fails can be recalled and corrected. Lines with
  // an unknown name are not stored.
  console->History.push_back(line);
  ResetHistoryCursor();
  entry->Handler(line);
}

// Each output line fills one label, so line breaks become spaces.
std::string DevConsole::Sanitize(std::string_view text) { return ReplaceAll(text, "\n", " "); }

void DevConsole::PrintLine(std::string_view text) {
  auto& output = console->Output;
  // At 1000 lines the oldest 500 go at once, so the costly removal from the front happens once in
  // 500 lines.
  if (std::ssize(output) >= 2 * KeptLines) output.erase(output.begin(), output.end() - KeptLines);
  output.push_back(Sanitize(text));
  ResetHistoryCursor();
  RefreshLines();
}

void DevConsole::PrintTrace(std::string_view trace) {
  std::vector<std::string> lines = SplitAt(trace, "\r\n");
  while (!lines.empty() && lines.back().empty()) lines.pop_back();
  for (std::size_t number = 1; number <= lines.size(); ++number) {
    // The second space keeps numbers below 10 aligned with those of two digits.
    PrintLine(std::to_string(number) + (number < 10 ? "  " : " ") + lines[number - 1]);
  }
}

void DevConsole::ClearOutput() {
  console->Output.clear();
  RefreshLines();
}

void DevConsole::OnLogMessage(const std::string& message, const std::string& trace, LogType type) {
  // The listener is added before the variables exist, hence the null check. With console.log off,
  // the traces are not updated either.
  if (!console->EchoLog || !console->EchoLog->Value) return;
  switch (type) {
    case LogType::Error:
      console->ErrorTrace = trace;
      return PrintLine("[error] " + message);
    case LogType::Assert:
      return PrintLine("[assert] " + message);
    case LogType::Warning:
      console->WarningTrace = trace;
      return PrintLine("[warning] " + message);
    case LogType::Exception:
      console->ExceptionTrace = trace;
      return PrintLine("[exception] " + message);
    default:
      return PrintLine("[log] " + message);
  }
}

DevConsole::Words DevConsole::SplitPieces(std::string_view line) { return SplitAt(line, " "); }

DevConsole::Words DevConsole::SplitWords(std::string_view line) {
  Words words = SplitPieces(line);
  // Extra spaces do not count as words here, so the first word is the name even after leading
  // spaces.
  std::erase(words, "");
  return words;
}

DevConsole::Words DevConsole::SplitArgs(std::string_view line, int expected) {
  Words words = SplitWords(line);
  // The name of the command is not an argument, so an empty line gives -1.
  const int given = static_cast<int>(words.size()) - 1;
  if (given < expected) PrintLine(FormatText("Arguments expected: {0}, given: {1}", expected, given));
  // Skips the name and the expected words: with 1 expected, "a b c d" reports c and d. The caller
  // still gets all words.
  if (given > expected) PrintIgnored(std::span(words).subspan(expected + 1));
  return words;
}

DevConsole::Words DevConsole::SplitVariableArgs(std::string_view line) {
  Words words = SplitWords(line);
  if (words.empty()) PrintLine("Enter the name of a variable");
  if (words.size() > 2) PrintIgnored(std::span(words).subspan(2));
  return words;
}

// Changes at the toggle, before the slide has finished.
bool DevConsole::IsOpen() { return console->IsVisible; }
const std::string& DevConsole::InputLine() { return console->InputLine; }
const std::vector<std::string>& DevConsole::Output() { return console->Output; }

}  // namespace game
