#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/graphics/material.h"

namespace game {

// From the server, on an object whose looks fade out and in again. It is about to vanish while it has FadeOutProgress,
// and comes back when that goes.

struct FadeRenderQueue : PlainComponent, SharedMarker {
  int Queue = 3000;  // of the materials meanwhile
  FIELDS(PlainComponent, Queue)
};
struct FadeShaderSetting : Behaviour, IComponent {
  Ref<Shader> FadeShader;  // put on all materials as well
  FIELDS(Behaviour, FadeShader)
};
struct FadeInSpeed : PlainComponent, SharedMarker {
  float Speed = 2;  // per second
  FIELDS(PlainComponent, Speed)
};
struct FadeOutProgress : PlainComponent, SharedMarker {
  float Amount = 0;
  FIELDS(PlainComponent, Amount)
};
struct FadeRange : PlainComponent, SharedMarker {
  float Full = 1;  // the amount at which nothing is seen any more
  FIELDS(PlainComponent, Full)
};
struct RendererHiddenMarker : PlainComponent, SharedMarker {};  // its looks stay off whatever fades

// While it fades.

struct FadeStartAlpha : PlainComponent {
  float Alpha = 1;
  FIELDS(PlainComponent, Alpha)
};
struct SavedRenderQueues : PlainComponent {
  struct Entry {
    Ref<platform::Material> Material;
    int Queue;
  };
  OrderedMap<int, Entry> Queues;  // by the materials' ids
};
struct FadingInMarker : PlainComponent {};

}  // namespace game
