#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"
#include "platform/physics/rigidbody.h"

namespace game {

/// On a vehicle's body: breaks it into pieces with the look of the vehicle. The pieces are created once and reused.
class DebrisBurst : public Behaviour, public IComponent {
 public:
  static constexpr float DefaultLifetime = 6, FadeDuration = 2;  // seconds
  static constexpr float StrongPushChance = 0.7f;

  Ref<GameObject> Template;  // each object in it has a body and a renderer
  FIELDS(Behaviour, Template)
  Ref<GameObject> Clone;
  bool Prepared = false;

  DebrisBurst() { SetEnabled(false); }
  void Prepare();
  /// `push` is the speed in m/s at which overlapping pieces move apart. Without a shader, the pieces keep the shader of
  /// the vehicle.
  void Launch(const Ref<GameObject>& parent, const Ref<Rigidbody>& velocitySource, const Ref<Renderer>& source,
              const Ref<Shader>& shader, float push);
  void Hide() { SetShown(false); }
  void Show() { SetShown(true); }
  void Detach();      // separates the pieces from the vehicle before it returns
  bool UpdateFade();  // returns false when the time of the pieces is over

  void Update() override {
    if (!UpdateFade()) Hide();
  }
  void OnDestroy() override {
    if (Clone) Destroy(Clone);
  }

 private:
  struct Piece {
    Ref<Rigidbody> Body;
    Vector3 LocalPosition;
    Quaternion LocalRotation;
  };
  struct PieceLook {
    Ref<platform::Renderer> Renderer;
    std::string MaterialKey;
  };
  void SetShown(bool value);
  void ApplyMaterials(const Ref<Renderer>& source, const Ref<Shader>& shader);
  void BuildMaterialMap(const std::vector<Ref<Material>>& sources);
  void ThrowPieces(float push);

  Ref<Rigidbody> velocitySource;
  std::vector<Piece> pieces;
  std::vector<PieceLook> looks;
  std::vector<Ref<Material>> fadeMaterials;
  std::unordered_map<std::string, Ref<Material>> materialsByKey;
  float lastFade = -1, launchTime = 0;
};

/// Next to a DebrisBurst: the shader of the pieces, and how they fly.
class DebrisShaderComponent : public Behaviour, public IComponent {
 public:
  Ref<platform::Shader> Shader;
  FIELDS(Behaviour, Shader)
};
class DebrisPushComponent : public Behaviour, public IComponent {
 public:
  float PushSign = 0;  // negative for a gentle push
  FIELDS(Behaviour, PushSign)
};

}  // namespace game
