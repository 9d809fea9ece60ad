#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}

namespace game {

/// Marks the label beside a `LabelPairLayout`.
class CompanionLabel : public Behaviour {
 public:
  FIELDS(Behaviour)
};

/// Centres its label and a companion side by side, or each alone while the other is empty.
class LabelPairLayout : public Behaviour {
 public:
  static constexpr float Gap = 24;

  Ref<Text> Label;
  FIELDS(Behaviour, Label)
  Ref<Text> Companion;

  void FindCompanion();
  void UpdateLayout();
  void Clear();

  void Start() override { FindCompanion(); }
  void Update() override { UpdateLayout(); }
};

}  // namespace game
