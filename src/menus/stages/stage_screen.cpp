/*
 * Runs the map screen on which the player collects entries stage by stage, and builds its objects.
 * `StageScreenSystem` hands the progression and its maps to `StageScreen` with `SetPending`, and
 * turns button clicks into requests to the server. The next `Update` calls `Refresh`, which fills
 * the strip and the map and picks the panel's mode from the collected ids, the timer and a reward
 * that is ready. A request turns the buttons off; the next refresh or a timeout turns them on
 * again. `Awake` connects the map with the mode panel.
 */
#include "menus/stages/stage_screen.h"

#include <algorithm>

#include "audio/players/sound_prefabs.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/containers/container_contents.h"
#include "menus/containers/container_rows.h"
#include "menus/containers/container_screen.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_ui.h"
#include "menus/stages/entry_status_strip.h"
#include "menus/stages/stage_mode_panel.h"
#include "menus/stages/stage_tile.h"
#include "menus/upgrades/level_captions.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "platform/animation/animator.h"
#include "platform/audio/audio_source.h"
#include "services/application/input_names.h"
#include "ui/animation/callback_relay.h"
#include "ui/animation/clips.h"
#include "ui/animation/persistent_sound.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/popups/popup_window.h"

namespace game {

REGISTER(LayoutNumberComponent);
REGISTER(CollectedComponent);
REGISTER(StageComponent);
REGISTER(StageTimerComponent);
REGISTER(StageAccessComponent);
REGISTER(StageLayouts);
REGISTER(ChooseEntryEvent);
REGISTER(ClaimRewardEvent);
REGISTER(NextStageEvent);
REGISTER(NextLayoutEvent);
REGISTER(StageRewardEvent);

// Links the two halves of the screen. A selection on the map updates the buttons and the details,
// and a new mode goes back to the map, which allows selection in the mode `Missing` only.
void StageScreen::Awake() {
  Ref<StageScreen> self(this);
  Map->SelectionChanged = [self](const Ref<ScatterIcon>& icon) {
    self->UpdateButtons(icon);
    self->ModePanel->OnSelectionChanged(icon ? icon->State : std::nullopt);
  };
  ModePanel->ModeChanged = [self](int mode) { self->Map->SetAllBadges(mode); };
}

void StageScreen::Show() {
  BackOverride::Take(this, &StageScreen::Close);
  // Remembers the frame for `LateUpdate`. The press that closes the intro also opens this screen,
  // and must not close it in the same frame.
  shownFrame = Time::FrameCount();
  GetGameObject()->SetActive(true);
}

// `CancelInvoke` drops a waiting `EnableButtons`, so it does not run on the closed screen.
void StageScreen::Close() {
  BackOverride::Leave(*this);
  CancelInvoke();
  GetGameObject()->SetActive(false);
}

/// Closes the screen in `LateUpdate`, after the menu's back action, which also closes the screen.
void StageScreen::LateUpdate() {
  if (InputNames::Button2Down() && Time::FrameCount() != shownFrame) Close();
}

void StageScreen::Show(IEntity& progression, std::shared_ptr<StageLayouts> maps) {
  SetPending(progression, std::move(maps));
  Refresh();
}

// Keeps shared ownership of the progression and the maps, and only marks the screen as outdated.
// Several calls before the next `Update` lead to one `Refresh` with the last values.
void StageScreen::SetPending(IEntity& progression, std::shared_ptr<StageLayouts> maps) {
  node = progression.Share();
  layouts = std::move(maps);
  RefreshPending = true;
}

void StageScreen::Update() {
  if (!node || !node->IsAlive()) return;
  if (RefreshPending) Refresh();
  // The countdown can end without any message from the server. `ShowStageResult` leaves the mode
  // `Running`, so this happens once for each countdown.
  if (ModePanel->Mode() == StageModePanel::Running && IsOver()) ShowStageResult();
}

// The map is set up before `UpdateStage`, which reads `Map->Selected` through `EnableButtons`.
void StageScreen::Refresh() {
  RefreshPending = false;
  StatusStrip->Fill(static_cast<int>(Layout().Entries.size()), Layout().Entries, PartOf<CollectedComponent>(*node).Ids);
  Map->Setup(Layout(), *node);
  UpdateStage();
  // `ModeChanged` is not called when the mode stays the same, so the freshly set up map is told
  // the mode here.
  Map->SetAllBadges(ModePanel->Mode());
  UpdateStatusText();
}

// Picks the mode by priority: a reward to claim, then a finished map, then a stage whose time is
// over, then the countdown. A reward therefore has to be claimed before the end of the map is
// shown.
void StageScreen::UpdateStage() {
  ReadyReward = FindReadyReward();
  UiExt::SetActive(ClaimButton, ReadyReward.has_value());
  EnableButtons();
  StageBar->ShowLevelLabel(Stage());
  if (ReadyReward) return ModePanel->ShowReward(Stage(), *ReadyReward);
  if (AllCollected()) {
    ModePanel->ShowAllDone();
    // Replaces the stage label set above, since a finished map has no current stage.
    return StageBar->ShowDefaultLabels();
  }
  if (IsOver()) return ShowStageResult();
  auto& timer = PartOf<StageTimerComponent>(*node);
  // The panel takes seconds: 90500 ms become 90.5.
  ModePanel->ShowCountdown(Stage(), timer.EndTime, static_cast<float>(timer.DurationMs) / 1000);
}

void StageScreen::ShowStageResult() {
  StageCollected() ? ModePanel->ShowStageComplete(Stage()) : ModePanel->ShowMissing(Stage());
}

void StageScreen::UpdateStatusText() {
  // With 12 entries, 12 collected ids give the text for all, 0 the text for none, and 5 the text
  // for some. More ids than entries clear the text. A map without entries counts as complete,
  // because that case is tested first.
  const std::size_t collected = PartOf<CollectedComponent>(*node).Ids.size(), all = Layout().Entries.size();
  const LocalizedKey& key = collected == all ? StatusKeyAll : collected == 0 ? StatusKeyNone : StatusKeySome;
  ItemUi::SetCapitals(StatusText, collected <= all ? key.Text() : "");
}

// While a reward is ready, both take buttons are hidden and the claim button is used instead.
// Otherwise one of the two is visible, depending on whether the selected entry gives a container,
// and it can be pressed only with a selection. A selected icon must have a state, or `value()`
// throws.
void StageScreen::UpdateButtons(const Ref<ScatterIcon>& selected) {
  const bool hasReward = FindReadyReward().has_value();
  const bool isContainer = selected && selected->State.value().StatusCode() == ListEntryState::Container;
  UiExt::SetActive(ChooseButton, !hasReward && !isContainer);
  UiExt::SetActive(ContainerButton, !hasReward && isContainer);
  for (auto& button : {ChooseButton, ContainerButton}) button->SetInteractable(static_cast<bool>(selected));
  if (hasReward) ClaimButton->SetInteractable(true);
}

void StageScreen::DisableButtons() {
  for (auto& button : {ChooseButton, ClaimButton, ContainerButton, NextStageButton, NextLayoutButton})
    button->SetInteractable(false);
  InvokeAfter(AnswerWait::Ordinary, &StageScreen::EnableButtons);  // the server may never answer
}

// Also ends the wait started by `DisableButtons`. Otherwise the old timer could enable the buttons
// again after a newer click.
void StageScreen::EnableButtons() {
  CancelInvoke();
  NextStageButton->SetInteractable(true);
  // With 10 battles required and 7 played, 3 remain: the button is off and the note shows the
  // number. At 0 the note is hidden.
  const std::int64_t battles = BattlesToNextLayout();
  NextLayoutButton->SetInteractable(battles == 0);
  UiExt::SetActive(NextLayoutNote, battles > 0);
  NextLayoutNote->SetContent(FormatText(NextLayoutKey.Text(), battles));
  UpdateButtons(Map->Selected);
}

/// Returns the number of battles that the player still has to play before the server opens the next map.
std::int64_t StageScreen::BattlesToNextLayout() const {
  const auto* access = node->TryGetComponentOf<StageAccessComponent>();
  // `Missing` does not go below 0 and counts an absent counter as 0 battles. A progression without
  // the component has nothing to wait for.
  return access ? access->Missing(layouts->Required) : 0;
}

int StageScreen::Stage() const { return PartOf<StageComponent>(*node).Stage; }

/// Whether the stage's time is over. The timer is missing while the server replaces it.
bool StageScreen::IsOver() const {
  auto* timer = node->TryGetComponentOf<StageTimerComponent>();
  // An absent timer counts as not over, so `Update` does not end the stage while there is none.
  return timer && timer->EndTime <= GameTime::Now();
}

// Returns a view of the entries from the start of the map up to the current stage, including
// earlier stages. If the table is {3, 7}, stage 0 has the first 4 entries, stage 1 the first 8,
// and stage 2 all of them. A last index of -1 gives an empty view.
std::span<const ListEntryState> StageScreen::ReachedEntries() const {
  return std::span(Layout().Entries).first(Layout().LastIndexIn(Stage()) + 1);
}

// Compares the numbers only, unlike `StageCollected`, which looks up each entry's id.
bool StageScreen::AllCollected() const {
  return PartOf<CollectedComponent>(*node).Ids.size() == Layout().Entries.size();
}

// True for a stage without entries, since there is nothing left to collect.
bool StageScreen::StageCollected() const {
  return std::ranges::all_of(ReachedEntries(),
                             [&](auto& entry) { return PartOf<CollectedComponent>(*node).Contains(entry); });
}

// Returns the first reward in map order whose progress item has all its pieces, for example 5 of
// 5, and is linked to an item. The entry itself must already be collected. The returned `Id` is
// the progress item that `ClaimReward` sends.
std::optional<IdAmount> StageScreen::FindReadyReward() const {
  for (const ListEntryState& entry : ReachedEntries()) {
    if (!PartOf<CollectedComponent>(*node).Contains(entry) || entry.StatusCode() != ListEntryState::Progress) continue;
    const ItemViewModel* part = ProgressItemViewModel::Find(entry.RefB.value().Id);
    if (part && ProgressItemViewModel::LinkedItem(*part) &&
        ProgressItemViewModel::Progress(*part) == ProgressItemViewModel::Target(*part))
      return entry.RefB;
  }
  return {};
}

// Hides the map screen, which `Close` shows afterwards.
void StageIntroPopup::Show() {
  UiExt::SetActive(NextScreen, false);
  PopupBase::Show();
}

void StageIntroPopup::Close() {
  // `LateUpdate` calls this for each press of the button; without the check, a press on a closed
  // popup would open the map.
  if (!IsOpen) return;
  PopupBase::Close();
  NextScreen->Show();
}

void StageIntroPopup::LateUpdate() {
  if (InputNames::Button2Down()) Close();
}

namespace {

// Number of rings on the map and of stage marks in the panel. `BuildStageBar` lists its five names
// separately, so change both together.
constexpr int StageCount = 5;

// Matches an entity that has all four components. Handlers that take this node can read them
// without checks.
struct ProgressNode : Node {
  Has<LayoutNumberComponent> Layout;
  Has<CollectedComponent> Collected;
  Has<StageComponent> Stage;
  Has<StageTimerComponent> Timer;
};

// Searches below the persistent root on each call, and returns null if the sounds have not been
// created. Callers must check.
Ref<StageSounds> Sounds() { return PersistentRoot::Get()->GetComponentInChildren<StageSounds>(); }

/// Fills the map, and sends the player's choices to the server.
class StageScreenSystem : public EntityLookup {
 public:
  using RootNode = NodeWith<StageScreenRoot>;
  using ScreenNode = NodeWith<StageScreen>;
  using LayoutsNode = NodeWith<StageLayouts>;

  StageScreenSystem() {
    On<&StageScreenSystem::CreateSounds>();
    On<&StageScreenSystem::DestroySounds>();
    On<&StageScreenSystem::Open>();
    On<&StageScreenSystem::Close>();
    On<&StageScreenSystem::CloseAll>();
    On<&StageScreenSystem::Show>();
    On<&StageScreenSystem::ShowLater>();
    On<&StageScreenSystem::ChooseEntry>();
    On<&StageScreenSystem::ClaimReward>();
    // One template handles both requests, because neither carries a value: the first type is the
    // click, the second the event for the server.
    On<&StageScreenSystem::Act<StageScreenNextStageEvent, NextStageEvent>>();
    On<&StageScreenSystem::Act<StageScreenNextLayoutEvent, NextLayoutEvent>>();
    On<&StageScreenSystem::OpenContainer>();
  }

  void CreateSounds(ComponentAddedEvent&, RootNode& root) {
    // The sounds live below the persistent root, not below the screen. The check prevents a second
    // copy if another root is added.
    if (!Sounds()) Object::Instantiate(root.Its->SoundPrefab, PersistentRoot::Get());
  }
  void DestroySounds(ComponentRemovedEvent&, RootNode&) {
    for (auto& sounds : Object::FindObjectsOfType<StageSounds>()) Object::Destroy(sounds->GetGameObject());
  }

  void Open(StageScreenOpenEvent&, Node&, All<ProgressNode> progress, All<RootNode> root) {
    // The intro appears while the player has collected nothing on the first map. On a later map
    // `Value` is above 0, so an empty collection opens the map directly.
    if (progress->Collected->Ids.empty() && progress->Layout->Value == 0)
      return root->Its->GetComponentInChildren<StageIntroPopup>(true)->Show();
    root->Its->GetComponentInChildren<StageScreen>(true)->Show();
  }
  void Close(StageScreenCloseEvent&, ScreenNode& screen) { screen.Its->Close(); }
  /// Closes the map and the intro when the progression, its maps or the tile is removed.
  void CloseAll(ComponentRemovedEvent&, AnyOf<NodeWith<LayoutNumberComponent>, LayoutsNode, NodeWith<AvailabilityView>>,
                All<RootNode> root) {
    auto intro = root->Its->GetComponentInChildren<StageIntroPopup>(true);
    if (intro->IsOpen) intro->PopupBase::Close();  // `StageIntroPopup::Close` would open the map
    auto screen = root->Its->GetComponentInChildren<StageScreen>(true);
    // An inactive screen is left alone, so `Close` does not give back a back action that the
    // screen has not taken.
    if (screen->GetGameObject()->ActiveSelf()) screen->Close();
  }

  // Fills the screen in the next `Update`. By then the screen's parts are awake, and all changes of the server have
  // arrived.
  void Show(ComponentAddedEvent&, ScreenNode& screen, All<ProgressNode> progress, All<LayoutsNode> layouts) {
    // Clears what the last opening left behind, such as a fade that was cut off. `ShowLater` skips
    // this, because there the screen is already open and its old sub-panel should fade out.
    screen.Its->ModePanel->Reset();
    screen.Its->SetPending(*progress->Entity, layouts->Entity->ShareComponentOf<StageLayouts>());
  }
  void ShowLater(ComponentAddedEvent&, ProgressNode& progress, All<ScreenNode> screen, All<LayoutsNode> layouts) {
    screen->Its->SetPending(*progress.Entity, layouts->Entity->ShareComponentOf<StageLayouts>());
  }

  void ChooseEntry(StageScreenChooseEntryEvent&, ScreenNode& node, All<ProgressNode> progress) {
    StageScreen& screen = *node.Its;
    if (!screen.Map->Selected) throw InvalidOperationError("no entry is selected");
    // Copies the id and the target at the click, so a later change of the selection does not alter
    // the request.
    auto send = [id = screen.Map->Selected->State.value().EntryId, target = progress->Entity->Share()] {
      EngineAccess::SendValueEvent<&ChooseEntryEvent::EntryId>(id, target);
    };
    // The request is sent from the animation: its clip calls `CallbackRelay::RunOnce`, which runs
    // this action. Set the action before the trigger.
    screen.GetComponent<CallbackRelay>()->OneTimeAction = send;
    screen.GetComponent<Animator>()->SetTrigger(StageScreen::ChooseTrigger);
    Await(screen, &StageSounds::Choose);
  }
  void ClaimReward(StageScreenClaimRewardEvent&, ScreenNode& screen, All<ProgressNode> progress) {
    // `ReadyReward` is the value from the last `UpdateStage`, the same one that made the claim
    // button visible.
    if (!screen.Its->ReadyReward) ThrowNullReference("reward");
    EngineAccess::SendValueEvent<&ClaimRewardEvent::ItemId>(screen.Its->ReadyReward->Id, progress->Entity->Share());
    Await(*screen.Its, &StageSounds::Claim);
  }
  template <class Click, class Request>
  void Act(Click&, ScreenNode& screen, All<ProgressNode> progress) {
    ScheduleEventOfTypeOnNode<Request>(*progress);
    Await(*screen.Its, &StageSounds::Action);
  }

  void OpenContainer(StageRewardEvent& reward, ProgressNode& progress, All<RootNode> root, All<LayoutsNode> layouts) {
    const auto* container =
        dynamic_cast<const ContainerItemViewModel*>(ContainerOf(reward.Id, layouts->Its->For(*progress.Entity)));
    // The cast gives null both for an unknown id and for an item that is not a container. The map
    // then stays open.
    if (!container) return;
    for (auto& screen : Object::FindObjectsOfType<ItemGridScreen>()) screen->Rebuild();
    root->Its->GetComponentInChildren<StageScreen>(true)->Close();
    ContainerLinks::Open(container->MarketEntity(), container->IsVariant, progress.Entity);
  }

 private:
  // Looks for an entry with this id first, then for a progress item. An entry without `RefA` ends
  // the search with null. The returned pointer does not own the item.
  static const ItemViewModel* ContainerOf(EntityId id, const StageLayout& layout) {
    auto entry = std::ranges::find(layout.Entries, id, &ListEntryState::EntryId);
    if (entry != layout.Entries.end())
      return entry->RefA ? StageScreen::Registry->GetOrCreate(entry->RefA->Id).get() : nullptr;
    const ItemViewModel* part = ProgressItemViewModel::Find(id);
    return part ? ProgressItemViewModel::LinkedItem(*part).get() : nullptr;
  }

  // Turns the buttons off to prevent a second request, and plays the sound chosen by the member
  // pointer. Without sounds the request still goes ahead silently.
  static void Await(StageScreen& screen, Ref<AudioSource> StageSounds::* sound) {
    screen.DisableButtons();
    if (Ref<StageSounds> sounds = Sounds()) (*sounds.*sound)->Play();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, StageScreenSystem);

Ref<GameObject> SoundPrefab() {
  return GameObject::Prefab("StageSounds", [](GameObject& object) {
    auto sounds = object.AddComponent<StageSounds>();
    const auto add = [&](const char* name) {
      // The same name is used for the child object and for the sound.
      return AddSound(*object.Child(name), {name, 1, GameMixers::Get().MenuSounds});
    };
    sounds->Choose = add("StageChosen");
    sounds->Claim = add("StageClaimed");
    sounds->Action = add("StageBegins");
  });
}

Ref<StatBarView> BuildStageBar(GameObject& row) {
  auto bar = row.AddComponent<StatBarView>();
  bar->LabelText = Ui::Title(row, "Label");
  bar->ValueText = Ui::Label(row, "Value");
  bar->ValueText->SetColor(UiSurface::QuietText);
  bar->ValueText->SetAlignment(TextAnchor::MiddleRight);
  BoxLayout::KeepHeight(row, 48);
  int stage = 0;
  // The order of the keys matters: `stage` is raised before use, so the first gets
  // "items.stage.name1" and the fifth "items.stage.name5".
  for (auto* key :
       {&bar->FirstLevelKey, &bar->SecondLevelKey, &bar->ThirdLevelKey, &bar->FourthLevelKey, &bar->FifthLevelKey}) {
    *key = {FormatText("items.stage.name{0}", ++stage)};
  }
  bar->DefaultLabelKey = {"items.stage.end_header"};
  bar->DefaultValueKey = bar->LevelValueKey = {"items.stage.title"};
  return bar;
}

// The three icons are plain images that differ in name and colour.
Ref<EntryStatusStrip> BuildStatusStrip(GameObject& row) {
  auto icon = [](const char* name, const Color& color) {
    return GameObject::Prefab(name, [&](GameObject& object) { object.AddComponent<Image>()->SetColor(color); });
  };
  BoxLayout::KeepHeight(row, 16);
  auto strip = row.AddComponent<EntryStatusStrip>();
  strip->PlaceholderPrefab = icon("OpenEntryIcon", UiSurface::Line);
  strip->NormalPrefab = icon("CollectedEntryIcon", UiSurface::Own);
  strip->NotablePrefab = icon("NotableEntryIcon", UiSurface::Main);
  return strip;
}

Ref<StageScreen> BuildMapScreen(GameObject& object) {
  Ui::OwnEntity(object);
  UiSurface::Window(object);
  // `ChooseEntry` needs this relay and the animator on the screen's own object: it stores the
  // request in the relay, and the clip runs it.
  object.AddComponent<CallbackRelay>();
  object.AddComponent<Animator>()->Controller =
      PlayOnceClips(StageScreen::ChooseTrigger, 0.4f, &CallbackRelay::RunOnce);
  auto screen = object.AddComponent<StageScreen>();
  // The map takes the left 65 percent and the side column the rest. The column below must start at
  // the same 0.65.
  screen->Map = IconScatterPanel::Build(Ui::Area(object, "Map", {0, 0}, {0.65f, 1}), StageCount);
  Ui::Column(object, "Side", [&](GameObject& side) {
    Ui::Span(side, {0.65f, 0}, {1, 1});
    UiSurface::Page(side);
    BoxLayout::Stack(side, Gap::Edge)->SetSpacing(Gap::Inside);
    screen->StageBar = BuildStageBar(*Ui::Row(side, "Stage"));
    screen->StatusStrip = BuildStatusStrip(*Ui::Row(side, "Collected"));
    screen->StatusText = Ui::Note(side, "Status");
    StageModePanel& panel = *(screen->ModePanel = StageModePanel::Build(*Ui::Child(side, "Mode"), StageCount));
    BoxLayout::KeepHeight(*panel.GetGameObject(), 176);
    // The stage label lies outside the mode panel, but changes colour together with its marks.
    panel.AddMark(screen->StageBar->LabelText);
    // This button and the one for the next map are children of their sub-panels, so they appear
    // and fade with them. `UpdateButtons` does not need to show or hide them.
    screen->NextStageButton = Ui::MakeMain(
        EntityEvents::AddButton<StageScreenNextStageEvent>(*panel.CompleteView, "NextStage", "items.stage.next"));
    screen->NextLayoutNote = Ui::HiddenLabel(*panel.AllDoneView, "Closed");
    screen->NextLayoutNote->SetColor(UiSurface::Main);
    screen->NextLayoutButton = Ui::MakeMain(
        EntityEvents::AddButton<StageScreenNextLayoutEvent>(*panel.AllDoneView, "NextMap", "items.stage.next_map"));
    screen->ChooseButton =
        Ui::MakeMain(EntityEvents::AddButton<StageScreenChooseEntryEvent>(side, "Choose", "items.take"));
    // Sends the same event as the button above; only the caption differs. `UpdateButtons` shows at
    // most one of the two.
    screen->ContainerButton = Ui::MakeMain(
        EntityEvents::AddButton<StageScreenChooseEntryEvent>(side, "TakeContainer", "items.containers.open"));
    screen->ClaimButton =
        Ui::MakeMain(EntityEvents::AddButton<StageScreenClaimRewardEvent>(side, "Claim", "items.stage.claim"));
    EntityEvents::AddButton<StageScreenCloseEvent>(side, "Close", "items.close");
  });
  return screen;
}

}  // namespace

Ref<StageScreenRoot> BuildStageScreen(GameObject& object) {
  Ui::OwnEntity(object);
  auto root = object.AddComponent<StageScreenRoot>();
  root->SoundPrefab = SoundPrefab();
  // Built before the intro, which needs it as `NextScreen`, and hidden until `Open` or the intro
  // shows it.
  Ref<StageScreen> screen = BuildMapScreen(*Ui::Hidden(object, "Screen"));
  Ui::Child(object, "Intro", [&](GameObject& popup) {
    MakePopup(popup)->Controller = PopupClips(&PopupBase::FinishHide);
    auto intro = popup.AddComponent<StageIntroPopup>();
    intro->NextScreen = screen;
    GameObject& body = ItemUi::DialogBody(popup, "Body");
    Ui::Heading(body, "Title", "items.stage.title");
    Ui::Label(body, "Text", "items.stage.intro");
    Ui::Action(body, "Close", "items.close", intro, &StageIntroPopup::Close);
  });
  return root;
}

}  // namespace game
