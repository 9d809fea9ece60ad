#include "platform/machine/preferences.h"

#include <chrono>
#include <map>
#include <thread>
#include <variant>

#include "platform/machine/files.h"
#include "platform/machine/frame_steps.h"

namespace platform {
namespace {

using Value = std::variant<int, float, std::string>;
using Table = std::map<std::string, Value, std::less<>>;

struct PreferencesState {
  Table Values;
  std::filesystem::path File;  // empty in most tests, which save nothing

  // Changes since the last save. Only these are written, because other programs may have changed other values in the
  // file.
  std::map<std::string, std::optional<Value>, std::less<>> Changes;  // null: the key was deleted
  bool IsCleared = false;
  bool IsNew = false;  // changed since the last attempt to save
  bool HasWarned = false;
};
PerRun<PreferencesState> state;

/// Escapes the characters that would break a line of the file.
std::string Escaped(std::string_view text) {
  std::string escaped;
  for (char c : text) {
    constexpr std::string_view special = "\\\t\n\r", letters = "\\tnr";
    if (auto at = special.find(c); at != special.npos) {
      escaped += '\\';
      c = letters[at];
    }
    escaped += c;
  }
  return escaped;
}

std::string Unescaped(std::string_view text) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    constexpr std::string_view special = "\\\t\n\r", letters = "\\tnr";
    auto at = text[i] == '\\' && i + 1 < text.size() ? letters.find(text[i + 1]) : letters.npos;
    plain += at == letters.npos ? text[i] : special[at];
    if (at != letters.npos) ++i;
  }
  return plain;
}

constexpr std::string_view types[] = {"int", "float", "text"};

/// Returns the contents of the file: a line "type<tab>key<tab>value" for each value.
std::string ToLines(const Table& values) {
  std::string lines;
  for (auto& [key, value] : values) {
    std::string text = std::visit([](auto& content) { return ToText(content); }, value);
    lines += std::string(types[value.index()]) + '\t' + Escaped(key) + '\t' + Escaped(text) + '\n';
  }
  return lines;
}

bool ReadLine(std::string_view line, Table& values) {
  std::size_t first = line.find('\t'), second = line.find('\t', first + 1);
  if (first == line.npos || second == line.npos) return false;
  std::string_view type = line.substr(0, first);
  std::string key = Unescaped(line.substr(first + 1, second - first - 1)), text = Unescaped(line.substr(second + 1));
  int number;
  float fraction;
  if (type == types[0] && TryParseInt32(text, number)) return values[key] = number, true;
  if (type == types[1] && TryParseFloat(text, fraction)) return values[key] = fraction, true;
  if (type == types[2]) return values[key] = text, true;
  return false;
}

Table ReadTable(const std::filesystem::path& file) {
  Table values;
  if (!File::Exists(file)) return values;
  auto bytes = File::ReadAllBytes(file);
  std::string_view rest(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  for (int number = 1; !rest.empty(); ++number) {
    std::string_view line = rest.substr(0, rest.find('\n'));
    if (!ReadLine(line, values))  // without the line, which can contain the saved sign-in
      Debug::LogWarning(FormatText("Line {0} of {1} is unreadable and ignored", number, file.string()));
    rest.remove_prefix(std::min(line.size() + 1, rest.size()));
  }
  return values;
}

/// Locks the file for other programs. Throws FileInUseError if another program keeps its lock for longer than
/// `patience`.
FileStream LockOut(const std::filesystem::path& file, std::chrono::milliseconds patience) {
  auto lock = file;
  lock += ".lock";
  for (auto end = std::chrono::steady_clock::now() + patience;;) {
    try {
      return File::Open(lock, FileMode::OpenOrCreate, FileShare::None);
    } catch (const FileInUseError&) {
      if (std::chrono::steady_clock::now() >= end) throw;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
}

/// Lets only this user read the file, because it can contain a saved sign-in. Errors are ignored: some file systems
/// have no permissions.
void HideFromOthers(const std::filesystem::path& file) {
  using std::filesystem::perms;
  std::error_code ignored;
  std::filesystem::permissions(file, perms::owner_read | perms::owner_write, ignored);
}

void Write(std::chrono::milliseconds patience) {
  PreferencesState& own = *state;
  if (own.File.empty() || (own.Changes.empty() && !own.IsCleared)) return;
  own.IsNew = false;  // after a failure, do not try again in every frame
  Directory::Create(own.File.parent_path());
  FileStream lock;
  try {
    lock = LockOut(own.File, patience);
  } catch (const FileInUseError&) {
    own.IsNew = true;  // the file was locked: try again in the next frame
    throw;
  }
  for (auto& left : Directory::Files(own.File.parent_path(), own.File.filename().string() + ".*.new")) {
    File::Delete(left);  // left by a program that was killed while writing
  }
  if (!File::Exists(own.File)) File::Open(own.File, FileMode::CreateNew);
  HideFromOthers(own.File);
  Table values = own.IsCleared ? Table() : ReadTable(own.File);
  for (auto& [key, value] : own.Changes) {
    value ? void(values[key] = *value) : void(values.erase(key));
  }
  File::WriteAllText(own.File, ToLines(values));
  own.Values = std::move(values);
  own.Changes.clear();
  own.IsCleared = false;
}

/// Saves the preferences. After a failure, logs a warning, and the game continues.
void TryToWrite(std::chrono::milliseconds patience) {
  auto warn = [](const Error& error) {
    if (std::exchange(state->HasWarned, true)) return;
    Debug::LogWarning(FormatText("Cannot save the preferences: {0}", error.Message()));
  };
  try {
    Write(patience);
  } catch (const FileInUseError&) {  // the next frame tries again
  } catch (const IoError& error) {
    warn(error);
  } catch (const AccessDeniedError& error) {
    warn(error);
  }
}

void Set(std::string_view key, std::optional<Value> value) {
  PreferencesState& own = *state;
  auto found = own.Values.find(key);
  if (value ? found != own.Values.end() && found->second == *value : found == own.Values.end()) return;
  value ? void(own.Values[std::string(key)] = *value) : void(own.Values.erase(found));
  own.Changes[std::string(key)] = std::move(value);
  own.IsNew = true;
}

template <class T>
T Get(std::string_view key, T fallback) {
  auto found = state->Values.find(key);
  if (found == state->Values.end()) return fallback;
  const T* value = std::get_if<T>(&found->second);
  return value ? *value : fallback;
}

}  // namespace

void MachineParts::LoadPreferences(const std::filesystem::path& file) {
  state->File = file;
  if (File::Exists(file)) HideFromOthers(file);
  Guarded({}, [&] { state->Values = ReadTable(file); });
}

void MachineSteps::SavePreferences() {
  if (!state->IsNew) return;
  Guarded({}, [] { TryToWrite(std::chrono::milliseconds(0)); });
}

bool PlayerPrefs::HasKey(std::string_view key) { return state->Values.contains(key); }
int PlayerPrefs::GetInt(std::string_view key, int fallback) { return Get(key, fallback); }
void PlayerPrefs::SetInt(std::string_view key, int value) { Set(key, value); }
float PlayerPrefs::GetFloat(std::string_view key, float fallback) { return Get(key, fallback); }
void PlayerPrefs::SetFloat(std::string_view key, float value) { Set(key, value); }
std::string PlayerPrefs::GetString(std::string_view key, std::string_view fallback) {
  return Get(key, std::string(fallback));
}
void PlayerPrefs::SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
void PlayerPrefs::DeleteKey(std::string_view key) { Set(key, std::nullopt); }
void PlayerPrefs::DeleteAll() {
  state->Values.clear();
  state->Changes.clear();
  state->IsCleared = state->IsNew = true;
}
void PlayerPrefs::Save() {
  Guarded({}, [] { TryToWrite(std::chrono::seconds(1)); });
}

}  // namespace platform
