#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class FillBar;

struct LevelThresholds {
  static std::int32_t ThresholdAt(const std::vector<std::int32_t>& table, int index) { return At(table, index); }
  /// Returns the thresholds without a leading 0, because users already start at level 1.
  static std::span<const std::int32_t> ToReach(const std::vector<std::int32_t>& table) {
    return std::span(table).subspan(table.size() > 1 && table[0] == 0 ? 1 : 0);
  }
  /// Returns the lowest number of points that belongs to a level.
  static std::int32_t StartOf(const std::vector<std::int32_t>& table, int index) {
    return index == 0 ? 0 : WrapAdd(At(table, index - 1), 1);
  }
};

/// Shows the user's points, and the points needed for the next level.
class ProgressTextView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

/// Shows the level of the user.
class LevelTextView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

/// Shows the user's progress within the current level.
class ProgressFillView : public Behaviour, public IComponent {
 public:
  Ref<FillBar> Bar;
  FIELDS(Behaviour, Bar)

  void SetFill(float value);
};

struct EntryEventSendEntityIdEvent : EcsEvent {};  // sent by the button of an entry

/// To the user, and forwarded to the server: the id of the entry that the player clicked.
struct EntityIdEvent : EcsEvent, SharedMarker {
  game::EntityId EntityId = 0;
  FIELDS(EcsEvent, EntityId)
};

struct EntryListStats {
  /// Returns the id with the highest value, from pairs of id and value. Of equal values, the last one counts.
  template <class Pairs>
  static EntityId Aggregate(const Pairs& pairs) {
    auto best = std::begin(pairs);
    if (best == std::end(pairs)) throw InvalidOperationError("an empty list has no top entry");
    auto valueOf = [](const auto& pair) {
      const auto& [id, value] = pair;
      return value;
    };
    for (auto pair = best; pair != std::end(pairs); ++pair) {
      if (valueOf(*pair) >= valueOf(*best)) best = pair;
    }
    const auto& [id, value] = *best;
    return id;
  }
};

}  // namespace game
