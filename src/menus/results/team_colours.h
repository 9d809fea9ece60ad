#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Graphic;
}  // namespace platform

namespace game {

/// Groups the markers of a party. Markers with the same key have the same colour.
class MarkerKeyComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

class TeamMarkerView : public Behaviour, public IComponent {
 public:
  Ref<Graphic> Picture;
  FIELDS(Behaviour, Picture)

  /// Adds a marker at the left edge of `row`. The marker is invisible until it gets the colour of its party.
  static Ref<TeamMarkerView> Add(GameObject& row, float inset = 0);
  static void Join(IEntity& member, EntityId party, bool isViewer);  // `party` is 0 for a player without a party
};

/// On the entity of the viewing player, whose side decides which palette a marker uses.
struct ViewerMarker : PlainComponent {};

struct TeamPaletteComponent : Behaviour, IComponent {
  std::vector<Color> SameTeamColours, OtherTeamColours;
  FIELDS(Behaviour, SameTeamColours, OtherTeamColours)
};

/// Assigns a colour to each key.
class TeamColourRegistry : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  OrderedMap<EntityId, Color> Colours;

  /// Returns the colour of a key, or assigns a free colour of the palette. If none is free, returns white without
  /// assigning it.
  Color ColourFor(EntityId key, const std::vector<Color>& palette);
  bool IsColourFree(const Color& colour) const;
};

/// On an entity with a MarkerKeyComponent: all markers with the same key get `Colour`, instead of one from a palette.
struct ColourOverrideComponent : PlainComponent, SharedMarker {
  Color Colour;
  FIELDS(PlainComponent, Colour)
};

}  // namespace game
