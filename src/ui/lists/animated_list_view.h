#pragma once

namespace platform {
class Animator;
}  // namespace platform

namespace game {

/// A list that opens over the screen. As a modal one it takes the back action, and the screens behind it rest.
class AnimatedListView : public Behaviour {
 public:
  Ref<GameObject> Content;
  FIELDS(Behaviour, Content)

  std::vector<Ref<Animator>> DimmedAnimators;
  std::function<void()> CloseCallback;  // runs once; the back action and the screens behind are then its business
  bool Modal = false;
  bool Alternate = false;  // which of two entries with one key is shown

  void Show(std::vector<Ref<Animator>> animators = {});
  virtual void Close();

  void Update() override;

 private:
  bool isInFront = false;  // a key press that has closed the window before it does not close the list, too
};

}  // namespace game
