#pragma once

#include "framework/framework.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"

namespace game {

/// Copies the sprite of another image, but uses its own material. An animation of `Value` controls how far it is
/// filled.
class ImageMaterialSync : public Behaviour {
 public:
  static constexpr const char* ValueName = "_Fill";

  Ref<Image> TargetImage, SourceImage;
  float Value = 0;
  FIELDS(Behaviour, TargetImage, SourceImage, Value)

  Ref<Material> MaterialInstance;
  bool Animating = false;

  void Start() override;
  void Update() override;
  void SyncImage();
};

/// Applies the alpha of the canvas groups above a graphic to its material, for shaders that do not support them.
class CanvasAlphaMaterial : public Behaviour {
 public:
  static constexpr const char* ValueName = "_Dissolve";
  FIELDS(Behaviour)

  std::vector<Ref<CanvasGroup>> CanvasGroups;
  Ref<platform::Material> Material;

  void Awake() override;
  void Update() override { Apply(); }
  void Apply();
};

}  // namespace game
