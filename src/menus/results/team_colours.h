#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Graphic;
}  // namespace platform

namespace game {

/// Markers of one key have one colour.
class MarkerKeyComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

class TeamMarkerView : public Behaviour, public IComponent {
 public:
  Ref<Graphic> Picture;
  FIELDS(Behaviour, Picture)

  static Ref<TeamMarkerView> Add(GameObject& row, float inset = 0);  // at its left edge, still without a colour
  static void Join(IEntity& member, EntityId party, bool isViewer);  // 0: he has come alone
};

/// Whose side the user is on.
struct ViewerMarker : PlainComponent {};

struct TeamPaletteComponent : Behaviour, IComponent {
  std::vector<Color> SameTeamColours, OtherTeamColours;
  FIELDS(Behaviour, SameTeamColours, OtherTeamColours)
};

/// Which key has which colour.
class TeamColourRegistry : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  OrderedMap<EntityId, Color> Colours;

  /// White, and only for the moment, when the palette is used up.
  Color ColourFor(EntityId key, const std::vector<Color>& palette);
  bool IsColourFree(const Color& colour) const;
};

/// On an entity with a key: that key's colour is not up to the palettes.
struct ColourOverrideComponent : PlainComponent, SharedMarker {
  Color Colour;
  FIELDS(PlainComponent, Colour)
};

/// On the user: fills the object of this name with markers, to look at their colours.
struct MarkerGridTestComponent : PlainComponent, SharedMarker {
  static constexpr std::string_view ParentName = "MarkerGrid";
};

}  // namespace game
