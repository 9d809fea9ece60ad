/*
 * Turns the entries of the leaderboard into visible rows, but only for places the list has in
 * view. A change of the visible range or of an entry's position sets or clears a mark on the
 * entry. The mark together with a payload creates a row from the prefab and attaches the entry's
 * entity to it, and losing the mark destroys the row. While a row is attached, further handlers
 * copy name, friendship, activity, picture and remaining time from the entity's components to the
 * view, in whatever order these arrive. The prefab and the captions above the list share one set
 * of columns.
 */
#include "menus/ranking/leaderboard_rows.h"

#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/play/search_state.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/player_actions_popup.h"
#include "menus/players/target_popup.h"
#include "menus/ranking/leaderboard.h"
#include "menus/ranking/leaderboard_data.h"
#include "menus/rewards/progress_badge.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/graphics/material.h"
#include "platform/graphics/texture.h"
#include "platform/machine/input.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "services/loop/time_format.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/gauges/fill_bar.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/pointer_events.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"
#include "ui/lists/virtual_list.h"
#include "ui/looks/ui_surface.h"
#include "ui/text/localization.h"

namespace game {

REGISTER(EntryActivityComponent);
REGISTER(EntryPayloadEvent);
REGISTER(ProgressStartedMarker);

// Playing has to be set before the size is computed, because a row without a picture gets its size
// from this flag. The message goes to the parents at every call, even if the value is the same as
// before, and it is no error if no parent listens.
void OrderedEntryView::SetPlaying(bool value) {
  Playing = value;
  Picture->SetMaterial(value ? PlayingMaterial : nullptr);
  OnRectTransformDimensionsChange();
  value ? SendUpwards(EntryStartedPlaying{}, Receiver::Optional)
        : SendUpwards(EntryStoppedPlaying{}, Receiver::Optional);
}

void OrderedEntryView::ShowPicture(const Ref<Texture>& texture) {
  constexpr int layer = 1;
  Picture->SetTexture(texture);
  Animator->SetTrigger(ShowTrigger);
  Animator->SetFloat(SpeedParameter, -0.66f);
  // The speed is negative, so the state runs backwards from where it is now. The time is clamped
  // because it can have run past the end of the clip, and playback would then first have to come
  // back into the range from 0 to 1.
  Animator->Play(PictureState, layer, Mathf::Clamp01(Animator->GetCurrentAnimatorStateInfo(layer).NormalizedTime));
  OnRectTransformDimensionsChange();
}

// Makes the picture cover the row without distortion, so one side matches the row and the other
// may stick out. In a row of 800 by 40, a texture of 200 by 100 has the aspect 2, less than the
// row's 20, and becomes 800 by 400. A texture of 3000 by 100 has the aspect 30 and becomes 1200 by
// 40.
void OrderedEntryView::OnRectTransformDimensionsChange() {
  // The picture can still be null here, because the prefab adds this component before it creates
  // the picture.
  const Ref<Texture> texture = Picture ? Picture->Texture() : nullptr;
  if (!texture) return;
  const Rect row = GetComponent<RectTransform>()->Rect();
  if (texture == Texture2D::White())  // the player has no picture, so only the material is visible
    return Picture->GetRectTransform()->SetSizeDelta(Playing ? row.Size() : Vector2());
  const float aspect = static_cast<float>(texture->Width()) / static_cast<float>(texture->Height());
  const bool isWider = aspect > row.Width / row.Height;
  Picture->GetRectTransform()->SetSizeDelta(isWider ? Vector2{row.Height * aspect, row.Height}
                                                    : Vector2{row.Width, row.Width / aspect});
}

// Also sets the colour of the name, so it must not be called for the user's own row, which has a
// colour of its own.
void OrderedEntryView::ShowFriend(bool isFriend) {
  isFriend ? MoveMarkerToPlaceholder() : HideMarker();
  NameText->SetColor(isFriend ? UiSurface::Friend : UiSurface::Text);
}

void OrderedEntryView::MoveMarkerToPlaceholder() {
  Marker->GetGameObject()->SetActive(true);
  // The position can be copied as it is because the prefab anchors both objects to the same point
  // of the row.
  Marker->SetAnchoredPosition(Placeholder->AnchoredPosition());
  Placeholder->GetGameObject()->SetActive(false);
}

void OrderedEntryView::HideMarker() { Marker->GetGameObject()->SetActive(false); }

// Nothing switches back to the ordinary frame. That is enough because each binding creates a new
// row instead of reusing an old one.
void OrderedEntryView::ShowAlternative() {
  AltHidden->SetActive(false);
  AltShown->SetActive(true);
}

void OrderedEntryView::PlayTriggerA() { Animator->SetTrigger(TriggerA); }
void OrderedEntryView::PlayTriggerB() { Animator->SetTrigger(TriggerB); }

namespace {

class OrderedListRowsSystem : public EntityLookup {
 public:
  struct ListNode : Node {
    Has<VirtualListView> View;
    Has<OrderedListRows> Rows;
  };
  struct RangeNode : ListNode {
    Has<VisibleRangeComponent> Visible;
  };
  struct EntryNode : Node {
    Has<EntryPositionComponent> Position;
  };
  // An entry with a place, the visibility mark and a payload, which is all that is needed to
  // create its row.
  struct InRangeNode : EntryNode {
    Has<RowInRangeComponent> IsInRange;
    Has<EntryPayloadComponent> Payload;
  };
  struct RowNode : EntryNode {
    Has<OrderedEntryView> View;
  };
  // A row whose entity also has the component T, which handlers reach through Its.
  template <class T>
  struct RowWith : RowNode {
    Has<T> Its;
  };

  OrderedListRowsSystem() {
    On<&OrderedListRowsSystem::SetPayload>();
    On<&OrderedListRowsSystem::AddOverlay>();
    On<&OrderedListRowsSystem::ChangeRange>();
    On<&OrderedListRowsSystem::MarkArrival>();
    On<&OrderedListRowsSystem::Unmark>();
    On<&OrderedListRowsSystem::BindRow>();
    On<&OrderedListRowsSystem::UnbindRow>();
    On<&OrderedListRowsSystem::ShowName>();
    On<&OrderedListRowsSystem::FollowFriendship>();
    On<&OrderedListRowsSystem::ShowOwn>();
    On<&OrderedListRowsSystem::ShowPlaying>();
    On<&OrderedListRowsSystem::ShowPicture>();
    On<&OrderedListRowsSystem::ShowDuration>();
    On<&OrderedListRowsSystem::HideDuration>();
    On<&OrderedListRowsSystem::ShowNumbers>();
    On<&OrderedListRowsSystem::HideNumbers>();
    On<&OrderedListRowsSystem::ShowDebugLines>();
  }

  // A later payload overwrites the text in the existing component.
  void SetPayload(EntryPayloadEvent& event, EntryNode& entry) {
    entry.Entity->AddComponentIfAbsent<EntryPayloadComponent>();
    entry.Entity->GetComponentOf<EntryPayloadComponent>().Payload = event.Payload;
  }
  void AddOverlay(ComponentAddedEvent&, ListNode& list) { list.Entity->AddComponentIfAbsent<DebugOverlayComponent>(); }

  // Stores the range for entries that arrive later, then compares every known entry with it. If
  // the range moves from 0-9 to 5-14, entry 2 loses its mark, entry 12 gets one and entry 7 is
  // left alone.
  void ChangeRange(ListRowsChangedEvent& change, ListNode& list, All<NodeList<EntryNode>> entries) {
    list.Entity->AddComponentIfAbsent<VisibleRangeComponent>();
    list.Entity->GetComponentOf<VisibleRangeComponent>().Range = change.Range;
    for (EntryNode& entry : entries) SetInRange(entry, change.Range.Contains(entry.Position->Index));
  }
  // Covers entries that get their position after the range was stored; ChangeRange handles those
  // that are already there.
  void MarkArrival(ComponentAddedEvent&, EntryNode& entry, All<RangeNode> list) {
    SetInRange(entry, list->Visible->Range.Contains(entry.Position->Index));
  }
  // An entry without a position can't stay visible, and clearing the mark also removes its row
  // through UnbindRow.
  void Unmark(ComponentRemovedEvent&, EntryNode& entry) { SetInRange(entry, false); }

  void BindRow(ComponentAddedEvent&, InRangeNode& entry, All<ListNode> list) {
    Logger->Format(LogLevel::Info, "Leaderboard: creating a row for {0}", entry);
    const int index = entry.Position->Index;
    // Without a row in the list for this index there is nothing to fill, so the entry keeps its
    // mark but gets no view.
    if (!list->View->RowAt(index)) return;
    auto row = Object::Instantiate(list->Rows->RowPrefab);
    // The content is put into the list before the entity is attached, so that messages which the
    // view sends upwards can reach the parents.
    list->View->SetRowContent(index, row->GetTransform());
    row->AttachEntity(*entry.Entity);
    list->View->RefreshIfSelected(index);
    LookupRequestEvent picture;
    picture.Init(entry.Payload->Payload, ClassOf<Texture2D>());
    ScheduleEventOnNode(picture, entry);
    // The result is read straight after the event is scheduled, so only an answer given during
    // that call counts. Without one, the row keeps the white texture of the prefab.
    if (!picture.Result.Is<Ref<Texture>>()) return;
    // ShowPicture reacts to the component being added, so an old component is replaced rather than
    // changed; otherwise a new row would not show its picture.
    entry.Entity->RemoveComponentIfPresent<EntryPictureComponent>();
    entry.Entity->AddComponentOf<EntryPictureComponent>(
        [&](auto& found) { found.Picture = picture.Result.As<Ref<Texture>>(); });
  }
  // Reverses BindRow. The list is optional because it may be gone before its rows are.
  void UnbindRow(ComponentRemovedEvent&, NodeWith<RowInRangeComponent>&, Self<RowNode> row,
                 All<Optional<ListNode>> list) {
    const Ref<OrderedEntryView> view(&*row->View);
    if (!view) return;
    if (list) list->View->ForgetRowContent(row->Position->Index);
    // The entity is detached before the object is destroyed, since the entry lives on and can get
    // a new row when it is visible again.
    view->GetComponent<EntityBehaviour>()->DetachEntity();
    Object::Destroy(view->GetGameObject());
  }

  void ShowName(ComponentAddedEvent&, RowWith<NameTextComponent>& row,
                All<Optional<NodeWith<OrderedListStateComponent>>> list) {
    row.View->Person->TargetId = row.Entity->Id();
    // Index counts from 0 and places from 1, so index 4 is shown as "5. " before the name. If the
    // list starts at a selected player, the index says nothing about the place and only the name
    // appears.
    const bool hasPlace = !list || !list->Its->BeginsInside;
    row.View->NameText->SetContent(hasPlace ? FormatText("{0}. {1}", row.Position->Index + 1, row.Its->Text)
                                            : row.Its->Text);
    // Returns before ShowFriend, which would replace the colour that ShowOwn gives to the user's
    // name.
    if (row.Entity->HasComponentOf<CurrentUserComponent>()) return row.View->HideMarker();
    row.View->ShowFriend(row.Entity->HasComponentOf<AcceptedEntryMarker>());
  }
  // Friendship can change while the row is shown. ShowName checks it too, for a friend who was
  // marked before the row had a name.
  void FollowFriendship(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, RowWith<AcceptedEntryMarker>& row) {
    // `Marker` is null if the row is being removed.
    if (row.View->Marker) row.View->ShowFriend(change.Is<ComponentAddedEvent>());
  }
  void ShowOwn(ComponentAddedEvent&, RowWith<CurrentUserComponent>& row) {
    row.View->ShowAlternative();
    UiExt::SetActive(row.View->Person, false);  // the user's own row offers no actions
    row.View->NameText->SetColor(UiSurface::Own);
  }
  // The kind of event decides the value, because the marker may still be found on the entity while
  // its removal is being handled.
  void ShowPlaying(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, RowWith<EntryInBattleMarker>& row) {
    // `Picture` is null if the row is being removed.
    if (row.View->Picture) ShowPlayingOf(row, change.Is<ComponentAddedEvent>());
  }
  void ShowPicture(ComponentAddedEvent&, RowWith<EntryPictureComponent>& row) {
    Logger->Format(LogLevel::Info, "Leaderboard: showing the picture {0}", row.Its->Picture);
    row.View->ShowPicture(row.Its->Picture);
  }
  // Recomputed every frame. With 90 seconds, a start at 100 and the present time 130, the text
  // shows 60 seconds. Before the progress has started, or while the list is marked, it shows the
  // full 90.
  void ShowDuration(FrameEvent&, RowWith<EntryDurationComponent>& row, All<ListNode> list) {
    const bool runs =
        row.Entity->HasComponentOf<ProgressStartedMarker>() && !list->Entity->HasComponentOf<MarkedComponent>();
    row.View->DurationText->SetContent(
        TimeFormat::FormatDuration(row.Its->Seconds - (runs ? GameTime::Now() - row.Its->Start : 0)));
  }
  // ShowDuration no longer runs once the component is gone, so the last text and the bar would
  // otherwise stay.
  void HideDuration(ComponentRemovedEvent&, RowWith<EntryDurationComponent>& row) {
    if (!row.View->DurationText) return;  // null if the row is being removed
    row.View->DurationText->SetContent("");
    row.View->GetComponent<FillBarHolder>()->SetFill(0);
  }
  void ShowNumbers(ComponentAddedEvent&, RowWith<EntryActivityComponent>& row) {
    ShowPlayingOf(row, row.Entity->HasComponentOf<EntryInBattleMarker>());
    const bool isResting = row.Its->Kind == EntryActivity::Resting;
    const std::string kind = ToText(row.Its->Kind), name = Localization::Get("ranking" + kind);
    // Fighting is looked up as "rankingFighting". If there is no localized text, the name of the
    // value is shown instead of an empty column.
    row.View->KindText->SetContent(name.empty() ? kind : name);
    // A resting player is in no battle, so the numbers are left out; otherwise they read like "3 /
    // 8".
    row.View->PairText->SetContent(isResting ? "" : FormatText("{0} / {1}", row.Its->Players, row.Its->Capacity));
    for (const auto& text : {row.View->KindText, row.View->PairText})
      text->SetColor(isResting ? UiSurface::QuietText : UiSurface::Text);
  }
  void HideNumbers(ComponentRemovedEvent&, RowWith<EntryActivityComponent>& row) {
    if (!row.View->KindText) return;  // null if the row is being removed
    // Doesn't use ShowPlayingOf, which could still count the activity that is just being removed.
    row.View->SetPlaying(row.Entity->HasComponentOf<EntryInBattleMarker>());
    for (const auto& text : {row.View->KindText, row.View->PairText}) text->SetContent("");
  }

  void ShowDebugLines(FrameEvent&, NodeWith<DebugOverlayComponent>& overlay, All<NodeList<RowNode>> rows) {
    // GetKeyDown is true only in the frame in which the key goes down, so holding the key switches
    // the lines once.
    if (Input::GetKeyDown(KeyCode::F8)) overlay.Its->Enabled = !overlay.Its->Enabled;
    for (RowNode& row : rows) row.View->DebugLine->SetContent(overlay.Its->Enabled ? DebugLineOf(row) : "");
  }

 private:
  // The only place that changes the mark. Adding it leads to BindRow and removing it to UnbindRow,
  // so the early return keeps repeated calls from creating or destroying rows again.
  void SetInRange(const EntryNode& entry, bool isInRange) {
    if (entry.Entity->HasComponentOf<RowInRangeComponent>() == isInRange) return;
    Logger->Format(LogLevel::Info,
                   isInRange ? "Leaderboard: entry {0} is now visible" : "Leaderboard: entry {0} is no longer visible",
                   entry.Entity->Id());
    isInRange ? entry.Entity->AddComponentIfAbsent<RowInRangeComponent>()
              : entry.Entity->RemoveComponentOf<RowInRangeComponent>();
  }
  // A row counts as playing if either source says so: the battle marker, passed in by the caller,
  // or an activity of Fighting. The activity is null until it has arrived.
  static void ShowPlayingOf(const RowNode& row, bool canBeWatched) {
    const auto* activity = row.Entity->TryGetComponentOf<EntryActivityComponent>();
    row.View->SetPlaying(canBeWatched || (activity && activity->Kind == EntryActivity::Fighting));
  }
  // The index is printed as stored, so the first entry reads #0 here although its name starts with
  // 1.
  static std::string DebugLineOf(const RowNode& row) {
    const OrderedEntryRecord& record = row.Position->Entry;
    return FormatText("{0} #{1} {2} {3} {4} {5}", row.Entity->Id(), row.Position->Index, record.DoubleValue,
                      record.IntValue, record.LongValueA, record.LongValueB);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, OrderedListRowsSystem);

/// Position of a column in fractions of the width, so that captions and columns align in every window.
struct Column {
  // In a row 1000 wide, 0.4 and 0.62 make a column from 400 to 620.
  float Left, Right;
  TextAnchor Alignment = TextAnchor::MiddleLeft;

  // The key is for captions with a fixed text. The cells of a row leave it empty, because their
  // text is set later from the entry.
  Ref<Text> Add(GameObject& parent, std::string_view name, std::string_view key = {}) const {
    const Ref<Text> text = Ui::Label(parent, name, key);
    text->SetAlignment(Alignment);
    Ui::Span(*text->GetGameObject(), {Left, 0}, {Right, 1});
    return text;
  }
};
struct Columns {
  // Kind and Players meet at 0.62, but their texts are aligned to opposite sides. The space after
  // 0.85 is left for the button at the right edge.
  static constexpr Column Name{0.045f, 0.39f}, Kind{0.4f, 0.62f}, Players{0.62f, 0.74f, TextAnchor::MiddleRight},
      Time{0.75f, 0.85f, TextAnchor::MiddleRight};
};

Controller RowClips() {
  Controller clips;
  clips.State("Rest");
  clips.Layer("Picture");
  // The 1 must match the layer that OrderedEntryView::ShowPicture plays.
  clips.State(OrderedEntryView::PictureState, 1)
      .SpeedBy(OrderedEntryView::SpeedParameter)
      .Write([](GameObject& row, float veil) {
        // The picture is opaque at a veil of 0 and invisible at 1; a veil of 0.25 gives an alpha
        // of 0.75. The row is passed in, so the clip holds no reference to a particular row.
        row.GetComponent<OrderedEntryView>()->Picture->SetColor({1, 1, 1, 1 - veil});
      });
  return clips;
}

}  // namespace

// Uses the same fractions as the cells, so captions stand above their columns as long as the head
// is as wide as the rows.
void BuildOrderedHead(GameObject& head) {
  for (auto [column, name, key] : {std::tuple{Columns::Name, "Player", "rankingPlayer"},
                                   {Columns::Kind, "Now", "rankingNow"},
                                   {Columns::Players, "Players", "rankingPlayers"},
                                   {Columns::Time, "Time", "rankingTime"}}) {
    column.Add(head, name, key)->SetColor(UiSurface::QuietText);
  }
}

// Children added later are drawn over earlier ones and get clicks first, so the order matters:
// picture, frames, friend sign, texts and then the buttons.
Ref<EntityBehaviour> OrderedEntryPrefab() {
  return Ui::Prefab<EntityBehaviour>("OrderedEntry", [](EntityBehaviour&, GameObject& row) {
    auto view = row.AddComponent<OrderedEntryView>();
    view->Animator = row.AddComponent<Animator>();
    view->Animator->Controller = RowClips();
    row.AddComponent<TargetOptionsView>()->Prefab = EntityActionPopup::Prefab();
    view->Picture = Ui::Add<RawImage>(row, "Picture");
    Ui::Place(*view->Picture->GetGameObject(), {0.5f, 0.5f}, {0, 0}, {0, 0});
    // The white texture stands for a player without a picture. OnRectTransformDimensionsChange
    // compares with exactly this texture, so another placeholder would be treated as a real
    // picture.
    view->Picture->SetTexture(Texture2D::White());
    // A copy of the material, so that the tint doesn't change other images that use the same one.
    view->PlayingMaterial = New<Material>(view->Picture->Material());
    view->PlayingMaterial->SetColor({UiSurface::Own.R, UiSurface::Own.G, UiSurface::Own.B, 0.12f});
    view->AltHidden = Ui::Child(row, "Frame");
    view->AltShown = Ui::Hidden(row, "OwnFrame", [](GameObject& frame) {
      const Ref<Image> edge = Ui::Picture(frame, "Edge");
      edge->SetColor(UiSurface::Own);
      edge->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Left, 0, 4);
    });
    view->Placeholder = Ui::Place(*Ui::Child(row, "Placeholder"), {0, 0.5f}, {32, 0}, {24, 24});
    const Ref<SpriteByKeyImage> mark = WidgetTree::Sign(row, "Friend", "friend", UiSurface::Friend);
    view->Marker = Ui::Place(*mark->GetGameObject(), {0, 0.5f}, {32, 0}, {24, 24});
    Ui::Child(row, "Texts", [&](GameObject& texts) {
      view->NameText = Columns::Name.Add(texts, "Name");
      view->NameText->SetFontSize(TextSize::Button);
      // Names come from players, so tags in them are shown as plain characters instead of changing
      // the text's look.
      view->NameText->SetRichText(false);
      view->KindText = Columns::Kind.Add(texts, "Kind");
      view->PairText = Columns::Players.Add(texts, "Players");
      view->DurationText = Columns::Time.Add(texts, "Duration");
      // Added to the row itself, where HideDuration looks for it next to the view.
      const auto time = row.AddComponent<FillBarHolder>();
      time->Label = view->DurationText;
      time->Bar = Ui::Add<FillBar>(texts, "TimeLeft", [](FillBar& bar) {
        Ui::Span(*bar.GetGameObject(), {Columns::Time.Left, 0.14f}, {Columns::Time.Right, 0.2f});
        bar.Image = FillBar::AddFill(*bar.GetGameObject(), "Fill", UiSurface::Own);
        bar.SetFill(0);  // empty until there is a countdown
      });
      view->DebugLine = Ui::Note(texts, "Debug");
      Ui::Span(*view->DebugLine->GetGameObject(), {Columns::Name.Left, 0}, {Columns::Time.Right, 0.3f});
      const Ref<Button> person = EntityEvents::AddButton<PointerClickEvent>(texts, "Person");
      person->GetComponent<Image>()->SetColor(Color::Clear);  // transparent, because the button covers the whole row
      Ui::OwnEntity(*person->GetGameObject());
      view->Person = person->GetGameObject()->AddComponent<TargetNameView>();
      view->Person->Prefab = TargetActionPopup::Prefab();
      // Comes after the button that covers the whole row, which would otherwise lie on top and
      // take its clicks.
      const Ref<Button> more = EntityEvents::AddButton<PointerClickEvent>(texts, "More", "entryMore");
      more->GetComponent<Image>()->SetColor(UiSurface::Hovered);  // stands out from the row, which is a button too
      Ui::Place(*ButtonLook::IconOnly(more, "more")->GetGameObject(), {1, 0.5f}, {-44, 0}, {56, 40});
    });
  });
}

}  // namespace game
