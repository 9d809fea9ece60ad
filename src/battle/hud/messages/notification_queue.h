#pragma once

#include <deque>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

struct NotificationItem : Behaviour {
  Ref<platform::Graphic> Graphic;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Label;
  FIELDS(Behaviour, Graphic, Icon, Label)

  void Finish();  // called at the end of the animation; starts the next notification
};

/// Shows notifications one after the other. While one is visible, `Group` is hidden.
class NotificationQueue : public Behaviour, public IComponent {
 public:
  enum class Fade { None, In, Out };

  Ref<NotificationItem> ItemPrefab;
  Ref<CanvasGroup> Group;
  float FadeDuration = 0.5f;  // seconds
  FIELDS(Behaviour, ItemPrefab, Group, FadeDuration)
  Fade State = Fade::None;
  float FadeSpeed = 0;  // change of the alpha per second
  std::deque<Ref<NotificationItem>> Waiting;
  Ref<NotificationItem> Current;

  void Initialise();
  void Next();  // called when the current notification has ended
  void Enqueue(const Ref<NotificationItem>& item);
  void Awake() override { Initialise(); }
  void Update() override;
};

struct NotificationTextComponent : Behaviour, IComponent {
  LocalizedKey Template;            // has the placeholder {0}
  std::vector<LocalizedKey> Names;  // in the order of their codes
  FIELDS(Behaviour, Template, Names)
};
struct NotificationEvent : EcsEvent, SharedMarker {
  int Code = 0;
  FIELDS(EcsEvent, Code)
};

}  // namespace game
