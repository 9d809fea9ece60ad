#pragma once

#include "framework/framework.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Lightmapped scenery has its own shadows baked in. These invisible copies of it throw them onto what moves.
class ShadowCasterCopies : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Start() override { CreateCopies(); }
  int CreateCopies();  // the number of renderers that it looked at

 private:
  Ref<GameObject> CreateRoot();
  static Ref<GameObject> CreateCopyObject(const Renderer& source, GameObject& parent);
};

}  // namespace game
