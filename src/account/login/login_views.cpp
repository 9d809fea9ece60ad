#include "account/login/login_views.h"

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "ui/animation/clips.h"

namespace game {

void LoginFormView::SetBusy(bool busy) const {
  IdleGroup->SetActive(!busy);
  BusyGroup->SetActive(busy);
}

void LoginFormView::ResetLayout() const {
  SetWaiting(false);
  FormPanel->SetActive(false);
  ExtraInput->GetGameObject()->SetActive(false);
}

void LoginFormView::ShowComposedMessage(std::string_view detail, std::string_view value) const {
  MessageLabel->SetContent(FormatText("{0} <color=#{1}>{2}</color>", Localization::Get("login.failed"), value, detail));
}

void LoginFormView::ShowMessageA() const {
  ShowComposedMessage(Localization::Get("login.wrong"), "FF5040");
  Debug::Log("The sign-in was refused");
}

void LoginFormView::ShowMessageB() const { ShowComposedMessage(Localization::Get("login.tooOften"), "FFBC09"); }

void RegistrationFormView::SetInputShown(const InputField& input, bool shown) {
  input.GetGameObject()->SetActive(shown);
  input.GetComponent<Animator>()->SetTrigger(shown ? ShowTrigger : HideTrigger);
}

void RegistrationFormView::ShowRefusal(bool isTooOften) const {
  MessageLabel->SetContent(Localization::Get(isTooOften    ? "login.refusedTooOften"
                                             : Confirmed() ? "login.refused"
                                                           : "login.refusedWithoutConsent"));
}

void RegistrationFormView::BuildMirror() {
  if (ExtraBlock) return ExtraBlock->SetActive(true);
  const auto forms = FindObjectsOfType<LoginFormView>(true);
  const auto source = std::ranges::find_if(
      forms, [this](auto& form) { return form->GetGameObject()->Scene() == GetGameObject()->Scene(); });
  if (source == forms.end())
    return Debug::LogWarning("The registration form gets no question field: there is no sign-in form to copy");
  DefaultText = (*source)->QuestionLabel->Content();

  const Ref<GameObject> original = (*source)->FormRoot();
  const bool wasActive = original->ActiveSelf();
  original->SetActive(false);  // so that the copy is inactive until it is ready
  ExtraBlock = Instantiate(original, ThirdInput->GetTransform()->Parent());
  original->SetActive(wasActive);

  ExtraBlock->SetName("Question");
  ExtraBlock->GetTransform()->SetSiblingIndex(ThirdInput->GetTransform()->GetSiblingIndex() + 1);
  if (const auto group = ExtraBlock->GetComponent<CanvasGroup>()) {
    group->Alpha = 1;
    group->Interactable = group->BlocksRaycasts = true;
  }
  ExtraBlock->GetComponent<LayoutElement>()->SetPreferredHeight(175);
  for (const Ref<Transform>& child : ExtraBlock->GetTransform()->Children()) child->GetGameObject()->SetActive(true);
  ExtraInput = ExtraBlock->GetComponentInChildren<InputField>(true);
  ExtraInput->SetText("");
  ExtraBlock->SetActive(true);
}

void RandomPicture::OnEnable() {
  if (!Sprites.empty())
    GetComponent<SpriteByKeyImage>()->SetKey(Sprites[Random::Range(0, static_cast<std::int32_t>(Sprites.size()))]);
}

}  // namespace game
