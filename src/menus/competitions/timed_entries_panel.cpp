/*
 * Keeps a panel of timed entries in step with their entities. The system schedules a refresh when
 * an entry, its info or the screen arrives, and the handler joins the entry with the info of its
 * group and passes both to the panel. The panel holds one row per entity id in `Entries`;
 * `ShowDetails` writes a row to its card and, if it is selected, to the details. `Update` repeats
 * this twice a second, so countdowns run without new data. Clicks in the details go back as events
 * on the entity of the entry, with a shared pause between them.
 */
#include "menus/competitions/timed_entries_panel.h"

#include "framework/needs/config.h"
#include "framework/system.h"
#include "model/battle/mode_rules.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/graphics/texture.h"
#include "platform/ui/ui.h"
#include "services/boot/engine_access.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/component_util.h"
#include "ui/building/ui_ext.h"
#include "ui/looks/entity_picture.h"

namespace game {
namespace {

// A list with one side continues in the second column, so at most 16 of its names are shown.
constexpr int LinesPerColumn = 8;
constexpr float RefreshPeriod = 0.5f, ActionPause = 3;  // seconds of real time
// Values of `TimerMode`. `TimerText` shows other values as a bare clock, and they allow no
// secondary action.
constexpr int NoTimer = 0, CountdownToStart = 1, CountdownToEnd = 2;

// Arrival times, stamps and the pause between actions all come from this clock and can be compared
// with each other.
float RealTime() { return Time::RealtimeSinceStartup(); }
std::string Capitals(const std::string& name) { return ToUpper(name, Culture::Current()); }
std::string ModeOf(const NoticeFilter& data) {
  const std::string known = Localization::Get("rooms." + data.ModeText);
  // A mode without a translation is shown by its raw text.
  return known.empty() ? data.ModeText : known;
}

void SetButtonEnabled(const Ref<Button>& button, bool enabled) {
  button->SetInteractable(enabled);
  // The group dims the button together with its label.
  ComponentUtil::GetOrAdd<CanvasGroup>(button->GetGameObject())->Alpha = enabled ? 1 : 0.35f;
}

/// Shows the middle of the picture, cut to the aspect ratio of a frame.
void ShowCover(RawImage& image, const Ref<Texture2D>& texture, float aspect) {
  if (!texture) return;
  image.SetTexture(texture);
  // White leaves the colours of the texture unchanged, in place of the dark tint of an empty
  // picture.
  image.SetColor(Color::White);
  const float own = static_cast<float>(texture->Width()) / static_cast<float>(texture->Height());
  // The shares of the picture that stay visible. A texture of 200 by 100 in a square frame has
  // `own` = 2 and `aspect` = 1, so width is 0.5 and height 1; the cut starts at 0.25 and removes a
  // quarter on the left and on the right.
  const float width = aspect < own ? aspect / own : 1, height = aspect < own ? 1 : own / aspect;
  image.SetUvRect({(1 - width) / 2, (1 - height) / 2, width, height});
}

// Entry, info and screen may arrive in different orders. Each arrival schedules the same refresh,
// and `UpdateEntry` does nothing while the info is missing.
class TimedEntriesSystem : public EntityLookup {
 public:
  struct EntryNode : NodeWith<NoticeFilter> {
    Has<TimedEntryGroupComponent> Group;
  };
  struct InfoNode : NodeWith<PictureKeyComponent> {
    Has<NameTextComponent> Name;
    Has<TimedEntryGroupComponent> Group;
  };
  struct PictureNode : InfoNode {
    Has<LoadedPictureComponent> Picture;
  };
  struct UserNode : NodeWith<LevelComponent> {
    Has<CurrentUserComponent> User;
  };
  using ScreenNode = NodeWith<TimedEntriesPanel>;
  using LinkedEntries = Joined<TimedEntryGroupComponent, NodeList<EntryNode>>;

  TimedEntriesSystem() {
    On<&TimedEntriesSystem::AnnounceEntry>();
    On<&TimedEntriesSystem::AnnounceEntriesOf>();
    On<&TimedEntriesSystem::ResetScreen>();
    On<&TimedEntriesSystem::UpdateEntry>();
    On<&TimedEntriesSystem::RemoveEntry>();
    On<&TimedEntriesSystem::ApplyImage>();
    On<&TimedEntriesSystem::ForgetRequest>();
  }

  void AnnounceEntry(ComponentAddedEvent&, EntryNode& entry) {
    // The countdown runs from the arrival and not from the opening of the screen: an entry that
    // waited 10 seconds is first shown with 10 seconds less.
    entry.Its->ArrivedAt = RealTime();
    Announce(entry);
  }
  // Catches up on entries that came before their info, which `UpdateEntry` had to skip.
  void AnnounceEntriesOf(ComponentAddedEvent&, InfoNode&, LinkedEntries entries) {
    for (EntryNode& entry : entries) Announce(entry);
  }

  void ResetScreen(ComponentAddedEvent&, ScreenNode& screen, All<NodeList<EntryNode>> entries) {
    // Also builds the layout of a new screen, which `Arrange` and the refreshes rely on.
    screen.Its->Clear();
    for (EntryNode& entry : entries) Announce(entry);
    screen.Its->Arrange();  // the screen may be drawn before its first `Update`
  }

  void UpdateEntry(TimedEntryRefreshEvent&, EntryNode& entry,
                   Joined<TimedEntryGroupComponent, NodeList<InfoNode>> known, All<ScreenNode> screen,
                   All<UserNode> user) {
    if (known.empty()) return;
    InfoNode& info = known[0];
    // Goes first, because adding the entry draws its card at once and the lock depends on the rank
    // of the user.
    screen->Its->SetUserState(user->Its->Level, user->Entity->HasComponentOf<FullPrivilegeMarker>());
    auto picture = EntityPicture::Of(*info.Entity);
    screen->Its->AddOrUpdateEntryWithInfo(*entry.Entity, *info.Entity, *entry.Its, info.Name->Text, picture);
    // The set keeps repeated refreshes, and several entries with the same info, from requesting a
    // picture again. `ApplyImage` delivers it when it is loaded.
    if (!picture && requestedPictures.Add(info.Entity->Id())) EntityPicture::Request(*info.Entity);
  }

  void RemoveEntry(ComponentRemovedEvent&, EntryNode& entry, All<ScreenNode> screen) {
    screen->Its->RemoveEntry(*entry.Entity);
  }

  void ApplyImage(ComponentAddedEvent&, PictureNode& info, LinkedEntries entries, All<ScreenNode> screen) {
    // One info can serve several entries of its group, so each of them gets the picture.
    for (EntryNode& entry : entries) screen->Its->SetEntryImage(*entry.Entity, EntityPicture::Of(*info.Entity));
  }

  /// Allows a new request, because another entity can have the same id after the next sign-in.
  void ForgetRequest(ComponentRemovedEvent&, InfoNode& info) { requestedPictures.Remove(info.Entity->Id()); }

 private:
  void Announce(EntryNode& entry) { ScheduleEventOfTypeOnNode<TimedEntryRefreshEvent>(entry); }

  OrderedSet<EntityId> requestedPictures;
};
INSTALL("NoticesInstaller.Install", 12, TimedEntriesSystem);

}  // namespace

REGISTER(TimedEntryGroupComponent);
REGISTER(TimedEntryChoiceEvent);
REGISTER(TimedEntryActionEvent);

void TimedEntriesTexts::Refresh() {
  // Without a config the texts keep the values they have.
  if (ConfigProvider->HasConfig(ConfigPath())) LocalizedTextSource::Refresh();
}

int TimedEntryRow::RemainingSeconds() const {
  // The data holds the seconds left on arrival, and `Stamp` the time of arrival: 90 seconds and a
  // stamp 20.7 seconds ago give 90 - 20 = 70. Negative input and an expired timer both give 0.
  return std::max(0, std::max(0, Data.TimerSeconds) - TruncToInt32(RealTime() - Stamp));
}

bool TimedEntryRow::CanUseSecondaryAction() const {
  // Before the start the action is open at any time; during the countdown to the end it closes
  // when fewer than 30 seconds remain.
  return Data.TimerMode == CountdownToStart || (Data.TimerMode == CountdownToEnd && RemainingSeconds() >= 30);
}

TimedEntryRow& TimedEntriesPanel::AddOrUpdateEntry(IEntity& entity, const NoticeFilter& data, std::string name,
                                                   const Ref<Texture2D>& picture) {
  EnsureLayout();
  // Creates the row on first sight of the id, and a later update reuses the row with its card. The
  // returned reference points into `Entries`, so it must not be kept past the removal of the row.
  TimedEntryRow& row = Entries[entity.Id()];
  row.Id = entity.Id();
  row.Entity = entity.Share();
  if (!row.Card) BuildRow(row);
  row.Data = data;
  row.Name = std::move(name);
  // Data without an arrival time starts its countdown now.
  row.Stamp = data.ArrivedAt.value_or(RealTime());
  // An update without a picture keeps the one the row already has.
  if (picture) row.Picture = picture;
  ShowDetails(row);
  return row;
}

void TimedEntriesPanel::AddOrUpdateEntryWithInfo(IEntity& entity, IEntity& info, const NoticeFilter& data,
                                                 std::string name, const Ref<Texture2D>& picture) {
  // The info entity lets later refreshes fetch the picture themselves when the row has none.
  AddOrUpdateEntry(entity, data, std::move(name), picture).InfoEntity = info.Share();
}

void TimedEntriesPanel::RemoveEntry(const IEntity& entity) {
  auto* row = Entries.Find(entity.Id());
  if (!row) return;
  SceneObjectUtil::Discard(row->Card);
  Entries.Remove(entity.Id());
  // Otherwise the details would stay open for an entry that no longer exists and keep the list
  // hidden.
  if (entity.Id() == SelectedId) CloseDetails();
}

void TimedEntriesPanel::SetEntryImage(const IEntity& entity, const Ref<Texture2D>& texture) {
  auto* row = Entries.Find(entity.Id());
  if (!row) return;
  row->Picture = texture;
  ShowDetails(*row);
}

void TimedEntriesPanel::Clear() {
  EnsureLayout();
  // The cards are scene objects of their own, so dropping the rows alone would leave them in the
  // list.
  for (auto& [id, row] : Entries) SceneObjectUtil::Discard(row.Card);
  Entries.clear();
  CloseDetails();
}

void TimedEntriesPanel::Update() {
  // Runs one update after the list was filled. The canvases are brought up to date first, so that
  // position 0, the left end, refers to the new width of the content.
  if (std::exchange(scrollResetPending, false)) {
    Canvas::ForceUpdateCanvases();
    ListScroll->SetHorizontalNormalizedPosition(0);
  }
  // Nothing can be drawn before the layout exists; after that the work is limited to one pass per
  // `RefreshPeriod`.
  if (!templatesRoot || RealTime() < nextPeriodicRefresh) return;
  nextPeriodicRefresh = RealTime() + RefreshPeriod;
  for (auto& [id, row] : Entries) ShowDetails(row);
  Arrange();
  // Both sides are equal just when the list has become filled or empty since the last pass. The
  // assignment then stores the new state, and it asks for a scroll reset only if the list is now
  // filled.
  if (Entries.empty() == hasEntries) scrollResetPending = hasEntries = !Entries.empty();
}

void TimedEntriesPanel::Arrange() {
  if (EmptyNote) EmptyNote->SetActive(Entries.empty());
  std::vector<const TimedEntryRow*> rows;
  for (auto& [id, row] : Entries) rows.push_back(&row);
  auto rank = [&](const TimedEntryRow* row) {
    // Tuples compare from left to right, and false sorts before true: entries open to the user
    // come first, then those with more participants. The id settles ties, so cards do not swap
    // places between refreshes.
    return std::tuple(!row->Data.AllowsLevel(UserRank), -std::int64_t{row->Data.Participants}, row->Id);
  };
  SafeSort(rows, [&](auto* a, auto* b) { return rank(a) < rank(b); });
  // Children that belong to no row keep the front places: with 5 children and 3 rows the cards
  // take 2, 3 and 4.
  int place = Content->ChildCount() - static_cast<int>(rows.size());
  for (auto* row : rows) {
    // Skips cards already in place, which spares the layout a needless change.
    if (row->Card->GetTransform()->GetSiblingIndex() != place) row->Card->GetTransform()->SetSiblingIndex(place);
    ++place;
  }
}

std::string TimedEntriesPanel::TimerText(const TimedEntryRow& row) const {
  if (row.Data.TimerMode == NoTimer) return texts->NoTimerText;
  // 125 seconds become "02:05".
  std::string clock = FormatText("{0:00}:{1:00}", row.RemainingSeconds() / 60, row.RemainingSeconds() % 60);
  return row.Data.TimerMode == CountdownToStart ? FormatText(texts->CountdownFormat, clock) : clock;
}

std::string TimedEntriesPanel::CountOf(const NoticeFilter& data) const {
  return FormatText(texts->CountFormat, data.Participants, data.Capacity);
}

void TimedEntriesPanel::EnsureBadge(RankBadge& badge, GameObject& parent, const Vector2& position, int level) {
  // The badge is created when a level first calls for it. If no icon was available, the next
  // refresh tries again.
  if (!badge.Badge && level >= 1) badge = CreateBadge(parent, position);
  if (badge.Badge) RankBadge::Show(badge, level);
}

void TimedEntriesPanel::SetRowLocked(TimedEntryRow& row, bool locked) {
  // A null material gives the picture its default look back.
  row.CardPicture->SetMaterial(locked ? lockMaterial : nullptr);
  if (row.LockOverlay) row.LockOverlay->SetActive(locked);
}

// Writes the whole state of a row to its card. It runs on changes and on each periodic pass, so it
// must be cheap and repeatable.
void TimedEntriesPanel::ShowDetails(TimedEntryRow& row) {
  if (!row.Picture && row.InfoEntity) row.Picture = EntityPicture::Of(*row.InfoEntity);
  row.Title->SetContent(Capitals(row.Name));
  EnsureBadge(row.Badge, *row.Card, {-14, -32}, row.Data.RankLimit);
  // With a badge the title gives up 144: 18 on the left, 18 between title and badge, 94 for the
  // badge and 14 at the right edge.
  row.Title->GetRectTransform()->SetSizeDelta({row.Badge.Badge && row.Data.RankLimit > 0 ? -144.0f : -36.0f, 0});
  SetRowLocked(row, !row.Data.AllowsLevel(UserRank));
  row.ModeText->SetContent(ModeOf(row.Data));
  row.TimerText->SetContent(TimerText(row));
  row.CountText->SetContent(CountOf(row.Data));
  ShowCover(*row.CardPicture, row.Picture, CardSize.X / CardSize.Y);
  if (row.Id == SelectedId) ShowSelected(row);
}

void TimedEntriesPanel::SelectEntry(EntityId id) {
  auto* row = Entries.Find(id);
  if (!row) return;
  // Must be set before `ShowDetails`, which fills the details just for the selected id.
  SelectedId = id;
  // Forces `FillColumn` to rebuild the lines, even for equal names, so names of entities loaded
  // since then are looked up again.
  for (Column& column : Columns) column.Signature.reset();
  UiExt::SetActive(ListScroll, false);
  DetailObject->SetActive(true);
  ShowDetails(*row);
}

void TimedEntriesPanel::CloseDetails() {
  // 0 stands for no selection.
  SelectedId = 0;
  if (!DetailObject) return;
  DetailObject->SetActive(false);
  UiExt::SetActive(ListScroll, true);
}

void TimedEntriesPanel::ShowSelected(const TimedEntryRow& row) {
  const Rect frame = DetailPicture->GetRectTransform()->Rect();
  // The lower bound of 1 avoids a division by zero while the frame has no height yet.
  ShowCover(*DetailPicture, row.Picture, frame.Width / std::max(1.0f, frame.Height));
  // The card already carries the right material, so the large picture shows the same lock state.
  DetailPicture->SetMaterial(row.CardPicture->Material());
  DetailTitle->SetContent(Capitals(row.Name) + " - " + ModeOf(row.Data));
  std::string info = TimerText(row) + " | " + CountOf(row.Data);
  if (row.Data.ExtraValue > 0) info += " | " + FormatText(texts->ExtraValueFormat, row.Data.ExtraValue);
  DetailInfo->SetContent(info);
  EnsureBadge(detailBadge, *DetailObject, {-30, -86}, row.Data.RankLimit);
  ShowSides(row.Data);
  ShowButtons(row);
}

void TimedEntriesPanel::ShowSides(const NoticeFilter& data) {
  // An entry without a custom key has a single list, which is stored in the fields of side one.
  const bool twoSided = data.HasCustomKey();
  DetailScore->SetContent(twoSided ? FormatText("<color=#{0}>{1}</color> : <color=#{2}>{3}</color>",
                                                ColorUtility::ToHtmlStringRGB(SideOneColour), data.SideOneScore,
                                                ColorUtility::ToHtmlStringRGB(SideTwoColour), data.SideTwoScore)
                                   : "");
  Columns[0].Caption->SetContent(twoSided ? texts->SideOneLabel : texts->SingleListCaption);
  Columns[0].Caption->SetColor(twoSided ? SideOneColour : Color::White);
  Columns[1].Caption->SetContent(twoSided ? texts->SideTwoLabel : "");
  Columns[1].Caption->SetColor(SideTwoColour);
  FillColumn(Columns[0], data.SideOneNames, data.SideOneCounts, data.SideOneKeys, 0);
  if (twoSided) {
    FillColumn(Columns[1], data.SideTwoNames, data.SideTwoCounts, data.SideTwoKeys, 0);
  } else {
    // Continues where the first column ends: of 11 names, 0 to 7 stand on the left and 8 to 10 on
    // the right.
    FillColumn(Columns[1], data.SideOneNames, data.SideOneCounts, data.SideOneKeys, LinesPerColumn);
  }
}

void TimedEntriesPanel::FillColumn(Column& column, const std::vector<std::string>& names,
                                   const std::vector<std::int32_t>& counts, const std::vector<std::string>& keys,
                                   int start) {
  // When the list is shorter than `start`, `end` lies before it, the loops do not run and the
  // column stays empty.
  const int end = std::min(static_cast<int>(names.size()), start + LinesPerColumn);
  // The keys may be fewer than the names; a missing one counts as empty and gives a plain line.
  auto keyOf = [&](int item) { return item < std::ssize(keys) ? keys[item] : ""; };
  std::string signature;
  for (int item = start; item < end; ++item) signature += keyOf(item) + ':' + names[item] + '|';
  // Lines are rebuilt only when keys or names change. Counts are left out of the signature,
  // because they are rewritten below in the existing lines. A signature that was reset differs
  // even from an empty one, so old lines also go when the new list is empty.
  if (signature != column.Signature) {
    column.Signature = signature;
    for (auto& line : std::exchange(column.Slots, {})) SceneObjectUtil::Discard(line.Root);
    for (int item = start; item < end; ++item)
      column.Slots.push_back(BuildLine(column, item - start, names[item], keyOf(item)));
  }
  // Depends on the caption, so `ShowSides` sets the captions before it fills the columns.
  UiExt::SetActive(column.Rule, !column.Slots.empty() || !column.Caption->Content().empty());
  for (int item = start; TimedEntrySlot & line : column.Slots) {
    // A name without a count shows 0.
    line.CountText->SetContent(FormatNumber(item < std::ssize(counts) ? counts[item] : 0));
    ++item;
  }
}

void TimedEntriesPanel::ShowButtons(const TimedEntryRow& row) {
  const NoticeFilter& data = row.Data;
  // During the pause after an action all four buttons are disabled; the join and side buttons also
  // need a sufficient rank.
  const bool ready = nextActionAllowed <= RealTime(), mayJoin = ready && data.AllowsLevel(UserRank);
  auto show = [](const Ref<Button>& button, bool shown, bool enabled) {
    UiExt::SetActive(button, shown);
    SetButtonEnabled(button, enabled);
  };
  show(SideOneButton, data.HasCustomKey(), mayJoin && data.SideOneOpen);
  show(SideTwoButton, data.HasCustomKey(), mayJoin && data.SideTwoOpen);
  show(JoinButton, !data.HasCustomKey(), mayJoin && data.SideOneOpen);
  show(SecondaryButton, UserCanWatch, ready && row.CanUseSecondaryAction());
  // The width of 200 plus the gap of 15. Without the secondary button the others move right by
  // this much, for example from -440 to -225.
  const float freeRoom = UserCanWatch ? 0 : 215;  // the width that the hidden button leaves free
  for (auto [button, x] : {std::pair{JoinButton, -440.0f}, {SideTwoButton, -440.0f}, {SideOneButton, -685.0f}})
    button->GetComponent<RectTransform>()->SetAnchoredPosition({x + freeRoom, 20});
}

void TimedEntriesPanel::SendChoice(int choice) {
  TimedEntryChoiceEvent event;
  event.Choice = choice;
  RequestRefresh(event);
}

void TimedEntriesPanel::SendAction() {
  TimedEntryActionEvent event;
  RequestRefresh(event);
}

void TimedEntriesPanel::RequestRefresh(EcsEvent& action) {
  auto* row = Entries.Find(SelectedId);
  // Ignores a click during the pause, or when the selected entry is gone.
  if (RealTime() < nextActionAllowed || !row) return;
  // Set before the redraw, so that `ShowButtons` already disables the buttons.
  nextActionAllowed = RealTime() + ActionPause;
  ShowDetails(*row);  // before the event, because a handler may remove the row
  // The temporary pointer keeps the entity alive until the handlers return, even if one of them
  // removes the row.
  EngineAccess::SendEvent(action, *std::shared_ptr(row->Entity));
}

}  // namespace game
