/*
 * Shows the flags of a battle in the world and on the battle display. An objective with a position
 * gets an object with a trigger zone and a shaft of light, which follows the position and has the
 * colour of its side. Events switch the light, start an animation of the side's icon, and post or
 * clear texts by priority. On frames, the zone's centre is projected onto the line between the
 * bases to move the bars. The functions after the system build the bars, icons and clips. The
 * clips for a delivery or return call back at their end, which sets the bar to 0.
 */
#include "battle/hud/markers/objective_markers.h"

#include "battle/hud/display_modes.h"
#include "battle/hud/hud_areas.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/objective_icon.h"
#include "battle/hud/score/objective_bars.h"
#include "battle/hud/score/side_colours.h"
#include "battle/world/battle_progress.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "services/math/game_layers.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

// Priorities of texts on the status line.
constexpr int News = 0, AboutTheirs = 10, AboutOurs = 100;

const std::string BeaconShader = Shader::Define(
    {.Name = "ObjectiveBeacon", .Queue = 3000, .Properties = {{"_Color", PropertyKind::Color, Color::White}}});

/// Adds a shaft of light that fades upwards, visible from inside and outside.
Ref<GameObject> AddBeacon(GameObject& object) {
  constexpr float radius = 0.4f, bottom = 3, top = 14;  // in metres
  // The first corner is repeated at the end, so the loop below gets four sides from neighbouring
  // pairs.
  constexpr Vector2 corners[] = {{radius, 0}, {0, radius}, {-radius, 0}, {0, -radius}, {radius, 0}};
  std::vector<Vector3> places;
  std::vector<Color> colors;
  std::vector<int> triangles;
  const auto addSide = [&](Vector2 from, Vector2 to) {
    constexpr float halfThickness = 0.01f;  // in metres; without it, both sides would be drawn at the same depth
    // `out` is at a right angle to the side. From (0.4, 0) to (0, 0.4) it is about (0.007, 0.007),
    // away from the middle. With the ends swapped it is (-0.007, -0.007), so the two faces are 2
    // cm apart.
    const Vector2 way = (to - from).Normalized(), out = Vector2(way.Y, -way.X) * halfThickness;
    const int first = static_cast<int>(places.size());
    // The order is two bottom corners, then two top corners. The alpha values and the triangle
    // indices below depend on it.
    for (const auto& [corner, height] : {std::pair(from, bottom), {to, bottom}, {to, top}, {from, top}})
      places.push_back({corner.X + out.X, height, corner.Y + out.Y});
    for (float alpha : {0.5f, 0.5f, 0.0f, 0.0f}) colors.push_back({1, 1, 1, alpha});
    // Two triangles share the diagonal from corner 0 to corner 2. `first` moves the indices to
    // this side's own corners: the second side uses 6, 5, 4 and 7, 6, 4.
    for (int corner : {2, 1, 0, 3, 2, 0}) triangles.push_back(first + corner);
  };
  for (std::size_t i = 0; i + 1 < std::size(corners); ++i) {
    addSide(corners[i], corners[i + 1]);
    // Swapped ends reverse the order of the corners, so this face looks the other way.
    addSide(corners[i + 1], corners[i]);
  }
  const Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices(places);
  mesh->SetColors(colors);
  mesh->SetTriangles(triangles);
  return object.Child("Beacon", [&](GameObject& look) {
    look.AddComponent<MeshFilter>()->SetSharedMesh(mesh);
    look.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(BeaconShader)));
  });
}

/// Builds a beam of light above a flag.
Ref<EntityBehaviour> ObjectivePrefab() {
  return GameObject::Prefab("Objective",
                            [](GameObject& object) {
                              object.Layer = ObjectLayers::Unseen;
                              auto zone = object.AddComponent<BoxCollider>();
                              // A trigger reports contacts but does not block movement, so players
                              // can walk into the flag.
                              zone->IsTrigger = true;
                              zone->Size = {2, 4, 2};
                              // `ComputeProgress` uses the centre of this box as the position of
                              // the flag.
                              object.AddComponent<ObjectiveZoneComponent>()->Zone = zone;
                              object.AddComponent<ObjectiveIndicator>()->Indicator = AddBeacon(object);
                              // The prefab is handed on as this component, and `AddObject`
                              // attaches the entity through it.
                              object.AddComponent<EntityBehaviour>();
                            })
      ->GetComponent<EntityBehaviour>();
}

// Links the objectives' entities to their objects, the bars and the status line. The nodes below
// name the components that a handler needs. Handlers compare group keys to tell whether an
// objective belongs to the player's side, and use the team number, 1 or 2, to choose an icon or a
// bar.
class ObjectiveMarkerSystem : public EntityLookup {
 public:
  struct ObjectiveNode : Node {
    Has<ObjectiveIndicator> Indicator;
    Has<TeamGroupComponent> Side;
  };
  struct LitNode : ObjectiveNode {
    Has<ObjectivePositionComponent> Place;
  };
  struct ZoneNode : Node {
    Has<ObjectiveZoneComponent> Zone;
    Has<TeamGroupComponent> Side;
  };
  // An objective that may not have its object yet. `AddObject` works on this node, while
  // `FollowPlace` needs `PlacedNode`, which also has the zone from the prefab.
  struct PlaceNode : Node {
    Has<ObjectivePositionComponent> Place;
    Has<TeamGroupComponent> Side;
  };
  struct PlacedNode : PlaceNode {
    Has<ObjectiveZoneComponent> Object;
  };
  struct SideNode : Node {
    Has<TeamComponent> Team;
    Has<TeamScoreComponent> Score;
    Has<TeamGroupComponent> Side;
  };
  struct BaseNode : Node {
    Has<BasePositionComponent> Home;
    Has<TeamGroupComponent> Side;
  };
  // An objective with a holder. It lets `HideMarkerOfCarried` find flags for which no event
  // arrives, because they were taken earlier.
  struct CarriedNode : ObjectiveNode {
    Has<ObjectiveHolderComponent> Holder;
  };
  using BarsNode = NodeWith<ObjectiveProgressBars>;
  using ItsSide = Joined<TeamGroupComponent, SideNode>;
  using SideOrNone = Joined<TeamGroupComponent, Optional<SideNode>>;  // none for a neutral objective
  using OptionalPlayer = All<Optional<HudNodes::LocalPlayer>>;
  using OptionalTexts = All<Optional<NodeWith<ObjectiveMessagesComponent>>>;

  ObjectiveMarkerSystem() {
    OnArrival<&ObjectiveMarkerSystem::AddObject>(*this);
    On<&ObjectiveMarkerSystem::FollowPlace>();
    On<&ObjectiveMarkerSystem::FadeNearby>();
    OnArrival<&ObjectiveMarkerSystem::Colour>(*this);
    On<&ObjectiveMarkerSystem::ColourAnew>();
    On<&ObjectiveMarkerSystem::RemoveObject>();
    On<&ObjectiveMarkerSystem::EndMessages>();
    OnArrival<&ObjectiveMarkerSystem::RevealBars>(*this);
    On<&ObjectiveMarkerSystem::RevealBarsAgain>();
    // `RevealBars` also answers an arrival. If it ran after `EndWithBattle`, the bars would be
    // visible in a battle that is over.
    OnArrivalLate<&ObjectiveMarkerSystem::EndWithBattle>(*this);
    On<&ObjectiveMarkerSystem::ShowMarker>();
    On<&ObjectiveMarkerSystem::HideMarker>();
    OnArrival<&ObjectiveMarkerSystem::HideMarkerOfCarried>(*this);
    On<&ObjectiveMarkerSystem::Alert>();
    On<&ObjectiveMarkerSystem::AlternateAlert>();
    On<&ObjectiveMarkerSystem::UpdateProgress>();
  }

  void AddObject(EcsEvent&, PlaceNode& objective, All<BarsNode>) {
    // An objective keeps its object when the battle display is removed, so the object can already exist.
    if (objective.Entity->template HasComponentOf<ObjectiveZoneComponent>()) return;
    Object::Instantiate(ObjectivePrefab())->AttachEntity(*objective.Entity);
  }
  // `UpdateProgress` depends on this step: it reads the position from the transform of the zone,
  // not from the position component.
  void FollowPlace(EarlyFrameEvent&, PlacedNode& objective) {
    objective.Object->GetTransform()->SetPosition(objective.Place->Position);
  }
  /// Fades out the light above the flag when the camera is near. From far away it shows the way.
  void FadeNearby(LateFrameEvent&, LitNode& objective, All<HudNodes::BattleCamera> camera) {
    constexpr float gone = 15, whole = 40;  // in metres
    const float distance =
        Vector3::Distance(camera->View->Camera->GetTransform()->Position(), objective.Place->Position);
    const Ref<Material> light = objective.Indicator->Indicator->GetComponent<MeshRenderer>()->Material();
    // The current colour is read first, because `Paint` sets the same property. Changing just the
    // alpha keeps the colour of the side.
    Color color = light->GetColor("_Color");
    // Up to 15 m the light is invisible, from 40 m it has its full strength. At 20 m the alpha is
    // (20 - 15) / (40 - 15) = 0.2.
    color.A = Mathf::Clamp01((distance - gone) / (whole - gone));
    light->SetColor("_Color", color);
  }
  // Without a local player there is no own side, so team 1 gets the friendly colour. A neutral
  // objective may have no side node; `Paint` recognises it by its key, whatever is passed here.
  void Colour(EcsEvent&, ObjectiveNode& objective, SideOrNone side, OptionalPlayer player) {
    Paint(objective, player ? player->Side->Key == objective.Side->Key : side && side->Team->Team == 1);
  }
  // Objectives can be coloured before the local player exists, by the rule for team 1. They are
  // painted again once the player's side is known.
  void ColourAnew(ComponentAddedEvent&, HudNodes::LocalPlayer& player, Each<All<ObjectiveNode>> objective) {
    Paint(*objective, player.Side->Key == objective->Side->Key);
  }
  void RemoveObject(ComponentRemovedEvent&, PlaceNode&, Self<PlacedNode> objective) {
    HudCanvases::Discard(*objective->Object);
  }
  /// Removes the status texts about an objective that no longer exists.
  void EndMessages(ComponentRemovedEvent&, ObjectiveNode& objective, All<NodeList<ObjectiveNode>> all,
                   All<BarsNode> bars, All<HudNodes::Display> panel, OptionalPlayer player) {
    if (player) {
      // Texts are cleared by priority, so a warning about the other objective stays. A text posted
      // as `News` also stays.
      panel->Panel->ClearStatus(player->Side->Key == objective.Side->Key ? AboutOurs : AboutTheirs);
      panel->Panel->ShowTopStatus();
    }
    // The objective that is being removed still counts here, so a size of 1 means that it was the
    // last one.
    if (all.size() <= 1) bars->Its->GetGameObject()->SetActive(false);
  }

  /// Shows the bars only in battles with bases, because they show the way between the bases.
  void RevealBars(EcsEvent&, BaseNode&, All<BarsNode> bars) { Reveal(*bars->Its); }
  /// The bars were hidden with the last objective. Shows them for the new one.
  void RevealBarsAgain(ComponentAddedEvent&, ObjectiveNode&, Each<All<BaseNode>>, All<BarsNode> bars) {
    Reveal(*bars->Its);
  }
  void EndWithBattle(EcsEvent&, HudNodes::EndedBattle&, All<BarsNode> bars) {
    bars->Its->GetGameObject()->SetActive(false);
  }

  /// Shows the light above a dropped objective, which both sides can take now.
  void ShowMarker(ObjectiveDroppedEvent&, ObjectiveNode& objective, SideOrNone side, All<BarsNode> bars,
                  All<HudNodes::Display> panel, OptionalPlayer player, OptionalTexts texts) {
    // A neutral objective has no icon, so `IconOf` returns null and no animation starts.
    if (auto icon = IconOf(side, *bars)) icon->PlayA();
    objective.Indicator->Indicator->SetActive(true);
    // The icon and the light change for spectators too. What follows needs a player, because the
    // texts depend on the player's side.
    if (!player || !texts) return;
    const bool isOurs = player->Side->Key == objective.Side->Key;
    // For the player's own flag the warning from `ShowTaken` stays, because a flag on the ground
    // is still in danger. It is cleared when the flag returns.
    if (!isOurs) panel->Panel->ClearStatus(AboutTheirs);
    panel->Panel->PostStatus((isOurs ? texts->Its->D : texts->Its->A).Text(), News);
  }

  /// Hides the light while a player carries the objective, because it would block the player's view.
  void HideMarker(ObjectiveTakenEvent&, ObjectiveNode& objective, SideOrNone side, All<BarsNode> bars,
                  All<HudNodes::Display> panel, OptionalPlayer player, OptionalTexts texts) {
    ShowTaken(objective, side, *bars, *panel->Panel, player, texts);
  }
  /// Hides the light of an objective that was taken before the player joined the battle.
  void HideMarkerOfCarried(EcsEvent&, CarriedNode& objective, SideOrNone side, All<BarsNode> bars,
                           All<HudNodes::Display> panel, OptionalPlayer player, OptionalTexts texts) {
    // The holder is already known here, so this gives the same result as the event would have
    // given.
    ShowTaken(objective, side, *bars, *panel->Panel, player, texts);
  }

  void Alert(AnyOf<ObjectiveDeliveredEvent, ObjectiveResetEvent>, ObjectiveNode& objective, SideOrNone side,
             All<BarsNode> bars, All<HudNodes::Display> panel, OptionalPlayer player, OptionalTexts texts) {
    // `IconOf` returns null if there is no side, so `*side` is read only if it exists. The
    // callback waits for the end of the animation, so the bar is not reset while the delivery is
    // still shown.
    if (auto icon = IconOf(side, *bars)) icon->PlayCThen(ResetSideBar(*side, *bars));
    TellReturn(objective, *panel->Panel, player, texts);
  }
  void AlternateAlert(ObjectiveReturnedEvent&, ObjectiveNode& objective, SideOrNone side, All<BarsNode> bars,
                      All<HudNodes::Display> panel, OptionalPlayer player, OptionalTexts texts) {
    // Differs from `Alert` in the animation: a returned flag fades in instead of shrinking.
    if (auto icon = IconOf(side, *bars)) icon->PlayDThen(ResetSideBar(*side, *bars));
    TellReturn(objective, *panel->Panel, player, texts);
  }

  // `ItsSide` needs a side node, unlike `SideOrNone`, so a neutral objective does not move a bar.
  void UpdateProgress(AnyOf<FrameEvent, ObjectiveDroppedEvent>, ZoneNode& objective, ItsSide side,
                      All<NodeList<BaseNode>> bases, All<BarsNode> bars) {
    ComputeProgress(*objective.Zone->Zone, bases, side->Team->Team, *bars->Its);
  }

 private:
  static void Reveal(ObjectiveProgressBars& bars) {
    const Ref<GameObject> track = bars.GetGameObject();
    if (track->ActiveSelf()) return;  // another objective has already shown the bars
    // The values are reset before the bars become visible, so they don't show the progress of an
    // earlier objective.
    bars.SetSide2Progress(0);
    bars.SetSide1Progress(0);
    track->SetActive(true);
  }
  static void Paint(const ObjectiveNode& objective, bool isOurs) {
    // A neutral objective is in a group of its own, whose key is the id of its entity. This is
    // tested before `isOurs`, so such an objective gets the text colour for both sides.
    const bool isNobodys = objective.Side->Key == objective.Entity->Id();
    const Color& color = isNobodys ? UiSurface::Text : isOurs ? UiSurface::Friend : UiSurface::Foe;
    // The argument includes inactive children. Otherwise the light of a carried flag would keep
    // its old colour and show it when the flag is dropped.
    for (const auto& look : objective.Indicator->GetComponentsInChildren<MeshRenderer>(true))
      look->Material()->SetColor("_Color", color);
  }
  // Shared by the event and the arrival of a carried objective. The icon and the light change in
  // any case; a text needs a player, the texts and a holder from another side.
  static void ShowTaken(ObjectiveNode& objective, const Optional<SideNode>& side, const BarsNode& bars,
                        BattleHudPanel& panel, OptionalPlayer player, OptionalTexts texts) {
    if (auto icon = IconOf(side, bars)) icon->PlayB();
    objective.Indicator->Indicator->SetActive(false);
    // `ObjectiveNode` does not require a holder, so the component is looked up and can be null.
    const auto* holder = objective.Entity->TryGetComponentOf<ObjectiveHolderComponent>();
    if (!player || !texts || !holder || holder->Side == objective.Side->Key) return;
    // The order of the cases matters. If the player's side holds the flag, it is good news. If the
    // player's own flag is gone, the text gets the higher priority, 100 instead of 10. The last
    // case is left for flags that are not the player's and are held by others, such as a neutral
    // one.
    if (player->Side->Key == holder->Side) {
      panel.PostStatus(texts->Its->C.Text(), AboutTheirs);
    } else if (player->Side->Key == objective.Side->Key) {
      panel.PostStatus(texts->Its->D.Text(), AboutOurs);
    } else {
      panel.PostStatus(texts->Its->B.Text(), AboutTheirs);
    }
  }
  // Returns null without a side and for team numbers other than 1 and 2, so callers must test the
  // result.
  static Ref<StatusIconAnimator> IconOf(const Optional<SideNode>& side, const BarsNode& bars) {
    if (!side) return nullptr;
    if (side->Team->Team == 1) return bars.Its->Side1Icon;
    return side->Team->Team == 2 ? bars.Its->Side2Icon : nullptr;
  }
  static void SetProgress(ObjectiveProgressBars& bars, std::uint8_t team, float share) {
    if (team == 1) bars.SetSide1Progress(share);
    if (team == 2) bars.SetSide2Progress(share);
  }
  // The callback runs later, when the nodes passed in may no longer exist. It therefore keeps its
  // own reference to the bars and a copy of the team number.
  static StatusIconAnimator::Callback ResetSideBar(const SideNode& side, const BarsNode& node) {
    return [bars = Ref<ObjectiveProgressBars>(&*node.Its), team = side.Team->Team] { SetProgress(*bars, team, 0); };
  }
  static void TellReturn(const ObjectiveNode& objective, BattleHudPanel& panel, OptionalPlayer player,
                         OptionalTexts texts) {
    // `ShowTaken` has switched the light off, and the flag is now back on the ground at its place.
    objective.Indicator->Indicator->SetActive(true);
    if (!player) return;
    // The warning is cleared before the news is posted, because the news has the lowest priority.
    panel.ClearStatus(player->Side->Key == objective.Side->Key ? AboutOurs : AboutTheirs);
    if (texts) panel.PostStatus(texts->Its->A.Text(), News);
  }

  // Moves one team's bar. The base of the objective's own team is the start, the base of the other
  // team the goal. If one of them is missing, the bar keeps its value.
  static void ComputeProgress(const BoxCollider& zone, const NodeList<BaseNode>& bases, std::uint8_t team,
                              ObjectiveProgressBars& bars) {
    std::optional<Vector3> home, goal;
    for (const BaseNode& base : bases) {
      // A base has no team number itself, so it is found through the group that the base shares
      // with its side. Bases of other teams are skipped.
      const SideNode* side = GroupNodesOfType<TeamGroupComponent, SideNode>(*base.Entity).First();
      if (!side || (side->Team->Team != 1 && side->Team->Team != 2)) continue;
      (side->Team->Team == team ? home : goal) = base.Home->Position;
    }
    if (home && goal)
      SetProgress(bars, team, ProgressAlong(*home, *goal, zone.GetTransform()->TransformPoint(zone.Center)));
  }
  /// Returns the share of the way to the other base. It reaches 1 shortly before that base.
  static float ProgressAlong(const Vector3& home, const Vector3& goal, const Vector3& point) {
    const Vector3 way = goal - home;
    const float length = way.Magnitude();
    // The dot product measures how far the point is along the way and ignores steps to the side.
    // With bases 100 m apart and a flag 50 m along and 20 m to the side, the result is 50 / 95,
    // about 0.53. It is negative behind the home base and above 1 after 95 m. The test avoids a
    // division by zero if both bases are at one place.
    return length > 0.00001f ? Vector3::Dot(point - home, way / length) / (0.95f * length) : 0;
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, ObjectiveMarkerSystem);

void ColourBySide(const Image& picture, std::uint8_t side) {
  picture.GetGameObject()->AddComponent<SideColour>()->Side = side;
  // Side 1 starts as the friendly one, the same choice that `Colour` makes without a local player.
  picture.GetComponent<Image>()->SetColor(side == 1 ? UiSurface::Friend : UiSurface::Foe);
}

/// The icon of a flag grows while a player carries it, and is half transparent while the flag is on the ground. A
/// delivered flag shrinks to its normal size, a returned flag fades in.
Controller FlagClips() {
  using Icon = StatusIconAnimator;
  // Makes the function that draws one clip, with `t` as the share of the clip that has passed. It
  // copies the four values, because it is called after `look` has returned. Halfway through the
  // clip for a taken flag the scale is 1.2.
  const auto look = [](float sizeAtFirst, float size, float alphaAtFirst, float alpha) {
    return [=](GameObject& flag, float t) {
      flag.GetTransform()->SetLocalScale(Vector3::One * Mathf::Lerp(sizeAtFirst, size, t));
      flag.GetComponent<CanvasGroup>()->Alpha = Mathf::Lerp(alphaAtFirst, alpha, t);
    };
  };
  Controller clips;
  clips.State("Home").Write(look(1, 1, 1, 1));
  clips.State(Icon::TakenTrigger, 0.3f).On(Icon::TakenTrigger).Write(look(1, 1.4f, 1, 1));
  // Starts at 1.4, the size at which the clip for a taken flag ends, so the icon does not jump.
  clips.State(Icon::DroppedTrigger, 0.3f).On(Icon::DroppedTrigger).Write(look(1.4f, 1, 1, 0.5f));
  for (auto [trigger, clip] :
       {std::pair{Icon::DeliveredTrigger, look(2, 1, 1, 1)}, {Icon::ReturnedTrigger, look(1, 1, 0, 1)}}) {
    // `OnAnimationDone` runs the callbacks that `PlayThen` has stored; without this call the bar
    // would not be reset by them. The clips above have no such end, because nothing waits for
    // them.
    clips.State(trigger, 1).On(trigger).Write(clip).AtEnd(&Icon::OnAnimationDone).Then("Home");
  }
  return clips;
}

Ref<StatusIconAnimator> AddSideIcon(GameObject& track, std::string_view name, std::uint8_t side) {
  return Ui::Add<StatusIconAnimator>(track, name, [&](StatusIconAnimator& icon) {
    Ui::Place(*icon.GetGameObject(), {0, 0}, {0, 0}, {16, 16});
    const Ref<Image> flag = icon.GetGameObject()->AddComponent<Image>();
    ColourBySide(*flag, side);
    flag->SetPreserveAspect(true);
    icon.GetGameObject()->AddComponent<SpriteByKeyImage>()->Key = "flag";
    // The clips write their alpha to this component, so the icon must have it before an animation
    // plays.
    icon.GetGameObject()->AddComponent<CanvasGroup>();
    icon.GetGameObject()->AddComponent<Animator>()->Controller = FlagClips();
  });
}

void BuildObjectiveMarkers(GameObject& screen) {
  Ui::Add<ObjectiveMessagesComponent>(screen, "Objectives", [](ObjectiveMessagesComponent& texts) {
    // `A` is posted when a flag returns or another side's flag is dropped, `B` when others hold a
    // flag that is not the player's, `C` when the player's side takes one, and `D` when the
    // player's own flag is taken or dropped.
    texts.A = {"hudObjectiveFight"};
    texts.B = {"hudObjectiveTheirsAway"};
    texts.C = {"hudObjectiveTheirsTaken"};
    texts.D = {"hudObjectiveOursInDanger"};
    Ui::OwnEntity(*texts.GetGameObject());
    // The bars start hidden. `Reveal` relies on this, because it does nothing if they are already
    // active.
    Ui::Hidden(*texts.GetGameObject(), "Bars", [](GameObject& object) {
      HudAreas().ObjectiveBars.Place(object);
      object.AddComponent<HudScoresCompanion>();
      HudPrefabs::MakePanel(object);
      auto bars = object.AddComponent<ObjectiveProgressBars>();
      const Ref<Image> way = Ui::Picture(object, "Way");
      way->SetColor(UiSurface::Line);
      Ui::Span(*way->GetGameObject(), {0, 0.5f}, {1, 0.5f});
      way->GetRectTransform()->SetSizeDelta({-2 * Gap::Inside, 4});
      // Base 2 is at the left end and base 1 at the right end, so the two flags travel in opposite
      // directions.
      for (auto [name, end, side] : {std::tuple{"Base2", 0.0f, std::uint8_t{2}}, {"Base1", 1.0f, std::uint8_t{1}}}) {
        const Ref<Image> base = Ui::Picture(object, name);
        ColourBySide(*base, side);
        HudPrefabs::Place(*base->GetGameObject(), {end, 0}, {0, 0}, {8, 24});
      }
      GameObject& track = *Ui::Child(object, "Track");
      Ui::Inset(track, Gap::Inside, Gap::Inside);
      // Leaves room below the track for the icons of flags between the two bases.
      track.GetComponent<RectTransform>()->SetOffsetMin({Gap::Inside, 16});
      bars->Side1Icon = AddSideIcon(track, "Side1", 1);
      bars->Side2Icon = AddSideIcon(track, "Side2", 2);
      // The markers are the icons themselves, so one object carries both the position on the track
      // and the animation.
      bars->Side1Marker = bars->Side1Icon->GetComponent<RectTransform>();
      bars->Side2Marker = bars->Side2Icon->GetComponent<RectTransform>();
      bars->SetSide1Progress(0);
    });
  });
}
// The constant exists for its initialiser, which registers the builder when the program starts.
const bool isPart = HudCanvases::OnScreen(&BuildObjectiveMarkers, 60);

}  // namespace

REGISTER(ObjectivePositionComponent);
REGISTER(ObjectiveHolderComponent);
REGISTER(BasePositionComponent);
REGISTER(ObjectiveTakenEvent);
REGISTER(ObjectiveDroppedEvent);
REGISTER(ObjectiveDeliveredEvent);
REGISTER(ObjectiveResetEvent);
REGISTER(ObjectiveReturnedEvent);

}  // namespace game
