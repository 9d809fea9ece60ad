/*
 * Reads a text by key from the main table and, if the key has no value there, from the server
 * table when that exists. The entry must be a mapping, whose first value is the text. A missing
 * entry, an empty mapping or a first value without content gives an empty string, while an entry
 * of another type throws InvalidCastError.
 */
#include "ui/text/localization.h"

#include "framework/needs/config.h"

namespace game {

static constexpr std::string_view ServerTable = "localization/server";  // used for keys that are missing in `TableName`

std::string Localization::Get(std::string_view key) {
  ConfigValue value = Provider->GetConfig(TableName)->TryGetEntries(key);
  if (std::holds_alternative<std::monostate>(value) && Provider->HasConfig(ServerTable))
    value = Provider->GetConfig(ServerTable)->TryGetEntries(key);
  if (std::holds_alternative<std::monostate>(value)) return {};
  ConfigMap* texts = value.Map();
  if (!texts) throw InvalidCastError("the texts of the key " + std::string(key) + " are not a mapping");
  if (texts->empty()) return {};
  const ConfigValue& first = texts->begin()->second;
  if (std::holds_alternative<std::monostate>(first)) return {};
  if (!first.Text()) throw InvalidCastError("the value of the key " + std::string(key) + " is not a text");
  return *first.Text();
}

std::string LocalizedKey::Text() const { return ReplaceAll(Localization::Get(Key), "\\n", "\n"); }

}  // namespace game
