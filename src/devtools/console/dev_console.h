#pragma once

#include "devtools/console/console_entry.h"
#include "platform/ui/gui.h"

namespace game {

/// The text console that drops from the top of the screen: runs commands, and shows the log. There is one for the whole
/// run; this behaviour drives it.
class DevConsole : public Behaviour, public GuiListener {
 public:
  static constexpr int LineCount = 120;  // that are shown
  static constexpr std::string_view Prompt = "> ";
  using LineHandler = ConsoleEntry::LineHandler;
  using Words = std::vector<std::string>;

  Ref<platform::Font> Font;
  FIELDS(Behaviour, Font)

  static Ref<GameObject> Prefab();

  void Awake() override;
  void Update() override;
  void OnGUI() override;  // the surface behind its lines

  // A second command of a name is ignored, a second variable is a logged error and gives none. The name of an entry of
  // the other kind is a DuplicateKeyError.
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

  static void Execute(const std::string& line);  // as if it was typed
  static void PrintLine(std::string_view text);
  static void PrintTrace(std::string_view trace);
  static void ClearOutput();

  static Words SplitWords(std::string_view line);
  static Words SplitPieces(std::string_view line);              // two blanks in a row have an empty one between them
  static Words SplitArgs(std::string_view line, int expected);  // says so when there are too few or too many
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

/// In the game's scene: what the console is made from.
class ConsolePrefabHolder : public Behaviour {
 public:
  Ref<GameObject> ConsolePrefab;
  FIELDS(Behaviour, ConsolePrefab)
};

}  // namespace game
