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

/// Shows several texts in capitals.
class UpperCaseTextPanel : public Behaviour {
 public:
  std::vector<Ref<Text>> Labels;
  FIELDS(Behaviour, Labels)
  void SetText(int label, std::string_view text);  // the first label is 1
};

}  // namespace game
