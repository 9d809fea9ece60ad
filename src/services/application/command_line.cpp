/*
 * Looks up values in the program's arguments by their beginning, and builds arguments for another
 * command line from chosen keys. The other lookups of values rest on TryGetValue, so the first
 * match wins for them all.
 */
#include "services/application/command_line.h"

#include <algorithm>

#include "platform/machine/application.h"

namespace game {

CommandLineArgs CommandLineArgs::OfProcess() { return CommandLineArgs(Application::Arguments()); }

bool CommandLineArgs::TryGetValue(std::string_view key, std::string& value) const {
  value.clear();
  for (const std::string& argument : Args) {
    // For the key "size", "size=512" gives "512"; "size" and "size=" are found with an empty
    // value.
    if (!argument.starts_with(key)) continue;
    // Skips the separator, which can be any character.
    if (argument.size() > key.size() + 1) value = argument.substr(key.size() + 1);
    return true;
  }
  return false;
}

bool CommandLineArgs::Has(std::string_view key) const {
  return std::any_of(Args.begin(), Args.end(), [&](const std::string& argument) { return argument.starts_with(key); });
}

std::string CommandLineArgs::GetValueOrDefault(std::string_view key, std::string_view fallback) const {
  std::string value;
  // The fallback stands in for a missing key only, not for an empty value.
  return TryGetValue(key, value) ? value : std::string(fallback);
}

std::string CommandLineArgs::GetRequired(std::string_view key) const {
  std::string value;
  if (!TryGetValue(key, value)) throw MissingArgumentException(std::string(key));
  return value;
}

std::vector<std::string> CommandLineArgs::GetList(std::string_view key) const {
  std::vector<std::string> parts(1);
  // Empty parts are kept: "a,,b" gives three, and an empty value gives one empty part.
  for (char c : GetRequired(key)) c == ',' ? parts.emplace_back() : parts.back() += c;
  return parts;
}

std::vector<std::string> CommandLineArgs::BuildArguments(Keys keys) const {
  std::vector<std::string> arguments;
  for (std::string_view key : keys) {
    std::string value;
    // Missing keys are left out, and any separator becomes "=": "size:512" turns into "size=512".
    if (TryGetValue(key, value)) arguments.push_back(std::string(key) + (value.empty() ? "" : "=" + value));
  }
  return arguments;
}

std::string CommandLineArgs::BuildArgumentString(Keys keys) const {
  std::string text;
  for (const std::string& argument : BuildArguments(keys)) text += argument + ' ';
  return Trim(text);
}

}  // namespace game
