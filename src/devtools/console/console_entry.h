#pragma once

#include "framework/framework.h"

namespace game {

/// Describes a command or a variable of the console.
struct ConsoleEntry {
  using LineHandler = std::function<void(const std::string& line)>;
  static constexpr std::string_view NoDescription = "(no description)";

  virtual ~ConsoleEntry() = default;

  LineHandler Handler;  // receives the whole line
  std::string Name;
  std::string Usage;  // the arguments, such as "<user> <name>"
  std::string Description{NoDescription};
};

/// Base of console variables of any type. A line with only the name prints the value; a second word sets it.
class AnyConsoleVariable : public ConsoleEntry {
 public:
  AnyConsoleVariable(std::string name, std::string description);
  static void HandleLine(const std::string& line);

 private:
  virtual bool ReadValue(const std::string& word) = 0;  // false if the word is not a valid value
  virtual std::string ValueText() const = 0;
};

template <class T>
class ConsoleVariable final : public AnyConsoleVariable {
 public:
  explicit ConsoleVariable(std::string name, std::string description = {}, T value = {})
      : AnyConsoleVariable(std::move(name), std::move(description)), Value(std::move(value)) {}

  T Value;

 private:
  bool ReadValue(const std::string& word) override {
    T read{};
    if (!KindOf<T>.ReadText(&read, word)) return false;
    Value = std::move(read);
    return true;
  }
  std::string ValueText() const override { return platform::ToText(Value); }
};

/// Holds commands and variables, sorted by name.
class NameTable {
 public:
  using Entry = std::shared_ptr<ConsoleEntry>;

  void Add(const Entry& entry);  // throws DuplicateKeyError
  void Remove(const std::string& name) { entries.erase(name); }
  Entry Find(const std::string& name) const;  // null for an unknown name
  // The first entry at or after `name` in the alphabet, else the last entry.
  Entry Nearest(const std::string& name) const;

  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }

 private:
  std::map<std::string, Entry> entries;
};

}  // namespace game
