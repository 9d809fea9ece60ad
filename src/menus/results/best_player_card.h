#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Graphic;
class RawImage;
class Texture;
}  // namespace platform

namespace game {

struct IdLookupTables;
struct ResultRecord;
class StateCardWidget;

/// To the user: the player has left the result. The server then removes the result.
struct ResultClosedEvent : EcsEvent, SharedMarker {};
/// To the user: asks the server for another battle of the same kind.
struct RematchRequestEvent : EcsEvent, SharedMarker {};
/// On the user: the results of watched battles close automatically.
struct ResultTimeoutMarker : PlainComponent, SharedMarker {};

// Sent by buttons.
struct FeaturedCardForwardEvent : EcsEvent {};

/// Shows the picture of a vehicle from the last battle.
class CardImage : public Behaviour, public IComponent {
 public:
  /// `Featured` is the vehicle of the best player, `Own` the user's vehicle. `Latest` repeats the last picture.
  enum Kinds { Featured, Own, Latest };

  Ref<RawImage> Graphic;
  std::int32_t Kind = Featured;
  FIELDS(Behaviour, Graphic, Kind)
};

/// Keeps the last picture that was composed of a vehicle.
struct HolderComponent : PlainComponent {
  Ref<Texture> Value;
};

struct FeaturedCard {
  static constexpr std::string_view BattlesKey = "battles";  // name of the battle count in the user's statistics

  /// Returns the best player, or null if there are no players.
  static const ResultRecord* ChooseRecord(const IdLookupTables& lookup);
  /// Adds the pages of a result to `object`, and moves `earnings` into the second page.
  static Ref<StateCardWidget> Build(GameObject& object, GameObject& earnings);
};

}  // namespace game
