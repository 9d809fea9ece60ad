/*
 * Turns notice entities into cards that the player can unfold, and keeps them in step with the
 * player's level. Arriving notices and level changes schedule a rebuild; `BuildList` then detaches
 * the old cards, sorts the notices and attaches new cards, and `FillCard` writes the texts and
 * chooses between locked, opened and folded. That choice is kept in the card's `Selected` flag and
 * its lock object, on which the markers and the reopening after a rebuild depend. A click goes
 * straight to `NoticeCard::Select`, without the system. The plural label and the rank badge at the
 * end are independent of the cards.
 */
#include "account/notices/notice_cards.h"

#include <algorithm>

#include "account/notices/entity_card.h"
#include "account/notices/request_notices.h"
#include "content/pictures/number_icons.h"
#include "framework/engine/system_target.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/linear_layout_group.h"
#include "services/boot/engine_access.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/link_opener.h"
#include "ui/entities/entity_text_view.h"
#include "ui/entities/icon_views.h"
#include "ui/input/pointer_events.h"
#include "ui/lists/growing_scroll.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_moments.h"
#include "ui/text/plural_forms.h"
#include "ui/text/text_label_adapter.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

namespace {

// Has no state of its own: the flag for a pending rebuild is in the `NoticeCardList`, and whether
// a notice is open is read from its card.
class NoticeCardSystem : public EntityLookup {
 public:
  struct ListNode : Node {
    Has<NoticeCardList> List;
  };
  // Matches a notice with or without a card, so that `BuildList` also finds the notices that still
  // need their first one.
  struct NoticeNode : Node {
    Has<NoticeRange> Range;
    Has<NoticeOrderComponent> Order;
  };
  struct CardNode : NoticeNode {
    Has<NoticeCard> Card;
  };
  template <class T>
  struct CardWith : CardNode {  // lets `FillCard` run again when the server replaces `T`
    Has<T> Its;
  };
  using ChangedCardNode =
      AnyOf<CardNode, CardWith<NameTextComponent>, CardWith<NoticeLinesComponent>, CardWith<NoticeThresholdComponent>>;
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<LevelComponent> Level;
  };

  NoticeCardSystem() {
    On<&NoticeCardSystem::BuildList>();
    On<&NoticeCardSystem::RefreshSoon>();
    On<&NoticeCardSystem::DestroyCard>();
    On<&NoticeCardSystem::FillCard>();
    On<&NoticeCardSystem::ShowCaption>();
    On<&NoticeCardSystem::ShowLink>();
    On<&NoticeCardSystem::LockDuringTutorial>();
  }

  void BuildList(AnyOf<ComponentAddedEvent, NoticeListRefreshEvent>, ListNode& panel, All<NodeList<NoticeNode>> all,
                 All<Optional<UserNode>> user) {
    // Cleared before the check for the user. Otherwise a rebuild that returns early would leave
    // the flag set, and `RefreshSoon` would ignore all later events.
    panel.List->IsRefreshScheduled = false;
    if (!user) return;  // the server has not shared the user yet; LobbyReadyEvent follows
    std::vector<NoticeNode*> pinned, others, opened;
    for (NoticeNode& notice : all) {
      if (auto* old = notice.Entity->TryGetComponentOf<NoticeCard>()) {
        // Noted before `Remove`, because the state is in the card and is lost with it. Locked
        // cards do not count as opened.
        if (old->IsOpened()) opened.push_back(&notice);
        Remove(*old);
      }
      // Both limits are inclusive: with Min 3 and Max 5, the notice has a card at levels 3, 4 and
      // 5.
      if (notice.Range->Min <= user->Level->Level && user->Level->Level <= notice.Range->Max)
        (notice.Order->IsPinned ? pinned : others).push_back(&notice);
    }
    const auto isLower = [](const NoticeNode* a, const NoticeNode* b) { return a->Order->Key < b->Order->Key; };
    std::ranges::reverse(pinned);  // new pinned notices are above older ones
    // The pinned group is created first, so a pinned notice with Key 9 is still above an unpinned
    // one with Key 1. Within a group, lower keys come first.
    for (auto* group : {&pinned, &others}) {
      SafeSort(*group, isLower);
      for (NoticeNode* notice : *group) CreateCard(*notice->Entity, *panel.List);
    }
    for (NoticeNode* notice : opened) {  // the player may be reading these notices
      // Looks the card up again, because the old one was removed. A notice whose level range no
      // longer fits has got no new card and is skipped.
      if (auto* card = notice->Entity->TryGetComponentOf<NoticeCard>()) card->Select();
    }
    LayoutRebuilder::MarkLayoutForRebuild(panel.List->Container->GetComponent<RectTransform>());
  }

  /// Rebuilds the list in the next frame: once for all notices, because dozens can arrive at sign-in.
  void RefreshSoon(AnyOf<When<ComponentAddedEvent, NoticeNode>, When<RelayEventB, Node>,
                         When<LobbyReadyEvent, UserNode>, When<LevelChangedEvent, UserNode>>,
                   All<ListNode> panel) {
    // The first event finds false, sets the flag and schedules the rebuild. Events that follow
    // find true and return, until `BuildList` clears the flag.
    if (std::exchange(panel->List->IsRefreshScheduled, true)) return;
    NewEventOfType<NoticeListRefreshEvent>().AttachNode(*panel).ScheduleDelayed(0);
  }

  // Completes `Remove`, which only hides and detaches the card. Here its game object is destroyed,
  // once the entity has lost the card.
  void DestroyCard(ComponentRemovedEvent&, CardNode& notice) {
    if (const Ref<NoticeCard> card(&*notice.Card); card) Object::Destroy(card->GetGameObject());
  }

  // Writes the whole card from the entity, for a new card as well as for one whose title, lines or
  // threshold arrive later. It therefore has to undo what an earlier run left behind, such as the
  // lock.
  void FillCard(ComponentAddedEvent&, ChangedCardNode changed, All<UserNode> user, All<ListNode> panel) {
    const CardNode& notice = changed;
    const IEntity& entity = *notice.Entity;
    NoticeCard& card = *notice.Card;
    if (card.Selected) card.SetSelected(false);
    const EntityCardModel texts(*notice.Entity);
    card.Label->SetContent(texts.Title());
    // Has to be set before `Select` below, which copies it into the visible text.
    card.Value = texts.Lines().empty() ? "" : texts.Lines().front();
    if (const auto* icon = entity.TryGetComponentOf<IconKeyComponent>()) card.SetIcon(icon->Key);

    const bool isSeen = entity.HasComponentOf<NoticeSeenMarker>();
    const auto* threshold = entity.TryGetComponentOf<NoticeThresholdComponent>();
    const auto* reward = entity.TryGetComponentOf<NoticeRewardComponent>();
    // The threshold itself is enough to open the notice: with a threshold of 5, level 4 is locked
    // and level 5 is not. A notice without a threshold is never locked.
    const bool isLocked = threshold && user->Level->Level < threshold->Level;
    card.Number->GetGameObject()->SetActive(isLocked);
    if (isLocked) {
      // Unfolds the card together with its lock, but writes no text. The label then names the
      // required level, and the title moves down into the unfolded part, so the first line of the
      // notice stays hidden.
      card.SetSelected(true);
      card.SetNumber(threshold->Level);
      card.Label->SetContent(FormatText(panel->List->LockedText.Text(), threshold->Level));
      card.ValueTarget->SetContent(texts.Title());
    } else if (!isSeen) {
      // A notice that the player has not seen starts unfolded; a seen one stays folded until it is
      // clicked.
      card.Select();
    }
    // Comes last, because `SetSelected` and `Select` hide both markers, and because the result
    // depends on the final value of `Selected`.
    card.UpdateMarkers(reward && reward->Count > 0, reward && reward->IsRare, isSeen);
  }

  void ShowCaption(ComponentAddedEvent&, CardWith<NoticeCaptionComponent>& notice) {
    notice.Card->Caption->SetActive(true);
  }
  void ShowLink(ComponentAddedEvent&, CardWith<LinkComponent>& notice) { notice.Card->Link->SetActive(true); }

  // Uses `|=` so that a lock set by another handler of the same query is kept.
  void LockDuringTutorial(NoticeCardSelectedQuery& query) { query.Locked |= IsTutorialShown(); }

  static bool IsTutorialShown() {
    const auto overlay = TutorialOverlay::Instance();
    return overlay && overlay->IsShown;
  }

 private:
  static void CreateCard(IEntity& notice, const NoticeCardList& list) {
    Object::Instantiate(list.CardPrefab, list.Container)->GetComponent<EntityBehaviour>()->AttachEntity(notice);
  }
  static void Remove(NoticeCard& card) {
    // Hides the card at once, so that it is not visible beside its replacement, however late its
    // object is destroyed.
    card.GetGameObject()->SetActive(false);
    card.GetComponent<EntityBehaviour>()->DetachEntity();
  }
};
INSTALL("NoticesInstaller.Install", 500, NoticeCardSystem);

/// Returns clips that change a card's colour under the pointer, unless the card cannot be opened.
Controller HoverClips() {
  const auto paint = [](const Color& color) {
    return [=](GameObject& card, float) {
      // Read whenever the clip writes, not when the clips are built, so a card that was opened in
      // the meantime keeps its resting colour under the pointer.
      const bool canBeOpened = card.GetComponent<Selectable>()->Interactable();
      card.GetComponent<Image>()->SetColor(canBeOpened ? color : UiSurface::Raised);
    };
  };
  Controller clips;
  clips.State("Rest");
  clips.State("Hovered").On(NoticeCard::EnterTrigger).Write(paint(UiSurface::Hovered));
  clips.State("Left").On(NoticeCard::ExitTrigger).Write(paint(UiSurface::Raised));
  return clips;
}

Ref<GameObject> AddSign(GameObject& line, std::string_view name, std::string_view icon, const Color& color) {
  const Ref<SpriteByKeyImage> sign = WidgetTree::Sign(line, name, icon, color);
  sign->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(24);
  return sign->GetGameObject();
}

}  // namespace

Ref<NoticeCard> NoticeCard::Prefab() {
  return Ui::Prefab<NoticeCard>("NoticeCard", [](NoticeCard& card, GameObject& root) {
    root.AddComponent<EntityBehaviour>();
    UiSurface::Control(root);
    root.AddComponent<Animator>()->Controller = HoverClips();
    ClickedControls::Add<Button>(root)->OnClick.Wire(Ref(&card), &NoticeCard::Select);
    constexpr int inside = static_cast<int>(Gap::Inside);
    const auto column = root.AddComponent<VerticalLayoutGroup>();
    column->SetPadding({inside, inside, inside, inside});
    column->SetSpacing(Gap::Small);
    column->SetChildForceExpandHeight(false);
    Ui::Row(root, "Head", [&](GameObject& head) {
      head.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
      const auto size = head.AddComponent<LayoutElement>();
      size->SetPreferredHeight(24);
      size->SetFlexibleHeight(0);
      card.Icon = AddSign(head, "Icon", "news", UiSurface::Text)->GetComponent<SpriteByKeyImage>();
      card.Label = Ui::Label(head, "Title");
      // The only part of the row that grows. It takes the spare width and so pushes the signs and
      // the level to the end of the row.
      card.Label->GetGameObject()->AddComponent<LayoutElement>()->SetFlexibleWidth(1);
      card.MarkerA = AddSign(head, "Reward", "gift", UiSurface::Text);
      card.MarkerB = AddSign(head, "RareReward", "gift", UiSurface::Main);
      card.SelectedObject2 = AddSign(head, "Lock", "lock", UiSurface::QuietText);
      card.Number = Ui::HiddenLabel(head, "Level");
    });
    const auto state = root.AddComponent<StateIconView>();
    state->Icon = card.Icon;
    state->ColourNormal = UiSurface::Text;
    state->ColourMarked = UiSurface::Own;
    state->AddStateIcon();
    card.SelectedObject = Ui::Column(root, "Opened");
    card.SelectedObject->GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
    card.ValueTarget = Ui::Label(*card.SelectedObject, "Text");
    card.ValueTarget->SetColor(UiSurface::QuietText);
    const Ref<Text> caption = Ui::Label(*card.SelectedObject, "Caption");
    card.Caption = caption->GetGameObject();
    const auto adapter = card.Caption->AddComponent<TextLabelAdapter>();
    adapter->Primary = caption;
    root.AddComponent<EntityTextView>()->Label = adapter;
    const Ref<Button> more = Ui::Action(*card.SelectedObject, "Link", "notice.more", Ref(&card), &NoticeCard::OpenLink);
    more->GetComponent<Image>()->SetColor(UiSurface::Hovered);  // stands out from the card, which is a button too
    card.Link = more->GetGameObject();
    // A new card starts folded and bare. `Select` and `SetSelected` show the unfolded part,
    // `UpdateMarkers` the gifts, and the system the caption and the link.
    for (const auto& part :
         {card.Caption, card.Link, card.SelectedObject, card.SelectedObject2, card.MarkerA, card.MarkerB})
      part->SetActive(false);
  });
}

// `FillCard` passes whether there is a reward, whether it is rare and whether the notice was seen.
// A seen, folded card with a rare reward shows only `MarkerB`; with a common one, only `MarkerA`.
// An unfolded card shows neither.
void NoticeCard::UpdateMarkers(bool show, bool first, bool second) const {
  MarkerA->SetActive(show && !Selected && !first);
  MarkerB->SetActive(show && !Selected && first && second);
}

// Switches the unfolded part and the lock together, so true means a locked card and false a folded
// one. `Select` is the way to open a card without the lock.
void NoticeCard::SetSelected(bool value) {
  Selected = value;
  SelectedObject->SetActive(value);
  SelectedObject2->SetActive(value);
  NoticeCardSelectedQuery query;
  // The handlers write their answer into `query`, which is read below. A folded card can be
  // clicked only if none of them has locked it.
  EngineAccess::SendEvent(query, *SystemTarget::Create());
  Refresh();
  GetComponent<Selectable>()->SetInteractable(!value && !query.Locked);
}

// Leaves the lock object alone, which is how `IsOpened` tells an opened card from a locked one.
// The card then takes no more clicks, so a second click does not fold it.
void NoticeCard::Select() {
  Selected = true;
  Refresh();
  SelectedObject->SetActive(true);
  GetComponent<Selectable>()->SetInteractable(false);
  ValueTarget->SetContent(Value.ToText());
}

/// Sends the click from the button only, because a click on the card unfolds it.
void NoticeCard::OpenLink() const {
  EngineAccess::SendEventToBoundEntity<PointerClickEvent>(GetComponent<EntityBehaviour>()->Entity);
}

void NoticeCard::SetIcon(std::string_view key) const {
  Icon->SetKey(key);
  Icon->SetEnabled(true);
}

void NoticeCard::SetHovered(bool value) {
  Hovered = value;
  // During the tutorial, a card that cannot be clicked does not react to the pointer at all.
  // `Hovered` is still kept up to date.
  if (NoticeCardSystem::IsTutorialShown() && !GetComponent<Selectable>()->Interactable()) return;
  GetComponent<Animator>()->SetTrigger(value ? EnterTrigger : ExitTrigger);
}

Ref<NoticeCardList> NoticeCardList::Build(GameObject& parent) {
  return Ui::Add<NoticeCardList>(parent, "Notices", [](NoticeCardList& list) {
    GameObject& object = *list.GetGameObject();
    Ui::OwnEntity(object);
    list.CardPrefab = NoticeCard::Prefab();
    list.View = Ui::Child(object, "View")->GetComponent<RectTransform>();
    GameObject& cards = GrowingScroll::BuildRows(*list.View->GetGameObject());
    list.Container = cards.GetTransform();
    const auto background = list.View->GetComponent<Image>();
    background->SetColor(Color::Clear);
    background->RaycastTarget = false;                    // below the last card, clicks reach the showroom
    cards.AddComponent<Image>()->SetColor(Color::Clear);  // so that the mouse wheel also works between two cards
  });
}

std::string PluralCountLabel::FormatCount(std::int32_t count) const {
  // The order has to match the numbers of the forms that `FormFor` returns: 0 takes `ManyText`, 1
  // `OneText` and 2 `FewText`.
  const std::array words{&ManyText, &OneText, &FewText};
  return FormatText(At(words, static_cast<int>(PluralForms::FormFor(count)))->Text(), count);
}

// Builds the text in two steps: the count goes into its plural form, and the result into
// `Template`. `Show` comes last, so an override finds both numbers and both texts already set.
void PluralCountLabel::SetCount(std::int64_t count, std::int64_t value) {
  Count = count;
  CountText->SetContent(FormatText(Template.Text(), FormatCount(static_cast<std::int32_t>(count))));
  Value = value;
  ValueText->SetContent(FormatText(ValueTemplate.Text(), value));
  Show();
}

// Level 0 or less means no rank and hides the badge. The frame is the same for all other levels;
// only the sign depends on the level.
void RankBadge::Show(const RankBadge& badge, int level) {
  badge.Badge->SetActive(level > 0);
  if (level <= 0) return;
  badge.Frame->SetByName("1");
  ShowNumberIcon(*badge.Sign, level);
}

REGISTER(NoticeRange);
REGISTER(NoticeOrderComponent);
REGISTER(NoticeSeenMarker);
REGISTER(NoticeRewardComponent);
REGISTER(NoticeThresholdComponent);

}  // namespace game
