#include "ui/popups/pointer_popup.h"

#include "platform/animation/animator.h"
#include "platform/machine/input.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

static std::optional<int> ShownScreen() {
  const auto menu = ScreenStateManager::Instance();
  return menu ? std::optional(static_cast<int>(menu->State())) : std::nullopt;
}

void PointerPopup::Awake() {
  screen = ShownScreen();
  rectangle = GetComponent<RectTransform>();
  openedIn = Time::FrameCount();
  const Ref<PointerPopup> popup(this);
  BackOverride::Take(popup, [popup] {  // the back action closes this popup, and not the screen below
    BackOverride::Leave(*popup);       // needed now, because the popup still exists while it fades out
    HideTooltip();
  });
}

Ref<PointerPopup> PointerPopup::Shown() {
  auto presenter = TooltipPresenter::Instance();
  if (!presenter || !presenter->Visible || !presenter->View->CurrentContent) return nullptr;
  return presenter->View->CurrentContent->GetComponent<PointerPopup>();
}

bool PointerPopup::IsPointerOutside() const {
  Vector3 pointer = Input::MousePosition();
  return !RectTransformUtility::RectangleContainsScreenPoint(rectangle, {pointer.X, pointer.Y});
}

bool PointerPopup::ClosesByKey() const { return Input::GetKeyUp(KeyCode::Escape); }

void PointerPopup::Update() {
  // While this popup fades out, the tooltip can already show other content.
  bool isFadingOut = TooltipPresenter::Instance()->View->CurrentContent != GetGameObject();
  if (isFadingOut || Time::FrameCount() == openedIn) return;
  bool isClicked = Input::GetMouseButtonDown(0) || Input::GetMouseButtonDown(1);
  // The player has opened another screen or a window.
  bool isLeft = ShownScreen() != screen || !BackOverride::IsTakenBy(*this);
  if (isLeft || ClosesByKey() || (isClicked && IsPointerOutside())) HideTooltip();
}

void PointerPopup::ShowFloatingText(std::string_view text) {
  auto above = GetTransform()->Parent()->Parent();  // an ancestor that is not destroyed with the popup
  auto floating = Instantiate(FloatingTextPrefab, above);
  floating->GetTransform()->SetPosition(Input::MousePosition());
  floating->GetComponentInChildren<Text>(true)->SetContent(text);
  floating->SetActive(true);
  Destroy(floating, floating->GetComponentInChildren<Animator>(true)->GetCurrentAnimatorStateInfo(0).Length);
}

Ref<GameObject> PointerPopup::FadingTextPrefab() {
  return GameObject::Prefab("FloatingText", [](GameObject& object) {
    Ui::Place(object, {0.5f, 0.5f}, {0, 0}, {400, 40});
    Ui::Label(object, "Text");
    object.AddComponent<CanvasGroup>();
    Controller clips;
    clips.State("Fading", 1.5f).Write(&CanvasGroup::Alpha, 1, 0);
    object.AddComponent<Animator>()->Controller = clips;
  });
}

}  // namespace game
