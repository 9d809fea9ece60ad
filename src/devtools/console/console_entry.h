#pragma once

#include "framework/framework.h"

namespace game {

/// What the first word of a console line names.
struct ConsoleEntry {
  using LineHandler = std::function<void(const std::string& line)>;
  static constexpr std::string_view NoDescription = "(no description)";

  virtual ~ConsoleEntry() = default;

  LineHandler Handler;  // gets the whole line
  std::string Name;
  std::string Usage;  // its arguments
  std::string Description{NoDescription};
};

/// A console variable of any type: its name alone shows the value, its name and one word set it.
class AnyConsoleVariable : public ConsoleEntry {
 public:
  AnyConsoleVariable(std::string name, std::string description);
  static void HandleLine(const std::string& line);

 private:
  virtual bool ReadValue(const std::string& word) = 0;  // false leaves it as it was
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

/// Entries in the order of their names.
class NameTable {
 public:
  using Entry = std::shared_ptr<ConsoleEntry>;

  void Add(const Entry& entry);  // DuplicateKeyError
  void Remove(const std::string& name) { entries.erase(name); }
  Entry Find(const std::string& name) const;     // none for an unknown name
  Entry Nearest(const std::string& name) const;  // the first that does not come before it, else the last of all

  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }

 private:
  std::map<std::string, Entry> entries;
};

}  // namespace game
