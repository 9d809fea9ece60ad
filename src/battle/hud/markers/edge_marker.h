#pragma once

#include "content/pictures/sprite_by_key_image.h"
#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace platform {
class Camera;
class Canvas;
}  // namespace platform

namespace game {

class EntityBehaviour;

// Markers that stay on the screen when what they mark leaves it. The marker of a vehicle is in the vehicle's group.

/// On the canvas of the screen: where they hang, and what each vehicle gets.
struct EdgeMarkerCanvas : Behaviour, IComponent {
  Ref<GameObject> MarkerPrefab;      // with an EdgeMarkerView and an enable-scoped EntityBehaviour
  Ref<EntityBehaviour> LabelPrefab;  // for places
  Ref<GameObject> DuelMarkers;
  FIELDS(Behaviour, MarkerPrefab, LabelPrefab, DuelMarkers)
};

/// Shows one of two localised texts.
class TwoKeyLabel : public Behaviour {
 public:
  Ref<Text> Label;
  LocalizedKey FirstKey, SecondKey;
  FIELDS(Behaviour, Label, FirstKey, SecondKey)

  void ShowFirst() { Label->SetContent(FirstKey.Text()); }
  void ShowSecond() { Label->SetContent(SecondKey.Text()); }
};

/// A part of the display that markers and names do not cover.
class MarkerBarrier : public Behaviour {
 public:
  FIELDS(Behaviour)
  static Rect AreaOf(const RectTransform& part);  // in pixels
  static std::vector<Rect> Areas();               // of those that show something
  /// Where a marker of this size goes instead: the shortest way off the box that does not leave the screen. In pixels.
  static Vector2 PlaceBeside(Vector2 point, Vector2 size);

  void OnEnable() override { Enabled().push_back(Ref(this)); }
  void OnDisable() override { std::erase(Enabled(), Ref(this)); }

 private:
  static std::vector<Ref<MarkerBarrier>>& Enabled();
  bool ShowsSomething() const;  // a row without elements, or a list without lines, is in nobody's way
};

class EdgeMarkerView : public Behaviour, public IComponent {
 public:
  Ref<RectTransform> Canvas;   // none: the parent
  Ref<RectTransform> Content;  // as large as the marker
  Ref<CanvasGroup> Group;
  Ref<Transform> Arrow;     // points upwards; none on labels
  Ref<CanvasGroup> Words;   // with their box: only at the edge
  Ref<RectTransform> Icon;  // beside the words, or alone above what it marks
  FIELDS(Behaviour, Canvas, Content, Group, Arrow, Words, Icon)
  Vector2 Wanted;   // its place on the canvas
  float Shift = 0;  // up from there, at the edge, where others need room

  void Show() const { Group->Alpha = 1; }
  void Hide() const { Group->Alpha = 0; }
  void Arrange(bool isOnScreen) const;
  bool IsAtEdge() const { return Group->Alpha > 0 && Words->Alpha > 0; }
  Ref<RectTransform> CanvasRectangle() const;
};

// What a marker marks, when that is no vehicle.
struct MarkerPointComponent : PlainComponent, SharedMarker {
  float X = 0, Y = 0, Z = 0;
  FIELDS(PlainComponent, X, Y, Z)
};
struct DuelBattleMarker : PlainComponent, SharedMarker {};  // on the battle
struct OpponentLabelComponent : Behaviour, IComponent {};   // the other one of a duel
struct OpponentArrowComponent : Behaviour, IComponent {};

// How it looks, by the side of what it marks.
struct MarkerPresentation : Behaviour, IComponent {
  Ref<CanvasGroup> Root;
  Ref<SpriteByKeyImage> Picture;
  std::string Icon, SecondIcon;  // keys; the second one marks a wreck
  FIELDS(Behaviour, Root, Picture, Icon, SecondIcon)
};
struct AllyMarkerIcon : MarkerPresentation {};
struct EnemyMarkerIcon : MarkerPresentation {};
struct AllyMarkerLabel : TwoKeyLabel, IComponent {};
struct EnemyMarkerLabel : TwoKeyLabel, IComponent {};

/// Where a marker goes, in pixels.
struct EdgePlacement {
  Vector2 Point;
  bool IsOnScreen = false;
  float ArrowAngle = 0;  // degrees from upwards, counter-clockwise
};

/// The geometry of the screen's edge. Sizes are those of the marker, in pixels.
struct ScreenEdge {
  static EdgePlacement PlaceLabel(const Camera& camera, const Vector3& point, Vector2 size);
  static EdgePlacement PlaceWithArrow(const Camera& camera, const Vector3& point, Vector2 size);
  static Vector2 ClampToScreen(Vector2 point, Vector2 size);
  static Vector2 EdgeIntersection(Vector2 point);  // of the way from the middle; the point itself when it is inside
  static Vector2 ScreenToCanvas(Vector2 point, Vector2 canvasSize);
  static bool SpanOnScreen(const Vector3& upper, const Vector3& lower);
  static bool PointOnScreen(const Vector3& point) { return SpanOnScreen(point, point); }
};

}  // namespace game
