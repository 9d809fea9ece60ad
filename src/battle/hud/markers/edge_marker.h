#pragma once

#include "battle/hud/notices.h"
#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"

namespace game {

// Markers that stay on the screen when what they mark leaves it. The marker of a vehicle is in the vehicle's group.

/// On the canvas of the screen: where they hang, and what each vehicle gets.
struct EdgeMarkerCanvas : Behaviour, IComponent {
  Ref<GameObject> MarkerPrefab;  // with an EdgeMarkerView and an enable-scoped EntityBehaviour
  FIELDS(Behaviour, MarkerPrefab)
};

class EdgeMarkerView : public Behaviour, public IComponent {
 public:
  Ref<RectTransform> Canvas;   // none: the parent
  Ref<RectTransform> Content;  // as large as the marker
  Ref<CanvasGroup> Group;
  Ref<Transform> Arrow;  // points upwards; none on labels
  FIELDS(Behaviour, Canvas, Content, Group, Arrow)

  void Show() const { Group->Alpha = 1; }
  void Hide() const { Group->Alpha = 0; }
  Ref<RectTransform> CanvasRectangle() const;
};

// What a marker marks, when that is no vehicle.
struct MarkerPointComponent : PlainComponent, SharedMarker {
  float X = 0, Y = 0, Z = 0;
  FIELDS(PlainComponent, X, Y, Z)
};
struct OpponentLabelComponent : Behaviour, IComponent {};  // the other one of a duel
struct OpponentArrowComponent : Behaviour, IComponent {};

// How it looks, by the side of what it marks.
struct MarkerPresentation : Behaviour, IComponent {
  Ref<CanvasGroup> Root;
  Ref<Image> Picture;
  Ref<Sprite> Icon, SecondIcon;  // the second one marks a wreck
  FIELDS(Behaviour, Root, Picture, Icon, SecondIcon)
};
struct AllyMarkerIcon : MarkerPresentation {};
struct EnemyMarkerIcon : MarkerPresentation {};
struct AllyMarkerLabel : TwoKeyLabel, IComponent {};
struct EnemyMarkerLabel : TwoKeyLabel, IComponent {};

}  // namespace game
