#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/core/ref.h"
#include "platform/ui/text.h"

namespace platform {
class Text;
}

namespace game {

/// Shows the text of its object in capitals.
class UpperCaseLabel : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Awake() override { Apply(); }
  void Apply();
};

/// Fourteen labels in capitals.
class UpperCaseTextPanel : public Behaviour {
 public:
  std::vector<Ref<Text>> Labels;
  FIELDS(Behaviour, Labels)
  void SetText(int label, std::string_view text);  // from 1 on
};

}  // namespace game
