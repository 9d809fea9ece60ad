#pragma once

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
  /// If set, Close calls it once; the callback must then end the back action and the dimming.
  std::function<void()> CloseCallback;
  bool Modal = false;
  bool Alternate = false;  // selects one of two entries with the same key

  void Show(std::vector<Ref<Animator>> animators = {});
  virtual void Close();

  void Update() override;

 private:
  bool isInFront = false;  // in the previous frame; else a key that closes a window would close the list, too
};

}  // namespace game
