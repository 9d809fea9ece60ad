/*
 * Builds the animated frame that the store's dialogs share, and runs its opening and closing.
 * BuildFrame creates it hidden, Appear activates it, and FadeOut sets the trigger that starts the
 * closing clip. The Interactable flag of the CanvasGroup doubles as the open state, so it has to
 * change together with the animation. Separate helpers format coloured text and tie buttons to
 * animator flags.
 */
#include "menus/store/store_dialog.h"

#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/popups/popup_window.h"
#include "ui/text/color_tags.h"

namespace game {

Controller StoreDialog::Clips() {
  Controller clips;
  clips.State("Open", 0.2f).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Closing", 0.2f).On(CloseTrigger).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
  return clips;
}

Ref<GameObject> StoreDialog::BuildFrame(GameObject& parent, std::string_view name) {
  // True for a dialog inside another dialog, which already has a shade.
  const bool isStep = parent.GetComponent<StoreDialog>() != nullptr;
  return Ui::Hidden(parent, name, [=](GameObject& frame) {
    Ui::Place(frame, {0.5f, 0.5f}, {}, {600, 0});
    MakeWindow(frame);
    if (isStep) frame.GetTransform()->Find("Shade")->GetGameObject()->SetActive(false);
    FitHeight(frame);
    frame.AddComponent<CanvasGroup>();
    frame.AddComponent<Animator>()->Controller = Clips();
  });
}

void StoreDialog::Appear() {
  GetGameObject()->SetActive(false);  // restarts the animator
  // FadeOut leaves this false, and without the reset a reopened dialog would ignore clicks and
  // IsOpen would stay false.
  GetComponent<CanvasGroup>()->Interactable = true;
  GetGameObject()->SetActive(true);
}

bool StoreDialog::IsOpen() const {
  // The object is still active during the fade, so only the second test tells a closing dialog
  // from an open one.
  return GetGameObject()->ActiveInHierarchy() && GetComponent<CanvasGroup>()->Interactable;
}

void StoreDialog::FadeOut() {
  GetComponent<CanvasGroup>()->Interactable = false;
  GetComponent<Animator>()->SetTrigger(CloseTrigger);
}

void StoreDialog::Leave(Action then) {
  BackOverride::Leave(*this);
  FadeOut();
  // Runs at once, while the fade still plays. An empty action is allowed.
  if (then) then();
}

Ref<Animator> EnableByFlag(const Ref<Button>& button, std::string_view flag) {
  const Ref<Animator> animator = button->GetGameObject()->AddComponent<Animator>();
  // The lambda keeps a view of the name, so its characters must outlive the animator, as those of
  // ValidBool do.
  animator->Controller.State("Following").Write([flag](GameObject& object, float) {
    object.GetComponent<Button>()->SetInteractable(object.GetComponent<Animator>()->GetBool(flag));
  });
  animator->Controller.Declare(flag, AnimatorParameterType::Bool);
  return animator;
}

PaletteColorRef StoreColour(const Color& color) {
  const Ref<ColorPalette> palette = New<ColorPalette>();
  // The id must equal the one in the returned reference.
  palette->Entries = {{.Color = color, .Id = 1, .OverrideRgb = true}};
  palette->Rebuild();
  return {palette, 1};
}

const std::string& AmountSuffix() {
  static const std::string sign = " " + FormatText(ColorTagFormat, UiColorUtil::ToHex(UiSurface::Gems), "◆");
  return sign;
}

std::string Coloured(const PaletteColorRef& colour, std::string_view text) {
  return FormatText(ColorTagFormat, UiColorUtil::ToHex(colour.Color()), text);
}

}  // namespace game
