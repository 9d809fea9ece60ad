#pragma once

// Plain records that views keep.

#include "framework/framework.h"
#include "platform/core/boxed.h"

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

/// Ordered by its key alone.
struct KeyedValue {
  std::string Key;
  Boxed Value;

  bool operator==(const KeyedValue&) const = default;
  int CompareTo(const KeyedValue& other) const { return CompareOrdinal(Key, other.Key); }
};

struct FloatTriple {
  float First = 0, Second = 0, Third = 0;
  RECORD(First, Second, Third)
};

struct DisplayAreaRecord {
  Rect Area;
  Boxed Subject;
  std::int32_t Number = 0;
  bool IsShown = false, IsMarked = false;

  std::string ToText() const { return FormatText("{0} {1} {2} {3} {4}", Area, Subject, Number, IsShown, IsMarked); }
};

}  // namespace game

template <>
struct std::hash<game::KeyedValue> {
  std::size_t operator()(const game::KeyedValue& pair) const {
    return std::hash<std::string>()(pair.Key) * 397 ^ pair.Value.Hash();
  }
};
