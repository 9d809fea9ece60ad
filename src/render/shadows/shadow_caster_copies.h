#pragma once

#include "framework/framework.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Creates invisible copies of lightmapped scenery. The scenery's own shadows are baked in; the copies cast shadows
/// onto moving objects.
class ShadowCasterCopies : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Start() override { CreateCopies(); }
  int CreateCopies();  // returns the number of renderers that it checked

 private:
  Ref<GameObject> CreateRoot();
  static Ref<GameObject> CreateCopyObject(const Renderer& source, GameObject& parent);
};

}  // namespace game
