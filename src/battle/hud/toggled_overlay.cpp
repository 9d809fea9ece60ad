#include "battle/hud/toggled_overlay.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"
#include "ui/menu/back_override.h"
#include "ui/text_input/text_focus.h"

namespace game {

void ToggledHudOverlay::DestroyInstance() {
  if (Instance) Destroy(Instance);
  Instance = {};
}

void ToggledHudOverlay::SetOpen(bool isOpen) {
  if (isOpen) {
    DestroyInstance();
    Instance = Instantiate(Prefab, GetTransform());
    // Markers at the edge of the screen avoid the overlay, so its size must be right in this frame.
    LayoutRebuilder::ForceRebuildLayoutImmediate(Instance->GetComponent<RectTransform>());
  }
  if (Instance) Instance->GetComponent<Animator>()->SetTrigger(isOpen ? OpenTrigger : CloseTrigger);
  (isOpen ? ShownAt : HiddenAt) = Time::Now();
  Open = isOpen;
}

void ToggledHudOverlay::Reset() {
  ShownAt = HiddenAt = Never;
  Open = false;
  DestroyInstance();
}

void ToggledHudOverlay::Update() {
  if (IsOpen() && Time::Now() > ShownAt + ShowDuration) SetOpen(false);
  if (!Open && Time::Now() > HiddenAt + HideDelay) DestroyInstance();
}

namespace {

class OverlayToggleSystem : public EntityLookup {
 public:
  struct OverlayNode : Node {
    Has<ToggledHudOverlay> Overlay;
  };

  OverlayToggleSystem() {
    On<&OverlayToggleSystem::ToggleOverlay>();
    // Late, because Escape also asks to leave the battle, unless the overlay is still open.
    OnLate<&OverlayToggleSystem::CloseOverlay>();
  }
  void ToggleOverlay(FrameEvent&, OverlayNode& node) {
    ToggledHudOverlay& overlay = *node.Overlay;
    if (Input->IsActionTriggered(InputActionNames::Overlay)) overlay.SetOpen(!overlay.IsOpen());
  }
  void CloseOverlay(FrameEvent&, OverlayNode& node) {
    if (BackOverride::IsTaken() || TextFocus::IsEditingText()) return;  // the key closes the chat above the overlay
    if (platform::Input::GetKeyDown(KeyCode::Escape) && node.Overlay->IsOpen()) node.Overlay->SetOpen(false);
  }

 private:
  static inline Injected<IInputService> Input;
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, OverlayToggleSystem);

}  // namespace game
