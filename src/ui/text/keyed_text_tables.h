#pragma once

#include "framework/framework.h"

namespace game {

/// Tables of texts, one of which is chosen by its number.
struct KeyedTextTables {
  std::vector<OrderedMap<std::string, std::string>> Tables;
  RECORD(Tables)

  std::string Get(std::string_view key, std::uint8_t table) const {  // empty for an unknown key
    auto* text = At(Tables, table).Find(key);
    return text ? ReplaceAll(*text, "\\n", "\n") : "";
  }
};

}  // namespace game
