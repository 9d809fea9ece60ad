#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/loop/game_time.h"
#include "ui/numbers/countdown_badge.h"
#include "ui/text/keyed_text_tables.h"

namespace game {

// Signs of the promotion that the user has. Each stands beside an `EntityBehaviour`.

struct ReducedPriceBadge : Behaviour, IComponent {  // counts down to its end
  Ref<ValueBadge> Badge;
  FIELDS(Behaviour, Badge)
};
struct MultipleAmountMark : Behaviour, IComponent {
  Ref<GameObject> Mark;
  FIELDS(Behaviour, Mark)
};
struct ComingPromotionBadge : Behaviour, IComponent {  // counts down to its beginning
  Ref<ValueBadge> Badge;
  bool Always = false;  // also for players of the desktop client
  FIELDS(Behaviour, Badge, Always)
};
struct PromotionLabel : Behaviour, IComponent {
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

// On the user.

/// By language. The second table is for players of the desktop client; without it the first counts for all.
struct PromotionTextsComponent : PlainComponent, SharedMarker {
  KeyedTextTables Texts;
  bool IsHidden = false;
  FIELDS(PlainComponent, Texts, IsHidden)
};
struct StoreIconComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
struct StoreNewsComponent : PlainComponent, SharedMarker {
  bool IsUrgent = false;
  FIELDS(PlainComponent, IsUrgent)
};
struct StoreLevelComponent : PlainComponent, SharedMarker {  // below it the store shows no marks
  std::string Required;
  FIELDS(PlainComponent, Required)
};
struct StoreModeComponent : PlainComponent, SharedMarker {};  // on any entity, while a special sale lasts

struct StoreIndicatorIcon {
  std::string Key;
  Ref<platform::Sprite> Sprite;
  RECORD(Key, Sprite)
};

/// The marks on a way into the store. All of them show the same.
class StoreIndicator : public Behaviour, public IComponent {
 public:
  struct State {
    bool IconOn = false, MarkA = false, MarkB = false, MarkC = false, Enabled = true;
  };
  Ref<GameObject> MarkAObject, MarkCObject;  // news, urgent news
  Ref<Image> IconImage;                      // in place of both
  std::vector<StoreIndicatorIcon> Icons;
  FIELDS(Behaviour, MarkAObject, MarkCObject, IconImage, Icons)

  static Ref<StoreIndicator> Build(GameObject& parent);  // with the signs of a promotion
  static State& Flags();
  void Set(bool State::*flag, bool value) const;
  void Select(std::string_view key, bool on) const;  // an unknown key switches the icon off
  void Refresh() const;
  void OnEnable() override { Refresh(); }
};

// To the server, on the user: the player has entered or left the store.
struct StateOnEvent : EcsEvent, SharedMarker {};
struct StateOffEvent : EcsEvent, SharedMarker {};

/// A switch whose every change is reported once.
struct StoreStateRecord {
  bool Applied = false, Wanted = false;
  GameTime StartTime;

  void Apply(IEntity& entity);
  void MarkApplied() { Applied = true; }
  std::int64_t ElapsedSeconds() const { return TruncToInt64(GameTime::Now() - StartTime); }
};

}  // namespace game
