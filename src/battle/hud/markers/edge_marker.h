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

// Markers that move to the edge of the screen when their target is outside. A vehicle's marker is in the vehicle's
// group.

/// On the screen canvas of the battle display: the parent of all edge markers, and their prefabs.
struct EdgeMarkerCanvas : Behaviour, IComponent {
  Ref<GameObject> MarkerPrefab;      // has an EdgeMarkerView and an enable-scoped EntityBehaviour
  Ref<EntityBehaviour> LabelPrefab;  // for places on the map
  FIELDS(Behaviour, MarkerPrefab, LabelPrefab)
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

/// A part of the battle display that markers and names must not cover.
class MarkerBarrier : public Behaviour {
 public:
  FIELDS(Behaviour)
  static Rect AreaOf(const RectTransform& part);  // in pixels
  static std::vector<Rect> Areas();               // the areas of all visible barriers
  /// Returns the nearest place on the screen where no barrier covers a marker of this size. In pixels.
  static Vector2 PlaceBeside(Vector2 point, Vector2 size);

  void OnEnable() override { Enabled().push_back(Ref(this)); }
  void OnDisable() override { std::erase(Enabled(), Ref(this)); }

 private:
  static std::vector<Ref<MarkerBarrier>>& Enabled();
  bool ShowsSomething() const;  // false for a row without elements, or a list without lines
};

/// The position of a marker, in pixels.
struct EdgePlacement {
  Vector2 Point;
  bool IsOnScreen = false;
  float ArrowAngle = 0;  // degrees, counter-clockwise from upwards
};

class EdgeMarkerView : public Behaviour, public IComponent {
 public:
  Ref<RectTransform> Canvas;   // if null, the parent is used
  Ref<RectTransform> Content;  // defines the size of the marker
  Ref<CanvasGroup> Group;
  Ref<Transform> Arrow;     // points upwards; null on labels
  Ref<CanvasGroup> Words;   // the text and its box; visible only at the edge of the screen
  Ref<RectTransform> Icon;  // next to the text, or alone above the target
  FIELDS(Behaviour, Canvas, Content, Group, Arrow, Words, Icon)
  Vector2 Wanted;   // position on the canvas, without `Shift`
  float Shift = 0;  // upwards from `Wanted`, to make room for other markers at the edge

  /// Adds a marker and its parts to an object.
  static Ref<EdgeMarkerView> Build(GameObject& object, std::string_view icon, const Color& color, bool hasArrow);
  void PositionLabel(const Vector3& point, const Camera& camera);
  /// Shows the marker at its target, and turns the arrow.
  EdgePlacement PositionArrowMarker(const Vector3& target, const Camera& camera);

  void Show() const { Group->Alpha = 1; }
  void Hide() const { Group->Alpha = 0; }
  void Arrange(bool isOnScreen) const;
  bool IsAtEdge() const { return Group->Alpha > 0 && Words->Alpha > 0; }
  Ref<RectTransform> CanvasRectangle() const;

 private:
  Vector2 Size() const;
  void Move(const EdgePlacement& placement);
};

// On any entity: a place on the map that gets a marker.
struct MarkerPointComponent : PlainComponent, SharedMarker {
  float X = 0, Y = 0, Z = 0;
  FIELDS(PlainComponent, X, Y, Z)
};

// The look of a marker, depending on the side of its target.
struct MarkerPresentation : Behaviour, IComponent {
  Ref<CanvasGroup> Root;
  Ref<SpriteByKeyImage> Picture;
  std::string Icon, SecondIcon;  // keys of sprites; the second icon is for a wreck
  FIELDS(Behaviour, Root, Picture, Icon, SecondIcon)
};
struct AllyMarkerIcon : MarkerPresentation {};
struct EnemyMarkerIcon : MarkerPresentation {};
struct AllyMarkerLabel : TwoKeyLabel, IComponent {};
struct EnemyMarkerLabel : TwoKeyLabel, IComponent {};

/// Calculates positions at the edge of the screen. Sizes are those of the marker, in pixels.
struct ScreenEdge {
  static EdgePlacement PlaceLabel(const Camera& camera, const Vector3& point, Vector2 size);
  static EdgePlacement PlaceWithArrow(const Camera& camera, const Vector3& point, Vector2 size);
  static Vector2 ClampToScreen(Vector2 point, Vector2 size);
  // Where the line from the centre to the point crosses the edge; the point itself if it is on the screen.
  static Vector2 EdgeIntersection(Vector2 point);
  static Vector2 ScreenToCanvas(Vector2 point, Vector2 canvasSize);
  static bool SpanOnScreen(const Vector3& upper, const Vector3& lower);
  static bool PointOnScreen(const Vector3& point) { return SpanOnScreen(point, point); }
};

}  // namespace game
