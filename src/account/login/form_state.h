#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Every field and button of a form is an entity, and these say how it stands.
struct FormStateMarkerA;
struct FormStateMarkerE;
struct FormStateMarkerB : PlainComponent {  // waiting for the server
  using Opposite = FormStateMarkerA;
};
struct FormStateMarkerA : PlainComponent {  // idle; a field starts with it
  using Opposite = FormStateMarkerB;
};
struct FormStateMarkerC : PlainComponent {};  // an error is shown
struct FormStateMarkerD : PlainComponent {};  // not accepted
struct FormStateMarkerF : PlainComponent {    // enabled
  using Opposite = FormStateMarkerE;
};
struct FormStateMarkerE : PlainComponent {  // disabled; a confirm button starts with it
  using Opposite = FormStateMarkerF;
};

struct FormState {
  /// Takes the marker off, if it is there, and puts its opposite on.
  template <class Marker>
  static void Leave(IEntity& entity) {
    entity.RemoveComponentIfPresent<Marker>();
    if constexpr (requires { typename Marker::Opposite; }) entity.AddComponentIfAbsent<typename Marker::Opposite>();
  }
};

/// A name on its way to the server, and back with the verdict.
struct CheckedNameEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct NameCheckEvent : CheckedNameEvent {};
struct NameTakenEvent : CheckedNameEvent {};
struct NameFreeEvent : CheckedNameEvent {};
struct NameRejectedEvent : CheckedNameEvent {};

/// From the server, on the user: whether it has done what a form asked for.
struct FormReplyEvent : EcsEvent, SharedMarker {
  bool Success = false;
  FIELDS(EcsEvent, Success)
};

}  // namespace game
