#pragma once

#include "framework/framework.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"

namespace game {

/// Mirrors another image, with a material of its own that an animation fills.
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

/// Fades the material of a graphic with the canvas groups above it, for shaders that do not know them.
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
