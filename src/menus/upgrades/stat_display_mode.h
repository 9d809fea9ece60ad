#pragma once

#include "framework/system.h"

namespace platform {
class Graphic;
class Text;
}  // namespace platform

namespace game {

/// A stat in detail, or without what stands in brackets.
class StatValueLabel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view ValuePlaceholder = "{value}", SecondPlaceholder = "{second}";

  Ref<platform::Text> Text;
  std::string Template, SecondText, ValueText;
  bool Detailed = false;
  FIELDS(Behaviour, Text, Template, SecondText, ValueText, Detailed)

  void SetText(std::string_view text);
  void Refresh(bool detailed);
};

class TwoColourTint : public Behaviour, public IComponent {
 public:
  Ref<platform::Graphic> Graphic;
  Color OffColour = Color::Gray, OnColour = Color::White;
  FIELDS(Behaviour, Graphic, OffColour, OnColour)

  void SetOn(bool on);
};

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
