/*
 * Places markers for other vehicles and for map places, above a target that is in view and
 * otherwise at the screen edge. Handlers create the markers from prefabs and remove them with
 * their targets. In each late frame, the view gets a pixel placement from `ScreenEdge`, moves
 * clear of barriers when at the edge, and converts the result to canvas units in `Wanted`.
 * `SpreadAtEdge` then compares the `Wanted` positions and stores a vertical `Shift`, which the
 * next `Move` applies. Vehicle markers have their own entity in the vehicle's group, while a label
 * shares the entity of its place.
 */
#include "battle/hud/markers/edge_marker.h"

#include <algorithm>

#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/markers/marker_room.h"
#include "battle/hud/markers/screen_follower.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/contacts/convex_collision.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/camera.h"
#include "platform/machine/screen.h"
#include "platform/physics/collider.h"
#include "platform/ui/canvas.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

// Read anew on each call, so a changed resolution takes effect at once. The floats keep the later
// ratios and halves from being cut to whole numbers.
Vector2 ScreenSize() { return {static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())}; }

// Projects the point raised by `height` metres and follows the line from the screen centre towards
// it. `size` is needed only for the clamp at the edge; a target in view may come closer to the
// border.
EdgePlacement PlaceAbove(const Camera& camera, const Vector3& point, float height, Vector2 size) {
  const Vector3 upper = camera.WorldToScreenPoint(point + Vector3::Up * height);
  const Vector2 middle = ScreenSize() * 0.5f;
  Vector2 way = Vector2{upper.X, upper.Y} - middle;
  // The point is behind the camera, where the projection is mirrored. Its marker always gets a place at the edge.
  if (upper.Z < 0) {
    // Reversing the direction undoes the mirroring. The length of a full screen diagonal
    // guarantees that the line leaves the screen: on 1920x1080, an offset of (100, 0) becomes
    // about (-2203, 0) and crosses the left edge. A zero offset has no direction to normalise, so
    // it goes down.
    way = (way == Vector2{} ? Vector2{0, -1} : way.Normalized() * -1) * ScreenSize().Magnitude();
  }
  const Vector2 placed = ScreenEdge::EdgeIntersection(middle + way);
  // Tests the raised point and the base together. If the base is in view but the raised point is
  // above the top, the target still counts as on screen, and `placed` is the crossing with the top
  // or side edge.
  if (ScreenEdge::SpanOnScreen(upper, camera.WorldToScreenPoint(point))) return {placed, true};
  // `atan2` measures from the right, but the arrow points upwards at rest, hence the 90 degrees. A
  // target straight up gives 90 - 90 = 0, one to the right gives 0 - 90 = -90, a clockwise quarter
  // turn.
  return {ScreenEdge::ClampToScreen(placed, size), false, std::atan2(way.Y, way.X) * Mathf::Rad2Deg - 90};
}

}  // namespace

REGISTER(MarkerPointComponent);

// Differs from `PlaceWithArrow` only in the height above the target, 5.5 against 3.5.
EdgePlacement ScreenEdge::PlaceLabel(const Camera& camera, const Vector3& point, Vector2 size) {
  return PlaceAbove(camera, point, 5.5f, size);
}

EdgePlacement ScreenEdge::PlaceWithArrow(const Camera& camera, const Vector3& point, Vector2 size) {
  return PlaceAbove(camera, point, 3.5f, size);
}

// Keeps the whole marker, not just its centre, inside margins of 3% at the sides, 14% at the
// bottom and 12.5% at the top. For a 128x40 marker on 1920x1080, X stays in 121.6 to 1798.4 and Y
// in 171.2 to 925. `PlaceBeside` relies on a point within these limits coming back unchanged.
Vector2 ScreenEdge::ClampToScreen(Vector2 point, Vector2 size) {
  const Vector2 screen = ScreenSize();
  return {Mathf::Clamp(point.X, screen.X * 0.03f + size.X * 0.5f, screen.X - size.X * 0.5f - screen.X * 0.03f),
          Mathf::Clamp(point.Y, screen.Y * 0.14f + size.Y * 0.5f, screen.Y - size.Y * 0.5f - screen.Y * 0.125f)};
}

Vector2 ScreenEdge::EdgeIntersection(Vector2 point) {
  // The corners of the screen, moved inwards by less than a pixel. `ClampToScreen` adds the margin.
  const Vector2 low{0.0285f, 0.11875f}, high = ScreenSize() - low, lowRight{high.X, low.Y}, highLeft{low.X, high.Y};
  // Bottom, left, top, right. The centre lies inside this frame, so a segment starting there
  // leaves through one edge, or through a corner, where the earlier entry wins.
  const std::pair<Vector2, Vector2> edges[] = {{low, lowRight}, {low, highLeft}, {highLeft, high}, {lowRight, high}};
  for (auto [from, to] : edges) {
    Vector2 crossing;
    if (ConvexCollision::SegmentIntersection2D(ScreenSize() * 0.5f, point, from, to, crossing, false)) return crossing;
  }
  // No edge was crossed, so the segment ends inside the frame.
  return point;
}

// Moves the origin from the lower left corner of the screen to the middle of the canvas. Pixel
// 1440 of 1920 on a canvas 1000 wide gives 750 - 500 = 250.
Vector2 ScreenEdge::ScreenToCanvas(Vector2 point, Vector2 canvasSize) {
  const Vector2 screen = ScreenSize();
  return {point.X / screen.X * canvasSize.X - canvasSize.X * 0.5f,
          point.Y / screen.Y * canvasSize.Y - canvasSize.Y * 0.5f};
}

// Horizontally, both points must be inside the screen and in front of the camera. Vertically, it
// is enough that the span between them overlaps the screen, so a target cut off by the top or
// bottom still counts. With equal points this becomes a plain test of one point.
bool ScreenEdge::SpanOnScreen(const Vector3& upper, const Vector3& lower) {
  const auto isAhead = [](const Vector3& point) { return point.Z > 0 && 0 < point.X && point.X < ScreenSize().X; };
  return isAhead(upper) && isAhead(lower) && upper.Y > 0 && lower.Y < ScreenSize().Y;
}

// Filled by `OnEnable` and emptied by `OnDisable`, so `Areas` sees only enabled barriers.
std::vector<Ref<MarkerBarrier>>& MarkerBarrier::Enabled() {
  static PerRun<std::vector<Ref<MarkerBarrier>>> enabled;
  return *enabled;
}

// Looks at the barrier's own height and canvas group, not at those of its parents. A barrier with
// an image counts as it is; without one, it needs at least one active direct child.
bool MarkerBarrier::ShowsSomething() const {
  const Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
  if (GetComponent<RectTransform>()->Rect().Height <= 0 || (group && group->Alpha <= 0)) return false;
  if (GetComponent<Image>()) return true;
  const Ref<Transform> row = GetTransform();
  for (int i = 0; i < row->ChildCount(); ++i) {
    if (row->GetChild(i)->GetGameObject()->ActiveSelf()) return true;
  }
  return false;
}

Rect MarkerBarrier::AreaOf(const RectTransform& part) {
  const auto corners = part.GetWorldCorners();
  // Corners 0 and 2 are the lower left and the upper right one, which describe the box fully as
  // long as it is not rotated.
  return Rect::MinMaxRect(corners[0].X, corners[0].Y, corners[2].X, corners[2].Y);
}

std::vector<Rect> MarkerBarrier::Areas() {
  std::vector<Rect> areas;
  for (const auto& barrier : Enabled()) {
    if (barrier->ShowsSomething()) areas.push_back(AreaOf(*barrier->GetComponent<RectTransform>()));
  }
  return areas;
}

// Pushes the marker out of one covering box at a time. The number of boxes limits the tries, so
// two boxes that push it back and forth cannot keep the loop running. If no side of a box has room
// within the screen margins, the point stays where it is, still covered.
Vector2 MarkerBarrier::PlaceBeside(Vector2 point, Vector2 size) {
  const std::vector<Rect> areas = Areas();
  // Captures `point` by reference, so each try tests the place chosen by the previous one.
  const auto covers = [&](const Rect& box) { return box.Overlaps({point - size * 0.5f, size}); };
  for (std::size_t tries = 0; tries < areas.size(); ++tries) {  // repeated, because another box can cover the new place
    const auto box = std::ranges::find_if(areas, covers);
    if (box == areas.end()) break;
    // The box grows by half the marker on each side, so a centre on the new border puts the marker
    // directly against the box. For a box from (100, 400) to (300, 500) and a 128x40 marker at
    // (290, 450), the limits are (36, 380) and (364, 520). The ways are 254 left, 74 right, 70 up
    // and 70 down.
    const Vector2 covered = point, low = box->Min() - size * 0.5f, high = box->Max() + size * 0.5f;
    float way = Mathf::Infinity;
    for (const Vector2 free :
         {Vector2{low.X, covered.Y}, {high.X, covered.Y}, {covered.X, high.Y}, {covered.X, low.Y}}) {
      const float distance = Vector2::Distance(free, covered);
      // A tie keeps the earlier candidate, so up wins over down. Exact comparison works here,
      // because the clamp returns coordinates within its limits unchanged.
      if (distance >= way || ScreenEdge::ClampToScreen(free, size) != free) continue;
      way = distance;
      point = free;
    }
  }
  return point;
}

// The icon is anchored to the left side of the marker. Half the width therefore centres it once
// the text is hidden, at 64 for a width of 128.
void EdgeMarkerView::Arrange(bool isOnScreen) const {
  Words->Alpha = isOnScreen ? 0 : 1;
  Icon->SetAnchoredPosition(isOnScreen ? Vector2{Content->Rect().Width * 0.5f, 20} : Vector2{20, 0});
}

Ref<RectTransform> EdgeMarkerView::CanvasRectangle() const {
  return Canvas ? Canvas : GetTransform()->Parent()->GetComponent<RectTransform>();
}

// Placement works in pixels but the rectangle is in canvas units, so the canvas scale converts it.
// At a scale of 1.5, a 128x40 marker takes 192x60 pixels.
Vector2 EdgeMarkerView::Size() const {
  const Vector3 scale = CanvasRectangle()->LossyScale();
  return {scale.X * Content->Rect().Width, scale.Y * Content->Rect().Height};
}

void EdgeMarkerView::Move(const EdgePlacement& placement) {
  const Rect canvas = CanvasRectangle()->Rect();
  // Only a marker at the edge avoids the barriers; one above a visible target stays with the
  // target.
  const Vector2 place = placement.IsOnScreen ? placement.Point : MarkerBarrier::PlaceBeside(placement.Point, Size());
  // Stored before the lift is added. `SpreadAtEdge` starts from this value, so an earlier shift
  // does not add up from frame to frame.
  Wanted = ScreenEdge::ScreenToCanvas(place, {canvas.Width, canvas.Height});
  const float lift = placement.IsOnScreen ? Content->Rect().Height * 0.5f : Shift;
  GetTransform()->SetLocalPosition({Wanted.X, Wanted.Y + lift, 0});
  Arrange(placement.IsOnScreen);
}

void EdgeMarkerView::PositionLabel(const Vector3& point, const Camera& camera) {
  Move(ScreenEdge::PlaceLabel(camera, point, Size()));
}

// Only for markers built with an arrow. The arrow is turned even for a target in view, where the
// angle is 0 and `Arrange` hides it together with the text.
EdgePlacement EdgeMarkerView::PositionArrowMarker(const Vector3& target, const Camera& camera) {
  Show();
  const EdgePlacement placement = ScreenEdge::PlaceWithArrow(camera, target, Size());
  Arrow->SetLocalRotation(Quaternion::Euler({0, 0, placement.ArrowAngle}));
  Move(placement);
  return placement;
}

Ref<EdgeMarkerView> EdgeMarkerView::Build(GameObject& object, std::string_view icon, const Color& color,
                                          bool hasArrow) {
  auto view = object.AddComponent<EdgeMarkerView>();
  view->Content = Ui::Place(object, {0.5f, 0.5f}, {0, 0}, {128, 40});
  view->Group = object.AddComponent<CanvasGroup>();
  view->Group->BlocksRaycasts = false;
  // The text and arrow are inside this child, so `Words` can hide them together. The icon is added
  // to the marker itself and stays visible.
  Ui::Child(object, "Edge", [&](GameObject& edge) {
    view->Words = edge.AddComponent<CanvasGroup>();
    HudPrefabs::MakeBox(edge);
    Ui::Inset(*Ui::Note(edge, "Label")->GetGameObject(), 40, hasArrow ? 24 : Gap::Small);
    if (!hasArrow) return;
    view->Arrow = Ui::Child(edge, "Arrow")->GetTransform();
    Ui::Place(*view->Arrow->GetGameObject(), {1, 0.5f}, {-14, 0}, {16, 16});
    const auto head = WidgetTree::Sign(*view->Arrow->GetGameObject(), "Head", "arrow", color);
    // Turns the arrow upwards, because its picture points to the right.
    head->GetTransform()->SetLocalRotation(Quaternion::Euler(0, 0, 90));
  });
  const auto picture = WidgetTree::Sign(object, "Icon", icon, color);
  view->Icon = Ui::Place(*picture->GetGameObject(), {0, 0.5f}, {20, 0}, {20, 20});
  // Stays hidden until `PositionArrowMarker` has given it a place. Labels start visible.
  if (hasArrow) view->Hide();
  return view;
}

namespace {

// Connects the markers with the battle. Nodes name the components that an entity needs for a
// handler, and the group joins lead from a vehicle to its marker and back.
class EdgeMarkerSystem : public EntityLookup {
 public:
  using CanvasNode = NodeWith<EdgeMarkerCanvas>;
  using PlayerNode = HudNodes::LocalPlayer;
  using CameraNode = HudNodes::BattleCamera;
  struct MarkerNode : Node {
    Has<EdgeMarkerView> View;
  };
  struct PointNode : Node {
    Has<MarkerPointComponent> Point;

    Vector3 Position() const { return {Point->X, Point->Y, Point->Z}; }
  };
  struct TargetNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<BodyCollidersComponent> Colliders;
  };
  struct NameNode : Node {
    Has<ScreenFollower> Name;
    Has<FollowerDistanceComponent> Place;
  };
  struct SideLabelNode : MarkerNode {
    Has<MarkerPointComponent> Point;
    Has<TeamGroupComponent> Side;
  };
  struct SideNode : Node {
    Has<TeamComponent> Team;
    Has<TeamScoreComponent> Score;
  };
  // The vehicle group is part of this node, so a new vehicle marker matches only after
  // `AddArrowMarker` has joined it to the group. `PreparePresentation` can then find the vehicle.
  struct LookNode : MarkerNode {
    Has<AllyMarkerIcon> AllyIcon;
    Has<EnemyMarkerIcon> EnemyIcon;
    Has<AllyMarkerLabel> AllyLabel;
    Has<EnemyMarkerLabel> EnemyLabel;
    Has<VehicleGroupComponent> Vehicle;
  };
  template <class State>
  struct VehicleWith : HudNodes::OtherVehicle {
    Has<State> IsInState;
  };
  using DrivingNode = VehicleWith<ControlEnabledComponent>;
  using WreckNode = VehicleWith<DestroyedComponent>;

  EdgeMarkerSystem() {
    OnArrival<&EdgeMarkerSystem::AddArrowMarker>(*this);
    OnArrival<&EdgeMarkerSystem::AddLabel>(*this);
    OnArrival<&EdgeMarkerSystem::ColourLabel>(*this);
    OnArrival<&EdgeMarkerSystem::EndWithBattle>(*this);
    On<&EdgeMarkerSystem::RemoveArrowMarker>();
    On<&EdgeMarkerSystem::RemoveLabel>();
    OnLate<&EdgeMarkerSystem::UpdateLabel>();
    OnLate<&EdgeMarkerSystem::UpdateArrowMarker>();
    OnLate<&EdgeMarkerSystem::SpreadAtEdge>();
    On<&EdgeMarkerSystem::PreparePresentation>();
    On<&EdgeMarkerSystem::ShowLiving>();
    On<&EdgeMarkerSystem::ShowWreck>();
  }

  void AddArrowMarker(EcsEvent&, HudNodes::OtherVehicle& vehicle, All<CanvasNode> canvas) {
    auto marker = Object::Instantiate(canvas->Its->MarkerPrefab, canvas->Its->GetTransform());
    marker->GetComponent<EntityBehaviour>()->Entity->JoinGroup<VehicleGroupComponent>(vehicle.Group->Key);
  }
  void AddLabel(EcsEvent&, PointNode& point, All<CanvasNode> canvas) {
    // Attaches the label to the entity of the place, which lets `UpdateLabel` and `RemoveLabel`
    // find view and point on one entity.
    Object::Instantiate(canvas->Its->LabelPrefab, canvas->Its->GetTransform())->AttachEntity(*point.Entity);
  }
  /// Gives the marker of a place on the map the colour of the side that owns this place.
  void ColourLabel(EcsEvent&, SideLabelNode& label, Joined<TeamGroupComponent, Optional<SideNode>> side,
                   All<Optional<PlayerNode>> player) {
    // A key equal to the entity's own id refers to no separate side, so the label keeps the colour
    // from its prefab.
    if (label.Side->Key == label.Entity->Id()) return;
    // Without a local player there is no own side to compare with, and team 1 takes the friendly
    // colour. A side that is not found then counts as foe.
    const bool isOurs = player ? !ShouldShow(*player, label) : side && side->Team->Team == 1;
    label.View->Icon->GetComponent<Image>()->SetColor(isOurs ? UiSurface::Friend : UiSurface::Foe);
  }
  void EndWithBattle(EcsEvent&, HudNodes::EndedBattle&, All<CanvasNode> canvas) {
    // Hides all markers through their common parent without removing them.
    canvas->Its->GetComponent<CanvasGroup>()->Alpha = 0;
  }
  void RemoveArrowMarker(ComponentRemovedEvent&, HudNodes::OtherVehicle&, OfSameVehicle<NodeList<LookNode>> markers) {
    for (LookNode& marker : markers) SceneObjectUtil::Discard(marker.View->GetGameObject());
  }
  void RemoveLabel(ComponentRemovedEvent&, PointNode&, Self<MarkerNode> marker) { HudCanvases::Discard(*marker->View); }

  void UpdateLabel(LateFrameEvent&, MarkerNode& marker, Self<PointNode> point, All<CameraNode> camera) {
    marker.View->PositionLabel(point->Position(), *camera->View->Camera);
  }
  void UpdateArrowMarker(LateFrameEvent&, LookNode& marker, OfSameVehicle<TargetNode> target,
                         OfSameVehicle<NodeList<NameNode>> names, All<PlayerNode> player, All<CameraNode> camera) {
    // A vanished vehicle and one on the player's side get no marker. Hiding also makes `IsAtEdge`
    // false, so the marker takes up no room in `SpreadAtEdge`.
    if (VanishingComponent::HasVanished(*target->Entity) || !ShouldShow(*player, *target)) return marker.View->Hide();
    const EdgePlacement placement =
        marker.View->PositionArrowMarker(target->Colliders->BoundsCentre(), *camera->View->Camera);
    // Has to follow the positioning, which puts the icon back in its normal place in each frame.
    if (placement.IsOnScreen && !names.empty()) RaiseIcon(*marker.View, names[names.size() - 1]);
  }
  /// Moves markers at the edge apart. The outermost markers keep their places, the others move towards the middle, over
  /// the boxes of the display.
  void SpreadAtEdge(LateFrameEvent&, CanvasNode& canvas, All<NodeList<MarkerNode>> markers) {
    std::vector<EdgeMarkerView*> atEdge;
    for (MarkerNode& marker : markers) {
      if (marker.View->IsAtEdge()) atEdge.push_back(&*marker.View);
    }
    // Markers farthest from the middle choose first. The stable sort keeps markers at equal
    // heights in list order, so they do not swap places through the sort.
    std::ranges::stable_sort(atEdge, std::greater(), [](auto* view) { return std::abs(view->Wanted.Y); });
    MarkerRoom room;
    const Rect whole = canvas.Its->GetComponent<RectTransform>()->Rect();
    const auto toCanvas = [&](Vector2 point) { return ScreenEdge::ScreenToCanvas(point, {whole.Width, whole.Height}); };
    // The barriers are blocked before any marker takes room, and in canvas units like `Wanted`.
    for (const Rect& box : MarkerBarrier::Areas()) {
      const Vector2 low = toCanvas(box.Min()), high = toCanvas(box.Max());
      room.Block({low, high - low});
    }
    for (EdgeMarkerView* view : atEdge) {
      const Vector2 size = view->Content->Rect().Size();
      // The flag is true in the lower half, where the way to the middle leads upwards. Only the
      // height is used: a centre at -260 for a `Wanted.Y` of -290 gives a shift of 30.
      view->Shift = room.Take({view->Wanted - size * 0.5f, size}, view->Wanted.Y < 0).Center().Y - view->Wanted.Y;
    }
  }

  /// Prepares a new marker. Its icon is transparent until the vehicle can drive, but visible at once for a wreck.
  void PreparePresentation(ComponentAddedEvent&, LookNode& marker, OfSameVehicle<HudNodes::OtherVehicle> vehicle,
                           All<PlayerNode> player) {
    const bool isAlly = !ShouldShow(*player, *vehicle);
    // Both looks share one canvas group, so this hides the icon whichever side is chosen.
    IconOf(marker, isAlly).Root->Alpha = 0;
    const bool isWreck = vehicle->Entity->HasComponentOf<DestroyedComponent>();
    isWreck ? ChooseIconB(marker, isAlly) : ChooseIcon(marker, isAlly);
    isWreck ? ChooseLabelB(marker, isAlly) : ChooseLabelA(marker, isAlly);
    // A vehicle that could already drive before its marker existed sends no further event to
    // `ShowLiving`, so its state is checked here.
    if (isWreck || vehicle->Entity->HasComponentOf<ControlEnabledComponent>()) ShowBoth(marker);
  }
  void ShowLiving(ComponentAddedEvent&, DrivingNode& vehicle, OfSameVehicle<LookNode> marker, All<PlayerNode> player) {
    const bool isAlly = !ShouldShow(*player, vehicle);
    ShowBoth(*marker);
    ChooseIcon(*marker, isAlly);
    ChooseLabelA(*marker, isAlly);
  }
  void ShowWreck(ComponentAddedEvent&, WreckNode& vehicle, OfSameVehicle<LookNode> marker, All<PlayerNode> player) {
    const bool isAlly = !ShouldShow(*player, vehicle);
    ChooseIconB(*marker, isAlly);
    ChooseLabelB(*marker, isAlly);
  }

 private:
  // True for a target on another side, and for one without a side, so everyone is an opponent when
  // there are no teams. With the player's side 7, a target of side 7 gives false and one of side 9
  // gives true.
  static bool ShouldShow(const PlayerNode& player, const Node& target) {
    const auto* side = target.Entity->TryGetComponentOf<TeamGroupComponent>();
    return !side || side->Key != player.Side->Key;
  }
  /// Places the icon directly above the vehicle's name while the name is visible.
  static void RaiseIcon(const EdgeMarkerView& marker, const NameNode& name) {
    constexpr float nameHeight = 36, gap = 14;
    const Vector2 above = name.Place->AboveRoof() +
                          Vector2{0, name.Place->Lift + (nameHeight + gap) * WorldCanvasComponent::PixelsPerUnit()};
    const Vector3 place = marker.Icon->Position();
    // The name's opacity sets how far the icon moves: at 0 it stays, at 0.5 it goes halfway, at 1
    // it is fully above the name. The depth is kept.
    marker.Icon->SetPosition(Vector3::Lerp(place, {above.X, above.Y, place.Z}, name.Name->Alpha()));
  }
  static MarkerPresentation& IconOf(const LookNode& marker, bool isAlly) {
    // The cast gives both branches the common base type, so the result refers to the component
    // itself.
    return isAlly ? static_cast<MarkerPresentation&>(*marker.AllyIcon) : *marker.EnemyIcon;
  }
  static TwoKeyLabel& LabelOf(const LookNode& marker, bool isAlly) {
    return isAlly ? static_cast<TwoKeyLabel&>(*marker.AllyLabel) : *marker.EnemyLabel;
  }
  static void ShowBoth(const LookNode& marker) { marker.AllyIcon->Root->Alpha = marker.EnemyIcon->Root->Alpha = 1; }
  static void ChooseIcon(const LookNode& marker, bool isAlly) {
    const MarkerPresentation& look = IconOf(marker, isAlly);
    look.Picture->SetKey(look.Icon);
    look.Picture->GetComponent<Image>()->SetColor(isAlly ? UiSurface::Friend : UiSurface::Foe);
  }
  static void ChooseIconB(const LookNode& marker, bool isAlly) {
    const MarkerPresentation& look = IconOf(marker, isAlly);
    look.Picture->SetKey(look.SecondIcon);
    // A wreck gets the same quiet colour on both sides.
    look.Picture->GetComponent<Image>()->SetColor(UiSurface::QuietText);
  }
  // The wreck text is stored as the first key, so a living vehicle uses the second.
  static void ChooseLabelA(const LookNode& marker, bool isAlly) { LabelOf(marker, isAlly).ShowSecond(); }
  static void ChooseLabelB(const LookNode& marker, bool isAlly) { LabelOf(marker, isAlly).ShowFirst(); }
};
INSTALL("HudInstaller.RegisterSystems", 500, EdgeMarkerSystem);

// Also sets the text colour. The search includes inactive children.
Ref<Text> WordsOf(const GameObject& marker) {
  const Ref<Text> words = marker.GetComponentInChildren<Text>(true);
  words->SetColor(UiSurface::Text);
  return words;
}

// Needs a child "Icon" that already has a canvas group. Two looks on one marker refer to the same
// picture, group and text and differ only in their keys; "Ally" gives the text key
// "hudMarkerAlly".
template <class Icon, class Label>
void AddLook(GameObject& marker, const std::string& icon, const std::string& side) {
  auto look = marker.AddComponent<Icon>();
  look->Picture = marker.GetTransform()->Find("Icon")->template GetComponent<SpriteByKeyImage>();
  look->Root = look->Picture->template GetComponent<CanvasGroup>();
  look->Icon = icon;
  look->SecondIcon = "wreck";
  auto label = marker.AddComponent<Label>();
  label->Label = WordsOf(marker);
  label->FirstKey = {"hudMarkerWreck"};
  label->SecondKey = {"hudMarker" + side};
}

Ref<GameObject> ArrowMarkerPrefab() {
  return GameObject::Prefab("EdgeMarker", [](GameObject& object) {
    // The icon's canvas group must exist before `AddLook` looks for it. The picture and colour
    // given here last only until `PreparePresentation` chooses them.
    EdgeMarkerView::Build(object, "enemy", UiSurface::Foe, true)->Icon->GetGameObject()->AddComponent<CanvasGroup>();
    AddLook<AllyMarkerIcon, AllyMarkerLabel>(object, "ally", "Ally");
    AddLook<EnemyMarkerIcon, EnemyMarkerLabel>(object, "enemy", "Enemy");
    Ui::OwnEntity(object);
  });
}

Ref<GameObject> LabelMarkerPrefab() {
  return GameObject::Prefab("EdgeLabel", [](GameObject& object) {
    EdgeMarkerView::Build(object, "flag", UiSurface::Main, false);
    WordsOf(object)->GetGameObject()->AddComponent<Caption>()->Key = {"hudMarkerPlace"};
    object.AddComponent<EntityBehaviour>();
  });
}

void BuildEdgeMarkers(GameObject& screen) {
  Ui::Add<EdgeMarkerCanvas>(screen, "EdgeMarkers", [](EdgeMarkerCanvas& canvas) {
    // This group is the one that `EndWithBattle` turns transparent. Markers must not catch clicks
    // meant for what lies beneath.
    canvas.GetGameObject()->AddComponent<CanvasGroup>()->BlocksRaycasts = false;
    canvas.MarkerPrefab = ArrowMarkerPrefab();
    canvas.LabelPrefab = LabelMarkerPrefab()->GetComponent<EntityBehaviour>();
    Ui::OwnEntity(*canvas.GetGameObject());
  });
}
// Initialising this constant hands the builder over during static initialisation, without a call
// from elsewhere.
const bool isPart = HudCanvases::OnScreen(&BuildEdgeMarkers, 10);

}  // namespace
}  // namespace game
