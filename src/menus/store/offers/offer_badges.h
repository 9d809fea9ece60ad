#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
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

/// All of them in a line.
struct PromotionSigns {
  static Ref<GameObject> Build(GameObject& parent);
};

// On the user.

/// By language. The second table is for players of the desktop client; without it the first counts for all.
struct PromotionTextsComponent : PlainComponent, SharedMarker {
  KeyedTextTables Texts;
  bool IsHidden = false;
  FIELDS(PlainComponent, Texts, IsHidden)
};

}  // namespace game
