#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}

namespace game {

/// Marks the label next to a `LabelPairLayout`.
class CompanionLabel : public Behaviour {
 public:
  FIELDS(Behaviour)
};

/// Centres its label and a companion next to each other, or one of them alone if the other is empty.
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
