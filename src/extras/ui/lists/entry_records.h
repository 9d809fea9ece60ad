#pragma once

// Data that lists keep about their entries, and comparisons of this data.

#include "framework/entity.h"
#include "framework/framework.h"
#include "platform/core/boxed.h"

namespace game {

/// The data that a list shows for an entry.
struct EntryRecord {
  std::int64_t Date = 0;  // in ticks of 100 ns since the start of the year 1
  Boxed Value1, Value2, Value3, Value4, Value5, Value6, Value7;
  bool IsMarked = false;
  Boxed Value8, Value9;
  std::int32_t Number = 0;

  std::string ToText() const {  // writes all values except the seventh
    return FormatText("{0}: {1} {2} {3} {4} {5} {6} [{7}] {8} {9} ({10})", FormatDate(Date, "yyyy-MM-dd HH:mm:ss"),
                      Value1, Value2, Value3, Value4, Value5, Value6, IsMarked, Value8, Value9, Number);
  }
};

/// A key with a value. `CompareTo` compares only the keys, `==` compares the values too.
struct KeyedValue {
  std::string Key;
  Boxed Value;

  bool operator==(const KeyedValue&) const = default;
  int CompareTo(const KeyedValue& other) const { return CompareOrdinal(Key, other.Key); }
};

struct DisplayAreaRecord {
  Rect Area;
  Boxed Subject;
  std::int32_t Number = 0;
  bool IsShown = false, IsMarked = false;

  std::string ToText() const { return FormatText("{0} {1} {2} {3} {4}", Area, Subject, Number, IsShown, IsMarked); }
};

/// Distinguishes two kinds of rows: returns 0 or 1, or -1 for odd negative ids.
inline int EntityParity(const IEntity& entity) { return static_cast<int>(entity.Id() % 2); }

struct ArrayExt {
  static bool IsNotEmpty(const auto& array) { return std::size(array) > 0; }
};

}  // namespace game

template <>
struct std::hash<game::KeyedValue> {
  std::size_t operator()(const game::KeyedValue& pair) const {
    return std::hash<std::string>()(pair.Key) * 397 ^ pair.Value.Hash();
  }
};
