#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class RectTransform;
class Text;
}  // namespace platform

namespace game {

class FillBar;

struct LevelThresholds {
  static std::int32_t ThresholdAt(const std::vector<std::int32_t>& table, int index) { return At(table, index); }
  /// A user begins at level 1, so a 0 at the front of his table is no level that he has reached.
  static std::span<const std::int32_t> ToReach(const std::vector<std::int32_t>& table) {
    return std::span(table).subspan(table.size() > 1 && table[0] == 0 ? 1 : 0);
  }
  /// The first value that belongs to a level.
  static std::int32_t StartOf(const std::vector<std::int32_t>& table, int index) {
    return index == 0 ? 0 : WrapAdd(At(table, index - 1), 1);
  }
};

/// Shows the points of the user, and those of the next level.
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

/// Shows how far the user is in his level.
class ProgressFillView : public Behaviour, public IComponent {
 public:
  Ref<FillBar> Bar;
  Ref<RectTransform> Earlier;  // optional: stands for the points of earlier levels, left of the bar
  FIELDS(Behaviour, Bar, Earlier)

  void SetFill(float value);
  void SetStart(float share);  // of the points that the next level needs: where the level began
};

struct EntryEventSendEntityIdEvent : EcsEvent {};  // from the button of an entry

/// To the user, and so to the server: the entry that he has clicked.
struct EntityIdEvent : EcsEvent, SharedMarker {
  game::EntityId EntityId = 0;
  FIELDS(EcsEvent, EntityId)
};

struct EntryListStats {
  /// The id with the highest value, of equal ones the last, from pairs of id and value.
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
