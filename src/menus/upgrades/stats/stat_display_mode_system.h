/*
 * Handles the two events that change how stats are shown. Each handler works out the new mode and
 * leaves it to `Store` to save it and update the tint and the label, so the three stay in step.
 */
#pragma once

#include "framework/node.h"
#include "framework/system.h"
#include "menus/upgrades/stats/stat_display_mode.h"
#include "ui/numbers/stat_value_label.h"

namespace game {

class StatDisplayModeSystem : public EntityLookup {
 public:
  struct TintNode : Node {
    Has<TwoColourTint> Tint;
  };
  struct LabelNode : Node {
    Has<StatValueLabel> Label;
  };

  StatDisplayModeSystem();
  void Reset(StatDisplayModeResetEvent& event, TintNode& tint, Self<LabelNode> label);
  void Toggle(StatDisplayModeToggleEvent& event, TintNode& tint, Self<LabelNode> label);

 private:
  static void Store(bool detailed, TintNode& tint, LabelNode& label);
};

}  // namespace game
