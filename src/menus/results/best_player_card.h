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

// On the user.
struct ResultClosedEvent : EcsEvent, SharedMarker {};          // the server takes his result back
struct RematchRequestEvent : EcsEvent, SharedMarker {};        // another battle of the same kind
struct ResultTimeoutMarker : PlainComponent, SharedMarker {};  // a result that he has only watched closes by itself

// From buttons.
struct FeaturedCardGoHomeEvent : EcsEvent {};
struct FeaturedCardForwardEvent : EcsEvent {};

/// Shows a vehicle of the last battle when its entity appears.
class CardImage : public Behaviour, public IComponent {
 public:
  enum Kinds { Featured, Own, Latest };  // the best player's, the user's, the one that was shown last

  Ref<RawImage> Graphic;
  std::int32_t Kind = Featured;
  FIELDS(Behaviour, Graphic, Kind)
};

/// Keeps the picture that was composed last.
struct HolderComponent : PlainComponent {
  Ref<Texture> Value;
};

struct FeaturedCard {
  static constexpr std::string_view BattlesKey = "battles";  // of the user's statistics

  /// The best player; none when nobody has played.
  static const ResultRecord* ChooseRecord(const IdLookupTables& lookup);
  /// Makes the object the pages of a result. The earnings are moved into their page.
  static Ref<StateCardWidget> Build(GameObject& object, GameObject& earnings);
};

}  // namespace game
