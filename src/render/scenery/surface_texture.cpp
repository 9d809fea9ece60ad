/*
 * Requests the texture of a new surface entity by its path, and puts it on the surface's material
 * when it arrives as a SurfacePicture. That component is the link between the two handlers,
 * because its arrival completes LoadedNode.
 */
#include "render/scenery/surface_texture.h"

#include "content/assets/optional_asset.h"
#include "framework/system.h"
#include "platform/graphics/texture.h"

namespace game {
namespace {

struct SurfacePicture : LoadedAssetComponent {};
REGISTER(SurfacePicture);

class SurfaceTextureSystem : public EntityLookup {
 public:
  struct SurfaceNode : Node {
    Has<SurfaceTexture> Surface;
  };
  struct LoadedNode : SurfaceNode {
    Has<SurfacePicture> Picture;
  };

  SurfaceTextureSystem() {
    On<&SurfaceTextureSystem::Request>();
    On<&SurfaceTextureSystem::Show>();
  }

  void Request(ComponentAddedEvent&, SurfaceNode& node) {
    OptionalAsset::Request(*node.Entity, node.Surface->Path, ClassOf<SurfacePicture>());
  }
  void Show(ComponentAddedEvent&, LoadedNode& node) {
    // An asset of another type leaves the material as it is.
    if (auto* texture = dynamic_cast<Texture*>(node.Picture->Asset.Pointer()))
      node.Surface->Material->SetMainTexture(Ref<Texture>(texture));
  }
};
INSTALL("EffectsInstaller.Install", 500, SurfaceTextureSystem);

}  // namespace
}  // namespace game
