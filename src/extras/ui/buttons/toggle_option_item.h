#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// An option, selected by the toggle on the same object.
class ToggleOptionItem : public Behaviour {
 public:
  struct Choice {
    std::int64_t Value = 0;
    std::string Label;
  };
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
  std::function<void(const Choice&)> OnChosen;
  Choice Option;

  void Setup(Choice option);
  void OnToggleChanged(bool on);
  void Start() override { Bind(); }

 private:
  void Bind();
};

}  // namespace game
