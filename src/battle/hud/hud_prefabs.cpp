/*
 * Builds the player's part of the screen canvas: objects, animation clips and the references
 * between them. Two constants register the builders with `HudCanvases::OnScreen` during static
 * initialisation, and their numbers put the tooltip in front of the display. `BuildDisplay`
 * creates the panel and the layout switch first and hands them to the smaller builders, which fill
 * in the fields as they create the gauges. Later steps read these fields, so the order of the
 * calls matters. Many clips find their objects by name, so a child can be renamed only together
 * with the clips that look for it.
 */
#include "battle/hud/hud_prefabs.h"

#include <array>

#include "battle/hud/battle_status.h"
#include "battle/hud/display_modes.h"
#include "battle/hud/hud_areas.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/layout_switch.h"
#include "battle/hud/markers/aim_marker.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/score/score_feed.h"
#include "battle/hud/score/side_colours.h"
#include "battle/hud/slots/slot_panel.h"
#include "battle/hud/timers/timer_view.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/graphics/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/raycaster.h"
#include "services/math/game_layers.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/layout/rect_followers.h"
#include "ui/looks/ui_surface.h"
#include "ui/tooltips/tooltip.h"
#include "ui/tooltips/tooltip_prefab.h"

namespace game {
namespace {

/// Fades the battle display in and out. If it is already visible, the show trigger does not start another fade.
Controller DisplayClips() {
  Controller clips;
  clips.State("Hidden");
  // Reached only from an open panel. It keeps the alpha at 1 but still runs the same calls at its
  // end as `Open`, so the status line and the score feed are also refreshed by a repeated `Show`.
  clips.State("Again")
      .On(ShowTrigger)
      .From("Open", "Again")
      .Write(&CanvasGroup::Alpha, 1, 1)
      .AtEnd(&HudScoreFeedToggle::Show)
      .AtEnd(&BattleHudPanel::BeginStatus);
  clips.State("Open", 0.3f)
      .On(ShowTrigger)
      .Write(&CanvasGroup::Alpha, 0, 1)
      .AtEnd(&HudScoreFeedToggle::Show)
      .AtEnd(&BattleHudPanel::BeginStatus);
  // The statuses are cleared at the end of the clip, when the alpha has reached 0.
  clips.State("Closing", 0.2f)
      .On(HideTrigger)
      .Write(&CanvasGroup::Alpha, 1, 0)
      .AtEnd(&HudScoreFeedToggle::Hide)
      .AtEnd(&BattleHudPanel::ResetStatus);
  return clips;
}

// Names of the lights on a gauge with segments.
constexpr std::string_view ReadyLight = "Ready", PulseLight = "Pulse", RefusedLight = "Refused";

// Each state writes all three lights, so a state that interrupts another one also turns off the
// light of its predecessor. The chosen light starts at full strength and fades: at `t` 0.25 its
// alpha is 0.75.
Controller LightClips() {
  const auto light = [](std::string_view lit) {
    return [=](GameObject& gauge, float t) {
      for (std::string_view name : {ReadyLight, PulseLight, RefusedLight}) {
        gauge.GetTransform()->Find(name)->GetComponent<CanvasGroup>()->Alpha = name == lit ? 1 - t : 0;
      }
    };
  };
  Controller clips;
  clips.State("Rest").Write(light({}));
  // This state and `Refused` share one trigger. The flag decides which of them starts, so it has
  // to be set before the trigger.
  clips.State("Ready", 0.5f)
      .On(HudGauge::ChangeTrigger)
      .When(HudGauge::ReadyFlag)
      .Write(light(ReadyLight))
      .Then("Rest");
  clips.State("Refused", 0.4f)
      .On(HudGauge::ChangeTrigger)
      .Unless(HudGauge::ReadyFlag)
      .Write(light(RefusedLight))
      .Then("Rest");
  clips.State("Pulse", 0.3f).On(HudGauge::PulseTrigger).Write(light(PulseLight)).Then("Rest");
  return clips;
}

Ref<GaugeSegmentStrip> AddStrip(GameObject& parent, std::string_view name, const Ref<Image>& segment,
                                const Color& color) {
  return Ui::Add<GaugeSegmentStrip>(parent, name, [&](GaugeSegmentStrip& strip) {
    strip.SegmentPrefab = segment;
    strip.Color = color;
  });
}

// Expects a gauge object without an animator. Later children are drawn in front, so the main strip
// covers the track, and the lights cover both.
void BuildSegmentedGauge(SegmentedHudGauge& gauge, const Ref<Image>& segment) {
  GameObject& object = *gauge.GetGameObject();
  object.AddComponent<Animator>()->Controller = LightClips();
  AddStrip(object, "Track", segment, UiSurface::Ground);
  gauge.MainStrip = AddStrip(object, "Main", segment, UiSurface::Text);
  // The two echo strips carry the names of lights, because `LightClips` looks for its lights among
  // the children of the gauge by these names.
  gauge.EchoStripA = AddStrip(object, ReadyLight, segment, UiSurface::Own);
  gauge.EchoStripB = AddStrip(object, PulseLight, segment, UiSurface::Main);
  // A plain picture, because a strip would be invisible on an empty gauge.
  const Ref<Image> refused = Ui::Picture(object, RefusedLight);
  refused->SetColor(UiSurface::Foe);
  for (const Ref<GameObject>& light :
       {gauge.EchoStripA->GetGameObject(), gauge.EchoStripB->GetGameObject(), refused->GetGameObject()}) {
    // `LightClips` writes to this group without a test for null, so each of the three lights needs
    // one. They start dark.
    light->AddComponent<CanvasGroup>()->Alpha = 0;
  }
}

/// Shows the lost or gained part of a bar until the change is final. The larger the change, the further this part
/// extends below the bar. Above the bar is the number.
Controller ChangeClips() {
  auto show = [](bool isChanging) {
    return [=](GameObject& gauge, float t) {
      for (std::string_view part : {"Marker", "Change"}) {
        // The gauge from `BuildLostHealth` has no `Marker`, so a part that is not found is
        // skipped. `Change` has to exist on each gauge that uses these clips, because its scale is
        // set below without a test.
        if (const auto shown = gauge.GetTransform()->Find(part)) shown->GetGameObject()->SetActive(isChanging);
      }
      const auto amount = static_cast<float>(gauge.GetComponent<Animator>()->GetInteger(DeltaGauge::DeltaParameter));
      // For a share of 0.2, the part starts at 1 + 2.6 * 0.2 = 1.52 times its height and shrinks
      // back to 1. The limit of 0.5 keeps the largest changes at 2.3 times the height.
      const float share = std::min(gauge.GetComponent<DeltaGauge>()->Share(std::abs(amount)), 0.5f);
      gauge.GetTransform()->Find("Change")->SetLocalScale({1, 1 + (isChanging ? 2.6f * share * (1 - t) : 0), 1});
    };
  };
  Controller clips;
  clips.State("Rest").Write(show(false));
  clips
      // New changes do not restart this animation, so the number updates every half second even under continuous fire.
      .State("Play", 0.5f)
      .On(HudGauge::ChangeTrigger)
      .From("Rest")
      .Write(show(true))
      .AtEnd(&DeltaGauge::EndChange)
      .Then("Rest");
  return clips;
}

/// Lets the background of a nearly empty gauge glow.
Controller LostHealthClips() {
  // The glow is in a layer of its own, so it goes on while the `Play` state of the first layer
  // shows a change.
  Controller clips = ChangeClips();
  clips.Layer("Level");
  clips.State("Level", 1).Loop().Write([](GameObject& gauge, float t) {
    const float fraction = gauge.GetComponent<Animator>()->GetFloat(DeltaGauge::FractionParameter);
    // An empty gauge does not glow, because the fraction has to be above 0.
    const bool isLow = fraction > 0 && fraction <= DeltaGauge::LowThreshold;
    // Rises from 0 to 0.6 in the first half of the clip and falls back to 0 in the second, so the
    // loop has no visible jump.
    const float glow = isLow ? 0.6f * (1 - std::abs(2 * t - 1)) : 0;
    gauge.GetTransform()->Find("Track")->GetComponent<Image>()->SetColor(
        Color::Lerp(UiSurface::Ground, UiSurface::Foe, glow));
  });
  return clips;
}

// The bar starts 56 units from the left edge of the gauge area and ends 16 units before the right
// edge, which together are the 72 units taken from the width.
constexpr Vector2 BarCorner{56, 16}, BarSize{HudAreas::Gauge.X - 72, 12};  // the object of a gauge covers only its bar
constexpr float CaptionWidth = 64;                                         // the value uses the rest of the line

/// Adds a box with a caption around a bar.
void AddGaugeBox(GameObject& bar, std::string_view caption) {
  HudPrefabs::Place(bar, {0, 0}, BarCorner, BarSize);
  const Ref<GameObject> box = HudPrefabs::MakePanel(*Ui::Child(bar, "Box"))->GetGameObject();
  // The box is placed relative to the bar. The negative corner, {-56, -16}, leads back to the
  // corner of the gauge area, so the box covers the whole area although the bar is smaller.
  HudPrefabs::Place(*box, {0, 0}, BarCorner * -1, HudAreas::Gauge);
  HudPrefabs::Place(*Ui::Note(bar, "Caption", caption)->GetGameObject(), {0, 0}, {0, 14}, {CaptionWidth, 20});
}

Ref<NamedSpriteSwitcher> AddGaugeIcon(GameObject& bar, std::string_view key, const Color& color) {
  const auto icon = HudPrefabs::AddIcon(bar, key);
  icon->Target->SetColor(color);
  // Replaces the place that `AddIcon` has chosen. The -28 is half of the 56 units to the left of
  // the bar, so the icon is in the middle of that margin.
  Ui::Place(*icon->GetGameObject(), {0, 0}, {-28, 16}, {32, 32});
  return icon;
}

// Adds no box, because `BuildLostHealth` puts one at the same place behind this gauge.
void BuildMainGauge(AnchorDeltaGauge& gauge) {
  GameObject& object = *gauge.GetGameObject();
  HudPrefabs::Place(object, {0, 0}, BarCorner, BarSize);
  object.AddComponent<Animator>()->Controller = ChangeClips();
  gauge.DeltaBar = Ui::Picture(object, "Change");
  // With the pivot at the upper edge, the scale that `ChangeClips` sets lets the part grow
  // downwards only. The upper edge stays in line with the bar.
  gauge.DeltaBar->GetRectTransform()->SetPivot({0.5f, 1});
  gauge.MainBar = Ui::Picture(object, "Bar");
  gauge.DeltaMarker = Ui::Picture(object, "Marker");  // invisible apart from the line at its left edge
  gauge.DeltaMarker->SetColor(Color::Clear);
  // The pivot on the left keeps the left edge, and with it the line, in place when the width of
  // the marker changes.
  gauge.DeltaMarker->GetRectTransform()->SetPivot({0, 0.5f});
  // The line is 16 units high and starts 2 units below the bar of 12 units, so it stands out by 2
  // units at both ends.
  HudPrefabs::Place(*Ui::Picture(*gauge.DeltaMarker->GetGameObject(), "Line")->GetGameObject(), {0, 0}, {0, -2},
                    {2, BarSize.Y + 4});
  gauge.ValueText = Ui::Label(object, "Value");
  gauge.ValueText->SetAlignment(TextAnchor::MiddleRight);
  gauge.ValueText->SetLineBreaks(false);
  HudPrefabs::Place(*gauge.ValueText->GetGameObject(), {1, 0}, {0, 14}, {BarSize.X - CaptionWidth, 22});
  gauge.Icon = AddGaugeIcon(object, "hull", UiSurface::Own);
}

/// Builds the gauge behind the health bar. It shows the last loss in white.
void BuildLostHealth(FillDeltaGauge& gauge) {
  GameObject& object = *gauge.GetGameObject();
  AddGaugeBox(object, "resultColumnHull");
  object.AddComponent<Animator>()->Controller = LostHealthClips();
  // The order is from back to front: track, change, fill. The change can be seen only where it is
  // longer than the fill or extends below it.
  Ui::Picture(object, "Track")->SetColor(UiSurface::Ground);
  gauge.DeltaFill = FillBar::AddFill(object, "Change", Color::White);
  gauge.DeltaFill->GetRectTransform()->SetPivot({0.5f, 1});
  gauge.MainFill = FillBar::AddFill(object, "Fill", DeltaGauge::HealthyColor);
  gauge.ValueText = Ui::HiddenLabel(object, "Value");  // hidden, because the health bar in front already has a number
  gauge.FractionGauge = Ui::Add<HudGauge>(object, "Fraction");
}

// These components only hold texts, which systems look up through entities. `LockLayout`, for
// example, takes the text for a destroyed vehicle from `HudDestroyedStatus`.
Ref<GameObject> AddStatusTexts(GameObject& panel) {
  return panel.Child("Texts", [](GameObject& object) {
    object.AddComponent<HudWaitingStatus>()->Text = {"hudWaiting"};
    object.AddComponent<HudFightStatus>()->Text = {"hudFight"};
    object.AddComponent<HudEndedStatus>()->Text = {"hudOutcomeNoWinner"};
    object.AddComponent<HudDestroyedStatus>()->Text = {"hudDestroyed"};
  });
}

/// Returns the positions of a part in both layouts. Leaves the part in the corner layout.
HudPlaces PlaceBoth(RectTransform& part, Vector2 pivot, const UiArea& corners, const UiArea& centre) {
  // The pivot comes first, because the anchored positions that are read below refer to it.
  part.SetPivot(pivot);
  const auto placeIn = [&](const UiArea& area) {
    area.Place(*part.GetGameObject());
    return part.AnchoredPosition();
  };
  // Each placement really moves the part, and the position is read afterwards. The centre
  // therefore has to be measured first, so that the corner placement is the last one and stays in
  // effect.
  const Vector2 inCentre = placeIn(centre);
  return {placeIn(corners), inCentre};
}

// `BuildVehiclePart` passes its own object as `canvas`, so these objects are below `Vehicle` and
// not directly below the root of the display.
void BuildLayouts(HudLayoutSwitch& layouts, GameObject& canvas) {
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
    layouts.PartA = Ui::Fill(object);
    layouts.PlacesA = PlaceBoth(*layouts.PartA, {0, 0}, HudAreas().Health, HudAreas().CentreHealth);
    // The mirror is created before the main gauge and is therefore drawn behind it. It brings the
    // box and the track for both.
    panel.MainGaugeMirror = Ui::Add<FillDeltaGauge>(object, "HealthMirror", &BuildLostHealth);
    panel.MainGauge = Ui::Add<AnchorDeltaGauge>(object, "Gauge", &BuildMainGauge);
  });
}

// Creates the template that the strips of a gauge share as `SegmentPrefab`. It is inactive, so the
// template itself is not visible next to the segments.
Ref<Image> AddSegment(GameObject& parent) {
  auto segment = Ui::Picture(parent, "Segment");
  segment->GetGameObject()->SetActive(false);
  return segment;
}

void BuildShells(IconHudGauge& gauge) {
  GameObject& object = *gauge.GetGameObject();
  AddGaugeBox(object, "resultColumnWeapon");
  const Ref<Image> segment = AddSegment(object);
  // Added before the other strips, so it is drawn behind the track and the main strip.
  gauge.RemainderStrip = AddStrip(object, "Remainder", segment, UiSurface::Ground);
  BuildSegmentedGauge(gauge, segment);
  gauge.Icon = AddGaugeIcon(object, "turret", UiSurface::Text);
}

constexpr std::string_view AimPlace = "AimPlace";  // moves with the aim marker

void BuildWeaponGauges(GameObject& canvas, BattleHudPanel& panel, HudLayoutSwitch& layouts) {
  canvas.Child("Weapon", [&](GameObject& object) {
    layouts.PartB = Ui::Fill(object);
    layouts.PlacesB = PlaceBoth(*layouts.PartB, {1, 0}, HudAreas().Weapon, HudAreas().CentreWeapon);
    panel.SegmentGauge = Ui::Add<IconHudGauge>(object, "Gauge", &BuildShells);
  });
  // `BuildBattleHud` searches for this object by its name below `Vehicle` and makes it the
  // companion of the aim marker. It has to remain a direct child there.
  Ui::Child(canvas, AimPlace, [&](GameObject& place) {
    place.Child("WeaponMirror", [&](GameObject& object) {
      layouts.PartC = HudPrefabs::Place(object, {0.5f, 0.5f}, {0, -40}, {80, 4});
      // Both layouts get the same position, because this gauge belongs to the aim marker and not
      // to a corner or the centre.
      layouts.PlacesC = {layouts.PartC->AnchoredPosition(), layouts.PartC->AnchoredPosition()};
      panel.SegmentGaugeMirror = HudPrefabs::AddSegments(object);
    });
  });
}

void BuildStatusLine(GameObject& canvas, BattleHudPanel& panel) {
  canvas.Child("Status", [&](GameObject& place) {
    HudAreas().Status.Place(place);
    panel.StatusObject = HudPrefabs::MakePanel(*Ui::Child(place, "Frame"))->GetGameObject();
    // Remains hidden until `RevealStatusObject` runs, one second after the panel has faded in.
    panel.StatusObject->SetActive(false);
    const Ref<Text> line = Ui::Label(place, "Line");
    line->SetLineBreaks(false);
    GameObject& object = *line->GetGameObject();
    Ui::Place(*panel.StatusObject, {0.5f, 1}, {0, 0}, {384, 24});
    // `PlaceStatus` moves only the label. The frame takes its rectangle from the label, so it goes
    // along when the line moves from -12 to -51.5.
    panel.StatusObject->AddComponent<RectFollower>()->Source = Ui::Place(object, {0.5f, 1}, {0, -12}, {384, 24});
    Controller clips;
    clips.State("Rest").Write(&CanvasGroup::Alpha, 1, 1);
    // Each new text fades in from 0, for which the object needs the `CanvasGroup` that is added
    // below.
    clips.State("New", 0.2f).On(HudStatusLabel::ChangeTrigger).Write(&CanvasGroup::Alpha, 0, 1).Then("Rest");
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Animator>()->Controller = clips;
    panel.StatusLabel = object.AddComponent<HudStatusLabel>();
  });
  AddStatusTexts(canvas);
}

void BuildTimers(GameObject& object) {
  HudAreas().Clock.Place(object);
  HudPrefabs::AddBox(object, "Box");
  auto timers = object.AddComponent<HudBattleTimers>();
  timers->Left = HudPrefabs::AddClock(object, "Left", TextSize::Title);
  // Replaces `Left` while the battle waits to start.
  timers->ToStart = HudPrefabs::AddClock(object, "ToStart", TextSize::Title);
  // Both clocks are in the same place. `UpdateBattleTimers` sets both in each frame, so that one
  // of them is active; until its first run, `Left` is visible.
  timers->ToStart->GetGameObject()->SetActive(false);
}

Ref<Text> AddTeamValue(GameObject& values, std::string_view name, const UiArea& area, std::uint8_t team) {
  Ref<Text> number;
  Ui::Child(values, name, [&](GameObject& object) {
    area.Place(object);
    const Ref<Image> side = Ui::Picture(object, "Side");
    // Team 1 starts in the colour of friends and any other number in the colour of foes. The
    // number is also stored in `SideColour`.
    side->SetColor(team == 1 ? UiSurface::Friend : UiSurface::Foe);
    side->GetGameObject()->AddComponent<SideColour>()->Side = team;
    number = Ui::Title(object, "Number");
    number->SetColor(UiSurface::TextOnMain);
    number->SetFontStyle(FontStyle::Bold);
  });
  return number;
}

void BuildTeamValues(GameObject& object) {
  HudAreas().Scores.Place(object);
  object.AddComponent<MarkerBarrier>();  // also covers the clock between the scores
  auto values = object.AddComponent<HudTeamValues>();
  // The two cuts take 96 units from the left and 96 from the right end of the same row. What
  // remains between them is free for the clock.
  UiArea row;
  values->First = AddTeamValue(object, "First", row.CutLeft(96), 1);
  values->Second = AddTeamValue(object, "Second", row.CutRight(96), 2);
}

/// While a slot cools down, its icon is smaller to leave room for the seconds.
void ArrangeSlot(const GameObject& slot, bool isCooling) {
  const auto& parts = *slot.GetComponent<HudSlotIndicator>();
  const Ref<RectTransform> icon = parts.Icon->GetComponent<RectTransform>();
  icon->SetAnchoredPosition({0, isCooling ? 14.0f : 0});
  icon->SetSizeDelta(isCooling ? Vector2{24, 24} : Vector2{32, 32});
  parts.CountdownText->GetComponent<CanvasGroup>()->Alpha = isCooling ? 1 : 0;
}

void FlashSlot(const GameObject& slot, const Color& color, float alpha) {
  slot.GetTransform()->Find("Flash")->GetComponent<Image>()->SetColor({color.R, color.G, color.B, alpha});
}

// The layers run side by side, and each writes to a property of its own: arrangement and timer,
// alpha of the icon, mark, shine and flash. A slot can therefore cool down, be unavailable and
// show an answer at the same time.
Controller SlotClips() {
  using Slot = HudSlotIndicator;
  const auto flash = [](const Color& color) {
    return [=](GameObject& slot, float t) { FlashSlot(slot, color, 0.6f * (1 - t)); };
  };
  Controller clips;
  clips.State("Idle").On(Slot::IdleTrigger).Write([](GameObject& slot, float) { ArrangeSlot(slot, false); });
  for (std::string_view trigger : {Slot::StartTrigger, Slot::TimedTrigger}) {
    // The clip lasts one second at speed 1, and the parameter stretches it to the real duration. A
    // speed of 0.2, for example, lets the value run from 1 to 0 in five seconds.
    clips.State(trigger, 1)
        .On(trigger)
        .SpeedBy(Slot::SpeedParameter)
        .Write(&AnimatedValue::Value, 1, 0)
        .Write([](GameObject& slot, float) { ArrangeSlot(slot, true); })
        .Then("Idle");
  }
  clips.Layer("Availability");
  for (auto [name, alpha] : {std::pair("Off", 0.4f), {"Available", 1.0f}}) {
    auto& state = clips.State(name).Write(
        [=](GameObject& slot, float) { slot.GetComponent<Slot>()->Icon->GetComponent<CanvasGroup>()->Alpha = alpha; });
    // The exact comparison works because `alpha` is a copy of one of the two literals above.
    alpha == 1 ? state.When(Slot::AvailableFlag) : state.Unless(Slot::AvailableFlag);
  }
  clips.Layer("Mark");
  for (bool isMarked : {false, true}) {
    auto& state = clips.State(isMarked ? "Marked" : "Plain").Write([=](GameObject& slot, float) {
      slot.GetTransform()->Find("Mark")->GetGameObject()->SetActive(isMarked);
    });
    isMarked ? state.When(Slot::MarkedFlag) : state.Unless(Slot::MarkedFlag);
  }
  clips.Layer("Charge");  // a new charge lights up
  const auto shine = [](GameObject& slot, float t) {
    const bool isNew = slot.GetComponent<Slot>()->ChargesRose;
    const Color& colour = UiSurface::Own;
    slot.GetTransform()->Find("Shine")->GetComponent<Image>()->SetColor(
        {colour.R, colour.G, colour.B, isNew ? 0.6f * (1 - t) : 0});
  };
  clips.State("None");
  // Each number of charges has its own state, so a change from 2 to 3 enters a new state and plays
  // `shine` again. After a change from 3 to 2, `ChargesRose` has to be false, and the picture
  // stays dark. Numbers above 9 have no state.
  for (int count = 0; count <= 9; ++count) {
    clips.State("Charges" + ToText(count), 0.6f).When(Slot::ChargesParameter, count).Write(shine);
  }
  clips.Layer("Answer");
  clips.State("Rest").Write(flash(Color::Clear));
  clips.State("Use", 0.3f).On(Slot::UseTrigger).Write(flash(UiSurface::Text)).Then("Rest");
  clips.State("Denied", 0.4f).On(Slot::DeniedTrigger).Write(flash(UiSurface::Foe)).Then("Rest");
  return clips;
}

/// One charge of a slot. Its pip fills up while the charge returns, then changes its colour.
Ref<ChargePip> ChargePipPrefab() {
  return GameObject::Prefab("ChargePip",
                            [](GameObject& pip) {
                              pip.AddComponent<RectTransform>();
                              auto charge = pip.AddComponent<ChargePip>();
                              Ui::Picture(pip, "Empty")->SetColor(UiSurface::Ground);
                              charge->Fill = Ui::Picture(pip, "Fill");
                              charge->Fill->SetColor(UiSurface::QuietText);
                              // Added last, so it covers the empty and the filling picture once it
                              // is active. `Root` refers to this picture and not to the whole pip.
                              const Ref<Image> full = Ui::Picture(pip, "Full");
                              full->SetColor(UiSurface::Main);
                              charge->Root = full->GetGameObject();
                            })
      ->GetComponent<ChargePip>();
}

Ref<GameObject> SlotIndicatorPrefab() {
  return GameObject::Prefab("SlotIndicator", [](GameObject& object) {
    object.AddComponent<RectTransform>();
    object.AddComponent<Animator>()->Controller = SlotClips();
    auto slot = object.AddComponent<HudSlotIndicator>();
    object.AddComponent<TooltipSource>();
    // `MakeBox` turns off the raycast target. A slot needs it again, so that the pointer can hit
    // the object with the tooltip source.
    HudPrefabs::AddBox(object, "Box")->RaycastTarget = true;
    slot->TimerFill = FillBar::AddFill(object, "Timer", UiSurface::Hovered);
    slot->TimerFill->SetFillMethod(FillMethod::Vertical);
    slot->TimerFill->SetFillAmount(0);
    slot->ScaledColor = UiSurface::Line;
    slot->Icon = Ui::Icon(object, "Icon");
    // The layer `Availability` dims the icon through this group and does not test whether it
    // exists.
    slot->Icon->GetGameObject()->AddComponent<CanvasGroup>();
    Ui::Place(*slot->Icon->GetGameObject(), {0.5f, 0.5f}, {}, {32, 32});
    const Ref<Text> seconds = Ui::Label(object, "Countdown");
    seconds->SetAlignment(TextAnchor::MiddleCenter);
    seconds->SetFontStyle(FontStyle::Bold);
    seconds->GetGameObject()->AddComponent<CanvasGroup>();
    Ui::Place(*seconds->GetGameObject(), {0.5f, 0}, {0, 20}, {64, 22});
    // Has to be on the same object as the `CanvasGroup`, because `ArrangeSlot` gets the group
    // through `CountdownText`.
    slot->CountdownText = seconds->GetGameObject()->AddComponent<SlotCountdownText>();
    slot->KeyHintText = Ui::Note(object, "Key");
    slot->KeyHintText->SetColor(UiSurface::Text);
    slot->KeyHintText->SetFontStyle(FontStyle::Bold);
    HudPrefabs::Place(*slot->KeyHintText->GetGameObject(), {0, 1}, {6, -2}, {24, 18});
    slot->StockText = Ui::Note(object, "Stock");
    slot->StockText->SetColor(UiSurface::Text);
    slot->StockText->SetAlignment(TextAnchor::UpperRight);
    HudPrefabs::Place(*slot->StockText->GetGameObject(), {1, 1}, {-3, -2}, {32, 18});
    slot->PipContainer = Ui::Child(object, "Pips", [](GameObject& pips) {
      pips.AddComponent<HorizontalLayoutGroup>()->SetSpacing(2);
      HudPrefabs::Place(pips, {0.5f, 0}, {0, 4}, {52, 4});
    });
    slot->PipPrefab = ChargePipPrefab();
    const Ref<Image> mark = Ui::Picture(object, "Mark");
    mark->SetColor(UiSurface::Main);
    // The anchors are at the two upper corners of the slot. A size of 0 in x then means the full
    // width of the slot, and the 2 in y is the thickness of the line.
    Ui::Span(*mark->GetGameObject(), {0, 1}, {1, 1});
    mark->GetRectTransform()->SetSizeDelta({0, 2});
    // Created after the icon and the texts, so the light lies over them. `SlotClips` finds both
    // pictures by these names and sets their colours.
    for (std::string_view light : {"Shine", "Flash"}) Ui::Picture(object, light)->SetColor(Color::Clear);
    slot->Overlay = Ui::Add<Animator>(object, "Overlay");
    object.AddComponent<EntityBehaviour>();
  });
}

/// Builds the gauges and slots of the player's vehicle.
void BuildVehiclePart(GameObject& part, BattleHudPanel& panel, HudLayoutSwitch& layouts) {
  BuildHealthGauges(part, panel, layouts);
  BuildWeaponGauges(part, panel, layouts);
  panel.ExtraObject = Ui::Child(part, "GaugeFrame");
  BuildLayouts(layouts, part);
  // Needs both main gauges, both segment gauges and `ExtraObject`, so it has to come after all the
  // steps that assign them.
  panel.SetGaugesActive(false);  // until the player has a vehicle; a spectator never has one
  part.Child("Slots", &HudPrefabs::BuildSlots);
}

void BuildDisplay(GameObject& canvas) {
  canvas.AddComponent<Canvas>()->RenderMode = RenderMode::ScreenSpaceCamera;
  canvas.AddComponent<GraphicRaycaster>();
  // The display starts invisible. The alpha rises when `Show` sets the trigger for the clip
  // `Open`.
  canvas.AddComponent<CanvasGroup>()->Alpha = 0;
  Ui::Fill(canvas);
  // The panel and the layout switch exist before the children, because the builders below receive
  // references to them and fill in their fields.
  auto panel = canvas.AddComponent<BattleHudPanel>();
  auto layouts = canvas.AddComponent<HudLayoutSwitch>();
  layouts->SetEnabled(false);  // until the first layout is chosen, which depends on the player's vehicle
  canvas.AddComponent<Animator>()->Controller = DisplayClips();

  auto vehicle = Ui::Child(canvas, "Vehicle", [&](GameObject& part) { BuildVehiclePart(part, *panel, *layouts); });
  layouts->PartD = canvas.Child("Elements", &HudPrefabs::BuildElementRow)->GetComponent<RectTransform>();
  layouts->PlacesD = PlaceBoth(*layouts->PartD, {0.5f, 0}, HudAreas().Elements, HudAreas().CentreElements);
  BuildStatusLine(canvas, *panel);
  auto news = canvas.Child("News", &HudPrefabs::BuildNewsFeed);
  auto score = canvas.Child("Score", &HudPrefabs::BuildScoreFeed);
  canvas.AddComponent<HudScoreFeedToggle>()->ScoreFeed = score->GetComponent<HudScoreFeed>();
  auto hints =
      Ui::Child(canvas, "Hints", [](GameObject& place) { place.Child("Message", &HudPrefabs::BuildPresenter); });
  HudPrefabs::AddPopups(canvas);
  HudPrefabs::AddNotices(canvas, hints->AddComponent<CanvasGroup>());

  // Groups that the player can hide step by step.
  news->AddComponent<HudOptionalGroup>();
  vehicle->AddComponent<HudFadedGroup>()->Object = canvas.Child("Warnings", &HudPrefabs::BuildWarnings);
  auto objects = canvas.AddComponent<HudObjectGroup>();
  objects->First = canvas.Child("Timers", &BuildTimers);
  objects->Second = canvas.Child("Scores", &BuildTeamValues);
  // The parent of the label is the object `Status`, which also contains the frame. The group
  // therefore has the line and its frame together.
  objects->Third = panel->StatusLabel->GetTransform()->Parent()->GetGameObject();
  for (const auto& object : {objects->First, objects->Second, objects->Third}) HudPrefabs::CentreTexts(*object);
  Ui::OwnEntity(canvas);
}

/// Builds the player's part of the battle display. It has a camera of its own, and shows the vehicle, its slots and the
/// battle.
void BuildBattleHud(GameObject& screen) {
  // `BattleHudPanel::Show` finds the camera by this name, so both have to use the same constant.
  screen.Child(std::string(BattleHudPanel::CameraName), [](GameObject& object) {
    auto camera = object.AddComponent<Camera>();  // draws the canvas over the finished picture
    // Keeps the colours that earlier cameras have drawn and clears only the depth, so nothing in
    // the world can cover the display.
    camera->ClearFlags = CameraClear::Depth;
    // Draws only objects in the layer of the display. An object of the display in another layer
    // would not be visible through this camera.
    camera->CullingMask = 1 << ObjectLayers::Display;
    camera->Depth = 10;
  });
  const Ref<GameObject> display = screen.Child("Display", &BuildDisplay);
  // The aim marker is optional. If its canvas is below the screen object by now, even if inactive,
  // the place of the weapon gauge's mirror becomes its companion.
  if (const auto aim = screen.GetComponentInChildren<AimMarkerCanvas>(true))
    aim->Companion = display->GetTransform()->Find("Vehicle")->Find(AimPlace)->GetComponent<RectTransform>();
}
const bool isPart = HudCanvases::OnScreen(&BuildBattleHud, 50);

void AddTooltips(GameObject& screen) { BuildTooltip(*Ui::Child(screen, "Tooltip")); }
const bool hasTooltips = HudCanvases::OnScreen(&AddTooltips, 200);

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
  // The argument also includes texts on inactive objects, such as the clock `ToStart`. Alignments
  // that were set earlier are overwritten.
  for (const Ref<Text>& text : object.GetComponentsInChildren<Text>(true)) text->SetAlignment(TextAnchor::MiddleCenter);
}

// The pivot is the same corner as the anchor, so `position` is the distance between equal corners
// of the object and its parent. With the corner {1, 1} and the position {-3, -2}, the upper right
// corner of the object is 3 units to the left of and 2 units below that of the parent.
Ref<RectTransform> HudPrefabs::Place(GameObject& object, Vector2 corner, Vector2 position, Vector2 size) {
  auto place = Ui::Place(object, corner, position, size);
  place->SetPivot(corner);
  return place;
}

Ref<Image> HudPrefabs::MakeBox(GameObject& object) {
  Ref<Image> box = UiSurface::Window(object);
  // Changes only the alpha and keeps the colour that `UiSurface::Window` has chosen, so the battle
  // is still faintly visible behind the box.
  box->SetColor({box->Color().R, box->Color().G, box->Color().B, 0.86f});
  box->RaycastTarget = false;
  return box;
}

// `AddBox` creates no `MarkerBarrier`. A box without one, such as that of the clock, depends on a
// barrier elsewhere, in this case the one of the team scores.
Ref<Image> HudPrefabs::MakePanel(GameObject& object) {
  object.AddComponent<MarkerBarrier>();
  return MakeBox(object);
}

Ref<Image> HudPrefabs::AddBox(GameObject& parent, std::string_view name) { return MakeBox(*Ui::Child(parent, name)); }

Ref<HudTimerView> HudPrefabs::AddClock(GameObject& parent, std::string_view name, float size) {
  Controller clips;
  clips.State("Calm").Unless(HudTimerView::UnderMinuteFlag).Write([](GameObject& clock, float) {
    clock.GetComponent<Text>()->SetColor(UiSurface::Text);
  });
  // While the speed parameter is 0, the loop does not advance, and the clock keeps the warning
  // colour from the start of the clip. At a higher speed, the colour moves up to 60 percent
  // towards the normal text colour and then starts again.
  clips.State("Late", 1)
      .When(HudTimerView::UnderMinuteFlag)
      .SpeedBy(HudTimerView::UnderTenParameter)  // pulses in the last seconds
      .Loop()
      .Write([](GameObject& clock, float t) {
        clock.GetComponent<Text>()->SetColor(Color::Lerp(UiSurface::Warning, UiSurface::Text, t * 0.6f));
      });
  const Ref<Text> text = Ui::Label(parent, name);
  text->SetFontSize(size);
  text->SetFontStyle(FontStyle::Bold);
  text->SetLineBreaks(false);
  // The animator is on the object of the text itself, because the clips above get the `Text` from
  // the object that they animate.
  text->GetGameObject()->AddComponent<Animator>()->Controller = clips;
  return text->GetGameObject()->AddComponent<HudTimerView>();
}

Ref<LinkedHudGauge> HudPrefabs::AddSegments(GameObject& object) {
  auto gauge = object.AddComponent<LinkedHudGauge>();
  BuildSegmentedGauge(*gauge, AddSegment(object));
  gauge->LinkedGauge = Ui::Add<HudGauge>(object, "Link");
  return gauge;
}

void HudPrefabs::BuildSlots(GameObject& object) {
  HudAreas().Slots.Place(object);
  object.AddComponent<CanvasGroup>()->Alpha = 0;  // invisible until there is a vehicle
  auto panel = object.AddComponent<HudSlotPanel>();
  panel->IndicatorPrefab = SlotIndicatorPrefab()->GetComponent<EntityBehaviour>();
  panel->OverlayPrefab = GameObject::Prefab("SlotOverlay", [](GameObject& overlay) {
    overlay.AddComponent<SlotOverlay>();
    Ui::Fill(overlay)->SetOffsetMax({0, -16});  // leaves the key label visible
    // The overlay covers the slot but lets the pointer through, so the box below it still receives
    // the pointer for the tooltip.
    UiSurface::Window(overlay)->RaycastTarget = false;
    const auto lock = WidgetTree::Sign(overlay, "Lock", "lock", UiSurface::QuietText);
    Ui::Place(*lock->GetGameObject(), {0.5f, 0.5f}, {}, {24, 24});
  });
  UiArea row;
  std::array<UiArea, 7> columns;
  // Each cut shortens the row for the next one. The result is seven columns of 64 units from left
  // to right, with a small gap between them.
  for (UiArea& column : columns) column = row.CutLeft(64, Gap::Small);
  // `KeyHint` depends on this order of the children. On the screen, the slots are in the order of their keys.
  for (auto [index, column] : {std::pair(0, 0), {3, 1}, {1, 2}, {4, 3}, {6, 6}, {2, 4}, {5, 5}}) {
    // The children are created in the order 0, 3, 1, 4, 6, 2, 5, but on the screen the order is 0,
    // 3, 1, 4, 2, 5, 6. `Slot6`, for example, is the fifth child and is in the last column.
    object.Child("Slot" + ToText(index), [&](GameObject& slot) {
      columns[column].Place(slot);
      Ui::Child(slot, "Empty");
      // The index is stored with the place, because the position in this list is not the number of
      // the slot: the second entry belongs to slot 3.
      panel->Places.push_back({index, slot.GetComponent<RectTransform>()});
    });
  }
  Ui::OwnEntity(object);
}

}  // namespace game
