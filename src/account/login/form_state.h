#pragma once

#include "framework/entity.h"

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

}  // namespace game
