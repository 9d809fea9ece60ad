#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/graphics/material.h"

namespace game {

// From the server, on an object that fades out and in again. It fades out while it has FadeOutProgress, and fades in
// when that is removed.

struct FadeRenderQueue : PlainComponent, SharedMarker {
  int Queue = 3000;  // render queue of the materials during the fade
  FIELDS(PlainComponent, Queue)
};
struct FadeShaderSetting : Behaviour, IComponent {
  Ref<Shader> FadeShader;  // used by all materials during the fade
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
  float Full = 1;  // the progress at which the object is invisible
  FIELDS(PlainComponent, Full)
};
struct RendererHiddenMarker : PlainComponent, SharedMarker {};  // keeps the renderers off during all fades

// Components that exist during a fade.

struct FadeStartAlpha : PlainComponent {
  float Alpha = 1;
  FIELDS(PlainComponent, Alpha)
};
struct SavedRenderQueues : PlainComponent {
  struct Entry {
    Ref<platform::Material> Material;
    int Queue;
  };
  OrderedMap<int, Entry> Queues;  // by the instance ids of the materials
};
struct FadingInMarker : PlainComponent {
  float Speed = 2;  // from FadeInSpeed, which the server can remove together with FadeOutProgress
  FIELDS(PlainComponent, Speed)
};

}  // namespace game
