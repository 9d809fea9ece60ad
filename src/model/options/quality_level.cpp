/*
 * Holds the table of quality levels and compares it with the engine's list, so that Value can
 * serve as the engine's index.
 */
#include "model/options/quality_level.h"

#include "platform/machine/machine.h"

namespace game {

// Initialized at compile time, so static initializers in other files can already use it.
constinit const std::array<QualityLevel, 6> QualityLevel::All{
    {{"Lowest", 0}, {"Low", 1}, {"Medium", 2}, {"High", 3}, {"Higher", 4}, {"Highest", 5}}};

const QualityLevel& QualityLevel::FromName(std::string_view name) {
  const std::string wanted = ToLower(name);
  for (const QualityLevel& level : All) {
    if (ToLower(level.Name) == wanted) return level;
  }
  throw ArgumentError(FormatText("unknown quality level \"{0}\"", wanted));
}

void QualityLevel::ValidateEngineNames() {
  const std::vector<std::string> names = QualitySettings::Names();
  for (std::ptrdiff_t i = 0; i < std::ssize(names); ++i) {
    const QualityLevel& level = At(All, i);
    // Position counts as well as name: "Medium" at index 1 throws, because Low belongs there.
    if (level.Name == names[i] && level.Value == i) continue;
    throw Error(FormatText("the engine's list of quality levels does not have {0} at {1}", level.Name, level.Value));
  }
}

}  // namespace game
