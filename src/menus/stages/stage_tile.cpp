/*
 * Drives a menu tile that shows when a stage map can be opened, how much time the stage has left
 * and which reward comes next. Frame handlers push entity data into three views: the tile's
 * visibility, its countdown and its badge. A change to the badge's data just raises a flag; a
 * frame handler lowers it, picks an entry with MostNotable and creates the matching badge from a
 * prefab. BuildStageTile creates the objects and links them to the views that the handlers work
 * on.
 */
#include "menus/stages/stage_tile.h"

#include <algorithm>

#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/containers/container_contents.h"
#include "menus/items/item_ui.h"
#include "menus/stages/stage_mode_panel.h"
#include "menus/stages/stage_screen.h"
#include "menus/upgrades/level_captions.h"
#include "platform/animation/animator.h"
#include "services/scene/scene_object_util.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/tooltips/tooltip.h"

namespace game {

// `lastShown` is empty before the first call and after ResetShown, and an empty optional differs
// from both values, so that call writes the animator parameter even for false.
void AvailabilityView::SetShown(bool isShown) {
  if (std::exchange(lastShown, isShown) != isShown) ShownAnimator->SetBool(ShownParam, isShown);
}

void AvailabilityView::SetAvailable(bool isAvailable) {
  Group->Interactable = isAvailable;
  Group->Alpha = isAvailable ? 1 : 0.5f;
  if (std::exchange(lastAvailable, isAvailable) == isAvailable) return;
  Tooltip->Key = isAvailable ? AvailableKey : UnavailableKey;
  Tooltip->LocalizeText();
}

void CountdownView::Show(float secondsLeft) {
  for (auto& running : RunningObjects) running->SetActive(secondsLeft > 0);
  DoneObject->SetActive(secondsLeft <= 0);
  if (secondsLeft <= 0) return;
  // Fractions are cut off and hours do not wrap: 3725.9 seconds gives 01:02:05, and 90000 gives
  // 25:00:00.
  Text->SetContent(FormatText("{0:00}:{1:00}:{2:00}", std::floor(secondsLeft / 3600),
                              std::floor(std::fmod(secondsLeft / 60, 60.0f)),
                              std::floor(std::fmod(secondsLeft, 60.0f))));
}

namespace {

// Ranks an entry by its status code, from 0 for FirstCount to 4 for Container. A code outside the
// list gets -1, so reordering the array changes which badge wins.
int Notability(const ListEntryState& entry) {
  constexpr std::array ascending{ListEntryState::FirstCount, ListEntryState::ThirdCount, ListEntryState::SecondCount,
                                 ListEntryState::Progress, ListEntryState::Container};
  auto found = std::ranges::find(ascending, entry.StatusCode());
  return found == ascending.end() ? -1 : static_cast<int>(found - ascending.begin());
}

/// Whether `candidate` is at least as valuable as `chosen`.
bool Replaces(const ListEntryState& candidate, const ListEntryState& chosen) {
  // A FirstCount entry competes by amount, and just with another FirstCount or an unranked entry:
  // 50 replaces 20, but no amount replaces a ThirdCount entry.
  if (candidate.StatusCode() == ListEntryState::FirstCount)
    return Notability(chosen) <= 0 && candidate.CountA >= chosen.CountA;
  // Equal ranks pass, so the later entry wins in MostNotable's ascending scan; an unranked
  // candidate never replaces another.
  return Notability(candidate) > 0 && Notability(candidate) >= Notability(chosen);
}

}  // namespace

const ListEntryState& StageBadgeView::MostNotable(const IEntity& progression, const StageLayouts& layouts) {
  // A copy, because the ids are cleared below when the search moves to the second layout.
  CollectedComponent seen = PartOf<CollectedComponent>(progression);
  const int stage = PartOf<StageComponent>(progression).Stage;
  const StageLayout* layout = &layouts.For(progression);
  int last = layout->LastIndexIn(stage);
  // Example: with last indexes 4 and 9 for stages 0 and 1, collecting entries 0 to 4 in stage 0
  // moves `last` to 9, so entries 5 to 9 are the candidates. With all ten collected in stage 1,
  // the search restarts in the second layout, with nothing collected and up to the end of its
  // stage 0.
  if (std::ssize(seen.Ids) == last + 1) {  // the stage is complete: show the next stage
    const bool hasNext = stage + 1 < std::ssize(layout->LastIndexByStage);
    if (!hasNext) {
      layout = &layouts.Second;
      seen.Ids.clear();
    }
    last = layout->LastIndexIn(hasNext ? stage + 1 : 0);
  }
  const ListEntryState* chosen = nullptr;
  for (int i = 0; i <= last; ++i) {
    const ListEntryState& candidate = layout->Entries[i];
    if (!seen.Contains(candidate) && (!chosen || Replaces(candidate, *chosen))) chosen = &candidate;
  }
  static const ListEntryState none;
  return chosen ? *chosen : layouts.First.Entries.empty() ? none : layouts.First.Entries[0];
}

// Adds a badge without removing the previous one, so ShowBadge calls Clear first. A Container
// entry needs RefA and a Progress entry needs RefB: value() throws when it is empty. Other codes
// add nothing.
void StageBadgeView::ShowBadgeFor(const ListEntryState& entry) {
  auto play = [&](const auto& prefab) {
    auto badge = Instantiate(prefab, BadgeParent);
    badge->template GetComponent<Animator>()->SetTrigger(ShowTrigger);
    return badge;
  };
  switch (entry.StatusCode()) {
    case ListEntryState::FirstCount:
      return Instantiate(FirstCountBadge, BadgeParent)->SetLevel(entry.CountA);
    case ListEntryState::SecondCount:
      return Instantiate(SecondCountBadge, BadgeParent)->SetLevel(entry.CountB);
    case ListEntryState::ThirdCount:
      return Instantiate(ThirdCountBadge, BadgeParent)->SetLevel(entry.CountC);
    case ListEntryState::Container:
      return play(ContainerBadge)->ShowById(entry.RefA.value().Id);
    case ListEntryState::Progress:
      return play(ProgressBadge)->ShowFor(entry.RefB.value().Id);
  }
}

void StageBadgeView::Clear() {
  SceneObjectUtil::DestroyChildren(BadgeParent);
  if (SecondParent) SceneObjectUtil::DestroyChildren(SecondParent);
}

namespace {

/// Keeps the tile that leads to the map up to date.
class StageBadgeSystem : public EntityLookup {
 public:
  struct ProgressNode : Node {
    Has<LayoutNumberComponent> Layout;
    Has<CollectedComponent> Collected;
    Has<StageComponent> Stage;
    Has<StageAccessComponent> Access;
  };
  using LayoutsNode = NodeWith<StageLayouts>;
  using BadgeNode = NodeWith<StageBadgeView>;

  StageBadgeSystem() {
    On<&StageBadgeSystem::Tick>();
    On<&StageBadgeSystem::ShowAvailability>();
    On<&StageBadgeSystem::ResetAvailability>();
    On<&StageBadgeSystem::HideTile>();
    On<&StageBadgeSystem::ShowLater>();
    On<&StageBadgeSystem::ShowBadge>();
  }

  void Tick(FrameEvent&, NodeWith<CountdownView>& view, All<NodeWith<StageTimerComponent>> timer) {
    view.Its->Show(timer->Its->EndTime - GameTime::Now());
  }

  void ShowAvailability(FrameEvent&, NodeWith<AvailabilityView>& view, All<ProgressNode> progress,
                        All<LayoutsNode> layouts) {
    const bool isEnough = progress->Access->Reaches(layouts->Its->Required);
    view.Its->SetShown(isEnough && GameTime::Now() >= progress->Access->AvailableFrom);
    view.Its->SetAvailable(isEnough);
  }
  // Both are optional here so that a new tile is hidden when one is missing; ShowAvailability
  // requires both. ResetShown comes first, so that SetShown writes to the animator even if the
  // last value was also false.
  void ResetAvailability(ComponentAddedEvent&, NodeWith<AvailabilityView>& view, All<Optional<ProgressNode>> progress,
                         All<Optional<LayoutsNode>> layouts) {
    view.Its->ResetShown();
    if (!progress || !layouts) view.Its->SetShown(false);
  }

  /// Hides the tile when the progression or its maps are removed.
  void HideTile(ComponentRemovedEvent&, AnyOf<NodeWith<LayoutNumberComponent>, LayoutsNode>,
                All<NodeList<NodeWith<AvailabilityView>>> tiles, All<NodeList<BadgeNode>> badges) {
    for (auto& tile : tiles) tile.Its->SetShown(false);
    for (BadgeNode& badge : badges) badge.Its->Clear();
  }

  // Updates the badge in the next frame, when all changes of the server have arrived.
  void ShowLater(ComponentAddedEvent&, AnyOf<BadgeNode, ProgressNode, LayoutsNode>, All<BadgeNode> view) {
    view->Its->RefreshPending = true;
  }
  void ShowBadge(FrameEvent&, BadgeNode& node, All<ProgressNode> progress, All<LayoutsNode> layouts) {
    StageBadgeView& view = *node.Its;
    // Reading the flag also lowers it, so several changes before one frame cause a single rebuild.
    if (!std::exchange(view.RefreshPending, false)) return;
    view.Clear();
    view.BadgeRoot->SetActive(progress->Access->Reaches(layouts->Its->Required));
    if (view.BadgeRoot->ActiveSelf()) view.ShowBadgeFor(StageBadgeView::MostNotable(*progress->Entity, *layouts->Its));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, StageBadgeSystem);

// The view is looked up on the prefab's root, so `build` must add it to the object it receives.
// The animator is added here because ShowBadgeFor triggers it on some of the instances.
template <class View>
Ref<View> BadgePrefab(const char* name, Ref<View> (*build)(GameObject&)) {
  return GameObject::Prefab(name,
                            [&](GameObject& object) {
                              Ui::Fill(object);
                              object.AddComponent<CanvasGroup>();
                              object.AddComponent<Animator>()->Controller = PanelClips();
                              build(object);
                            })
      ->template GetComponent<View>();
}

void BuildBadge(GameObject& object, GameObject& face) {
  auto view = object.AddComponent<StageBadgeView>();
  view->BadgeRoot = Ui::Hidden(face, "Badge");
  Ui::Span(*view->BadgeRoot, {0.5f, 0.2f}, {0.97f, 0.8f});
  view->BadgeParent = view->BadgeRoot->GetTransform();
  view->ContainerBadge = BadgePrefab("StageContainerBadge", &ItemNameRow::Build);
  view->ProgressBadge = BadgePrefab("StagePartBadge", &ProgressCaption::Build);
  view->FirstCountBadge = BadgePrefab("StageFirstCountBadge", &EntryStatusPanel::BuildFirstCounter);
  view->SecondCountBadge = BadgePrefab("StageSecondCountBadge", &EntryStatusPanel::BuildSecondCounter);
  view->ThirdCountBadge = BadgePrefab("StageThirdCountBadge", &EntryStatusPanel::BuildThirdCounter);
}

}  // namespace

void BuildStageTile(GameObject& object) {
  Ui::OwnEntity(object);
  GameObject& face =
      *EntityEvents::AddButton<StageScreenOpenEvent>(object, "Open", "items.stage.title")->GetGameObject();
  face.SetActive(false);
  auto availability = object.AddComponent<AvailabilityView>();
  availability->Group = face.AddComponent<CanvasGroup>();
  availability->Tooltip = face.AddComponent<TooltipSource>();
  // The animator sits on the tile, not on the face, because the face starts inactive and an
  // animator on an inactive object does not run. Its clips are given "Open", the name of the
  // button created above, so keep the two names equal.
  availability->ShownAnimator = object.AddComponent<Animator>();
  availability->ShownAnimator->Controller = ItemUi::SwitchClips(AvailabilityView::ShownParam, "Open");
  // `true` includes inactive objects, which is needed because the face has just been switched off.
  const Ref<Text> title = face.GetComponentInChildren<Text>(true);
  title->SetAlignment(TextAnchor::MiddleLeft);
  Ui::Span(*title->GetGameObject(), {0.04f, 0.45f}, {0.5f, 0.9f});
  auto countdown = object.AddComponent<CountdownView>();
  const Ref<GameObject> running = Ui::Row(face, "Running", [&](GameObject& line) {
    BoxLayout::Line(line);
    Ui::Note(line, "Caption", "items.stage.ready_in");
    countdown->Text = Ui::Note(line, "Time");
  });
  countdown->RunningObjects = {running};
  const Ref<Text> ready = Ui::Note(face, "Ready", "items.stage.ready");
  ready->SetColor(UiSurface::Main);
  countdown->DoneObject = ready->GetGameObject();
  // Both states take the same rectangle, because CountdownView::Show activates just one of them at
  // a time.
  for (const auto& state : {running, countdown->DoneObject}) Ui::Span(*state, {0.04f, 0.1f}, {0.5f, 0.45f});
  BuildBadge(object, face);
}

}  // namespace game
