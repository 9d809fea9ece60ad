/*
 * Builds the player's battle display as a tree of objects with their components wired together,
 * and registers the builder with `HudCanvases`. `BuildBattleHud` makes a camera and a canvas; the
 * canvas gets its gauges, status line, timers and scores from `BuildPanel`, then children for
 * news, score feed, messages, slots and popups. The clips at the top fade these parts by triggers
 * or a flag, and some call back into components when a state ends. Pieces such as feed lines and
 * slot indicators are prefabs, handed over as the component that their user needs. A part that
 * refers to another is built after it.
 */
#include "battle/hud/hud_canvas.h"

#include "battle/hud/display_modes.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_names.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/layout_switch.h"
#include "battle/hud/message_popup.h"
#include "battle/hud/message_presenter.h"
#include "battle/hud/notification_queue.h"
#include "battle/hud/panel_state.h"
#include "battle/hud/panels/battle_messages.h"
#include "battle/hud/score_feed.h"
#include "battle/hud/slot_panel.h"
#include "battle/hud/team_event_message.h"
#include "battle/hud/timer_view.h"
#include "content/sprite_set.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/graphics/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/raycaster.h"
#include "ui/core/clips.h"
#include "ui/core/ui_tree.h"

namespace game {
namespace {

// ---- clips

/// Fades in with the show trigger and out with the hide trigger; shown once more it stays as it is.
Controller DisplayClips() {
  Controller clips;
  clips.State("Hidden");
  // A second show trigger leads from `Open` to this state, which holds alpha at 1 and begins the
  // status anew without calling `HudScoreFeedToggle::Show` again. Without it `Open` would play
  // once more and the display would drop to alpha 0 first.
  clips.State("Again")
      .On(ShowTrigger)
      .From("Open", "Again")
      .Write(&CanvasGroup::Alpha, 1, 1)
      .AtEnd(&BattleHudPanel::BeginStatus);
  clips.State("Open", 0.3f)
      .On(ShowTrigger)
      .Write(&CanvasGroup::Alpha, 0, 1)
      .AtEnd(&HudScoreFeedToggle::Show)
      .AtEnd(&BattleHudPanel::BeginStatus);
  // The score feed is hidden and the status reset at the end of the fade, so that neither changes
  // while the display can still be seen.
  clips.State("Closing", 0.2f)
      .On(HideTrigger)
      .Write(&CanvasGroup::Alpha, 1, 0)
      .AtEnd(&HudScoreFeedToggle::Hide)
      .AtEnd(&BattleHudPanel::ResetStatus);
  return clips;
}

// Follows a flag instead of triggers, so a message stays open as long as the flag is set.
// `Closing` is entered only from `Open`: otherwise the unset flag would lead there from `Hidden`
// as well, and a message never shown would flash up at alpha 1.
Controller MessageClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.2f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Closing", 0.2f).From("Open").Unless(ShownFlag).Write(&CanvasGroup::Alpha, 1, 0);
  return clips;
}

/// Shows for some seconds, unless it is closed before.
Controller PopupClips() {
  // Left alone, a popup takes 0.2 to appear, rests for 3 and fades for 0.5, which is 3.7 in all.
  // The hide trigger leads to `Closed`, which sets alpha to 0 at once instead of fading.
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.2f).On(ShowTrigger).Write(&CanvasGroup::Alpha, 0, 1).Then("Rest");
  clips.State("Closed").On(HideTrigger).Write(&CanvasGroup::Alpha, 0, 0);
  clips.State("Rest", 3).Then("Fading");
  clips.State("Fading", 0.5f).Write(&CanvasGroup::Alpha, 1, 0);
  return clips;
}

// A line stays in `Rest` until the hide trigger, because that state names no successor. `Closing`
// starts only from `Rest`, and `Rest` is reached through `Open`, so a line has reported its height
// before it notifies that it is hidden.
Controller FeedLineClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.2f)
      .On(ShowTrigger)
      .Write(&CanvasGroup::Alpha, 0, 1)
      .AtEnd(&HudMessageFeedLine::ReportHeight)
      .Then("Rest");
  clips.State("Closing", 0.3f)
      .On(HideTrigger)
      .From("Rest")
      .Write(&CanvasGroup::Alpha, 1, 0)
      .AtEnd(&HudMessageFeedLine::NotifyHidden);
  clips.State("Rest");
  return clips;
}

// Each timed state is named after the trigger that starts it. Its length of 1 is only a base that
// the speed parameter scales: with a speed of 0.25 the value takes 4 to fall from 1 to 0. One clip
// thus serves every duration.
Controller SlotClips() {
  Controller clips;
  clips.State("Idle").On(HudSlotIndicator::IdleTrigger);
  for (std::string_view trigger : {HudSlotIndicator::StartTrigger, HudSlotIndicator::TimedTrigger}) {
    clips.State(trigger, 1).On(trigger).SpeedBy(HudSlotIndicator::SpeedParameter).Write(&AnimatedValue::Value, 1, 0);
  }
  return clips;
}

// ---- gauges

Ref<GaugeSegmentStrip> AddStrip(GameObject& parent, std::string_view name, const Ref<Image>& segment) {
  return Ui::Add<GaugeSegmentStrip>(parent, name, [&](GaugeSegmentStrip& strip) { strip.SegmentPrefab = segment; });
}

Ref<NamedSpriteSwitcher> AddIcon(GameObject& parent) {
  return Ui::Add<NamedSpriteSwitcher>(parent, "Icon", [](NamedSpriteSwitcher& icon) {
    // Each icon gets a sprite set of its own, so filling one does not change another. The image
    // sits on the same object as the switcher that writes to it.
    icon.Source = New<SpriteSet>();
    icon.Target = icon.GetGameObject()->AddComponent<Image>();
  });
}

// Adds what both weapon gauges have in common to a gauge that is already attached to its object.
// The caller adds the rest: the remainder strip and icon for one, the linked gauge for the other.
void BuildSegmentedGauge(SegmentedHudGauge& gauge, const Ref<Image>& segment) {
  GameObject& object = *gauge.GetGameObject();
  object.AddComponent<Animator>();
  gauge.MainStrip = AddStrip(object, "Main", segment);
  gauge.EchoStripA = AddStrip(object, "EchoA", segment);
  gauge.EchoStripB = AddStrip(object, "EchoB", segment);
}

void BuildMainGauge(AnchorDeltaGauge& gauge) {
  GameObject& object = *gauge.GetGameObject();
  // The change trigger plays a clip of 0.5 that is tied to `HudGauge::Refresh`. The mirror of the
  // health gauge uses the same trigger, length and method, so both move alike.
  object.AddComponent<Animator>()->Controller = PlayOnceClips(HudGauge::ChangeTrigger, 0.5f, &HudGauge::Refresh);
  gauge.MainBar = Ui::Add<Image>(object, "Bar");
  gauge.DeltaMarker = Ui::Add<Image>(object, "Marker");
  gauge.DeltaBar = Ui::Add<Image>(object, "Change");
  gauge.ValueText = Ui::Add<Text>(object, "Value");
  gauge.Icon = AddIcon(object);
}

// ---- panel

Ref<GameObject> AddStatusTexts(GameObject& panel) {
  return panel.Child("Texts", [](GameObject& object) {
    object.AddComponent<HudWaitingStatus>()->Text = {"hudWaiting"};
    object.AddComponent<HudFightStatus>()->Text = {"hudFight"};
    object.AddComponent<HudDestroyedStatus>()->Text = {"hudDestroyed"};
  });
}

// Completes the switch between the corner and the centre layout. `PartA` to `PartC` are the gauges
// that `BuildPanel` has placed before; here follow `PartD` and the images that belong to one
// layout or the other.
void BuildLayouts(HudLayoutSwitch& layouts, GameObject& canvas) {
  auto part = [&](std::string_view name) { return Ui::Add<Image>(canvas, name)->GetRectTransform(); };
  layouts.PartD = part("FrameD");
  for (std::string_view name : {"Corners1", "Corners2", "Corners3", "Corners4", "Corners5"}) {
    layouts.CornerObjects.push_back(Ui::Add<Image>(canvas, name)->GetGameObject());
  }
  for (std::string_view name : {"Centre1", "Centre2", "Centre3"}) {
    layouts.CentreObjects.push_back(Ui::Add<Image>(canvas, name)->GetGameObject());
  }
  layouts.CornerFrame = part("CornerFrame")->GetGameObject();
  layouts.CentreFrame = part("CentreFrame")->GetGameObject();
  layouts.Blocker = part("Blocker")->GetGameObject();
  layouts.Blocker->SetActive(false);
}

void BuildPanel(GameObject& canvas) {
  // The panel and the layout switch are added first, because the child builders below run at once
  // and store their references in them.
  auto panel = canvas.AddComponent<BattleHudPanel>();
  auto layouts = canvas.AddComponent<HudLayoutSwitch>();
  // One image is the pattern for all seven strips, four in the weapon gauge and three in its
  // mirror. It is inactive so that the pattern itself does not show on the canvas.
  auto segment = Ui::Add<Image>(canvas, "Segment");
  segment->GetGameObject()->SetActive(false);

  canvas.Child("Health", [&](GameObject& object) {
    // The arguments are the anchor, the offset from it and the size. An anchor of {0, 0} is the
    // lower left corner; the weapon gauge uses {1, 0}, the lower right, and therefore a negative x
    // to stay on the screen.
    layouts->PartA = Ui::Place(object, {0, 0}, {325, 65}, {300, 20});
    panel->MainGauge = object.AddComponent<AnchorDeltaGauge>();
    BuildMainGauge(*panel->MainGauge);
  });
  canvas.Child("HealthMirror", [&](GameObject& object) {
    Ui::Place(object, {0, 0}, {325, 90}, {300, 4});
    auto mirror = object.AddComponent<FillDeltaGauge>();
    object.AddComponent<Animator>()->Controller = PlayOnceClips(HudGauge::ChangeTrigger, 0.5f, &HudGauge::Refresh);
    for (Ref<Image>* image : {&mirror->MainFill, &mirror->DeltaFill}) {
      *image = Ui::Add<Image>(object, "Fill", [](Image& fill) {
        // The fill method has an effect only on an image of type `Filled`. Main and delta fill get
        // the same settings, so equal amounts are equally long.
        fill.SetType(ImageType::Filled);
        fill.SetFillMethod(FillMethod::Horizontal);
      });
    }
    mirror->ValueText = Ui::Add<Text>(object, "Value");
    mirror->FractionGauge = Ui::Add<HudGauge>(object, "Fraction");
    panel->MainGaugeMirror = mirror;
  });
  canvas.Child("Weapon", [&](GameObject& object) {
    layouts->PartB = Ui::Place(object, {1, 0}, {-230, 65}, {200, 20});
    panel->SegmentGauge = object.AddComponent<IconHudGauge>();
    BuildSegmentedGauge(*panel->SegmentGauge, segment);
    panel->SegmentGauge->RemainderStrip = AddStrip(object, "Remainder", segment);
    panel->SegmentGauge->Icon = AddIcon(object);
  });
  canvas.Child("WeaponMirror", [&](GameObject& object) {
    layouts->PartC = Ui::Place(object, {0.5f, 0.5f}, {0, -14}, {80, 4});
    panel->SegmentGaugeMirror = object.AddComponent<LinkedHudGauge>();
    BuildSegmentedGauge(*panel->SegmentGaugeMirror, segment);
    panel->SegmentGaugeMirror->LinkedGauge = Ui::Add<HudGauge>(object, "Link");
  });
  canvas.Child("Status", [&](GameObject& object) {
    // Anchored to the top, so offsets go down. The status at -12, the timers at -40 and the scores
    // at -70 are 28 and 30 apart; with a height of 24 each they do not touch.
    Ui::Place(object, {0.5f, 1}, {0, -12}, {600, 24});
    object.AddComponent<Text>();
    object.AddComponent<Animator>();
    panel->StatusLabel = object.AddComponent<HudStatusLabel>();
  });
  panel->StatusObject = Ui::Add<Image>(canvas, "StatusFrame")->GetGameObject();
  panel->StatusObject->SetActive(false);
  panel->ExtraObject = Ui::Add<Image>(canvas, "GaugeFrame")->GetGameObject();
  BuildLayouts(*layouts, canvas);
  AddStatusTexts(canvas);

  canvas.Child("Timers", [](GameObject& object) {
    Ui::Place(object, {0.5f, 1}, {0, -40}, {200, 24});
    auto timers = object.AddComponent<HudBattleTimers>();
    timers->Left = Ui::Add<HudTimerView>(object, "Left");
    timers->ToStart = Ui::Add<HudTimerView>(object, "ToStart");
  });
  canvas.Child("Scores", [](GameObject& object) {
    Ui::Place(object, {0.5f, 1}, {0, -70}, {200, 24});
    auto values = object.AddComponent<HudTeamValues>();
    values->First = Ui::Add<Text>(object, "First");
    values->Second = Ui::Add<Text>(object, "Second");
  });
}

// ---- messages

Ref<RectTransform> BuildSegment(GameObject& segment) {
  // The width follows the content, so a long name gets the room it needs. The rect is fetched
  // after the fitter was added, because the segment prefabs add none explicitly and rely on their
  // UI components to bring it.
  segment.AddComponent<ContentSizeFitter>()->SetHorizontalFit(FitMode::PreferredSize);
  return segment.GetComponent<RectTransform>();
}

Ref<Text> PlainText(GameObject& object) {  // names of players are no markup
  auto label = object.AddComponent<Text>();
  label->SetRichText(false);
  return label;
}

Ref<GameObject> FeedLinePrefab() {
  return GameObject::Prefab("FeedLine", [](GameObject& object) {
    auto line = object.AddComponent<HudMessageFeedLine>();
    line->Root = Ui::Place(object, {0, 1}, {0, 0}, {400, 20});
    line->HeightSource = object.AddComponent<LayoutElement>();
    line->HeightSource->SetPreferredHeight(20);
    // The state `Hidden` writes no alpha, so the line has to start at 0 to be unseen before its
    // show trigger. The popup and the whole canvas start at 0 for the same reason.
    object.AddComponent<CanvasGroup>()->Alpha = 0;
    line->Animator = object.AddComponent<Animator>();
    line->Animator->Controller = FeedLineClips();
    line->SegmentParent = line->Root;
  });
}
Ref<GameObject> TextSegmentPrefab() {
  return GameObject::Prefab("FeedText", [](GameObject& object) {
    auto segment = object.AddComponent<FeedTextSegment>();
    segment->Label = PlainText(object);
    segment->Root = BuildSegment(object);
  });
}
Ref<GameObject> IconSegmentPrefab() {
  // Being `constexpr`, it can be read in the lambdas below without a capture; a value known only
  // at run time would have to be captured.
  constexpr int playerIcons = 20;
  return GameObject::Prefab("FeedName", [](GameObject& object) {
    auto segment = object.AddComponent<FeedIconSegment>();
    segment->Label = PlainText(object);
    segment->Root = BuildSegment(object);
    segment->Icon = Ui::Add<SpriteByKeyImage>(object, "Icon", [](SpriteByKeyImage& icon) {
      icon.GetGameObject()->AddComponent<Image>();
      // Both lists must grow together, as an entry is matched by its index: index 6 holds the name
      // `7` and the key `player7`.
      for (int i = 1; i <= playerIcons; ++i) {
        icon.Names.push_back(ToText(i));
        icon.Keys.push_back("player" + ToText(i));
      }
    });
  });
}
Ref<GameObject> SpriteSegmentPrefab() {
  return GameObject::Prefab("FeedSprite", [](GameObject& object) {
    auto segment = object.AddComponent<FeedSpriteSegment>();
    segment->Sprite = AddIcon(object);
    segment->Root = BuildSegment(object);
  });
}

// Shared by the news and the score feed, which differ here only in the anchor: upper right for {1,
// 1}, upper left for {0, 1}. The caller adds its own templates and receives the feed to connect
// it.
Ref<HudMessageFeed> BuildFeed(GameObject& object, Vector2 anchor) {
  Ui::Place(object, anchor, {0, 0}, {400, 120});
  auto view = object.AddComponent<HudMessageFeedView>();
  view->LinePrefab = FeedLinePrefab()->GetComponent<HudMessageFeedLine>();
  view->TextSegmentPrefab = TextSegmentPrefab()->GetComponent<FeedTextSegment>();
  view->IconSegmentPrefab = IconSegmentPrefab()->GetComponent<FeedIconSegment>();
  view->SpriteSegmentPrefab = SpriteSegmentPrefab()->GetComponent<FeedSpriteSegment>();
  object.Child("Column", [&](GameObject& column) {
    view->Layout = column.AddComponent<VerticalLayoutGroup>();
    // Five lines of 20 with four gaps of 4 take 116, which fits the feed's height of 120; a sixth
    // would not.
    view->Layout->SetSpacing(4);
    // Otherwise the group would share out the spare height, and a few lines would be spread over
    // the whole feed.
    view->Layout->SetChildForceExpandHeight(false);
    Ui::Fill(column);
    view->Content = column.GetComponent<RectTransform>();
    view->ContentParent = view->Content;
  });
  auto feed = object.AddComponent<HudMessageFeed>();
  feed->View = view;
  return feed;
}

void BuildNewsFeed(GameObject& object) {
  auto feed = BuildFeed(object, {1, 1});
  // The sink is how messages reach this feed. The texts added below are keys for the localization,
  // not words to show.
  object.AddComponent<HudMessageSinkComponent>()->Sink = feed;
  object.AddComponent<TeamColourSet>();
  object.AddComponent<HudChargedText>()->Text = {"hudCharged"};
  auto texts = object.AddComponent<HudMessageTemplates>();
  texts->InBattle = {"hudInBattle"};
  texts->Joined = {"hudJoined"};
  texts->Left = {"hudLeft"};
  texts->Away = {"hudAway"};
  texts->Streak = {"hudStreak"};
  texts->NoLeader = {"hudNoLeader"};
  texts->Leader = {"hudLeader"};
  texts->Destroyed = {"hudPlayerDestroyed"};
  auto events = object.AddComponent<TeamEventTexts>();
  events->TemplateKindA = {"hudObjectiveTaken"};
  events->TemplateKindB = {"hudObjectiveDelivered"};
  events->WordTeam1 = {"hudTeam1"};
  events->WordTeam2 = {"hudTeam2"};
  events->WordFirst = {"hudOurs"};
  events->WordSecond = {"hudTheirs"};
  AddBattleMessageTemplates(object);
  Ui::OwnEntity(object);
}

void BuildScoreFeed(GameObject& object) {
  auto feed = BuildFeed(object, {0, 1});
  auto score = object.AddComponent<HudScoreFeed>();
  score->Feed = feed;
  score->Animator = object.AddComponent<Animator>();
  score->Counter = Ui::Add<AnimatedCounterText>(object, "Total", [](AnimatedCounterText& counter) {
    counter.Text = counter.GetGameObject()->AddComponent<Text>();
  });
  score->Template1 = {"hudHitScore"};
  score->Template2 = {"hudAssistScore"};
  score->Template5 = {"hudObjectiveScore"};
  score->Template6 = {"hudSurvivalScore"};
  score->TemplateNamed = {"hudDestructionScore"};
  score->TemplateValued = {"hudStreakScore"};
  Ui::OwnEntity(object);
}

void BuildPresenter(GameObject& object) {
  Ui::Place(object, {0.5f, 0.5f}, {0, 200}, {500, 60});
  object.AddComponent<HudMessagePresenter>();
  // No animator is added here: the line relies on `HudMessagePresenter` to have brought one, so it
  // must stay below that call.
  object.GetComponent<Animator>()->Controller = MessageClips();
  object.AddComponent<HintDurationComponent>();
  object.AddComponent<HintShownComponent>();
  Ui::OwnEntity(object);
}

// Returns the object because `BuildBattleHud` hands it to the default and the text popup
// component, which share this one popup.
Ref<GameObject> BuildPopup(GameObject& canvas) {
  return canvas.Child("Popup", [](GameObject& object) {
    Ui::Place(object, {0.5f, 0.5f}, {0, 120}, {400, 80});
    object.AddComponent<CanvasGroup>()->Alpha = 0;
    auto popup = object.AddComponent<HudMessagePopup>();
    popup->Animator = object.AddComponent<Animator>();
    popup->Animator->Controller = PopupClips();
    popup->TitleKey = {"hudPopupTitle"};
    popup->DetailKey = {"hudPopupDetail"};
    popup->TitleText = Ui::Add<Text>(object, "Title");
    popup->DetailText = Ui::Add<Text>(object, "Detail");
    popup->Counter = Ui::Add<AnimatedCounterText>(object, "Number", [](AnimatedCounterText& counter) {
      counter.Text = counter.GetGameObject()->AddComponent<Text>();
    });
    object.AddComponent<PopupSuppression>();
    Ui::OwnEntity(object);
  });
}

// ---- slots

void BuildSlots(GameObject& object) {
  Ui::Place(object, {0.5f, 0}, {0, 30}, {420, 50});
  auto panel = object.AddComponent<HudSlotPanel>();
  // Needs the `EntityBehaviour` that `SlotIndicatorPrefab` adds to its root; without it there
  // would be nothing to hand over.
  panel->IndicatorPrefab = SlotIndicatorPrefab()->GetComponent<EntityBehaviour>();
  panel->OverlayPrefab = GameObject::Prefab("SlotOverlay", [](GameObject& overlay) { overlay.AddComponent<Image>(); });
  int place = 0;
  for (int index : {0, 3, 1, 4, 6, 2, 5}) {  // in the order of the keys that `KeyHint` knows
    object.Child("Slot" + ToText(index), [&](GameObject& slot) {
      // `place` counts from the left, while `index` is the number of the slot: index 3 comes
      // second, at 60 * 1 + 30 = 90. The last offset is 390, so seven slots of 50 with gaps of 10
      // are centred in the width of 420.
      auto rect = Ui::Place(slot, {0, 0.5f}, {static_cast<float>(60 * place++ + 30), 0}, {50, 50});
      slot.Child("Empty", [](GameObject& empty) { empty.AddComponent<Image>(); });
      panel->Places.push_back({index, rect});
    });
  }
  Ui::OwnEntity(object);
}

// Exists for its initialiser, which registers the display when the program starts. The value is
// not read.
const bool isPart = HudCanvases::OnScreen(&BuildBattleHud, 50);

}  // namespace

Ref<GameObject> SlotIndicatorPrefab() {
  return GameObject::Prefab("SlotIndicator", [](GameObject& object) {
    object.AddComponent<RectTransform>();
    object.AddComponent<Animator>()->Controller = SlotClips();
    auto slot = object.AddComponent<HudSlotIndicator>();
    slot->Icon = Ui::Add<SpriteByKeyImage>(object, "Icon",
                                           [](SpriteByKeyImage& icon) { icon.GetGameObject()->AddComponent<Image>(); });
    slot->TimerFill = Ui::Add<Image>(object, "Timer", [](Image& fill) {
      fill.SetType(ImageType::Filled);
      // Starts empty, so that a new slot shows no timer.
      fill.SetFillAmount(0);
    });
    slot->CountdownText = Ui::Add<SlotCountdownText>(object, "Countdown");
    slot->KeyHintText = Ui::Add<Text>(object, "Key");
    slot->Overlay = Ui::Add<Animator>(object, "Overlay");
    object.Child("Pips", [&](GameObject& pips) {
      pips.AddComponent<HorizontalLayoutGroup>();
      slot->PipContainer = pips.GetComponent<RectTransform>()->GetGameObject();
    });
    slot->PipPrefab = GameObject::Prefab("ChargePip", [](GameObject& pip) {
                        pip.AddComponent<RectTransform>();
                        auto charge = pip.AddComponent<ChargePip>();
                        charge->Fill = Ui::Add<Image>(pip, "Fill");
                        // The root is the fill's object and not the pip itself, so whatever is
                        // done to it leaves the pip its place in the row.
                        charge->Root = charge->Fill->GetGameObject();
                      })->GetComponent<ChargePip>();
    object.AddComponent<EntityBehaviour>();
  });
}

void BuildBattleHud(GameObject& display) {
  // The name comes from `BattleHudPanel`, so the camera and the panel agree on it. The camera
  // stands beside the canvas, not inside it.
  display.Child(std::string(BattleHudPanel::CameraName), [](GameObject& object) { object.AddComponent<Camera>(); });
  display.Child("Display", [](GameObject& canvas) {
    canvas.AddComponent<Canvas>()->RenderMode = RenderMode::ScreenSpaceCamera;
    canvas.AddComponent<GraphicRaycaster>();
    canvas.AddComponent<CanvasGroup>()->Alpha = 0;
    Ui::Fill(canvas);
    BuildPanel(canvas);
    canvas.AddComponent<Animator>()->Controller = DisplayClips();
    Ui::OwnEntity(canvas);
    canvas.Child("News", &BuildNewsFeed);
    auto score = canvas.Child("Score", &BuildScoreFeed);
    // Must follow the score feed, whose component it refers to. The toggle sits on the canvas
    // beside the animator, because `DisplayClips` calls its `Show` and `Hide`.
    canvas.AddComponent<HudScoreFeedToggle>()->ScoreFeed = score->GetComponent<HudScoreFeed>();
    canvas.Child("Message", &BuildPresenter);
    canvas.Child("Slots", &BuildSlots);
    auto popup = BuildPopup(canvas);
    canvas.Child("Popups", [&](GameObject& object) {
      object.AddComponent<PopupTableComponent>();
      object.AddComponent<DefaultPopupComponent>()->Popup = popup;
      object.AddComponent<TextPopupComponent>()->Popup = popup;
    });
  });
}

}  // namespace game
