#pragma once

#include "framework/framework.h"

namespace game {

/// Holds several tables of texts. `Get` chooses a table by its index.
struct KeyedTextTables {
  std::vector<OrderedMap<std::string, std::string>> Tables;
  RECORD(Tables)

  std::string Get(std::string_view key, std::uint8_t table) const {  // empty for an unknown key
    auto* text = At(Tables, table).Find(key);
    return text ? ReplaceAll(*text, "\\n", "\n") : "";
  }
};

}  // namespace game
