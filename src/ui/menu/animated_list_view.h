#pragma once

#include "framework/framework.h"

namespace platform {
class Animator;
}  // namespace platform

namespace game {

/// Shows a list in front of the screen. A modal list can be closed with the back action and dims the screens behind it.
class AnimatedListView : public Behaviour {
 public:
  Ref<GameObject> Content;
  FIELDS(Behaviour, Content)

  std::vector<Ref<Animator>> DimmedAnimators;
  /// If set, `Close` calls this function once. The function must then release the back action and end the dimming.
  std::function<void()> CloseCallback;
  bool Modal = false;
  bool Alternate = false;  // shows the alternate entry where two entries have the same key

  void Show(std::vector<Ref<Animator>> animators = {});
  virtual void Close();

  void Update() override;

 private:
  /// Whether the list was in front in the previous frame. A key that closes a window must not also close the list.
  bool isInFront = false;
};

}  // namespace game
