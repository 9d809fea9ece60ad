#pragma once

#include "menus/upgrades/stats/stat_display_mode.h"
#include "ui/numbers/stat_value_label.h"

namespace game {

// To the entity of a tint.
struct StatDisplayModeResetEvent : EcsEvent {};
struct StatDisplayModeToggleEvent : EcsEvent {};

/// Remembers whether stats are shown in detail.
class StatDisplayModeSystem : public EntityLookup {
 public:
  static constexpr std::string_view StatDisplayModeKey = "stats.detailed";

  struct TintNode : Node {
    Has<TwoColourTint> Tint;
  };
  struct LabelNode : Node {
    Has<StatValueLabel> Label;
  };

  StatDisplayModeSystem();
  static bool IsDetailed();
  void Reset(StatDisplayModeResetEvent& event, TintNode& tint, Self<LabelNode> label);
  void Toggle(StatDisplayModeToggleEvent& event, TintNode& tint, Self<LabelNode> label);

  static void BuildSwitch(GameObject& object);  // a stat with the buttons that change the mode

 private:
  static void Store(bool detailed, TintNode& tint, LabelNode& label);
};

}  // namespace game
