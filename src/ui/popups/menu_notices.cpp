/*
 * Fills menu notices and runs the text popup. ShowText activates the popup and sets ShownFlag,
 * which the animator clips turn into a fade. Close clears the flag and reports the closing on the
 * popup's entity. The system at the end brings each NoticeValueComponent's value into the coloured
 * notices, whichever of the two appears first.
 */
#include "ui/popups/menu_notices.h"

#include "framework/engine/engine.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "platform/animation/animator.h"
#include "services/application/input_names.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/numbers/clock_labels.h"
#include "ui/text/color_tags.h"

namespace game {

REGISTER(NoticeValueComponent);

void MenuNoticeBehaviour::Publish(IEntity& target) {
  TextMessage message;
  message.InitFlagged(PublishedText);
  Service->GetEngine().ScheduleEvent(message, target);
}

void ColouredValueNotice::Fill(std::string_view value) {
  const std::string coloured = FormatText("<color=#{1}>{0}</color>", value, UiColorUtil::ToHex(Colour));
  // Starts from the unchanged Template, so the notice can be filled again with another value.
  Label->SetContent(ReplaceAll(Template, Placeholder, coloured));
}

void TimedValueNotice::StartCountdown(std::int64_t seconds) {
  // The countdown is optional; without it the call does nothing.
  if (Countdown) Countdown->Begin(seconds);
}

void TimedValueNotice::Forward(std::string_view text, const Color& colour) {
  SecondLabel->SetContent(text);
  SecondLabel->SetColor(colour);
}

void LocalizedTextView::Show() {
  Label->SetContent(Key.Text());
  GetGameObject()->SetActive(true);
}

void TextPopupView::ShowText(std::string_view text) {
  Label->SetContent(text);
  // The closing clip deactivates the object, so it has to be activated again for each showing.
  GetGameObject()->SetActive(true);
  if (auto animator = GetComponent<Animator>()) animator->SetBool(ShownFlag, true);  // it outlasts the last closing
}

// Returns whether the closed event was scheduled. The popup hides in either case.
bool TextPopupView::Close() {
  Hide();
  auto holder = GetComponent<EntityBehaviour>();
  if (!holder || !holder->Entity) return false;
  Service->GetEngine().ScheduleEventOfType<TextPopupClosedEvent>(*holder->Entity);
  return true;
}

// Only clears the flag; the object stays active until the closing clip has ended.
void TextPopupView::Hide() { GetComponent<Animator>()->SetBool(ShownFlag, false); }

void TextPopupView::BindButton() {
  CloseButton->OnClick.AddListener([self = Ref<TextPopupView>(this)] { self->Close(); });
}

void TextPopupView::PollCancel() {
  // Goes through Close, as the button does, so the closed event is scheduled here too.
  if (InputNames::Button2Down()) Close();
}

Ref<GameObject> TextPopupPrefab() {
  return GameObject::Prefab("TextPopup", [](GameObject& popup) {
    popup.AddComponent<RectTransform>();
    popup.AddComponent<CanvasGroup>();
    Controller& clips = popup.AddComponent<Animator>()->Controller;
    clips.State("Hidden");
    // Open raises the alpha from 0 to 1 once the flag is set. Closing follows only from Open when
    // the flag is cleared, lowers the alpha to 0 and deactivates the object.
    clips.State("Open", 0.3f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
    clips.State("Closing", 0.2f).From("Open").Unless(ShownFlag).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
    auto view = popup.AddComponent<TextPopupView>();
    view->Label = Ui::Label(popup, "Text");
    view->CloseButton = Ui::AddButton(popup, "Close", "navClose");
    // The popup starts inactive and waits for ShowText.
    popup.SetActive(false);
  });
}

namespace {

// Joins notices and values by listening for both components being added. Changing a value inside
// an existing component does not refill the notices.
class ColouredValueNoticeSystem : public EntityLookup {
 public:
  using NoticeNode = NodeWith<ColouredValueNotice>;
  using ValueNode = NodeWith<NoticeValueComponent>;

  ColouredValueNoticeSystem() {
    On<&ColouredValueNoticeSystem::FillNewNotice>();
    On<&ColouredValueNoticeSystem::FillWithNewValue>();
  }

  // Handles a notice that appears after the value.
  void FillNewNotice(ComponentAddedEvent&, NoticeNode& notice, All<ValueNode> value) { Fill(*value, notice); }
  // Handles a value that appears after the notices, and fills each of them.
  void FillWithNewValue(ComponentAddedEvent&, ValueNode& value, Each<All<NoticeNode>> notice) { Fill(value, *notice); }

 private:
  static void Fill(const ValueNode& value, const NoticeNode& notice) { notice.Its->Fill(value.Its->Value); }
};
INSTALL("MenuPanelsInstaller.Install", 18, ColouredValueNoticeSystem);

}  // namespace

}  // namespace game
