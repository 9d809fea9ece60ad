/*
 * Shows a text message under the bar of the menu and hides it again after a few seconds.
 * MessageLineSystem passes a TextMessage for the current user to the MessageLine that
 * BuildMessageLine creates. Messages do not queue: a new one replaces the one on show.
 */
#include "framework/system.h"
#include "model/user/current_user.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/popups/text_message.h"

namespace game {
namespace {

/// Shows the last message to the user for a few seconds.
class MessageLine : public Behaviour, public IComponent {
 public:
  static constexpr float Duration = 4;  // seconds
  Ref<Text> Label;
  Ref<GameObject> Line;
  FIELDS(Behaviour, Label, Line)

  void Show(std::string_view text) {
    // Stops the timer of the previous message. Without this, a message that arrives 3 seconds
    // after another would vanish after 1 second.
    CancelInvoke();
    Label->SetContent(text);
    // An empty text hides the line at once and needs no timer.
    Line->SetActive(!text.empty());
    if (!text.empty()) InvokeAfter(Duration, &MessageLine::Hide);
  }

 private:
  void Hide() { Line->SetActive(false); }
};

class MessageLineSystem : public EntityLookup {
 public:
  MessageLineSystem() { On<&MessageLineSystem::Show>(); }

  void Show(TextMessage& message, NodeWith<CurrentUserComponent>&, All<NodeWith<MessageLine>> line) {
    line->Its->Show(message.Text);
  }
};
INSTALL("MenuFolderInstaller.Install", 500, MessageLineSystem);

void BuildMessageLine(MenuScene& scene) {
  Ui::Child(*scene.Popups, "MessageLine", [](GameObject& object) {
    auto line = object.AddComponent<MessageLine>();
    // Only this child is switched on and off; the object that carries the behaviour stays active.
    line->Line = Ui::Hidden(object, "Line", [&](GameObject& shown) {
      constexpr float height = 48;
      Ui::Place(shown, {0.5f, 1}, {0, -MenuScene::BarHeight - Gap::Small - height / 2}, {600, height});
      // Lets clicks through to whatever lies under the line.
      UiSurface::Control(shown)->RaycastTarget = false;
      const Ref<Image> edge = Ui::Picture(shown, "Edge");
      edge->SetColor(UiSurface::Main);
      edge->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Left, 0, 4);
      line->Label = Ui::Label(shown, "Text");
      line->Label->SetAlignment(TextAnchor::MiddleCenter);
    });
    Ui::OwnEntity(object);
  });
}
MENU_PART(890, BuildMessageLine);  // in front of the windows that send the messages

}  // namespace
}  // namespace game
