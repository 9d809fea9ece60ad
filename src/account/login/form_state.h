#pragma once

#include "framework/entity.h"

namespace game {

// The states of a form's fields and buttons, which are entities.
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
  /// Removes the marker if present, and adds its opposite.
  template <class Marker>
  static void Leave(IEntity& entity) {
    entity.RemoveComponentIfPresent<Marker>();
    if constexpr (requires { typename Marker::Opposite; }) entity.AddComponentIfAbsent<typename Marker::Opposite>();
  }
};

}  // namespace game
