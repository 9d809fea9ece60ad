#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/injected.h"

namespace platform {
class Animator;
}

namespace game {

class IEngineService;

/// To the entity of a notice that the player has clicked.
struct ToastClickedEvent : EcsEvent {};

/// Shows one notice at a time.
class ToastPanel : public Behaviour {
 public:
  static constexpr std::string_view OpenFlag = "Open", SecondFlag = "Second";

  Ref<GameObject> ContentPrefab;
  Ref<Transform> Parent;
  FIELDS(Behaviour, ContentPrefab, Parent)

  static inline Injected<IEngineService> EngineService;
  EntityId Data = 0;  // entity that the notice is about
  Ref<GameObject> Content;
  bool IsOpen = false;

  void Show(EntityId data, bool delayed);
  void Open();
  void OnContentTextChanged();
  void Hide();
  void Awake() override;
  /// Cancels a delayed `Open`, which finds neither text nor button while the panel is inactive.
  void OnDisable() override { CancelInvoke(); }

 private:
  void ClearFlags();
  void SendClick();
  Ref<Animator> animator;
};

}  // namespace game
