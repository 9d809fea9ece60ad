#pragma once

#include "framework/entity.h"
#include "platform/ui/interface_of.h"
#include "services/util/small_values.h"

namespace game {

// Plain values that panels keep, or hand to each other.

struct ColourPairRecord {
  std::array<Color, 2> Colours;
};

struct CounterLimit {
  std::int32_t Limit = 1000;
};

struct DefaultOnFlag : Behaviour {
  bool IsOn = true;
  FIELDS(Behaviour, IsOn)
};

/// What a step of a tutorial points at.
struct MenuTargetRecord {
  Ref<GameObject> Target, Frame;
  std::int32_t Index = 0;
};

struct FixedNameProvider {
  static constexpr std::string_view Name = "Menu";
};

struct KeyedEntry {
  SortKeyed SortKey;

  int CompareTo(const KeyedEntry& other) const { return SortKey.CompareTo(other.SortKey); }
};

struct IdMessageError : std::runtime_error {
  explicit IdMessageError(EntityId id) : std::runtime_error(FormatText("nothing is known of the id {0}", id)) {}
};

}  // namespace game
