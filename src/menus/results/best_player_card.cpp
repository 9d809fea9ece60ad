/*
 * Shows the result of the last battle as a card with three pages: best player, earnings and table.
 * The builders in the lower half create the objects and animator states, and `FeaturedCardSystem`
 * brings them to life when entities appear. It opens the screen once result and menu both exist,
 * configures the card from the result tables, and moves on from the first page by delayed events.
 * Composed vehicle pictures are kept in a holder entity for reuse. When the player leaves,
 * `HomeSuppressed` tells the later removal of the result not to open the home screen.
 */
#include "menus/results/best_player_card.h"

#include <algorithm>

#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "menus/daily/daily_entries.h"
#include "menus/garage/vehicle_preview.h"
#include "menus/items/item_model_provider.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/navigation/tab_group.h"
#include "menus/results/battle_earnings.h"
#include "menus/results/battle_outcome.h"
#include "menus/results/level_progress_bars.h"
#include "menus/results/result_card.h"
#include "menus/results/result_lists.h"
#include "menus/results/result_pages.h"
#include "menus/results/result_tables.h"
#include "menus/results/reveal_panels.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/module_components.h"
#include "model/user/battle_statistics.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/graphics/render_texture.h"
#include "platform/graphics/texture.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/component_util.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/first_click.h"
#include "ui/lists/entity_marks.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/animated_list_view.h"
#include "ui/menu/back_override.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

// The first two delays start together when the card appears, so the fade begins half a second
// before the page changes.
constexpr float FadeDelay = 3.5f, AdvanceDelay = 4, WatcherDelay = 20, EntriesDelay = 0.5f;  // seconds
constexpr std::int64_t NewcomerBattles = 5;
constexpr std::int32_t GuidedStatus = 6;

struct ResultShownEvent : EcsEvent {};
struct ResultHiddenEvent : EcsEvent {};
struct CardFadeEvent : EcsEvent {};
struct CardAdvanceEvent : EcsEvent {};
struct EntriesDueEvent : EcsEvent {};
struct ImageComposedEvent : EcsEvent {
  Ref<Texture> Image;
};

/// Ignores clicks on the menu for a moment, so that the second half of a double click does not hit the next screen.
class ClickPause : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Begin() {
    // While this is off, clicks pass through the whole canvas group, so one switch covers
    // everything below the menu object.
    GetComponent<CanvasGroup>()->BlocksRaycasts = false;
    InvokeAfter(FirstClick::DoubleClick, &ClickPause::End);
  }

 private:
  void End() { GetComponent<CanvasGroup>()->BlocksRaycasts = true; }
};

/// Shows the result of the last battle, starting with its best player.
class FeaturedCardSystem : public EntityLookup {
 public:
  struct ResultNode : UserEntity {
    Has<ResultComponent> Result;
  };
  using TheResult = All<ResultNode>;
  using WidgetNode = NodeWith<StateCardWidget>;
  using Holders = All<NodeList<NodeWith<HolderComponent>>>;

  FeaturedCardSystem() {
    // `Open` is registered for both the result and the menu, because either can arrive first. It
    // needs both, so the later one opens the screen.
    On<&FeaturedCardSystem::Open<ResultNode>>();
    OnLate<&FeaturedCardSystem::Open<MenuEntity>>();
    On<&FeaturedCardSystem::ShowState>();
    OnLate<&FeaturedCardSystem::TellShown>();
    On<&FeaturedCardSystem::TellHidden>();
    On<&FeaturedCardSystem::ScheduleFollowUps>();
    On<&FeaturedCardSystem::ShowTabs>();
    On<&FeaturedCardSystem::Fade>();
    On<&FeaturedCardSystem::Advance>();
    On<&FeaturedCardSystem::ShowImage>();
    On<&FeaturedCardSystem::ShowRow>();
    On<&FeaturedCardSystem::ReplaceHolder>();
    On<&FeaturedCardSystem::DeleteHolders>();
    On<&FeaturedCardSystem::HoldForPopups>();
    On<&FeaturedCardSystem::Resume>();
    On<&FeaturedCardSystem::Forward>();
    On<&FeaturedCardSystem::CloseResult>();
    On<&FeaturedCardSystem::GuardHome>();
    On<&FeaturedCardSystem::DropTimeout>();
    On<&FeaturedCardSystem::ShowEntries>();
  }

  template <class N>
  void Open(ComponentAddedEvent&, N&, TheResult, TheMenu menu) {
    // The card is looked up before the state changes. A card that first appears through
    // `EnterState6` starts fresh anyway, and only one that was already there needs the restart
    // below.
    WidgetNode* shown = NodesOfType<WidgetNode>().First();
    const Ref<GameObject> card = shown ? shown->Its->GetGameObject() : Ref<GameObject>();
    menu->Manager->EnterState6();
    if (!card) return;
    card->SetActive(false);  // restarts the card, which still shows an earlier result
    card->SetActive(true);
  }

  void ShowState(ComponentAddedEvent&, WidgetNode& widget, TheResult user) {
    const IdLookupTables& lookup = user->Result->Tables;
    // `Closed` marks a battle that the user only watched. Such a result gets no follow-up query,
    // and it closes by itself if the user carries the marker.
    if (lookup.Closed) {
      widget.Its->Configure(lookup.Done, true, false, false, false);
      if (!user->Entity->HasComponentOf<ResultTimeoutMarker>()) return;
      // Clears a leftover from an earlier result. Otherwise `GuardHome` would skip the way home
      // when the timeout has closed this result.
      HomeSuppressed = false;
      // The handle is kept so that `DropTimeout` can cancel it. If the result went away after 5
      // seconds, the event would otherwise still fire 15 seconds later and could close the next
      // result.
      timeout = NewEventOfType<ResultClosedEvent>().AttachNode(*user).ScheduleDelayed(WatcherDelay);
      return;
    }
    DetailsStatusRequest query;
    query.Special = lookup.KindCode == 2 || lookup.KindCode == 3 || lookup.KindCode == 10;
    // The event serves as a query: its handler writes `Status` into this same object, which is
    // read a few lines below. The answer must therefore be there when this call returns.
    ScheduleEventOnNode(query, widget);
    const auto* counters = user->Entity->TryGetComponentOf<NamedStatisticsComponent>();
    // A user without statistics counts as a newcomer. With 4 battles the card is limited, with 5
    // it is not, unless the status says otherwise.
    const bool limited =
        !counters || (*counters)[FeaturedCard::BattlesKey] < NewcomerBattles || query.Status == GuidedStatus;
    widget.Its->Configure(lookup.Done, false, limited, user->Entity->HasComponentOf<ProgressStartedMarker>(), true);
  }

  // Runs late on the same event as `ShowState`, so the card is configured before the follow-ups
  // are scheduled.
  void TellShown(ComponentAddedEvent&, WidgetNode&) { EventDispatch::ScheduleNew<ResultShownEvent>(); }
  void TellHidden(ComponentRemovedEvent&, WidgetNode&) { EventDispatch::ScheduleNew<ResultHiddenEvent>(); }
  void ScheduleFollowUps(ResultShownEvent&, Node&, All<WidgetNode> widget) {
    // Both events test the state again when they fire, since the player may have chosen another
    // tab in the meantime.
    NewEventOfType<CardAdvanceEvent>().AttachNode(*widget).ScheduleDelayed(AdvanceDelay);
    NewEventOfType<CardFadeEvent>().AttachNode(*widget).ScheduleDelayed(FadeDelay);
  }
  void ShowTabs(CardRevealedEvent&, Node&, All<WidgetNode> widget) {
    widget->Its->ShowVisible();
    // The player has returned to this page, so the next page does not open by itself. Show the buttons already here.
    if (*IndexedInfoRow::SuppressExtra > 0) widget->Its->RefreshParts();
  }
  void Fade(CardFadeEvent&, WidgetNode& widget) {
    // Uses the same condition as `Advance`, so the page does not fade out when it is going to
    // stay.
    if (OpensNextPage(*widget.Its)) widget.Its->HideVisible();
  }
  void Advance(CardAdvanceEvent&, WidgetNode& widget) {
    if (OpensNextPage(*widget.Its)) widget.Its->Advance();
  }

  // Runs when the entity of a picture appears. A picture is either composed for a record or taken
  // over from the holder. If there is neither a record nor a holder, the picture stays
  // transparent, as `AddImage` made it.
  void ShowImage(ComponentAddedEvent&, NodeWith<CardImage>& image, TheResult user, Holders holders) {
    const IdLookupTables& lookup = user->Result->Tables;
    RawImage& graphic = *image.Its->Graphic;
    if (image.Its->Kind == CardImage::Latest) {
      for (auto& holder : holders) ApplyImage(graphic, holder.Its->Value);
    } else if (image.Its->Kind == CardImage::Own) {
      // The lookup by user id comes after the test of `Closed`, because someone who only watched
      // has no record to find.
      if (!lookup.Closed) return ComposeImage(lookup.Find(user->Entity->Id()), 0, graphic);
      for (auto& holder : holders) ApplyImage(graphic, holder.Its->Value);  // spectators have no vehicle of their own
    } else if (const ResultRecord* best = FeaturedCard::ChooseRecord(lookup)) {
      ComposeImage(*best, 1, graphic);
    }
  }

  void ShowRow(ComponentAddedEvent&, NodeWith<IndexedInfoRow>& row, TheResult user,
               All<Optional<NodeWith<SlotLevelTable>>> counts) {
    const IdLookupTables& lookup = user->Result->Tables;
    const ResultRecord* best = FeaturedCard::ChooseRecord(lookup);
    if (!best) return;
    // The row gets its own copy of the table, so it does not depend on how long the entity with
    // the original lives. Without such an entity the row is filled all the same.
    if (counts) row.Its->SetSource(std::make_shared<SlotLevelTable>(*counts->Its));
    // `Closed` is tested first, so that `Find` is not asked for a user who did not play. Records
    // are compared by id, because the best player can be the user.
    const bool isOwn = !lookup.Closed && lookup.Find(user->Entity->Id()).RecordId == best->RecordId;
    row.Its->Fill(*best, lookup, isOwn);
  }

  void ReplaceHolder(ImageComposedEvent& event, Node&, Holders holders) {
    // The old holder goes first, so that one picture remains. `ShowImage` applies every holder it
    // finds, and with two of them the last in the list would win.
    DeleteAll(holders);
    CreateEntity("CardImageHolder").AddComponentOf<HolderComponent>([&](auto& holder) { holder.Value = event.Image; });
  }
  // Once the card is gone nothing needs the picture, and deleting the holder drops its reference
  // to the texture.
  void DeleteHolders(ResultHiddenEvent&, Node&, Holders holders) { DeleteAll(holders); }

  /// Pauses the earnings while a popup covers them, for example the popup of a reward.
  void HoldForPopups(RevealHoldQuery& query, Node&, All<NodeList<NodeWith<PopupOpenMarker>>> popups) {
    // The answer goes to the sender through `Hold`, and is remembered in `isHeld` so that `Resume`
    // knows whether the earnings are waiting.
    query.Hold = isHeld = !popups.empty();
  }
  void Resume(ComponentRemovedEvent&, NodeWith<PopupOpenMarker>&, All<NodeList<NodeWith<PopupOpenMarker>>> popups,
              All<WidgetNode> widget) {
    // The closing popup still counts here, so a size of 1 means that it was the last. With two
    // popups open, the first to close finds 2 and returns before `std::exchange` runs, which
    // leaves `isHeld` set for the second.
    if (popups.size() > 1 || !std::exchange(isHeld, false)) return;
    if (auto earnings = widget->Its->GetComponentInChildren<FourStageRevealPanel>()) earnings->RunNextStep();
  }

  void Forward(FeaturedCardForwardEvent&, WidgetNode&, TheResult user) {
    ScheduleEventOfTypeOnNode<RematchRequestEvent>(*user);
  }
  /// MenuNavigationSystem answers the same event later, and opens the next screen.
  void CloseResult(PopupClosedEvent&, WidgetNode&, TheResult user, TheMenu menu) {
    // Set before the server is told, because the removal of the result comes as an answer.
    // `GuardHome` would otherwise open the home screen over the one the player is going to.
    HomeSuppressed = true;
    ComponentUtil::GetOrAdd<ClickPause>(menu->Manager->GetGameObject())->Begin();
    ScheduleEventOfTypeOnNode<ResultClosedEvent>(*user);
    const IdLookupTables& lookup = user->Result->Tables;
    // The list of rewards has to wait until the next screen is open, so the check runs half a
    // second later.
    if (!lookup.Done && !lookup.Closed) ScheduleEntries(*user);
  }
  /// Opens the list of daily rewards if the battle has changed a reward.
  void ShowEntries(EntriesDueEvent&, UserEntity& user, TheMenu menu,
                   All<NodeList<NodeWith<EntryProgressComponent>>> entries) {
    const ScreenState screen = menu->Manager->State();
    if (screen != ScreenState::Home && screen != ScreenState::OtherPlayers) return;  // the player has left the screen
    const auto list = menu->Find<AnimatedListView>();
    if (!list || list->IsActiveAndEnabled()) return;            // the player has already opened the list
    // Tries again every half second while the other window is open. The tests above end this loop
    // as soon as the player changes the screen or opens the list.
    if (BackOverride::IsTaken()) return ScheduleEntries(user);  // another window is open, such as that of a new level
    // With no entries at all this is false, and the list stays closed.
    const bool hasNews = std::ranges::any_of(entries, [](auto& entry) { return entry.Its->HasNews(); });
    if (!hasNews) return;
    // Set before `Show`, so that the list already opens in this mode.
    list->Modal = list->Alternate = true;
    list->Show(menu->Background());
  }

  /// Opens the home screen when the result is removed, unless the player has already left the result.
  void GuardHome(ComponentRemovedEvent&, ResultNode&, All<Optional<MenuEntity>> menu) {
    const bool isThere = menu && menu->Manager->State() == ScreenState::BattleResult;
    // `std::exchange` stands first on purpose: the flag is reset even if the player is on another
    // screen. In the other order it could stay true and suppress the way home for the next result.
    if (!std::exchange(HomeSuppressed, false) && isThere) menu->Manager->ClearHistoryAndGoHome();
  }

  void DropTimeout(ComponentRemovedEvent&, ResultNode&) {
    // Takes the handle out of the field, so the same event is not cancelled twice. Results without
    // a timeout have an empty handle and are skipped.
    if (const ScheduledEvent ended = std::exchange(timeout, {})) ended.Task().Cancel();
  }

 private:
  /// Returns whether the next page opens by itself. False if the player has returned to the page of the best player.
  static bool OpensNextPage(const StateCardWidget& widget) {
    return widget.State == StateCardWidget::Offered && *IndexedInfoRow::SuppressExtra <= 0;
  }

  void ScheduleEntries(UserEntity& user) {
    NewEventOfType<EntriesDueEvent>().AttachNode(user).ScheduleDelayed(EntriesDelay);
  }

  // Returns an empty name for an item without a model, so a request can still be sent with the
  // other names.
  static std::string ItemName(EntityId item) {
    const auto model = ItemModels->GetOrCreate(item);
    return model ? model->ConfigString() : "";
  }

  void ComposeImage(const ResultRecord& record, int mode, RawImage& graphic) {
    PreviewRequest request;
    // The letters do not match: the parts come from `ItemIdC` and `ItemIdD`, the paints from
    // `ItemIdA` and `ItemIdB`.
    request.PartA = ItemName(record.ItemIdC);
    request.PartB = ItemName(record.ItemIdD);
    request.PaintA = ItemName(record.ItemIdA);
    request.PaintB = ItemName(record.ItemIdB);
    request.UseViewA = mode != 0;
    // The handler puts the finished texture into `request`, so it must answer before the next line
    // reads it.
    ScheduleEventOnSelf(request);
    ApplyImage(graphic, request.Texture);
    ImageComposedEvent composed;
    composed.Image = request.Texture;
    // Leads to `ReplaceHolder`, which keeps this picture for images that compose none of their
    // own.
    ScheduleEventOnSelf(composed);
  }
  static void ApplyImage(RawImage& graphic, const Ref<Texture>& image) {
    graphic.SetTexture(image);
    // Without a texture the graphic would be drawn as a plain white area, so it is made
    // transparent.
    graphic.SetColor(image ? Color::White : Color::Clear);
    graphic.GetGameObject()->SetActive(false);  // restarts the fade-in
    graphic.GetGameObject()->SetActive(true);
  }

  void DeleteAll(Holders& holders) {
    for (auto& holder : holders) DeleteEntityWithEvent(*holder.Entity);
  }

  static inline Injected<ItemModelProvider> ItemModels;
  // `HomeSuppressed` is true from the moment the player leaves until the result is removed.
  // `isHeld` is true while the earnings wait for a popup to close.
  bool HomeSuppressed = false, isHeld = false;
  ScheduledEvent timeout;  // closes the result of a battle that the user only watched
};
INSTALL("MenuScreensInstaller.Install", 500, FeaturedCardSystem);

/// Areas of a result page, below the tabs.
struct PageAreas {
  UiArea Left, Right, Actions;

  // Each cut takes its strip out of the remaining area, so the order counts. The left column gets
  // 66 percent of the width. `Actions` is cut from `Right` last, and so shares its side margins
  // and lies below the card.
  PageAreas() {
    UiArea rest;
    rest.CutBottom(Gap::Groups);
    std::tie(Left, Right) = rest.SplitAt(0.66f);
    Left.CutLeft(Gap::Edge);
    Right.CutLeft(Gap::Groups);
    Right.CutRight(Gap::Edge);
    Actions = Right.CutBottom(72, Gap::Groups);
  }
};

/// Makes the card as high as its content. The upper edge stays in place.
void FitContent(GameObject& card) {
  // With the pivot at the top the card grows downwards. The lower anchors move to the top as well,
  // so the height no longer follows the parent and the fitter can set it.
  card.GetComponent<RectTransform>()->SetPivot({0.5f, 1});
  card.GetComponent<RectTransform>()->SetAnchorMin({0, 1});
  card.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
}

/// Adds a square picture of a vehicle that fits into `parent`.
void AddImage(GameObject& parent, CardImage::Kinds kind) {
  Ui::Child(parent, "Vehicle", [&](GameObject& object) {
    object.AddComponent<AspectRatioFitter>()->SetAspectMode(AspectMode::FitInParent);
    auto image = object.AddComponent<CardImage>();
    image->Kind = kind;
    image->Graphic = Ui::Add<RawImage>(object, "Picture");
    image->Graphic->SetColor(Color::Clear);                 // invisible until the picture is ready
    // Half of the width and half of the height are shown, from 0.39 to 0.89 across and from 0.22
    // to 0.72 upwards.
    image->Graphic->SetUvRect({0.39f, 0.22f, 0.5f, 0.5f});  // the vehicle, with little space around it
    // Comes last, because `ShowImage` reads `Kind` and `Graphic` as soon as the entity has its
    // component.
    Ui::OwnEntity(object);
  });
}

void BuildBestPlayer(GameObject& page) {
  auto reveal = page.AddComponent<SixStepRevealPanel>();
  const PageAreas areas;
  GameObject& left = areas.Left.Add(page, "Left");
  const Ref<Text> title = Ui::Title(left, "Title", "resultBestPlayer");
  UiArea().CutTop(48).Place(*title->GetGameObject());
  reveal->Header = StagedRevealPanel::MakeStage(*title->GetGameObject(), SixStepRevealPanel::HeaderFlag);
  AddImage(left, CardImage::Featured);
  GameObject& object = areas.Right.Add(page, "Card");
  const auto card = IndexedInfoRow::Build(object);
  // Relies on `IndexedInfoRow::Build` adding a direct child with exactly this name.
  GameObject& body = *object.GetTransform()->Find("Body")->GetGameObject();
  UiSurface::Window(body);
  FitContent(body);
  // The entity makes `ShowRow` fill the card, so the card has to be complete by now.
  Ui::OwnEntity(object);
  // The list has the common base type, since the parts are widgets of different classes. Its order
  // is the order of the stages.
  for (const Ref<Component>& part :
       std::initializer_list<Ref<Component>>{card->NameIcons, card->Headline, card->Highlights, card->Charts})
    reveal->Stages.push_back(StagedRevealPanel::MakeStage(*part->GetGameObject()));
}

void BuildEarnings(GameObject& page, GameObject& earnings) {
  auto reveal = page.AddComponent<FourStageRevealPanel>();
  const PageAreas areas;
  AddImage(areas.Left.Add(page, "Left"), CardImage::Own);
  // The earnings already exist elsewhere on the screen and are moved here, not built. `false`
  // keeps their local placement instead of their place on the screen, and `Ui::Fill` then fits
  // them to the new parent.
  earnings.GetTransform()->SetParent(areas.Right.Add(page, "Right").GetTransform(), false);
  Ui::Fill(earnings);
  FitContent(earnings);
  // `true` includes inactive objects. The page is still hidden while it is built, so a plain
  // search could miss the details.
  const auto details = earnings.GetComponentInChildren<ItemDetailsScreen>(true);
  reveal->Dials = {details->LevelRing, details->SecondRing, details->GroupA.Ring, details->GroupB.Ring};
  // These are names of direct children of `earnings`. They must match the names given there,
  // because the result of `Find` is used without a test.
  for (const char* stage : {"Level", "Container", "Hull", "Weapon"})
    reveal->Stages.push_back(StagedRevealPanel::MakeStage(*earnings.GetTransform()->Find(stage)->GetGameObject()));
}

void BuildTable(GameObject& page) {
  const PageAreas areas;
  ResultTable::Build(areas.Left.Add(page, "Players"));
  GameObject& right = areas.Right.Add(page, "Right");
  UiArea rest;
  const UiArea top = rest.CutTop(176);
  AddImage(rest.Add(right, "BelowProgress"), CardImage::Own);
  GameObject& progress = top.Add(right, "Progress");
  const auto panel = LevelProgressPanel::Build(progress);
  const Ref<Image> surface = Ui::Picture(progress, "Surface");  // in `Decorations`, so it appears with the bars
  surface->SetColor(UiSurface::Surface);
  // Siblings are drawn in order, so the first one lies behind the bars.
  surface->GetTransform()->SetAsFirstSibling();
  // Keeps the surface out of the panel's layout, where it would otherwise take up space like a
  // bar.
  surface->GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  surface->GetGameObject()->AddComponent<CanvasGroup>();
  panel->Decorations.push_back(surface->GetGameObject());
}

/// Fills the underline of the selected tab, and empties the underline of the previous tab.
Controller TabClips() {
  // Makes a clip that moves the fill between two values while `t` runs from 0 to 1. For the way
  // from 1 to 0, `t` = 0.25 leaves 0.75 of the line.
  const auto fill = [](float from, float to) {
    return [=](GameObject& object, float t) {
      const auto tab = object.GetComponent<SelectableTab>();
      tab->Indicator->SetFillAmount(std::lerp(from, to, t));
    };
  };
  constexpr float seconds = 0.2f;
  Controller clips;
  clips.State("Rest").Write(fill(0, 0));
  clips.State("Chosen", seconds).When(SelectableTab::SelectedFlag).Write(fill(0, 1));
  // Starts only from `Chosen`. Without this condition a tab that was not selected before would
  // flash a full line and empty it.
  clips.State("Left", seconds).From("Chosen").Unless(SelectableTab::SelectedFlag).Write(fill(1, 0));
  return clips;
}

void BuildTabs(GameObject& row, const Ref<StateCardWidget>& widget) {
  // Each tab calls a method of the card instead of showing a page directly, so a click and the
  // automatic advance go through the same state.
  const std::pair<std::string_view, void (StateCardWidget::*)()> tabs[] = {
      {"BestPlayer", &StateCardWidget::ResetToOffer},
      {"Earnings", &StateCardWidget::SetInProgress},
      {"Table", &StateCardWidget::Complete}};
  for (auto [name, show] : tabs) {
    // The text key is made from the name: `BestPlayer` gives `resultBestPlayer`, the key that the
    // title of the first page uses too.
    GameObject& tab =
        *ButtonLook::Tab(Ui::Action(row, name, FormatText("result{0}", name), widget, show))->GetGameObject();
    tab.GetComponent<ControlLook>()->HasBar = false;
    tab.AddComponent<Animator>()->Controller = TabClips();
    const auto line = tab.AddComponent<SelectableTab>()->Indicator = Ui::Picture(tab, "Underline");
    line->SetColor(UiSurface::Main);
    // The fill amount that `TabClips` changes has an effect on filled images alone.
    line->SetType(ImageType::Filled);
    line->SetFillMethod(FillMethod::Horizontal);
    // The line lies over the tab's lower edge, and must not be arranged beside its label.
    line->GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    UiArea().CutBottom(ControlLook::BarHeight).Place(*line->GetGameObject());
  }
}

/// Shows one page for each state. Two flags show the tabs and the buttons.
Controller CardClips() {
  const auto show = [](const char* path, bool shown) {
    return [=](GameObject& card, float) { card.GetTransform()->Find(path)->GetGameObject()->SetActive(shown); };
  };
  // The position in this list is the value of the state parameter, and each name is that of a
  // child added in `FeaturedCard::Build`. Both must stay in step.
  constexpr const char* pages[] = {"BestPlayer", "Earnings", "Table"};
  Controller clips;
  clips.State("Hidden");
  for (int state = 0; state < 3; ++state) {
    ControllerState& clip = clips.State(pages[state]).When(StateCardWidget::StateParameter, state);
    // Every state writes all three pages, so it need not know which page was open before. State 1
    // turns `Earnings` on and the other two off.
    for (int page = 0; page < 3; ++page) clip.Write(show(pages[page], page == state));
  }
  for (auto [flag, path] : {std::pair{StateCardWidget::VisibleFlag, "Tabs"}, {StateCardWidget::PartsFlag, "Buttons"}}) {
    // Tabs and buttons have layers of their own, so their flags work in any page state.
    clips.Layer(path);
    clips.State("Off").Unless(flag).Write(show(path, false));
    clips.State("On").When(flag).Write(show(path, true));
  }
  return clips;
}

void AddResultCard(MenuScene& scene) {
  GameObject& screen = scene.Screen(ScreenState::BattleResult);
  // `Earnings` must already be on the screen, so this part has to run after the one that adds it.
  FeaturedCard::Build(*Ui::Child(screen, "Result"), *screen.GetTransform()->Find("Earnings")->GetGameObject());
}
MENU_PART(750, AddResultCard);

}  // namespace

REGISTER(ResultClosedEvent);
REGISTER(RematchRequestEvent);
REGISTER(ResultTimeoutMarker);

// Looks at the front of each list, which must therefore be its best player. `ListC` goes first,
// whatever the others hold. Between the other two the higher priority wins: 70 in `ListA` beats 50
// in `ListB`, but at 50 each the record of `ListB` is returned. The pointer leads into `lookup`,
// so it must not outlive these lists.
const ResultRecord* FeaturedCard::ChooseRecord(const IdLookupTables& lookup) {
  if (!lookup.ListC.empty()) return &lookup.ListC.front();
  if (lookup.ListB.empty()) return lookup.ListA.empty() ? nullptr : &lookup.ListA.front();
  if (lookup.ListA.empty()) return &lookup.ListB.front();
  return lookup.ListA.front().Priority > lookup.ListB.front().Priority ? &lookup.ListA.front() : &lookup.ListB.front();
}

Ref<StateCardWidget> FeaturedCard::Build(GameObject& object, GameObject& earnings) {
  auto widget = object.AddComponent<StateCardWidget>();
  object.AddComponent<PreviewPicture>();
  // The clips find their objects by path when they run, so the children can be added afterwards.
  object.AddComponent<Animator>()->Controller = CardClips();
  widget->Extras = {Ui::Hidden(object, "BestPlayer", &BuildBestPlayer),
                    Ui::Hidden(object, "Earnings", [&](GameObject& page) { BuildEarnings(page, earnings); }),
                    Ui::Hidden(object, "Table", &BuildTable)};
  // Header and tabs are cut from the top, and the three pages share what is left, one over the
  // other.
  UiArea rest;
  const UiArea outcomeArea = rest.CutTop(BattleOutcome::Height),
               tabArea = rest.CutTop(ButtonLook::TabHeight, Gap::Groups);
  for (const auto& page : widget->Extras) rest.Place(*page);
  // The header is taken out of the earnings and attached to the card, so that it stays visible on
  // all three pages. The search includes inactive objects, as the earnings are now inside a hidden
  // page.
  const Ref<Transform> outcome = earnings.GetComponentInChildren<BattleOutcome>(true)->GetTransform();
  outcome->SetParent(object.GetTransform(), false);
  outcomeArea.Place(*outcome->GetGameObject());
  Ui::Hidden(object, "Tabs", [&](GameObject& tabs) {
    tabArea.Place(tabs);
    widget->PartOne = ButtonLook::AddTabRow(tabs, "Row");
    BuildTabs(*widget->PartOne, widget);
    widget->Tabs = tabs.AddComponent<TabGroup>();
  });
  Ui::Hidden(object, "Buttons", [&](GameObject& row) {
    // The row belongs to the card and not to a page. The area still fits, because it is measured
    // from the bottom, and card and pages end at the same lower edge.
    PageAreas().Actions.Place(row);
    row.AddComponent<HorizontalLayoutGroup>()->SetSpacing(Gap::Small);
    // This button and the next send the same event, so `CloseResult` answers both.
    widget->PartThree = EntityEvents::AddButton<PopupClosedEvent>(row, "Leave", "resultLeave")->GetGameObject();
    widget->PartFour =
        Ui::MakeMain(EntityEvents::AddButton<PopupClosedEvent>(row, "ToRoom", "resultToRoom"))->GetGameObject();
    widget->PartTwo =
        Ui::MakeMain(EntityEvents::AddButton<FeaturedCardForwardEvent>(row, "Again", "resultAgain"))->GetGameObject();
  });
  // Comes last, because the new entity triggers `ShowState`, which configures the parts assigned
  // above.
  Ui::OwnEntity(object);
  return widget;
}

}  // namespace game
