#pragma once

#include "framework/entity.h"

namespace game {

// The states of a form's fields and buttons, which are entities.
struct FormStateMarkerA;
struct FormStateMarkerE;
struct FormStateMarkerB : PlainComponent {  // the field or form is waiting for the server's answer
  using Opposite = FormStateMarkerA;
};
struct FormStateMarkerA : PlainComponent {  // the opposite of `FormStateMarkerB`; a field starts with this state
  using Opposite = FormStateMarkerB;
};
struct FormStateMarkerC : PlainComponent {};  // the field shows an error
// The form cannot be sent, because the field's text is missing, invalid or still being checked.
struct FormStateMarkerD : PlainComponent {};
struct FormStateMarkerF : PlainComponent {  // the form's button is enabled
  using Opposite = FormStateMarkerE;
};
struct FormStateMarkerE : PlainComponent {  // the form's button is disabled; a confirm button starts with this state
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
