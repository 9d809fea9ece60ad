#pragma once

#include "framework/component.h"

namespace game {

/// An overlay that the player opens during the battle. It closes by itself after some time.
class ToggledHudOverlay : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view OpenTrigger = "Open", CloseTrigger = "Close";
  static constexpr float Never = std::numeric_limits<float>::max();

  Ref<GameObject> Prefab;
  float ShowDuration = 30, HideDelay = 1 / 3.0f;  // seconds
  FIELDS(Behaviour, Prefab, ShowDuration, HideDelay)
  Ref<GameObject> Instance;
  float ShownAt = Never, HiddenAt = Never;
  bool Open = false;

  bool IsOpen() const { return Instance && Open; }
  void SetOpen(bool isOpen);
  void Reset();
  void Update() override;
  void OnDisable() override { Reset(); }

 private:
  void DestroyInstance();
};

}  // namespace game
