#include "battle/hud/hud_prefabs.h"

#include "battle/hud/battle_status.h"
#include "battle/hud/display_modes.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/layout_switch.h"
#include "battle/hud/score/score_feed.h"
#include "battle/hud/slots/slot_panel.h"
#include "battle/hud/timers/timer_view.h"
#include "content/pictures/sprite_set.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/graphics/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/raycaster.h"
#include "services/math/game_layers.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

/// Fades in with the show trigger and out with the hide trigger; shown once more it stays as it is.
Controller DisplayClips() {
  Controller clips;
  clips.State("Hidden");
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
  clips.State("Closing", 0.2f)
      .On(HideTrigger)
      .Write(&CanvasGroup::Alpha, 1, 0)
      .AtEnd(&HudScoreFeedToggle::Hide)
      .AtEnd(&BattleHudPanel::ResetStatus);
  return clips;
}

Ref<GaugeSegmentStrip> AddStrip(GameObject& parent, std::string_view name, const Ref<Image>& segment) {
  return Ui::Add<GaugeSegmentStrip>(parent, name, [&](GaugeSegmentStrip& strip) { strip.SegmentPrefab = segment; });
}

void BuildSegmentedGauge(SegmentedHudGauge& gauge, const Ref<Image>& segment) {
  GameObject& object = *gauge.GetGameObject();
  object.AddComponent<Animator>();
  gauge.MainStrip = AddStrip(object, "Main", segment);
  gauge.EchoStripA = AddStrip(object, "EchoA", segment);
  gauge.EchoStripB = AddStrip(object, "EchoB", segment);
}

/// Shows what is lost or gained until it is final.
Controller ChangeClips() {
  auto show = [](bool isChanging) {
    return [=](GameObject& gauge, float) {
      for (std::string_view part : {"Marker", "Change"}) {
        if (const auto shown = gauge.GetTransform()->Find(part)) shown->GetGameObject()->SetActive(isChanging);
      }
    };
  };
  Controller clips;
  clips.State("Rest").Write(show(false));
  clips.State("Play", 0.5f).On(HudGauge::ChangeTrigger).Write(show(true)).AtEnd(&HudGauge::Refresh).Then("Rest");
  return clips;
}

void BuildMainGauge(AnchorDeltaGauge& gauge) {
  GameObject& object = *gauge.GetGameObject();
  object.AddComponent<Animator>()->Controller = ChangeClips();
  gauge.MainBar = Ui::Add<Image>(object, "Bar", [](Image& bar) { bar.SetColor({0.2f, 0.5f, 0.25f}); });
  gauge.DeltaMarker = Ui::Add<Image>(object, "Marker", [](Image& marker) { marker.SetColor({1, 1, 1, 0.25f}); });
  gauge.DeltaBar = Ui::Add<Image>(object, "Change");
  gauge.ValueText = Ui::Add<Text>(object, "Value");
  Ui::Place(*gauge.ValueText->GetGameObject(), {1, 0.5f}, {60, 0}, {100, 20});
  gauge.Icon = HudPrefabs::AddIcon(object, "hull");
}

Ref<GameObject> AddStatusTexts(GameObject& panel) {
  return panel.Child("Texts", [](GameObject& object) {
    object.AddComponent<HudWaitingStatus>()->Text = {"hudWaiting"};
    object.AddComponent<HudFightStatus>()->Text = {"hudFight"};
    object.AddComponent<HudDestroyedStatus>()->Text = {"hudDestroyed"};
  });
}

void BuildLayouts(HudLayoutSwitch& layouts, GameObject& canvas) {
  layouts.PartD = Ui::Child(canvas, "FrameD")->GetComponent<RectTransform>();
  for (std::string_view name : {"Corners1", "Corners2", "Corners3", "Corners4", "Corners5"}) {
    layouts.CornerObjects.push_back(Ui::Child(canvas, name));
  }
  for (std::string_view name : {"Centre1", "Centre2", "Centre3"}) {
    layouts.CentreObjects.push_back(Ui::Child(canvas, name));
  }
  layouts.CornerFrame = Ui::Child(canvas, "CornerFrame");
  layouts.CentreFrame = Ui::Child(canvas, "CentreFrame");
  layouts.Blocker = Ui::Hidden(canvas, "Blocker");
}

void BuildHealthGauges(GameObject& canvas, BattleHudPanel& panel, HudLayoutSwitch& layouts) {
  canvas.Child("Health", [&](GameObject& object) {
    layouts.PartA = Ui::Place(object, {0, 0}, {325, 65}, {300, 20});
    panel.MainGauge = object.AddComponent<AnchorDeltaGauge>();
    BuildMainGauge(*panel.MainGauge);
  });
  canvas.Child("HealthMirror", [&](GameObject& object) {
    Ui::Place(object, {0, 0}, {325, 90}, {300, 4});
    auto mirror = object.AddComponent<FillDeltaGauge>();
    object.AddComponent<Animator>()->Controller = ChangeClips();
    mirror->DeltaFill = FillBar::AddFill(object, "Change", Color::White);  // behind what is left
    mirror->MainFill = FillBar::AddFill(object, "Fill", DeltaGauge::HealthyColor);
    mirror->ValueText = Ui::Add<Text>(object, "Value");
    Ui::Place(*mirror->ValueText->GetGameObject(), {0.5f, 1}, {0, 12}, {300, 20});
    mirror->FractionGauge = Ui::Add<HudGauge>(object, "Fraction");
    panel.MainGaugeMirror = mirror;
  });
}

Ref<Image> AddSegment(GameObject& parent) {
  auto segment = Ui::Add<Image>(parent, "Segment");
  segment->GetGameObject()->SetActive(false);
  return segment;
}

void BuildWeaponGauges(GameObject& canvas, BattleHudPanel& panel, HudLayoutSwitch& layouts) {
  canvas.Child("Weapon", [&](GameObject& object) {
    layouts.PartB = Ui::Place(object, {1, 0}, {-230, 65}, {200, 20});
    panel.SegmentGauge = object.AddComponent<IconHudGauge>();
    const Ref<Image> segment = AddSegment(canvas);
    BuildSegmentedGauge(*panel.SegmentGauge, segment);
    panel.SegmentGauge->RemainderStrip = AddStrip(object, "Remainder", segment);
    panel.SegmentGauge->Icon = HudPrefabs::AddIcon(object, "turret");
  });
  canvas.Child("WeaponMirror", [&](GameObject& object) {
    layouts.PartC = Ui::Place(object, {0.5f, 0.5f}, {0, -14}, {80, 4});
    panel.SegmentGaugeMirror = HudPrefabs::AddSegments(object);
  });
}

void BuildStatusLine(GameObject& canvas, BattleHudPanel& panel) {
  canvas.Child("Status", [&](GameObject& object) {
    Ui::Place(object, {0.5f, 1}, {0, -12}, {600, 24});
    object.AddComponent<Text>();
    object.AddComponent<Animator>();
    panel.StatusLabel = object.AddComponent<HudStatusLabel>();
  });
  panel.StatusObject = Ui::Hidden(canvas, "StatusFrame");

  AddStatusTexts(canvas);
}

void BuildTimers(GameObject& object) {
  Ui::Place(object, {0.5f, 1}, {0, -40}, {200, 24});
  auto timers = object.AddComponent<HudBattleTimers>();
  timers->Left = Ui::Add<HudTimerView>(object, "Left");
  timers->ToStart = Ui::Add<HudTimerView>(object, "ToStart");
}

void BuildTeamValues(GameObject& object) {
  Ui::Place(object, {0.5f, 1}, {0, -70}, {200, 24});
  auto values = object.AddComponent<HudTeamValues>();
  values->First = Ui::Add<Text>(object, "First");
  values->Second = Ui::Add<Text>(object, "Second");
}

Controller SlotClips() {
  Controller clips;
  clips.State("Idle").On(HudSlotIndicator::IdleTrigger);
  for (std::string_view trigger : {HudSlotIndicator::StartTrigger, HudSlotIndicator::TimedTrigger}) {
    clips.State(trigger, 1).On(trigger).SpeedBy(HudSlotIndicator::SpeedParameter).Write(&AnimatedValue::Value, 1, 0);
  }
  return clips;
}

Ref<GameObject> SlotIndicatorPrefab() {
  return GameObject::Prefab("SlotIndicator", [](GameObject& object) {
    object.AddComponent<RectTransform>();
    object.AddComponent<Animator>()->Controller = SlotClips();
    auto slot = object.AddComponent<HudSlotIndicator>();
    slot->Icon = Ui::Icon(object, "Icon");
    Ui::Place(*slot->Icon->GetGameObject(), {0.5f, 0.5f}, {}, {28, 28});
    slot->TimerFill = Ui::Add<Image>(object, "Timer", [](Image& fill) {
      fill.SetType(ImageType::Filled);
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
                        charge->Root = Ui::Add<Image>(pip, "Full")->GetGameObject();
                      })->GetComponent<ChargePip>();
    object.AddComponent<EntityBehaviour>();
  });
}

/// What the player reads of his own vehicle.
void BuildVehiclePart(GameObject& part, BattleHudPanel& panel, HudLayoutSwitch& layouts) {
  BuildHealthGauges(part, panel, layouts);
  BuildWeaponGauges(part, panel, layouts);
  panel.ExtraObject = Ui::Child(part, "GaugeFrame");
  BuildLayouts(layouts, part);
  part.Child("Slots", &HudPrefabs::BuildSlots);
}

void BuildDisplay(GameObject& canvas) {
  canvas.AddComponent<Canvas>()->RenderMode = RenderMode::ScreenSpaceCamera;
  canvas.AddComponent<GraphicRaycaster>();
  canvas.AddComponent<CanvasGroup>()->Alpha = 0;
  Ui::Fill(canvas);
  auto panel = canvas.AddComponent<BattleHudPanel>();
  auto layouts = canvas.AddComponent<HudLayoutSwitch>();
  layouts->SetEnabled(false);  // until the player's vehicle has chosen his first layout
  canvas.AddComponent<Animator>()->Controller = DisplayClips();

  auto vehicle = Ui::Child(canvas, "Vehicle", [&](GameObject& part) { BuildVehiclePart(part, *panel, *layouts); });
  BuildStatusLine(canvas, *panel);
  auto news = canvas.Child("News", &HudPrefabs::BuildNewsFeed);
  auto score = canvas.Child("Score", &HudPrefabs::BuildScoreFeed);
  canvas.AddComponent<HudScoreFeedToggle>()->ScoreFeed = score->GetComponent<HudScoreFeed>();
  canvas.Child("Message", &HudPrefabs::BuildPresenter);
  HudPrefabs::AddPopups(canvas);
  HudPrefabs::AddNotices(canvas, score->AddComponent<CanvasGroup>());

  // What the player can hide, step by step.
  news->AddComponent<HudOptionalGroup>();
  vehicle->AddComponent<HudFadedGroup>()->Object = canvas.Child("Warnings", &HudPrefabs::BuildWarnings);
  auto objects = canvas.AddComponent<HudObjectGroup>();
  objects->First = Ui::Row(canvas, "Timers", &BuildTimers);
  objects->Second = Ui::Row(canvas, "Scores", &BuildTeamValues);
  objects->Third = panel->StatusLabel->GetGameObject();
  for (const auto& object : {objects->First, objects->Second, objects->Third}) HudPrefabs::CentreTexts(*object);
  Ui::OwnEntity(canvas);
}

/// The player's part of the battle display: a camera of its own and, beside that, what he reads of his vehicle, his
/// slots and the battle.
void BuildBattleHud(GameObject& screen) {
  screen.Child(std::string(BattleHudPanel::CameraName), [](GameObject& object) {
    auto camera = object.AddComponent<Camera>();  // carries the canvas over the finished picture
    camera->ClearFlags = CameraClear::Depth;
    camera->CullingMask = 1 << GameLayers[4];
    camera->Depth = 10;
  });
  screen.Child("Display", &BuildDisplay);
}
const bool isPart = HudCanvases::OnScreen(&BuildBattleHud, 50);

}  // namespace

Ref<NamedSpriteSwitcher> HudPrefabs::AddIcon(GameObject& parent, std::string_view key) {
  return Ui::Add<NamedSpriteSwitcher>(parent, "Icon", [&](NamedSpriteSwitcher& icon) {
    icon.Target = icon.GetGameObject()->AddComponent<Image>();
    icon.Target->SetPreserveAspect(true);
    icon.GetGameObject()->AddComponent<SpriteByKeyImage>()->Key = key;
    Ui::Place(*icon.GetGameObject(), {0, 0.5f}, {-16, 0}, {20, 20});
  });
}

void HudPrefabs::CentreTexts(const GameObject& object) {
  for (const Ref<Text>& text : object.GetComponentsInChildren<Text>(true)) text->SetAlignment(TextAnchor::MiddleCenter);
}

Ref<LinkedHudGauge> HudPrefabs::AddSegments(GameObject& object) {
  auto gauge = object.AddComponent<LinkedHudGauge>();
  BuildSegmentedGauge(*gauge, AddSegment(object));
  gauge->LinkedGauge = Ui::Add<HudGauge>(object, "Link");
  return gauge;
}

void HudPrefabs::BuildSlots(GameObject& object) {
  Ui::Place(object, {0.5f, 0}, {0, 90}, {420, 50});  // above the gauges of the second layout
  object.AddComponent<CanvasGroup>()->Alpha = 0;     // until there is a vehicle
  auto panel = object.AddComponent<HudSlotPanel>();
  panel->IndicatorPrefab = SlotIndicatorPrefab()->GetComponent<EntityBehaviour>();
  panel->OverlayPrefab = GameObject::Prefab("SlotOverlay", [](GameObject& overlay) { overlay.AddComponent<Image>(); });
  int place = 0;
  for (int index : {0, 3, 1, 4, 6, 2, 5}) {  // in the order of the keys that `KeyHint` knows
    object.Child("Slot" + ToText(index), [&](GameObject& slot) {
      auto rect = Ui::Place(slot, {0, 0.5f}, {static_cast<float>(60 * place++ + 30), 0}, {50, 50});
      Ui::Child(slot, "Empty", &UiSurface::Control);
      panel->Places.push_back({index, rect});
    });
  }
  Ui::OwnEntity(object);
}

}  // namespace game
