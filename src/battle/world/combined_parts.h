#pragma once

#include "framework/component.h"

namespace game {

/// All objects of a vehicle stand below one root.
struct CombinedPartsComponent : PlainComponent {
  Ref<GameObject> Root;
  FIELDS(PlainComponent, Root)
};
/// The vehicle is there: visible, linked to its entities, on its place.
struct PartsShownMarker : PlainComponent {};
struct PartsHiddenMarker : PlainComponent {};
struct KeepPartsMarker : PlainComponent {};  // its objects outlive it

}  // namespace game
