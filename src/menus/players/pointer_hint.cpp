/*
 * Shows a bubble with one of two explanations at a given place and hides it on a mouse press
 * elsewhere. ShowAt sets the target, text and position before it makes the bubble visible, and
 * Update watches the mouse each frame.
 */
#include "menus/players/pointer_hint.h"

#include <algorithm>

#include "platform/machine/input.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/text/state_captions.h"
#include "ui/tooltips/tooltip.h"

namespace game {

void HintBubble::Show(bool isModal) {
  IsModal = isModal;
  GetGameObject()->SetActive(true);
}

void HintBubble::Hide() {
  GetGameObject()->SetActive(false);
  // OnHidden is emptied before the call, so a callback that calls Hide again does not run twice,
  // and one that sets a new OnHidden does not lose it.
  if (auto action = std::exchange(OnHidden, nullptr)) action();
}

void PointerHint::SetMode(int mode) {
  // Another mode keeps the previous target, while ShowAt gives it CaptionB.
  if (mode == 0) Bubble->Target = AnchorA;
  if (mode == 1) Bubble->Target = AnchorB;
}

void PointerHint::ShowAt(const Vector3& position, const Vector2& pivot, int mode) {
  SetMode(mode);
  Label->SetContent((mode == 0 ? CaptionA : CaptionB).Text());
  for (auto& rectangle : {GetComponent<RectTransform>(), Bubble->GetComponent<RectTransform>()}) {
    rectangle->SetPivot(pivot);
    rectangle->SetPosition(position);
  }
  Bubble->Show(false);
}

void PointerHint::Update() {
  if (!PointerOver && (Input::GetMouseButtonDown(0) || Input::GetMouseButtonDown(1))) Hide();
}

namespace {

void BuildPointerHint(MenuScene& scene) {
  Ui::Add<PointerHint>(*scene.Cover, "Hint", [](PointerHint& hint) {
    Ui::OwnEntity(*hint.GetGameObject());
    hint.CaptionA = {"hintFriend"};
    hint.CaptionB = {"hintLimit"};
    hint.Bubble = Ui::Add<HintBubble>(*hint.GetGameObject(), "Bubble", [&](HintBubble& bubble) {
      GameObject& panel = *bubble.GetGameObject();
      // The bubble starts inactive until ShowAt. The PointerHint object around it is not switched
      // off here.
      panel.SetActive(false);
      Ui::Place(panel, {0.5f, 0.5f}, {}, {HintBubble::Width, 56});
      UiSurface::Control(panel);
      UiSurface::Frame(panel, UiSurface::QuietText);
      hint.Label = Ui::Label(panel, "Text");
      Ui::Inset(*hint.Label->GetGameObject(), Gap::Inside, Gap::Inside);
      hint.AnchorA = Ui::Child(panel, "Below");
      hint.AnchorB = Ui::Child(panel, "Beside");
    });
  });
}
MENU_PART(900, BuildPointerHint);

}  // namespace
}  // namespace game
