#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
#include "ui/numbers/countdown_badge.h"
#include "ui/text/keyed_text_tables.h"

namespace game {

// Signs for the user's promotion. Each object also needs an EntityBehaviour.

struct ReducedPriceBadge : Behaviour, IComponent {  // counts down to the end of the promotion
  Ref<ValueBadge> Badge;
  FIELDS(Behaviour, Badge)
};
struct MultipleAmountMark : Behaviour, IComponent {
  Ref<GameObject> Mark;
  FIELDS(Behaviour, Mark)
};
struct ComingPromotionBadge : Behaviour, IComponent {  // counts down to the start of the next promotion
  Ref<ValueBadge> Badge;
  bool Always = false;  // true if players of the desktop client see the badge, too
  FIELDS(Behaviour, Badge, Always)
};
struct PromotionLabel : Behaviour, IComponent {
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

/// Builds a row with all signs of the promotion.
struct PromotionSigns {
  static Ref<GameObject> Build(GameObject& parent);
};

/// On the user: the text for each language. The second table is for players of the desktop client. Without a second
/// table, all players see the first.
struct PromotionTextsComponent : PlainComponent, SharedMarker {
  KeyedTextTables Texts;
  bool IsHidden = false;
  FIELDS(PlainComponent, Texts, IsHidden)
};

}  // namespace game
