#pragma once

#include "devtools/console/console_entry.h"
#include "platform/ui/gui.h"

namespace game {

/// Runs commands and shows the log, in a text console that slides down from the top of the screen. The console's state
/// is shared by all instances.
class DevConsole : public Behaviour, public GuiListener {
 public:
  static constexpr int LineCount = 120;  // number of visible lines
  static constexpr std::string_view Prompt = "> ";
  using LineHandler = ConsoleEntry::LineHandler;
  using Words = std::vector<std::string>;

  Ref<platform::Font> Font;
  FIELDS(Behaviour, Font)

  static Ref<GameObject> Prefab();

  void Awake() override;
  void Update() override;
  void OnGUI() override;  // draws the background

  // A second command with the same name is ignored. A second variable with the same name is logged as an error and
  // returns null. A command and a variable with the same name throw DuplicateKeyError.
  static void AddCommand(std::string name, std::string usage, std::string description, LineHandler handler);
  static void AddCommand(std::string name, std::string description, LineHandler handler);
  static void AddCommand(std::string name, LineHandler handler);
  static void RemoveCommand(const std::string& name);
  template <class T>
  static std::shared_ptr<ConsoleVariable<T>> AddVariable(std::string name, std::string description = {}, T value = {}) {
    auto variable = std::make_shared<ConsoleVariable<T>>(std::move(name), std::move(description), std::move(value));
    return Register(variable) ? variable : nullptr;
  }
  static void RemoveVariable(const AnyConsoleVariable& variable);

  static void Execute(const std::string& line);  // as if the line was typed
  static void PrintLine(std::string_view text);
  static void PrintTrace(std::string_view trace);
  static void ClearOutput();

  static Words SplitWords(std::string_view line);
  static Words SplitPieces(std::string_view line);              // keeps an empty piece between two spaces in a row
  static Words SplitArgs(std::string_view line, int expected);  // prints a message if there are too few or too many
  static Words SplitVariableArgs(std::string_view line);

  static bool IsOpen();
  static const std::string& InputLine();
  static const std::vector<std::string>& Output();
  static Ref<GameObject> CreateLabelChild(GameObject& parent, std::string name);

 private:
  static bool Register(const std::shared_ptr<AnyConsoleVariable>& variable);
  static void OnLogMessage(const std::string& message, const std::string& trace, LogType type);
  static std::string Sanitize(std::string_view text);
  static void HandleKeys();
  static void ReadTyping();
  static void Complete();
  static void SetLinesShown(bool shown);

  void Init();
  void BuildLabels();
  void Slide();
};

/// In the game's scene: provides the prefab of the console.
class ConsolePrefabHolder : public Behaviour {
 public:
  Ref<GameObject> ConsolePrefab;
  FIELDS(Behaviour, ConsolePrefab)
};

}  // namespace game
