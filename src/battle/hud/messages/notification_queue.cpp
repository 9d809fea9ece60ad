/*
 * Turns each NotificationEvent with a known code into an item and shows the items one at a time in
 * place of `Group`. The system fills an item and hands it to Enqueue, which makes it current or
 * lets it wait. Update fades the group out and then activates the current item. When that item
 * calls Finish, Next activates the following one or starts fading the group back in.
 */
#include "battle/hud/messages/notification_queue.h"

#include "content/pictures/number_icons.h"
#include "framework/system.h"

namespace game {

REGISTER(NotificationEvent);

void NotificationItem::Finish() {
  GetComponentInParent<NotificationQueue>()->Next();
  Destroy(GetGameObject());
}

void NotificationQueue::Initialise() {
  for (auto& placeholder : GetComponentsInChildren<NotificationItem>(true)) Destroy(placeholder->GetGameObject());
  Group->Alpha = 1;
  State = Fade::None;
  // With the default of 0.5 seconds the alpha changes by 2 per second. A later change of
  // FadeDuration has no effect until Initialise runs again.
  FadeSpeed = 1 / FadeDuration;
  Waiting.clear();
}

void NotificationQueue::Next() {
  Current = {};
  if (Waiting.empty()) {
    State = Fade::In;
    return;
  }
  Current = Waiting.front();
  Waiting.pop_front();
  Current->GetGameObject()->SetActive(true);
}

void NotificationQueue::Enqueue(const Ref<NotificationItem>& item) {
  // This also turns round a fade-in that is under way. If the alpha is already 0, the next Update
  // merely activates `Current` again.
  State = Fade::Out;
  if (Current)
    Waiting.push_back(item);
  else
    Current = item;
}

void NotificationQueue::Update() {
  float step = FadeSpeed * Time::DeltaTime();
  if (State == Fade::In) {
    if (Group->Alpha < 1) {
      Group->Alpha += step;
      return;
    }
    Group->Alpha = 1;
    State = Fade::None;
  } else if (State == Fade::Out) {
    if (Group->Alpha > 0) {
      Group->Alpha -= step;
      return;
    }
    // The last step can take the alpha below 0, so the frame after it sets the exact value before
    // the item appears.
    Group->Alpha = 0;
    State = Fade::None;
    Current->GetGameObject()->SetActive(true);
  }
}

namespace {

class NotificationFeedSystem : public EntityLookup {
 public:
  struct QueueNode : Node {
    Has<NotificationQueue> Queue;
    Has<NotificationTextComponent> Texts;
  };

  NotificationFeedSystem() { On<&NotificationFeedSystem::AddNotification>(); }
  void AddNotification(NotificationEvent& event, Node&, All<QueueNode> display) {
    NotificationQueue& queue = *display->Queue;
    const auto& names = display->Texts->Names;
    // The code is an index into `Names`: with three names, 0 to 2 pass, while 3 is logged and
    // dropped.
    if (event.Code < 0 || event.Code >= static_cast<int>(names.size())) {
      return Logger->Warn(FormatText("Notification skipped: the display has no text for code {0}", event.Code));
    }
    auto item = Object::Instantiate(queue.ItemPrefab, queue.GetTransform());
    auto place = item->GetTransform();
    place->SetLocalPosition(Vector3::Zero);
    place->SetLocalRotation(Quaternion::Identity);
    place->SetLocalScale(Vector3::One);
    ShowNumberIcon(*item->Icon, event.Code);
    item->Graphic->SetAllDirty();
    item->Label->SetContent(FormatText(display->Texts->Template.Text(), names[event.Code].Text()));
    queue.Enqueue(item);
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, NotificationFeedSystem);

}  // namespace game
