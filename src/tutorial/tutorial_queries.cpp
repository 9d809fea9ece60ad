/*
 * Answers questions about the player's items, offers and finished tutorials, and fills the badge
 * that shows a reward. A sender schedules a query event, a handler of the system writes the result
 * into that same event, and the sender reads it back; the `Ask` functions wrap these steps.
 * Handlers that find nothing to report leave the event's fields as they were. The badge takes two
 * steps: a new owner component schedules a request, and the handler of that request fills and
 * shows the badge.
 */
#include "tutorial/tutorial_queries.h"

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/upgradable_item.h"
#include "menus/navigation/popup_backgrounds.h"
#include "menus/store/offers/offer_components.h"
#include "model/battle/battle_search.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/tutorial/tutorial_components.h"

namespace game {

REGISTER(TutorialItemNoticeEvent);

namespace {

/// Answers the questions that steps and menus ask before they show something.
class TutorialQuerySystem : public EntityLookup {
 public:
  struct KindNode : Node {
    Has<ItemKindComponent> Kind;
    Has<SlotComponent> Slot;
  };
  using Entries = All<NodeList<OwnedItemNode>>;

  TutorialQuerySystem() {
    On<&TutorialQuerySystem::AnswerCount>();
    On<&TutorialQuerySystem::AnswerMessageVariant>();
    On<&TutorialQuerySystem::AnswerItemPresence>();
    On<&TutorialQuerySystem::AnswerItemSelection>();
    On<&TutorialQuerySystem::AnswerKindMatch>();
    On<&TutorialQuerySystem::AnswerThresholdA>();
    On<&TutorialQuerySystem::AnswerThresholdB>();
    On<&TutorialQuerySystem::RequestBadge>();
    On<&TutorialQuerySystem::FillBadge>();
    On<&TutorialQuerySystem::NotifyGroupMember>();
  }

  void AnswerCount(TutorialCountQuery& query, Node&, All<NodeList<NodeWith<TutorialCompletedComponent>>> completed) {
    query.Count = static_cast<std::int32_t>(completed.size());
  }
  void AnswerMessageVariant(MessageVariantQuery& query, Node&) {
    // True as soon as one entity carries at least one of the four components.
    query.Variant = AnyHas<SpecialOfferMarker, DiscountPercent, DiscountFraction, OfferQuantity>();
  }
  void AnswerItemPresence(ItemConditionQuery& query, Node&, Entries entries) {
    query.IsMet = Find(entries, query.ItemId) != nullptr;
  }

  // Without a mounted weapon the query keeps its defaults, so `MatchesAny` stays false even if the
  // player owns `Compared`.
  void AnswerItemSelection(StepStateQuery& query, Node&, Entries entries) {
    const ItemList weapons = models->ItemSetA2();
    auto mounted = std::ranges::find_if(weapons, &ItemViewModel::IsFlaggedOwned);
    if (mounted == weapons.end()) return;
    query.Answer = (*mounted)->Market().Id();
    query.MatchesGiven = query.Compared == query.Answer;
    query.MatchesAny = Find(entries, query.Compared) != nullptr;
  }

  // Looks at the first slot of the kind alone: a module in a second slot of that kind gives false,
  // as does an id that is no upgradable item.
  void AnswerKindMatch(KindMatchQueryEvent& query, Node&, All<NodeList<KindNode>> slots) {
    auto slot = std::ranges::find_if(slots, [&](KindNode& each) { return each.Kind->Kind == query.Kind; });
    auto module = Module(query.Id);
    query.Matches = slot != slots.end() && module && module->AttachedObject.get() == slot->Entity;
  }
  // Concerns modules the player does not own yet but already collects progress for.
  // `AnswerThresholdB` covers the owned ones.
  void AnswerThresholdA(ObtainThresholdQuery& query, Node&) {
    auto module = Module(query.Id);
    query.Reached = module && !module->OwnedItem && module->ProgressEntity && module->HasReachedFirstThreshold();
  }
  void AnswerThresholdB(UpgradeThresholdQuery& query, Node&, All<NodeWith<SourceModeComponent>> settings) {
    auto module = Module(query.Id);
    // A module at its last level has no further upgrade, so with 10 of 10 levels the handler stops
    // here.
    if (!module || !module->OwnedItem || !module->ProgressEntity || module->Level() >= module->LevelCount()) return;
    query.Reached = module->ProgressPoints() >= module->LevelRecordAt(0).Requirement && settings->Its->Weight == 1;
  }

  // Copies the item and count as soon as the component is added, so both must be set by then.
  void RequestBadge(ComponentAddedEvent&, NodeWith<TutorialBadgeOwner>& owner) {
    TutorialBadgeRequestEvent request;
    request.Key = owner.Its->ItemId;
    request.Count = owner.Its->Count;
    ScheduleEventOnNode(request, owner);
  }
  void FillBadge(TutorialBadgeRequestEvent& request, NodeWith<TutorialBadgeOwner>& owner, PopupBackgrounds screens) {
    // Passing true also finds a badge that is still inactive. The owner needs such a child,
    // because the result is used without a check.
    request.Badge = owner.Its->GetComponentInChildren<TutorialBadge>(true);
    // Checks that the entity exists before fetching it. Without an icon component the badge keeps
    // its present picture.
    auto* icon = HasEntity(request.Key) ? GetEntityById(request.Key).TryGetComponentOf<ItemIconComponent>() : nullptr;
    if (icon) request.Badge->Icon->SetKey(icon->Key);
    request.Badge->SetCount(request.Count);
    request.Badge->Show(AnimatorsOf(screens));
  }

  // Sends the notice to the player's own item rather than the market item named by the key. If the
  // player doesn't own it, nothing is sent.
  void NotifyGroupMember(TutorialKeyEvent& event, Node&, Entries entries) {
    if (OwnedItemNode* item = Find(entries, event.Key)) ScheduleEventOfTypeOnNode<TutorialItemNoticeEvent>(*item);
  }

 private:
  template <class... Components>
  static bool AnyHas() {
    return (!Select<NodeWith<Components>>().empty() || ...);
  }

  /// Returns the user's owned item for an item of the market, or null.
  static OwnedItemNode* Find(const Entries& entries, EntityId key) {
    auto user = CurrentUser::Entity();
    auto found = std::ranges::find_if(entries, [&](OwnedItemNode& entry) {
      // Entries can belong to other users, so the holder is compared too. Without a current user
      // nothing matches.
      return entry.Link->MarketId == key && user && entry.Holder->UserId == user->Id();
    });
    // The pointer leads into the caller's list and must not be kept longer than that list.
    return found == entries.end() ? nullptr : &*found;
  }
  // Null for an unknown id and for items of another type, so callers test the result first.
  static UpgradableItem Module(EntityId id) {
    return std::dynamic_pointer_cast<UpgradableItemViewModel>(models->Find(id));
  }

  static inline Injected<ItemModelProvider> models;
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, TutorialQuerySystem);

}  // namespace

std::int32_t TutorialCountQuery::Ask() { return EventDispatch::ScheduleNew<TutorialCountQuery>().Count; }
bool UpgradeThresholdQuery::Ask(EntityId module) {
  UpgradeThresholdQuery query;
  query.Id = module;
  EventDispatch::Schedule(query);
  return query.Reached;
}

bool KindMatchQueryEvent::Ask(EntityId module, std::uint8_t kind) {
  KindMatchQueryEvent query;
  query.Id = module;
  query.Kind = kind;
  EventDispatch::Schedule(query);
  return query.Matches;
}

void TutorialBadge::OnDisable() {
  Close();
  PopupBase::OnDisable();
}

// A count of 3 reads "x3"; zero or less hides the label.
void TutorialBadge::SetCount(int count) {
  CountLabel->SetContent("x" + FormatNumber(count));
  UiExt::SetActive(CountLabel, count > 0);
}

}  // namespace game
